import type { CarViewingSlot } from '@/api/carReservations'
import { formatTime } from '../../times'

const DAYS_AHEAD = 7

/** "2026-05-01" */
export const toDay = (time: number) => formatTime(time).slice(0, 10)

/** "05-01", the form in which buyers see and send it. */
export const toMonthDay = (date: string) => date.slice(5)

const hour = (at: number) => `${String(at).padStart(2, '0')}:00`
const slots: CarViewingSlot[] = Array.from({ length: 9 }, (_, index) => ({ start: hour(index + 9), end: hour(index + 10) }))

const toRange = ({ start, end }: CarViewingSlot) => `${start}-${end}`

const weekdays = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

interface ViewingDay {
  /** "2026-05-01" */
  date: string
  weekday: string
  /** Null on the store's day off. */
  data: CarViewingSlot[] | null
}

/** A store's next seven days, from today. Its day off is between Monday and Thursday, but never today or tomorrow. */
export function listViewingDays(storeId: number, now: number): ViewingDay[] {
  const today = new Date(now)
  return Array.from({ length: DAYS_AHEAD }, (_, index) => {
    const day = new Date(today.getFullYear(), today.getMonth(), today.getDate() + index, 12)
    const isOff = index > 1 && day.getDay() === 1 + (storeId % 4)
    return { date: toDay(day.getTime()), weekday: weekdays[day.getDay()]!, data: isOff ? null : slots }
  })
}

export const slotEndTime = ({ date, timeRange }: { date: string; timeRange: string }) =>
  new Date(`${date}T${timeRange.split('-')[1] ?? '23:59'}`).getTime()

/** Returns the full date of a slot, or undefined if it cannot be booked or has begun. Buyers send the date as "05-01". */
export function findBookableDate(storeId: number, date: string, timeRange: string, now: number): string | undefined {
  const day = listViewingDays(storeId, now).find((one) => one.date === date || toMonthDay(one.date) === date)
  const slot = day?.data?.find((one) => toRange(one) === timeRange)
  return day && slot && new Date(`${day.date}T${slot.start}`).getTime() > now ? day.date : undefined
}
