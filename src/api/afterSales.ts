/** Refunds, returns and exchanges of mall orders. Agency and cloud-warehouse orders use the same records. */
import { request, type ApiResponse, type Id } from '@/core/request'
import type { OrderGoodsInfo, OrderReceiverInfo } from './orders'
import { path, type Amount, type Code, type Paging } from './values'

/** 1 refund only, 2 return and refund, 3 exchange. */
export type ServeType = Code<1 | 2 | 3>

/** 1 applied, 2 under way, 3 done, 4 refused, 5 withdrawn. */
export type ServeStatus = Code<1 | 2 | 3 | 4 | 5>

/** Where returned goods are sent. */
export interface OrderShippingInfo {
  deliveryPerson: string
  deliveryPhone: string
  provinceName: string
  cityName: string
  areaName: string
  address: string
}

export interface ServeOrder {
  id: Id
  serveNumber: string
  orderNumber: string
  /** Id of the order line. */
  orderId: Id
  serveType: ServeType
  serveStatus: ServeStatus
  /** The status of the order line. */
  orderStatus?: Code<number>
  /** Progress of the case. Which field applies depends on `serveType`. */
  onlyReturnSchedule?: Code<number>
  returnsAndRefundsSchedule?: Code<number>
  exchangeSchedule?: Code<number>
  /** JSON texts of `OrderGoodsInfo`: the ordered goods, and the replacement the buyer wants. */
  goodsInfo: string
  replaceGoodsInfo?: string
  /** JSON text of `OrderReceiverInfo`: where the replacement is sent. */
  receiverInfo?: string
  /** JSON text of `OrderShippingInfo`. */
  shippingInfo?: string
  /** The buyer's return parcel. `logisticsInfo` is the JSON text of its `LogisticsTrace`. */
  logisticsNo?: string
  deliveryCode?: string
  logisticsInfo?: string
  /** The parcel with the replacement. */
  exchangeLogisticsNo?: string
  exchangeDeliveryCode?: string
  /** The refund that the buyer asks for. */
  price?: Amount
  actualPay?: Amount
  applyReason?: string
  supplement?: string
  /** Picture URLs, separated by commas. */
  supplementPic?: string
  rejectReason?: string
  createTime: string
  revieweTime?: string
  storeId: Id
  storeName: string
  storePic?: string
  /** Pickup point of cloud-warehouse goods. */
  storePhone?: string
  longitude?: Amount
  latitude?: Amount
  dis?: string
  address?: string
}

export interface LogisticsTrace {
  /** The courier's code and the waybill number. */
  com?: string
  num?: string
  state?: Code<number>
  /** 1 once the parcel is signed for. */
  ischeck: Code<0 | 1>
  /** Newest first. */
  data: LogisticsTraceEntry[]
}

export interface LogisticsTraceEntry {
  time: string
  ftime?: string
  context: string
  status?: string
  statusCode?: string
}

/** The application for one order line. */
export interface ServeApplyItem {
  orderId: Id
  serveType: ServeType
  applyReason: string
  applyReasonId: Id
  price?: Amount
  /** Index of the chosen state in `RefundConfig.packageStatus`. */
  goodStatus?: number
  supplement?: string
  /** Picture URLs, separated by commas. */
  supplementPic?: string
  goodsInfoDto: OrderGoodsInfo
  shippingInfoDto?: object
  receiverInfoDto?: OrderReceiverInfo
  /** The replacement that the buyer wants. */
  replaceGoods?: OrderGoodsInfo
}

export interface ServeApplication {
  list: ServeApplyItem[]
}

export interface RefundReason {
  id: Id
  content: string
  /** The after-sales type to which the entry belongs; absent if it belongs to all. */
  returnType?: ServeType
}

export interface RefundConfig {
  /** The states of the goods to choose from. */
  packageStatus: RefundReason[]
  refundReason: RefundReason[]
}

export const submitServeOrder = (application: ServeApplication) =>
  request<ApiResponse>({ url: '/order/serveOrder', method: 'POST', data: application })

export const getRefundConfig = () => request<ApiResponse<RefundConfig>>({ url: '/order/refund/config' })

export const getServeOrderDetail = (id: Id) => request<ApiResponse<ServeOrder>>({ url: path`/order/serveOrder/info/${id}` })

export const delServeOrder = (record: { id: Id }) => request<ApiResponse>({ url: '/order/serveOrder/delete', method: 'POST', data: record })

/** Confirms that the replacement has arrived. */
export const confirmServeOrderReceipt = (id: Id) => request<ApiResponse>({ url: path`/order/serveOrder/confirm/${id}`, method: 'POST' })

export interface ReturnParcel {
  /** The after-sales record. */
  id: Id
  logisticsNo: string
  /** The courier's code. */
  deliveryCode: string
}

export const addServeTransNo = (parcel: ReturnParcel) =>
  request<ApiResponse>({ url: '/order/serveOrder/addTransNo', method: 'POST', data: parcel })

/** `body` is the JSON text of a `LogisticsTrace`. */
export const getServeCourierTrace = (parcel: { com: string; num: string }) =>
  request<ApiResponse<{ body: string }>>({ url: '/order/Serve/kuaidi', method: 'POST', data: parcel })

export const listServeOrders = (filter: Paging & { goodsName?: string }) =>
  request<ApiResponse<ServeOrder[]>>({ url: '/order/serveOrder/list', method: 'POST', data: filter })
