/** The days whose earnings somebody wants to see. */
import { formatDate } from '@/core/dates'

/** Year, month and day, as the wheels give them. */
export type WheelDay = readonly [year: number, month: number, day: number]

const DAY = 24 * 3600_000

export const toWheelDay = (time: Date): WheelDay => [time.getFullYear(), time.getMonth() + 1, time.getDate()]

/** So many days up to now; without a number all. */
export const lastDays = (days: number | undefined, now = Date.now()) =>
  days ? { startTime: formatDate(now - days * DAY), endTime: formatDate(now) } : { startTime: '', endTime: '' }

const dateOf = ([year, month, day]: WheelDay) => new Date(year, month - 1, day)
/** A day past the end of its month has become one of the next. */
const isReal = (day: WheelDay) => String(toWheelDay(dateOf(day))) === String(day)

/** Why these days cannot be asked for. */
export function findDaysFault(start: WheelDay, end: WheelDay, now = new Date()): string | undefined {
  if (!isReal(start)) return '起始日期不合法（如2月31日、13月等）'
  if (!isReal(end)) return '截止日期不合法（如2月31日、13月等）'
  if (dateOf(start) > dateOf(end)) return '起始日期不能晚于结束日期'
  if (dateOf(end) > now) return '截止日期不能超过今天'
}
