/** The orders of a seller's own store, and the settlement of its commissions. */
import { storeRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { LogisticsTrace, ServeOrder } from './afterSales'
import type { MallOrderBase, MallOrderChild, MallOrderStatus } from './orders'
import { path, type Amount, type Code, type Paging } from './values'

export interface StoreOrder extends MallOrderBase {
  status?: Code<number>
  /** 1 WeChat Pay, 2 Alipay. */
  payType?: Code<1 | 2>
  payTime?: string
  /** After-sales requests under way. */
  serveSum?: number
  /** The buyer. */
  user?: { avatar: string; userName: string }
  qmOrderAdditional?: { transportFee: Amount }
  childOrderList: MallOrderChild[]
}

export interface StoreOrderFilter extends Paging {
  orderStatus: MallOrderStatus | ''
  startTime?: string
  endTime?: string
}

export interface DeliveryCompany {
  /** "yuantong". */
  deliveryCode: string
  deliveryName: string
}

export const listStoreOrders = (filter: StoreOrderFilter) =>
  storeRequest<ApiRows<StoreOrder>>({ url: '/store/order/order/list', params: filter })

export const listStoreDeliveryCompanies = () =>
  storeRequest<ApiRows<DeliveryCompany>>({ url: '/store/store/delivery/list' })

export const listStoreServeOrders = (filter: StoreOrderFilter) =>
  storeRequest<ApiRows<ServeOrder>>({ url: '/store/order/serveOrder/list', params: filter })

export const getStoreOrderDetail = (id: Id) =>
  storeRequest<ApiResponse<StoreOrder>>({ url: path`/store/order/order/${id}` })

export const getStoreOrderLogistics = (parcel: { orderId: Id; logisticsNo: string; deliveryCode: string }) =>
  storeRequest<ApiResponse<LogisticsTrace>>({ url: '/store/order/logistics/selectLogistics', params: parcel })

/** A commission with the goods line on which it was earned. */
export interface StoreCommission {
  id: Id
  qmChildOrder: MallOrderChild
}

export interface StoreCommissionApplication {
  id: Id
  commissionList?: StoreCommission[]
}

export type StorePayoffFilter = Paging & { status?: Id }

/** Everything up to and with this day: "2024-03-05". */
export interface StorePayoff {
  date: string
}

// Commissions from the platform.

export const listStoreCommissions = (filter: StorePayoffFilter) =>
  storeRequest<ApiRows<StoreCommission>>({ url: '/store/order/payoffLog/commission/list', params: filter })

export const applyStorePayoff = (payoff: StorePayoff) =>
  storeRequest<ApiResponse>({ url: '/store/order/payoffLog/payoffCommission', method: 'POST', data: payoff })

export const listStoreCommissionApplications = (filter: StorePayoffFilter) =>
  storeRequest<ApiRows<StoreCommissionApplication>>({
    url: '/store/order/payoffLog/commissionApply/list',
    params: filter,
  })

export const getStoreCommissionApplication = (application: { id: Id }) =>
  storeRequest<ApiResponse<StoreCommissionApplication>>({
    url: '/store/order/payoffLog/commissionApply/info',
    params: application,
  })

// Commissions from product agency.

export const listStoreDealerCommissions = (filter: StorePayoffFilter) =>
  storeRequest<ApiRows<StoreCommission>>({ url: '/store/order/payoffLogDetail/commission/list', params: filter })

export const applyStoreDealerPayoff = (payoff: StorePayoff) =>
  storeRequest<ApiResponse>({ url: '/store/order/payoffLogDetail/payoffCommission', method: 'POST', data: payoff })

export const listStoreDealerCommissionApplications = (filter: StorePayoffFilter) =>
  storeRequest<ApiRows<StoreCommissionApplication>>({
    url: '/store/order/payoffLogDetail/commissionApply/list',
    params: filter,
  })

export const getStoreDealerCommissionApplication = (application: { id: Id }) =>
  storeRequest<ApiResponse<StoreCommissionApplication>>({
    url: '/store/order/payoffLogDetail/commissionApply/info',
    params: application,
  })
