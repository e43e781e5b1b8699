/** A customer's takeout orders, with their cancellations, refunds and reviews. */
import { request, type ApiResponse, type ApiRows, type Id, type RequestOptions } from '@/core/request'
import type { RefundReason } from './afterSales'
import type { LocalOrder, LocalOrderFilter } from './localOrders'
import type { NewGoodsReview } from './localShops'
import type { SearchKeyword } from './search'
import { joinIds, path, type Amount } from './values'

export const listTakeoutOrders = (filter: LocalOrderFilter, options?: RequestOptions) =>
  request<ApiRows<LocalOrder>>({ url: '/takeout/order/list', method: 'POST', data: filter, ...options })

export const getTakeoutOrderDetail = (id: Id) => request<ApiResponse<LocalOrder>>({ url: path`/takeout/order/get/${id}` })

export const listTakeoutOrderSearchHistory = () =>
  request<ApiResponse<SearchKeyword[]>>({ url: '/takeout/order/search/history', method: 'POST' })

/** The pick-up code of an order, and the same code as a Base64-encoded PNG. */
export const getTakeoutOrderQrcode = (order: { userId: Id; orderNumber: string; sort: 'selfTakeout' }, options?: RequestOptions) =>
  request<ApiResponse<{ code: string; qrCode: string }>>({ url: '/takeout/order/qrcode', method: 'POST', data: order, ...options })

/** Puts the goods of an order back into the basket. */
export const reorderTakeoutOrder = (order: { orderId: Id }) =>
  request<ApiResponse>({ url: '/takeout/basket/order/again', method: 'POST', data: order })

/** `msg` tells the result. */
export const remindTakeoutOrder = (order: { orderId: Id }) =>
  request<ApiResponse>({ url: '/takeout/order/reminder', method: 'POST', data: order })

/** Deliveries use `addressId` and `reserveDeliveryTime`, pick-ups use `selfTakeTime`. */
export interface TakeoutOrderChange {
  id: Id
  addressId?: Id
  remark?: string
  reserveDeliveryTime?: string
  selfTakeTime?: string
}

export const updateTakeoutOrder = (change: TakeoutOrderChange) =>
  request<ApiResponse>({ url: '/takeout/order/update', method: 'POST', data: change })

/** Cancelling a paid order needs a reason and the shop's consent. */
export const cancelTakeoutOrder = (order: { orderId: Id; reason?: string }) =>
  request<ApiResponse>({ url: '/takeout/order/cancel', method: 'POST', data: order })

export const getTakeoutRefundReasons = () =>
  request<ApiResponse<{ refundReason: RefundReason[] }>>({ url: '/takeout/order/serveOrder/return/config' })

/** A refund of some units of an order line. The server calculates the amount itself. */
export interface TakeoutRefundLine {
  childOrderId: Id
  serveType: 1
  applyReasonId: Id
  applyReason: string
  price: Amount
  goodsNum: number
  supplement: string
  /** Picture URLs, separated by commas. */
  supplementPic: string
}

export const submitTakeoutServeOrder = (application: { list: TakeoutRefundLine[] }) =>
  request<ApiResponse>({ url: '/takeout/order/serveOrder', method: 'POST', data: application })

export const delTakeoutServeOrders = (ids: Id | readonly Id[]) =>
  request<ApiResponse>({ url: path`/takeout/order/serveOrder/${joinIds(ids)}`, method: 'DELETE' })

/** Asks the platform to review the shop's refusal. */
export const interfereTakeoutServeOrders = (ids: Id | readonly Id[]) =>
  request<ApiResponse>({ url: path`/takeout/order/serveOrder/interfere/${joinIds(ids)}`, method: 'POST' })

/** Fields with pictures hold their URLs, separated by commas. */
export interface TakeoutReview {
  business: {
    isAnonymous: 0 | 1
    /** The order's id. */
    orderItemId: Id
    pics: string
    content: string
    totalScore: number
    flavorScore?: number
    packageScore?: number
    /** Only for pharmacies, instead of the two scores above. */
    medicinalVeracity?: number
    deliveryValidity?: number
  }
  list: NewGoodsReview[]
  /** Only if the platform's rider delivered the order: 1 satisfied, 0 not. */
  rider?: { riderScore: 0 | 1 | '0' | '1'; riderContent: string }
}

export const addTakeoutProductComment = (review: TakeoutReview) =>
  request<ApiResponse>({ url: '/takeout/product/comm/add', method: 'POST', data: review })
