/** The days whose earnings somebody wants to see. */
import { formatDate, inChina, readDay } from '@/core/dates'

/** Year, month and day, as the wheels give them. */
export type WheelDay = readonly [year: number, month: number, day: number]

const DAY = 24 * 3600_000

export const today = (now = inChina()): WheelDay => [now.year(), now.month() + 1, now.date()]

/** So many days up to now; without a number all. */
export const lastDays = (days: number | undefined, now = Date.now()) =>
  days ? { startTime: formatDate(now - days * DAY), endTime: formatDate(now) } : { startTime: '', endTime: '' }

/** Why these days cannot be asked for. */
export function findDaysFault(start: WheelDay, end: WheelDay, now = new Date()): string | undefined {
  const [from = '', to = ''] = [start, end].map((day) => readDay(day.join('-')))
  if (!from) return '起始日期不合法（如2月31日、13月等）'
  if (!to) return '截止日期不合法（如2月31日、13月等）'
  if (from > to) return '起始日期不能晚于结束日期'
  if (to > formatDate(now)) return '截止日期不能超过今天'
}
