/** A takeout shop's orders, for its console. */
import { takeoutSellerRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { LocalOrderInfo, LocalServeOrder } from './localOrders'
import { path, type Amount, type Code, type Paging } from './values'

export interface OrderRider {
  name: string
  phone: string
}

/** `goodsInfo` is the JSON text of `prodName`, `skuName`, `skuNum` and `skuPrice`. */
export interface SellerOrderLine {
  id: Id
  goodsInfo?: string
}

export interface TakeoutSellerOrder {
  id: Id
  orderNumber: string
  orderTime: string
  /** 1 to be paid, 2 paid, 3 cancelled, 4 refunded. */
  payStatus: number
  /** The shop's income from the order. */
  totalPrice: Amount
  /** The discount from a coupon. */
  couponValue?: Amount
  remark?: string
  childOrderList: SellerOrderLine[]
  qmOrderInfo: LocalOrderInfo
  qmRider?: OrderRider
  qmServeOrderList?: TakeoutSellerServe[]
}

export interface TakeoutSellerServe extends LocalServeOrder, SellerOrderLine {
  id: Id
  /** 1 a refund, 4 a cancellation. */
  serveType: Code<1 | 4>
  supplement?: string
  /** Picture URLs, separated by commas: from the customer, and from the shop. */
  supplementPic?: string
  reasonPic?: string
  /** Time of the refund. */
  returnTime?: string
}

export interface TakeoutSellerRefundRow {
  orderId: Id
  qmOrderInfo: LocalOrderInfo
  qmRider?: OrderRider
  qmOrder: { orderTime: string; orderNumber: string }
  /** The first entry determines how the row is shown. */
  serveOrderList: TakeoutSellerServe[]
}

export interface TakeoutSellerTodayFigures {
  waitPay: number
  waitDeliver: number
  serverReturn: number
  payPriceSum: Amount
  payPeopleSum: number
  payOrderSum: number
  payPrice: Amount
}

export interface TakeoutSellerPendingCounts {
  newOrder: number
  performOrder: number
  waitOutOrder: number
  serveOrder: number
  abnormalOrder: number
}

export const getTakeoutSellerTodayFigures = () =>
  takeoutSellerRequest<ApiResponse<TakeoutSellerTodayFigures>>({ url: '/wmstore/takeout/order/pageHome' })

export const getTakeoutSellerPendingCounts = () =>
  takeoutSellerRequest<ApiResponse<TakeoutSellerPendingCounts>>({ url: '/wmstore/takeout/order/pendingOrder' })

/** `status`: 1 new, 21 in progress, 2 to be prepared, 8 not delivered, 6 complete. */
export const listTakeoutSellerOrders = (filter: Paging & { status: Id }) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerOrder>>({ url: '/wmstore/takeout/order/list', data: filter })

export const getTakeoutSellerOrder = (orderId: Id) =>
  takeoutSellerRequest<ApiResponse<TakeoutSellerOrder>>({ url: path`/wmstore/takeout/order/${orderId}` })

const postAction = <Data = unknown>(url: string, data: object) => takeoutSellerRequest<ApiResponse<Data>>({ url, method: 'POST', data })

/** `transType`: 2 the shop delivers, "3" the customer picks up. */
export const acceptTakeoutSellerOrder = (order: { orderId: Id; transType: Id }) =>
  postAction('/wmstore/takeout/order/receivingOrder', order)

export const cancelTakeoutSellerOrder = (order: { orderId: Id }) => postAction('/wmstore/takeout/order/cancelOrder', order)

export const markTakeoutSellerMealReady = (order: { orderId: Id; transType: Id }) => postAction('/wmstore/takeout/order/diningOut', order)

export const startTakeoutSellerDelivery = (order: { orderId: Id }) => postAction('/wmstore/takeout/order/storeDelivery', order)

export const finishTakeoutSellerDelivery = (order: { orderId: Id }) => postAction('/wmstore/takeout/order/storeArrive', order)

/** Completes a pick-up order by its code. Without `orderId`, only finds the order. */
export const writeOffTakeoutSellerOrder = (code: { orderId?: Id; pickNo: string }) =>
  postAction<TakeoutSellerOrder | null>('/wmstore/takeout/order/pickNoOrder', code)

export const listTakeoutSellerServeOrders = (paging: Paging) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerRefundRow>>({ url: '/wmstore/takeout/serveOrder/list', data: paging })

export const getTakeoutSellerServeOrder = (orderId: Id) =>
  takeoutSellerRequest<ApiResponse<TakeoutSellerRefundRow>>({ url: path`/wmstore/takeout/serveOrder/${orderId}` })

/** `serveOrderIds` holds all ids of a row, `pic` the picture URLs, both separated by commas. */
export interface TakeoutSellerServeAnswer {
  serveOrderIds: string
  reason: string
  pic: string
}

export const agreeTakeoutSellerRefund = (answer: TakeoutSellerServeAnswer) => postAction('/wmstore/takeout/serveOrder/agreeRefund', answer)

export const refuseTakeoutSellerRefund = (answer: TakeoutSellerServeAnswer) =>
  postAction('/wmstore/takeout/serveOrder/refuseRefund', answer)
