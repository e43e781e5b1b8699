/** Orders, after-sales and income settlement of a seller's mall store or cloud warehouse. */
import { encodeText, storeRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { LogisticsTraceEntry, ServeOrder, ServeType } from './afterSales'
import type { MallOrderBase, MallOrderChild, MallOrderStatus, OrderReceiverInfo } from './orders'
import type { RegionIncomeOrder, SettlementApplication, SettlementStatus } from './regionIncome'
import { path, type Amount, type Code, type Paging } from './values'

export interface StoreOrderChild extends MallOrderChild {
  /** When the goods were shipped, and when the buyer confirmed receipt. */
  shipTime?: string
  confirmTime?: string
}

export interface StoreOrder extends MallOrderBase {
  status?: Code<number>
  /** 1 WeChat Pay, 2 Alipay. */
  payType?: Code<1 | 2>
  payTime?: string
  /** Number of after-sales requests in progress. */
  serveSum?: number
  /** The buyer. */
  user?: { avatar: string; userName: string; phonenumber?: string }
  /** The buyer's note to the store. */
  remark?: string
  qmOrderAdditional?: { transportFee: Amount }
  childOrderList: StoreOrderChild[]
}

export interface StoreOrderFilter extends Paging {
  orderStatus?: MallOrderStatus | ''
  /** Dates such as "2024-03-05". */
  startTime?: string
  endTime?: string
  /** Search words for the goods' name. */
  prodName?: string
}

export interface StoreServeOrder extends ServeOrder {
  /** The buyer. */
  qmUser?: { userName: string; phonenumber: string }
}

export interface StoreServeOrderFilter extends Omit<StoreOrderFilter, 'orderStatus'> {
  serveType?: ServeType | ''
}

export interface StoreParcel {
  /** The order's id, or that of one of its lines. */
  orderId: Id
  logisticsNo: string
  deliveryCode: string
}

export interface ServeReview {
  id: Id
  /** 1 agrees, 2 refuses. */
  revieweStatus: 1 | 2
  rejectReason: string
}

export interface DeliveryCompany {
  /** Such as "yuantong". */
  deliveryCode: string
  deliveryName: string
}

type Store = '/store' | '/warehousestore'

const orders = (store: Store) => (filter: StoreOrderFilter) =>
  storeRequest<ApiRows<StoreOrder>>({ url: store + '/order/order/list', params: filter })

const orderDetail = (store: Store) => (id: Id) => storeRequest<ApiResponse<StoreOrder>>({ url: store + path`/order/order/${id}` })

/** Tracking entries of one parcel, newest first. */
const orderLogistics = (store: Store) => (parcel: StoreParcel) =>
  storeRequest<ApiResponse<LogisticsTraceEntry[]>>({ url: store + '/order/logistics/selectLogistics', params: parcel })

const serveOrder = (store: Store) => (id: Id) => storeRequest<ApiResponse<StoreServeOrder>>({ url: store + path`/order/serveOrder/${id}` })

/** Finds the order that an order line belongs to. `orderId` is the line's id. */
const serveOrderInfo = (store: Store) => (line: { orderId: Id }) =>
  storeRequest<ApiResponse<StoreOrder>>({ url: store + '/order/serveOrder/getServeOrderInfo', params: line })

const reviewServeOrder = (store: Store) => (review: ServeReview) =>
  storeRequest<ApiResponse>({ url: store + '/order/serveOrder/reviewServeOrder', method: 'POST', data: review })

/** Confirms that the returned goods have arrived. */
const confirmServeOrder = (store: Store) => (record: { serveOrderId: Id }) =>
  storeRequest<ApiResponse>({ url: store + '/order/serveOrder/confirmServeOrder', method: 'POST', params: record })

export const listStoreOrders = orders('/store')
export const getStoreOrderDetail = orderDetail('/store')
export const getStoreOrderLogistics = orderLogistics('/store')
export const listStoreServeOrders = (filter: StoreServeOrderFilter) =>
  storeRequest<ApiRows<StoreServeOrder>>({ url: '/store/order/serveOrder/list', params: filter })
export const getStoreServeOrder = serveOrder('/store')
export const getStoreServeOrderInfo = serveOrderInfo('/store')
export const reviewStoreServeOrder = reviewServeOrder('/store')
export const confirmStoreServeOrder = confirmServeOrder('/store')

export const listWarehouseStoreOrders = orders('/warehousestore')
export const getWarehouseStoreOrderDetail = orderDetail('/warehousestore')
export const getWarehouseStoreOrderLogistics = orderLogistics('/warehousestore')

/** This endpoint requires every field, even if it is empty. */
export const listWarehouseStoreServeOrders = (filter: StoreServeOrderFilter) => {
  const fields = ['pageSize', 'pageNum', 'startTime', 'endTime', 'prodName', 'serveType'] as const
  const query = fields.map((field) => `${field}=${encodeText(String(filter[field] ?? ''))}`).join('&')
  return storeRequest<ApiRows<StoreServeOrder>>({ url: '/warehousestore/order/serveOrder/list?' + query })
}

export const getWarehouseStoreServeOrder = serveOrder('/warehousestore')
export const getWarehouseStoreServeOrderInfo = serveOrderInfo('/warehousestore')
export const reviewWarehouseStoreServeOrder = reviewServeOrder('/warehousestore')
export const confirmWarehouseStoreServeOrder = confirmServeOrder('/warehousestore')

// Shipping.

export const listStoreDeliveryCompanies = () => storeRequest<ApiRows<DeliveryCompany>>({ url: '/store/store/delivery/list' })

/** Where a parcel is sent from. The values come from a `StoreDeliveryAddress`. */
export interface ShipFromInfo {
  deliveryId: Id | null
  deliveryCompany: string | null
  deliveryPerson: string | null
  deliveryPhone: string
  provinceId: Id | null
  cityId: Id | null
  areaId: Id | null
  lon: Amount | null
  lat: Amount | null
  address: string
}

export interface ShipmentForm {
  orderNumber: string
  /** Ids of the order lines in the parcel, separated by commas. */
  childOrderIds: string
  deliveryCode: string
  logisticsNo: string | null
  remark: string | null
  shippingInfo: ShipFromInfo
}

/** Ships an order. Goods that have already been shipped get an additional parcel. */
export const shipStoreOrder = (shipment: ShipmentForm) =>
  storeRequest<ApiResponse>({ url: '/store/order/order/verifyDelivery', method: 'POST', data: shipment })

export interface ExchangeShipment {
  serveOrderId: number
  exchangeLogisticsNo: string
  exchangeDeliveryCode: string
}

export const shipStoreExchange = (shipment: ExchangeShipment) =>
  storeRequest<ApiResponse>({ url: '/store/order/serveOrder/exchangeDelivery', method: 'POST', data: shipment })

export interface ReceiverChange {
  orderNumber: string
  /** Ids of the order lines. */
  childOrderId: number[]
  receiverInfo: Omit<OrderReceiverInfo, 'confirm_id'> & { confirm_id: Id | null }
}

export const editStoreReceiverInfo = (change: ReceiverChange) =>
  storeRequest<ApiResponse>({ url: '/store/order/childOrder/editReceiverInfo', method: 'POST', data: change })

/** A cloud-warehouse order, with all of its order lines. */
export interface WarehousePickup {
  orderNumber: string
  /** Separated by commas. */
  childOrderIds: string
}

/** Marks the goods as ready for pick-up. */
export const verifyWarehouseStoreDelivery = (order: WarehousePickup) =>
  storeRequest<ApiResponse>({
    url: '/warehousestore/order/order/verifyDelivery',
    method: 'POST',
    data: { ...order, deliveryCode: '', logisticsNo: '', shippingInfo: {} },
  })

export const confirmWarehouseStorePickup = (order: WarehousePickup) =>
  storeRequest<ApiResponse>({ url: '/warehousestore/order/order/userPickup', method: 'POST', data: order })

// Settlement of the income from mall orders, agency orders and warehouse orders.

/** Income from one order line. */
export interface StoreCommission {
  id: Id
  status: SettlementStatus
  qmChildOrder?: Pick<MallOrderChild, 'id' | 'goodsInfo'> | null
  totalAmount: Amount
  /** The store's share. */
  businessAmount: Amount
  childOrderId: Id
  createTime: string
}

/** For commissions, `status` is a `SettlementStatus`. For applications, 0 is in progress and 1 done. */
export type StorePayoffFilter = Paging & { status?: Id }

/** Settles everything up to and including this day: "2024-03-05". */
export interface StorePayoff {
  date: string
}

type Payoff = '/store/order/payoffLog' | '/store/order/payoffLogDetail' | '/warehousestore/order/payoffLog'

const commissions = (payoff: Payoff) => (filter: StorePayoffFilter) =>
  storeRequest<ApiRows<StoreCommission>>({ url: payoff + '/commission/list', params: filter })

const applyPayoff = (payoff: Payoff) => (application: StorePayoff) =>
  storeRequest<ApiResponse>({ url: payoff + '/payoffCommission', method: 'POST', data: application })

const applications = (payoff: Payoff) => (filter: StorePayoffFilter) =>
  storeRequest<ApiRows<SettlementApplication>>({ url: payoff + '/commissionApply/list', params: filter })

const application = (payoff: Payoff) => (application: { id: Id }) =>
  storeRequest<ApiResponse<SettlementApplication & { commissionList: RegionIncomeOrder[] }>>({
    url: payoff + '/commissionApply/info',
    params: application,
  })

export const listStoreCommissions = commissions('/store/order/payoffLog')
export const applyStorePayoff = applyPayoff('/store/order/payoffLog')
export const listStoreCommissionApplications = applications('/store/order/payoffLog')
export const getStoreCommissionApplication = application('/store/order/payoffLog')

export const listStoreDealerCommissions = commissions('/store/order/payoffLogDetail')
export const applyStoreDealerPayoff = applyPayoff('/store/order/payoffLogDetail')
export const listStoreDealerCommissionApplications = applications('/store/order/payoffLogDetail')
export const getStoreDealerCommissionApplication = application('/store/order/payoffLogDetail')

export const listWarehouseStoreCommissions = commissions('/warehousestore/order/payoffLog')
export const applyWarehouseStorePayoff = applyPayoff('/warehousestore/order/payoffLog')
export const listWarehouseStoreCommissionApplications = applications('/warehousestore/order/payoffLog')
export const getWarehouseStoreCommissionApplication = application('/warehousestore/order/payoffLog')
