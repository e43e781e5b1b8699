/** Opening hours of a life-services shop, and the times at which its services can be booked. */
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

/** Times are formatted as "09:00:00". */
export interface BusinessTimeSlot {
  startTime: string
  endTime: string
  /** Only in templates: the number of bookings that the slot takes. */
  num?: Amount
  /** Only in schedules: the number of the employee's appointments, and their leave. */
  osaNum?: number
  schedulingList?: EmployeeLeave[]
}

export interface BusinessTimeRule {
  id: Id | null
  storeId?: Id
  appointmentId?: Id | null
  /** 1 Monday to 7 Sunday. */
  week: number
  /** 1 for the whole day. */
  allDay: Flag
  /** The slots as JSON text and as an array. The server only reads the array. */
  appointmentTime: string
  appointmentTimeDTOList: BusinessTimeSlot[]
}

/** The double slash is part of the server's path. */
export const getLifeStoreBusinessTime = () =>
  lifeStoreRequest<ApiResponse<BusinessTimeRule[]>>({ url: '/city-store//business/businessTime' })

/** Saves the whole week. The shop is closed on days without a rule. */
export const saveLifeStoreBusinessTime = (rules: BusinessTimeRule[]) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/business/addOrUpdateBusinessTimeRules', method: 'POST', data: rules })

export interface AppointmentTemplate {
  /** Null for a new template. */
  id: Id | null
  storeId: Id
  name: string | null
  /** 1 deletes the template. */
  isDel?: 0 | 1
  storeAppointmentRulesList: BusinessTimeRule[]
}

export const listLifeStoreAppointmentTemplates = () =>
  lifeStoreRequest<ApiRows<AppointmentTemplate>>({ url: '/city-store/storeAppointment/list' })

export const saveLifeStoreAppointmentTemplate = (template: AppointmentTemplate) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/storeAppointment/addOrUpdate', method: 'POST', data: template })
