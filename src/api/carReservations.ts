/** Appointments to view a used car: booking, the dealer's answer, reviews and complaints. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { CarSummary } from './cars'
import { path, type Code, type Flag, type Paging } from './values'

export interface CarViewingSlot {
  /** "09:00" */
  start: string
  end: string
}

/** A day and its viewing times. The list starts today. */
export interface CarViewingDay {
  /** "05-01(周五)" */
  dateStr: string
  /** The value that a booking sends as `date`: "05-01". */
  localDate: string
  data?: CarViewingSlot[] | null
}

export const listUsedCarViewingSlots = (store: { businessId: Id }) =>
  request<ApiResponse<CarViewingDay[]>>({ url: '/car/getOsa', method: 'POST', data: store })

/** 0 new, 1 accepted, 2 done, 3 cancelled by the buyer, 4 refused by the dealer, 5 reviewed. */
export type CarReservationStatus = 0 | 1 | 2 | 3 | 4 | 5

export interface CarReservation {
  id: Id
  /** The car. */
  prodId: Id
  /** The store. */
  sellerId: Id
  /** "05-01" for buyers, "2026-05-01" for dealers. */
  date: string
  /** "09:00-10:00" */
  timeRange: string
  /** The buyer's phone number. */
  phone: string
  status: Code<CarReservationStatus>
  refuse?: string
  /** Picture URLs, separated by commas. */
  refusePic?: string
  businessUserId?: Id | null
  userId: Id
  address: string
  businessName: string
  comment?: string
  reply?: string
  carProduct: CarSummary
}

/** A reservation as the dealer and the staff see it. */
export interface CarStoreReservation extends CarReservation {
  qmCarUser: { userName: string; pic: string; phone: string }
  /** The employee who receives the buyer, once assigned. */
  qmBusinessUser?: { userName: string; phone: string } | null
}

/** Finds a reservation by `id`, or the user's latest one for a car by `prodId`. `data` is absent if there is none. */
export const getMyUsedCarReservation = (key: { id: Id } | { prodId: Id }) =>
  request<ApiResponse<CarReservation | null | undefined>>({ url: '/car/osa/get', method: 'POST', data: key })

export interface CarBooking {
  date: string
  timeRange: string
  phone: string
  sellerId: Id
  prodId: Id
}

export const addUsedCarReservation = (booking: CarBooking) => request<ApiResponse>({ url: '/car/osa/add', method: 'POST', data: booking })

export const updateUsedCarReservation = (change: { id: Id; date: string; timeRange: string }) =>
  request<ApiResponse>({ url: '/car/osa/update', method: 'POST', data: change })

export const cancelUsedCarReservation = (reservation: { id: Id }) =>
  request<ApiResponse>({ url: '/car/osa/cancel', method: 'POST', data: reservation })

export const listUsedCarReservations = (query: Paging & { status: CarReservationStatus | '' }) =>
  request<ApiResponse<CarReservation[]>>({ url: '/car/osa/list', method: 'POST', data: query })

export interface CarStoreReservationQuery extends Paging {
  status: CarReservationStatus | ''
  keyword: string
  /** "2026-05-01", or empty for all days. */
  date: string
}

/** The reservations of the user's own store, or of the store that employs them. */
export const listUsedCarStoreReservations = (query: CarStoreReservationQuery) =>
  request<ApiResponse<CarStoreReservation[]>>({ url: '/car/osa/list/byBusiness', method: 'POST', data: query })

/** The days of a month that have reservations: "2026-05-01". The endpoint is spelled `osaByMoth`. */
export const listUsedCarStoreBookedDates = (month: { sellerId: Id; year: number; month: number }) =>
  request<ApiResponse<string[]>>({ url: '/car/osa/business/osaByMoth', method: 'POST', data: month })

export const getUsedCarStoreReservation = (id: Id) =>
  request<ApiResponse<CarStoreReservation>>({ url: path`/car/osa/business/get/osa/${id}` })

/** `businessUserId` is the employee's `id`, not their `userId`. */
export const acceptUsedCarReservation = (answer: { id: Id; businessUserId: Id }) =>
  request<ApiResponse>({ url: '/car/osa/accept', method: 'POST', data: answer })

export const refuseUsedCarReservation = (answer: { id: Id; refuse: string; refusePic: string }) =>
  request<ApiResponse>({ url: '/car/osa/isAccept', method: 'POST', data: answer })

/** `id` is the reservation's, `score` 1 to 5. */
export const addUsedCarComment = (review: { id: Id; score: number; comment: string; anonymous: 0 | 1 }) =>
  request<ApiResponse>({ url: '/car/osa/comm', method: 'POST', data: review })

/** `id` is the reservation's. */
export const replyUsedCarComment = (answer: { id: Id; reply: string }) =>
  request<ApiResponse>({ url: '/car/osa/business/reply', method: 'POST', data: answer })

export interface CarComment {
  id: Id
  avatar: string
  nickName: string
  date: string
  comment: string
  reply?: string
}

export const listUsedCarComments = (query: { prodId: Id } & Partial<Paging>) =>
  request<ApiRows<CarComment>>({ url: '/car/osa/comm/list', method: 'POST', data: query })

/** A review that the user has written. */
export interface MyCarComment {
  id: Id
  date: string
  anonymous: Flag
  comment: string
  reply?: string
  carProduct: CarSummary
}

export const listUsedCarUserComments = (query: Paging & { status: '' }) =>
  request<ApiRows<MyCarComment>>({ url: '/car/osa/comm/user/list', method: 'POST', data: query })

/** `pic` holds 1 to 9 picture URLs, separated by commas; `osaId` is the reservation. */
export interface CarComplaintForm {
  phone: string
  info: string
  pic: string
  prodId: number
  osaId: number
}

export interface CarComplaint extends CarComplaintForm {
  id: Id
  createTime: string
  /** 1 being handled, 2 handled. */
  status: Code<1 | 2>
  feedback?: string
  feedbackTime?: string
}

export const addUsedCarComplaint = (complaint: CarComplaintForm) =>
  request<ApiResponse>({ url: '/car/osa/complaint/add', method: 'POST', data: complaint })

export const listUsedCarComplaints = (query: Paging & { status: 1 | 2 | '' }) =>
  request<ApiRows<CarComplaint>>({ url: '/car/osa/complaint/list', method: 'POST', data: query })

export const delUsedCarComplaint = (id: Id) => request<ApiResponse>({ url: path`/car/osa/complaint/${id}`, method: 'DELETE' })
