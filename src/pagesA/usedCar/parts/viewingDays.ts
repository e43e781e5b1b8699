/** Days and time slots at which a car can be viewed. */
import { toChinaTime } from '@/core/dates'
import type { CarViewingDay, CarViewingSlot } from '@/api/carReservations'

export interface ViewingDay {
  localDate: string
  /** "05-01" */
  dateText: string
  weekday: string
  slots: CarViewingSlot[]
}

export const prepareViewingDays = (days: CarViewingDay[]): ViewingDay[] =>
  days.map(({ dateStr = '', localDate, data }) => {
    const [dateText = '', rest = ''] = dateStr.split('(')
    return { localDate, dateText, weekday: rest.slice(0, -1), slots: data ?? [] }
  })

/** The current minute counts as past, an invalid time never does. */
export function isPastTimeOfDay(start: string, now = new Date()): boolean {
  return /^([01]?\d|2[0-3]):[0-5]\d$/.test(start) && start.padStart(5, '0') <= toChinaTime(now).format('HH:mm')
}

/** Only the first day in the list is today. */
export const isSlotPast = (day: number, { start }: CarViewingSlot, now = new Date()) => day === 0 && isPastTimeOfDay(start, now)

/** Index of the slot that is selected first on a day; -1 if none is left. */
export const firstOpenSlot = (days: ViewingDay[], day: number, now = new Date()) =>
  days[day]?.slots.findIndex((slot) => !isSlotPast(day, slot, now)) ?? -1

export const toTimeRange = ({ start, end }: CarViewingSlot) => `${start}-${end}`

/** "今天" if `date` ("05-01") is today, `otherwise` if not. */
export function todayLabel(date: string, otherwise = date, now = new Date()): string {
  return date.replace(/\b0/g, '') === toChinaTime(now).format('M-D') ? '今天' : otherwise
}
