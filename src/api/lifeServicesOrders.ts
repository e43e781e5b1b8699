/** A customer's life-services orders: tickets, appointments, refunds and after-sales. */
import { request, type ApiResponse, type ApiRows, type Id, type RequestOptions } from '@/core/request'
import type { RefundReason, ServeStatus } from './afterSales'
import type { ServiceType } from './lifeServices'
import type { LocalOrder, LocalOrderFilter, LocalServeOrder } from './localOrders'
import type { NewGoodsReview } from './localShops'
import type { SearchKeyword } from './search'
import { path, type Amount, type Code, type Flag } from './values'

/** One purchased unit of a service. */
export interface ServiceTicket {
  id: Id
  prodId: Id
  prodName: string
  prodPic?: string
  prodPrice?: Amount
  /** The code that the customer shows at the shop or to the staff. */
  code: string
  /**
   * 1 booked, 2 appointment cancelled by the customer, 3 not used yet, 4 complete, 5 redeemed ("核销"), 6 staff assigned, 7
   * cancelled by the shop, 8 refund failed, 9 reported as abnormal.
   */
  status: Code<1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9>
  isServe: Flag
  serveStatus?: ServeStatus
  serviceType: ServiceType
  /** The appointment: "2026-05-01", "09:00" and "10:30". Without an appointment, `endTime` is the ticket's expiry. */
  date?: string
  startTime?: string
  endTime?: string
  /** Expiry of an unused ticket, whatever happened to its appointment. */
  validUntil?: string
  address?: string
  userName?: string
  userPhone?: string
  actualPay?: Amount
  /** 1 while after-sales can be requested. */
  canServe?: Flag
  createTime?: string
}

/** An after-sales request for a ticket. A ticket's latest request comes first. */
export interface TicketServeOrder extends LocalServeOrder {
  orderOsaId: Id
  supplement?: string
  /** Picture URLs from the shop, separated by commas. */
  reasonPic?: string
}

export interface CityOrder extends LocalOrder {
  qmOrderOsa: ServiceTicket[]
  qmServeOrderList?: TicketServeOrder[]
}

export const listCityOrders = (filter: LocalOrderFilter, options?: RequestOptions) =>
  request<ApiRows<CityOrder>>({ url: '/city/order/list', method: 'POST', data: filter, ...options })

export const listCityOrderSearchHistory = () => request<ApiResponse<SearchKeyword[]>>({ url: '/city/order/search/history', method: 'POST' })

export const getCityOrderDetail = (id: Id) => request<ApiResponse<CityOrder>>({ url: path`/city/order/get/${id}` })

export const getCityOrderByNumber = (orderNumber: string) =>
  request<ApiResponse<Pick<CityOrder, 'id'>>>({ url: path`/city/order/getId/${orderNumber}` })

/** `qrCode` is a Base64-encoded PNG. */
export const getCityOrderQrcode = (ticket: { userId: Id; orderNumber: string; code: string }, options?: RequestOptions) =>
  request<ApiResponse<{ qrCode: string }>>({ url: '/city/order/qrcode', method: 'POST', data: ticket, ...options })

/** Puts the services of an order back into the basket. */
export const reorderCityOrder = (order: { orderId: Id }) =>
  request<ApiResponse>({ url: '/city/basket/order/again', method: 'POST', data: order })

/** Only for orders that are not paid yet. */
export const cancelCityOrder = (order: { orderId: Id }) => request<ApiResponse>({ url: '/city/order/cancel', method: 'POST', data: order })

/** `osaId` is the ticket's id. */
export const confirmCityServiceDone = (ticket: { osaId: Id }) =>
  request<ApiResponse>({ url: '/city/order/confirm', method: 'POST', data: ticket })

// Appointments.

export interface Appointment {
  /** The ticket's id. */
  id: Id
  date: string
  /** The time slot's id. */
  osaId: Id
  /**
   * `address` is the region and `info` of an address-book entry, without a space between them, or the ticket's current address.
   */
  osaUserObj: { userName: string; address: string; phone: string; distance?: Amount }
  businessId: Id
}

export const addCityAppointment = (appointment: Appointment) =>
  request<ApiResponse>({ url: '/city/order/osa/add', method: 'POST', data: appointment })

/** Changes the appointment of a booked ticket. */
export const updateCityAppointment = (appointment: Appointment) =>
  request<ApiResponse>({ url: '/city/order/osa/update', method: 'POST', data: appointment })

/** `orderOsaId` is the ticket's id. */
export const cancelCityAppointment = (ticket: { orderOsaId: Id }) =>
  request<ApiResponse>({ url: '/city/order/osa/cancel', method: 'POST', data: ticket })

/** A shop where an order's tickets can be used. */
export interface CityAvailableShop {
  id: Id
  businessName: string
  businessPic: string
  areaName: string
  street: string
  address: string
  dis: string
  phone: string
  score: number
}

export const listCityAvailableShops = (filter: { orderId: Id; businessName?: string; cityName?: string }) =>
  request<ApiResponse<CityAvailableShop[]>>({ url: '/city/business/available', method: 'POST', data: filter })

export const geocodeCityAddress = (region: { address: string }) =>
  request<ApiResponse<{ lon: number; lat: number }>>({ url: '/city/order/getLon', method: 'POST', data: region })

// Refunds of unused tickets, and after-sales of used ones.

export const getCityRefundReasons = () =>
  request<ApiResponse<{ refundReason: RefundReason[] }>>({ url: '/city/order/serveOrder/return/config' })

export const getCityServeReasons = () =>
  request<ApiResponse<{ serveReason: RefundReason[] }>>({ url: '/city/order/serveOrder/return/serve/config' })

export interface TicketRefund {
  orderId: Id
  /** The tickets' ids. */
  orderOsaIds: Id[]
  applyReasonId: Id
  applyReason: string
}

export const applyCityRefund = (refund: TicketRefund) => request<ApiResponse>({ url: '/city/order/refund', method: 'POST', data: refund })

/** `supplementPic` holds picture URLs, separated by commas. */
export const applyCityServeOrder = (application: TicketRefund & { supplement: string; supplementPic: string }) =>
  request<ApiResponse>({ url: '/city/order/serveOrder', method: 'POST', data: application })

export const delCityServeOrder = (id: Id) => request<ApiResponse>({ url: path`/city/order/serveOrder/${id}`, method: 'DELETE' })

/** Asks the platform to review the shop's refusal. */
export const applyCityServeInterfere = (id: Id) =>
  request<ApiResponse>({ url: path`/city/order/serveOrder/interfere/${id}`, method: 'POST' })

/** Fields with pictures hold their URLs, separated by commas. */
export interface CityReview {
  business: {
    isAnonymous: 0 | 1
    /** The order's id. */
    orderItemId: Id
    pics: string
    content: string
    score: number
  }
  list: NewGoodsReview[]
}

export const addCityComment = (review: CityReview) => request<ApiResponse>({ url: '/city/product/comm/add', method: 'POST', data: review })
