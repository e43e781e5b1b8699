/** The staff of a life-services shop: invitations, assignments and leave. */
import { lifeStoreRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { Person, ServiceReports, StoreChildOrder, StoreTicket } from './lifeStoreOrders'
import type { BusinessTimeRule, EmployeeLeave } from './lifeStoreTimes'
import type { Code, Paging } from './values'

export interface LifeStoreEmployee {
  /** Id of the employment. */
  id: Id
  userId: Id
  userIndex: Person
}

/** A certified person whom the shop can invite. */
export interface CertifiedProvider {
  id: Id
  avatar: string
  nickName: string
  userName: string
  /** Absent, 0 or 3 not invited, 1 invited, 2 employed, 4 employed by another shop, 5 has declined. */
  status?: Code<0 | 1 | 2 | 3 | 4 | 5> | null
  userIndex: Person
}

export const listLifeStoreEmployees = (filter: Paging & { name: string }) =>
  lifeStoreRequest<ApiRows<LifeStoreEmployee>>({ url: '/city-store/business/storeEmployeeList', data: filter })

export const listLifeStoreServiceCertifications = (filter: Paging & { name: string }) =>
  lifeStoreRequest<ApiResponse & { list: CertifiedProvider[]; total: number }>({
    url: '/city-store/business/serviceCertificationsList',
    data: filter,
  })

export const addLifeStoreEmployee = (provider: { userId: Id; providerId: Id }) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/business/addEmployee', method: 'POST', data: provider })

/** An employee's assignment to an appointment. */
export interface EmployeeAppointment extends ServiceReports {
  id: Id
  employeeId: Id
  orderId: Id
  orderOsaId: Id
  childOrderId: Id
  date: string
  /** "09:00:00" */
  startHour: string
  endHour: string
  order: { id: Id; createTime: string; orderNumber: string; remark: string; userIndex: Person }
  orderOsa: StoreTicket
  childOrder: StoreChildOrder
}

export const listLifeStoreAvailableEmployees = (time: { name: string; date: string; starHour: string; endHour: string }) =>
  lifeStoreRequest<ApiRows<LifeStoreEmployee>>({ url: '/city-store/employee/availableEmployeeList', data: time })

export interface StaffAssignment {
  /** Id of an assignment to pass on to another employee; absent for a new one. */
  id?: Id
  employeeId: Id
  orderId: Id
  orderOsaId: Id
  childOrderId: Id
  userId: Id
  date: string
  starHour: string
  endHour: string
}

/** Assigns all the employees that an appointment needs in one request. */
export const assignLifeStoreEmployees = (staff: StaffAssignment[]) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/employee/assignment', method: 'POST', data: staff })

/** The days of a month ("2026-05") on which the employee has appointments. */
export const listLifeStoreEmployeeBookedDates = (month: { date: string; userId: Id }) =>
  lifeStoreRequest<ApiResponse<string[]>>({ url: '/city-store/employee/calendarOsaList', data: month })

export const listLifeStoreEmployeeDayReservations = (day: { date: string; userId: Id }) =>
  lifeStoreRequest<ApiResponse<EmployeeAppointment[]>>({ url: '/city-store/employee/calendarOsaDayList', data: day })

export interface EmployeeSchedule {
  /**
   * The shop's opening hours on that day, with the employee's appointments and leave in each slot. Null if the shop is closed.
   */
  qmBusinessTimeRules: BusinessTimeRule | null
  mySchedulingList: EmployeeLeave[]
  employeeAppointmentList: EmployeeAppointment[]
}

export const listLifeStoreSchedulingRules = (day: { userId: Id; employeeId: Id; date: string; week: number }) =>
  lifeStoreRequest<ApiResponse<EmployeeSchedule>>({ url: '/city-store/employee/schedulingList', method: 'POST', data: day })

export const setLifeStoreEmployeeLeave = (leave: EmployeeLeave) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/employee/scheduling', method: 'POST', data: leave })

export const cancelLifeStoreEmployeeLeave = (leaves: EmployeeLeave[]) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/employee/cancelScheduling', method: 'POST', data: leaves })
