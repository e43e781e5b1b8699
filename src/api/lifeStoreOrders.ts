/** Orders and earnings of a life-services shop, for its console. */
import { lifeStoreRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { ServiceTicket } from './lifeServicesOrders'
import { path, type Amount, type Code, type Paging } from './values'

/** A user as shops and staff see them. */
export interface Person {
  id: Id
  userName: string
  nickName: string
  avatar: string
  phonenumber?: string
}

/** `content` is the JSON text of an array of `{ title, description }`. */
export interface OrderedService {
  prodId: Id
  prodName: string
  price: Amount
  onlineReservation: string
  availableUseTime: string
  validDay: number
  content: string
}

/** What a ticket was bought for. There is one per ticket, but before payment only one per order line. */
export interface StoreChildOrder {
  id: Id
  serviceType: Code<1 | 2>
  /** JSON text of `prodName`, `employeeNum` and others. */
  goodsInfo: string
  /** The assigned employees. */
  userIndexList: Person[]
  qmProd: OrderedService
}

/** An employee's reports on the service. The `…Pic` fields hold picture URLs, separated by commas. */
export interface ServiceReports {
  startServiceTime?: string
  startServiceEvidence?: string
  startServicePic?: string
  endServiceTime?: string
  endServiceEvidence?: string
  endServicePic?: string
  abnormalTime?: string
  abnormalEvidence?: string
  abnormalPic?: string
}

export interface StoreTicket {
  id: Id
  childOrderId: Id
  code: string
  status: ServiceTicket['status']
  /** The appointment: "2026-05-01 09:00:00". */
  date?: string
  /** "09:00" */
  onSiteAppointment?: { start: string; end: string }
  /** JSON text of `userName`, `phone`, `address` and `distance`. */
  osaUser?: string
  employeeAppointmentList: ServiceReports[]
  /** 0 pending, 1 decided for the shop, 2 for the customer. */
  qmArbitration?: { status: Code<0 | 1 | 2> }
}

export interface StoreOrder {
  id: Id
  createTime: string
  orderNumber: string
  payStatus: Code<1 | 2 | 3 | 4 | 5>
  remark: string
  qmOrderInfo: { consignee: string; phone: string }
  userIndex: Person
  childOrderList: StoreChildOrder[]
  /** Tickets that match the requested list come first. */
  qmOrderOsaList: StoreTicket[]
  /** 2 waiting for the shop's decision on a refund, 3 refunded, 4 refused; absent if no refund was requested. */
  serveStatus?: Code<1 | 2 | 3 | 4>
  /** When the order was refunded in full, and the amount. */
  refundTime?: string
  refundPrice?: Amount
}

/** An application for a refund. The `…Pic` fields hold picture URLs, separated by commas. */
export interface StoreRefund {
  id: Id
  createTime: string
  serveStatus: Code<1 | 2 | 3 | 4>
  price: Amount
  supplement: string
  supplementPic: string
  rejectReason: string
  reasonPic: string
  userIndex: Person
  qmChildOrder: StoreChildOrder
  qmOrderOsa: StoreTicket
  qmOrder: { id: Id; orderNumber: string }
}

/** `date` returns only orders with an appointment on that day. */
export interface StoreOrderFilter extends Paging {
  keyword?: string
  date?: string
}

const list = (name: string) => (filter: StoreOrderFilter) =>
  lifeStoreRequest<ApiRows<StoreOrder>>({ url: path`/city-store/order/${name}`, data: filter })

/** New orders, and orders that still need staff. */
export const listLifeStoreOrders = list('list')
export const listLifeStoreReservations = list('osaList')
export const listLifeStoreInProgressOrders = list('inProgressList')
export const listLifeStoreFinishedOrders = list('finishedList')
export const listLifeStoreAbnormalOrders = list('abnormalList')

export const listLifeStoreServeOrders = (filter: StoreOrderFilter) =>
  lifeStoreRequest<ApiRows<StoreRefund>>({ url: '/city-store/serveOrder/list', data: filter })

/** `serveOrderId` is the id of an application, or of an order to decide on all of its applications. */
export interface RefundDecision {
  serveOrderId: Id
  reason: string
  /** Picture URLs, separated by commas. */
  pic: string
}

export const refuseLifeStoreRefund = (decision: RefundDecision) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/serveOrder/refuseRefund', method: 'POST', data: decision })

export const agreeLifeStoreRefund = (decision: RefundDecision) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/serveOrder/agreeRefund', method: 'POST', data: decision })

/** Cancels a ticket's appointment and refunds the ticket. */
export const cancelLifeStoreOrder = (ticket: { code: string }) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/order/cancelOrder', data: ticket })

export const applyLifeStoreArbitration = (ticket: { orderOsaId: Id }) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/order/applyArbitration', data: ticket })

export const verifyLifeStoreVoucherCode = (voucher: { code: string }) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/order/osaCode', method: 'POST', data: voucher })

/** The days of a month ("2026-05") with appointments. */
export const listLifeStoreBookedDates = (month: { date: string }) =>
  lifeStoreRequest<ApiResponse<string[]>>({ url: '/city-store/order/calendarOsaList', data: month })

export interface StoreReservation extends StoreTicket {
  qmChildOrder: StoreChildOrder
}

export const listLifeStoreDayReservations = (day: { date: string }) =>
  lifeStoreRequest<ApiResponse<StoreReservation[]>>({ url: '/city-store/order/calendarOsaDayList', data: day })

// The shop's earnings.

/** Yesterday's figures, except for `allPrice`, which is the total of all sales so far. */
export interface YesterdayFigures {
  /** Value of the tickets redeemed yesterday, and of the orders paid yesterday. */
  price: Amount
  allPayPrice: Amount
  sum: number
  allSum: number
  allPrice: Amount
}

export const getLifeStoreYesterdayFigures = () =>
  lifeStoreRequest<ApiResponse<YesterdayFigures>>({ url: '/city-store/order/yesterdayOrder' })

/** An order with its tickets, redeemed ("written off") or not. Here, status 7 means that a ticket was refunded. */
export interface RedemptionOrder {
  id: Id
  orderNumber: string
  totalPrice: Amount
  childOrderList: StoreChildOrder[]
  qmOrderOsaList: StoreTicket[]
}

/** `type`: 0 all, 1 not redeemed yet, 2 redeemed, 3 refunded. */
export const listLifeStoreWriteOffs = (filter: Paging & { type: Code<0 | 1 | 2 | 3> }) =>
  lifeStoreRequest<ApiRows<RedemptionOrder>>({ url: '/city-store/order/writeOff', data: filter })

export interface StoreSale {
  id: Id
  orderNumber: string
  updateTime: string
  income: Amount
}

/** The sales of a month: "2026-05". */
export const listLifeStoreSales = (filter: Paging & { status: string; date: string }) =>
  lifeStoreRequest<ApiRows<StoreSale>>({ url: '/city-store/order/saleList', data: filter })

/** Total income so far, followed by the month's figures: received, outstanding and refunded. */
export interface StoreSaleStatistics {
  allIncome: Amount
  income: Amount
  waitIncome: Amount
  loseIncome: Amount
}

export const getLifeStoreSaleStatistics = (month: { date: string }) =>
  lifeStoreRequest<ApiResponse<StoreSaleStatistics>>({ url: '/city-store/order/saleStatistics', data: month })

export interface StoreSaleInfo {
  income: Amount
  orderNumber: string
  orderTime: string
  childOrderList: StoreChildOrder[]
  qmOrderOsaList: StoreTicket[]
}

export const getLifeStoreSaleInfo = (sale: { orderId: Id }) =>
  lifeStoreRequest<ApiResponse<StoreSaleInfo>>({ url: '/city-store/order/saleInfo', data: sale })
