/** For the staff of a life-services shop: invitations, appointments and service reports. */
import { staffRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { bearer, getToken } from '@/core/tokens'
import type { Person } from './lifeStoreOrders'
import type { EmployeeAppointment } from './lifeStoreStaff'
import { path, type Code, type Paging } from './values'

/** Invited users have no staff token yet, so these requests carry the user's own token. */
const asUser = () => ({ headers: { isToken: false }, header: bearer(getToken()) })

export interface StaffInvitation {
  storeId: Id
  /** 1 open, 2 accepted, 5 refused. */
  status: Code<1 | 2 | 5>
  qmBusiness: { id: Id; businessName: string; businessPic: string }
}

export const listStaffInvitations = () =>
  staffRequest<ApiRows<StaffInvitation>>({ url: '/city-store/cityEmployee/inviteList', ...asUser() })

/** `status`: 2 accepts, 5 refuses. */
export const answerStaffInvitation = (answer: { storeId: Id; status: 2 | 5 }) =>
  staffRequest<ApiResponse>({ url: '/city-store/cityEmployee/invited', data: answer, ...asUser() })

export interface StaffLogin {
  access_token: string
  userIndex: Person
  qmBusiness: StaffInvitation['qmBusiness']
}

/** Only for users who have accepted an invitation. `token` is the user's own token. */
export const loginLifeServicesStaff = (login: { token: string }) =>
  staffRequest<ApiResponse<StaffLogin>>({ url: '/city-store/cityEmployee/login', method: 'POST', data: login, ...asUser() })

const list = (name: string) => (filter: Paging & { keyword?: string }) =>
  staffRequest<ApiRows<EmployeeAppointment>>({ url: path`/city-store/cityEmployee/${name}`, data: filter })

export const listStaffReservations = list('employeeOsaList')
export const listStaffInProgressOrders = list('employeeInProgressList')
export const listStaffFinishedOrders = list('employeeFinishedList')
export const listStaffAbnormalOrders = list('employeeAbnormalList')

/** The days of a month ("2026-05") with appointments. */
export const listStaffBookedDates = (month: { date: string }) =>
  staffRequest<ApiResponse<string[]>>({ url: '/city-store/cityEmployee/employeeCalendarOsaList', data: month })

export const listStaffDayReservations = (day: { date: string; keyword?: string }) =>
  staffRequest<ApiResponse<EmployeeAppointment[]>>({ url: '/city-store/cityEmployee/employeeCalendarOsaDayList', data: day })

export const verifyStaffVoucherCode = (voucher: { code: string }) =>
  staffRequest<ApiResponse>({ url: '/city-store/cityEmployee/employeeOsaCode', method: 'POST', data: voucher })

/** `id` is the assignment's id. `servicePic` holds picture URLs, separated by commas. */
export interface ServiceEvidence {
  id: Id
  serviceEvidence: string
  servicePic: string
}

const report = (name: string) => (evidence: ServiceEvidence) =>
  staffRequest<ApiResponse>({ url: path`/city-store/cityEmployee/${name}`, method: 'POST', data: evidence })

export const startStaffService = report('startService')
export const endStaffService = report('endService')
export const reportStaffServiceAbnormal = report('abnormal')

/** The names are misleading: `finishSum` counts upcoming appointments, `osaSum` completed services. */
export const getStaffHomeFigures = () =>
  staffRequest<ApiResponse<{ finishSum: number; osaSum: number }>>({ url: '/city-store/cityEmployee/pageHome' })
