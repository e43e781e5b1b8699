/** When a life-services shop is open, and when its services can be booked. */
import { lifeStoreRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { Amount, Flag } from './values'

/** An employee's hours off. */
export interface EmployeeLeave {
  id?: Id
  userId: Id
  employeeId: Id
  date: string
  offStart: string
  offEnd: string
}

/** Times are "09:00:00". */
export interface BusinessTimeSlot {
  startTime: string
  endTime: string
  /** In templates: how many bookings it takes. */
  num?: Amount
  /** In schedules: the person's appointments and leave. */
  osaNum?: number
  schedulingList?: EmployeeLeave[]
}

export interface BusinessTimeRule {
  id: Id | null
  storeId?: Id
  appointmentId?: Id | null
  /** 1 Monday to 7 Sunday. */
  week: number
  /** 1 the whole day. */
  allDay: Flag
  /** The slots as JSON text. The server reads the list. */
  appointmentTime: string
  appointmentTimeDTOList: BusinessTimeSlot[]
}

/** The server's address does have two slashes. */
export const getLifeStoreBusinessTime = () =>
  lifeStoreRequest<ApiResponse<BusinessTimeRule[]>>({ url: '/city-store//business/businessTime' })

/** The whole week: a day that is missing is free. */
export const saveLifeStoreBusinessTime = (rules: BusinessTimeRule[]) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/business/addOrUpdateBusinessTimeRules', method: 'POST', data: rules })

export interface AppointmentTemplate {
  /** Null in a new template. */
  id: Id | null
  storeId: Id
  name: string | null
  /** 1 deletes it. */
  isDel?: 0 | 1
  storeAppointmentRulesList: BusinessTimeRule[]
}

export const listLifeStoreAppointmentTemplates = () =>
  lifeStoreRequest<ApiRows<AppointmentTemplate>>({ url: '/city-store/storeAppointment/list' })

export const saveLifeStoreAppointmentTemplate = (template: AppointmentTemplate) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/storeAppointment/addOrUpdate', method: 'POST', data: template })
