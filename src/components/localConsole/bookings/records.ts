/**
 * Reads the fields that the records of merchants and staff hold as JSON text. Malformed text only leaves its own fields empty.
 */
import type { EmployeeAppointment } from '@/api/lifeStoreStaff'
import type { Amount } from '@/api/values'
import { readJsonText } from '@/core/jsonText'

/** The customer whom the staff visit. */
export interface VisitContact {
  userName: string
  phone: string
  address: string
  distance?: Amount
}

const readFields = (text: string | undefined) => Object(readJsonText<unknown>(text)) as Partial<Record<string, unknown>>
const toText = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

export function readContact(text: string | undefined): VisitContact {
  const { userName, phone, address, distance } = readFields(text)
  return { userName: toText(userName), phone: toText(phone), address: toText(address), distance: toText(distance) || undefined }
}

export function readGoods(text: string | undefined) {
  const { prodName, employeeNum } = readFields(text)
  return { prodName: toText(prodName), staffNeeded: Number(employeeNum ?? 1) || 0 }
}

/** "2026-05-01 09:00:00" and "2026-05-01" are the same day. */
export const dayOf = (date: string | undefined) => (date ?? '').split(' ')[0]!

/** "09:00:00" → "09:00" */
export const toClockTime = (time: string | undefined) => (time ?? '').slice(0, 5)

export type EmployeeVisit = ReturnType<typeof readAppointment>

export const readAppointment = ({ id, date, startHour, endHour, order, orderOsa, childOrder }: EmployeeAppointment) => ({
  id,
  day: dayOf(date),
  start: toClockTime(startHour),
  end: toClockTime(endHour),
  remark: order?.remark ?? '',
  customer: order?.userIndex,
  contact: readContact(orderOsa?.osaUser),
  prodName: readGoods(childOrder?.goodsInfo).prodName,
})
