/** Mall orders: checkout, list and actions. Agency and cloud-warehouse orders use the same types. */
import { request, type ApiResponse, type ApiRows, type Id, type RequestOptions } from '@/core/request'
import type { BuyItem } from './basket'
import type { Coupon } from './coupons'
import { path, type Amount, type Code, type Flag, type Paging } from './values'

/**
 * 1 to be shipped, 2 to be received, 3 complete, 4 cancelled, 5 refunded, 6 to be paid, 7 cancelled because out of stock, 8 to be
 * reviewed. The app itself sets 9 to 14 for orders in after-sales, and 999 for deleted ones.
 */
export type MallOrderStatus = Code<1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10 | 11 | 12 | 13 | 14 | 999>

/** The product at the time of the order. */
export interface OrderGoodsInfo {
  prodId: Id
  prodName: string
  skuId?: Id
  skuName: string
  skuPrice: Amount
  skuPic: string
  skuNum: number
  storeId?: Id
}

export interface OrderReceiverInfo {
  /** Id of the address in the address book. */
  confirm_id: Id
  user_id?: Id
  confirm_person?: string
  confirm_phone?: string
  province_id?: Id
  province_name?: string
  city_id?: Id
  city_name?: string
  area_id?: Id
  area_name?: string
  lon?: string
  lat?: string
  address?: string
  /** The person who picks the goods up at a cloud warehouse. */
  pickupId?: Id
}

/** A parcel with goods of an order line. */
export interface OrderParcel {
  id: Id
  childOrderId?: Id
  logisticsNo: string
  /** The courier's code. */
  deliveryCode: string
  /** JSON text of the tracking entries, newest first. */
  logisticsInfo?: string
}

/** An order line: one product of an order, with its own status. */
export interface MallOrderChild {
  id: Id
  orderId: Id
  orderStatus: MallOrderStatus
  /** 1 if there are after-sales records. */
  isServe: Flag
  /** 1 applied, 2 under way, 3 done, 4 refused, 5 closed. */
  serveStatus?: Code<1 | 2 | 3 | 4 | 5>
  serveIds?: Id[]
  /** Number of after-sales requests in progress, and finished. Only in a seller's orders. */
  serveSum?: number
  serveFinishSum?: number
  isComment?: Flag
  totalPrice?: Amount
  couponValue?: Amount
  createTime?: string
  deliveryCode?: string
  logisticsNo?: string
  /** JSON text of `OrderGoodsInfo`. */
  goodsInfo: string
  /** JSON text of `OrderReceiverInfo`. */
  receiverInfo?: string
  /** JSON text: where returned goods are sent. */
  shippingInfo?: string
  /** JSON text of the parcel's tracking. */
  logisticsInfo?: string
  /** The parcels, in the orders of a buyer. */
  transList?: OrderParcel[]
  /** The parcels, in the orders of a seller. */
  orderTransList?: OrderParcel[]
}

/** Fields that the orders of buyers and of sellers share. */
export interface MallOrderBase {
  id: Id
  orderNumber: string
  /** Null until an agency order is submitted. */
  orderStatus: MallOrderStatus | null
  totalPrice?: Amount
  actualPay?: Amount
  createTime?: string
}

export interface MallOrder extends MallOrderBase {
  /** 1 to be paid, 2 paid. */
  payStatus?: Code<1 | 2>
  isServe?: Flag
  /** Not the order's progress. With 5 or 6, the parcel's card shows no promotion tags. */
  status?: Code<number>
  /** The refunded amount. */
  price?: Amount
  transportFee?: Amount
  /** The buyer's note to the shop. */
  remark?: string
  /** The first product. */
  prodId?: Id
  storeId: Id
  storeName: string
  storePic?: string
  /** Null until an agency order is submitted. */
  orderChildList: MallOrderChild[] | null
  /** Pickup point of cloud-warehouse goods. */
  phone?: string
  longitude?: Amount
  latitude?: Amount
  address?: string
  dis?: string
  /** The picture on the warehouse's own page. */
  storeBanner?: string
}

export interface BuyRequest {
  /** `remark` is a note to the shop that sells the item. */
  buyList: (BuyItem & { showcaseId?: Id; liveId?: Id; remark?: string })[]
  receiverInfo: OrderReceiverInfo
  couponId?: Id
  /** 0 only calculates the price. 1 creates the order, and so does a missing value. */
  submit?: 0 | 1
}

export interface BuyQuote {
  freight?: Amount
  discount?: Amount
  actualPay: Amount
  usableCoupon?: Coupon[]
  /** Only set once the order is created. */
  orderNumber?: string
}

export interface OrderFilter {
  id?: Id
  orderStatus?: MallOrderStatus | ''
  goodsName?: string
  storeId?: Id
}

export interface OrderLineIds {
  idList: Id[]
}

export const submitOrder = (order: BuyRequest) => request<ApiResponse<BuyQuote>>({ url: '/order/buy', method: 'POST', data: order })

export const listOrders = (paging: Partial<Paging>, filter: OrderFilter = {}, options?: RequestOptions) =>
  request<ApiRows<MallOrder>>({ url: '/order/list', method: 'POST', params: paging, data: filter, ...options })

/** Replies with the order as the only row. */
export const getOrderById = (id: Id, options?: RequestOptions) => listOrders({ pageNum: 1, pageSize: 10 }, { id, orderStatus: '' }, options)

/** The order of an after-sales record. `id` is the order's id, or that of one of its lines. */
export const getMainOrder = (id: Id) => request<ApiResponse<MallOrder | null>>({ url: path`/order/getOrder/by/${id}`, method: 'POST' })

export const confirmOrderReceipt = (lines: OrderLineIds) => request<ApiResponse>({ url: '/order/confirm', method: 'POST', data: lines })

/** `ids` are the order lines. */
export const updateOrderAddress = (change: { ids: Id[]; receiverInfo: OrderReceiverInfo }) =>
  request<ApiResponse>({ url: '/order/updateAddress', method: 'PUT', data: change })

export const delOrder = (orderId: Id) => request<ApiResponse>({ url: path`/order/del/${orderId}`, method: 'POST' })

export const cancelOrder = (order: { orderId: Id }) => request<ApiResponse>({ url: '/order/cancel', method: 'POST', data: order })

export interface OrderStatusCounts {
  noPay: number
  pendingShipment: number
  pendingProd: number
  noEvaluate: number
  serveNum: number
}

export const getOrderStatusCounts = () => request<ApiResponse<OrderStatusCounts>>({ url: '/order/get/orderStatusNum' })
