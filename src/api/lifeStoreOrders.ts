/** The order desk of a life-services shop, and what it earns. */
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

/** `content` is the JSON text of rows, each with a `title` and a `description`. */
export interface OrderedService {
  prodId: Id
  prodName: string
  price: Amount
  onlineReservation: string
  availableUseTime: string
  validDay: number
  content: string
}

/** What a ticket is for; there is one for each. Before the payment there is one for each line. */
export interface StoreChildOrder {
  id: Id
  serviceType: Code<1 | 2>
  /** JSON text of `prodName`, `employeeNum` and others. */
  goodsInfo: string
  /** The staff who were assigned. */
  userIndexList: Person[]
  qmProd: OrderedService
}

/** What an employee has reported; pictures are addresses joined with ",". */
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
  /** 0 waiting, 1 the shop is right, 2 the customer is. */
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
  /** The tickets that the list is about come first. */
  qmOrderOsaList: StoreTicket[]
  /** 2 a refund waits for the shop, 3 refunded, 4 refused; absent without one. */
  serveStatus?: Code<1 | 2 | 3 | 4>
  /** When everything has gone back to the customer, and how much. */
  refundTime?: string
  refundPrice?: Amount
}

/** An application for a refund. Pictures are addresses joined with ",". */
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

/** With a `date` the orders with an appointment on that day. */
export interface StoreOrderFilter extends Paging {
  keyword?: string
  date?: string
}

const list = (name: string) => (filter: StoreOrderFilter) =>
  lifeStoreRequest<ApiRows<StoreOrder>>({ url: path`/city-store/order/${name}`, data: filter })

/** What is new or waits for staff. */
export const listLifeStoreOrders = list('list')
export const listLifeStoreReservations = list('osaList')
export const listLifeStoreInProgressOrders = list('inProgressList')
export const listLifeStoreFinishedOrders = list('finishedList')
export const listLifeStoreAbnormalOrders = list('abnormalList')

export const listLifeStoreServeOrders = (filter: StoreOrderFilter) =>
  lifeStoreRequest<ApiRows<StoreRefund>>({ url: '/city-store/serveOrder/list', data: filter })

/** `serveOrderId` is the application, or an order whose applications are all meant. */
export interface RefundDecision {
  serveOrderId: Id
  reason: string
  /** Addresses joined with ",". */
  pic: string
}

export const refuseLifeStoreRefund = (decision: RefundDecision) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/serveOrder/refuseRefund', method: 'POST', data: decision })

export const agreeLifeStoreRefund = (decision: RefundDecision) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/serveOrder/agreeRefund', method: 'POST', data: decision })

/** Cancels the appointment of a ticket and gives its money back. */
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

// What the shop earns.

/** Yesterday's figures, but for `allPrice`, which counts every sale. */
export interface YesterdayFigures {
  /** Written off, and sold. */
  price: Amount
  allPayPrice: Amount
  sum: number
  allSum: number
  allPrice: Amount
}

export const getLifeStoreYesterdayFigures = () =>
  lifeStoreRequest<ApiResponse<YesterdayFigures>>({ url: '/city-store/order/yesterdayOrder' })

/** In these lists a refunded ticket has the status 7. */
export interface StoreWriteOff {
  id: Id
  orderNumber: string
  totalPrice: Amount
  childOrderList: StoreChildOrder[]
  qmOrderOsaList: StoreTicket[]
}

/** `type`: 0 all, 1 to be written off, 2 written off, 3 refunded. */
export const listLifeStoreWriteOffs = (filter: Paging & { type: Code<0 | 1 | 2 | 3> }) =>
  lifeStoreRequest<ApiRows<StoreWriteOff>>({ url: '/city-store/order/writeOff', data: filter })

export interface StoreSale {
  id: Id
  orderNumber: string
  updateTime: string
  income: Amount
}

/** The sales of a month: "2026-05". */
export const listLifeStoreSales = (filter: Paging & { status: string; date: string }) =>
  lifeStoreRequest<ApiRows<StoreSale>>({ url: '/city-store/order/saleList', data: filter })

/** Received ever; then received, still to come and refunded from the month's sales. */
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
