/** Periods for the list of earnings. */
import { formatDate, toChinaTime, normaliseDate } from '@/core/dates'

export type WheelDay = readonly [year: number, month: number, day: number]

const DAY = 24 * 3600_000

export const today = (now = toChinaTime()): WheelDay => [now.year(), now.month() + 1, now.date()]

/** The last `days` days, or an unlimited period without a number. */
export const lastDays = (days: number | undefined, now = Date.now()) =>
  days ? { startTime: formatDate(now - days * DAY), endTime: formatDate(now) } : { startTime: '', endTime: '' }

/** Returns what is wrong with the chosen days, if anything. */
export function findDaysError(start: WheelDay, end: WheelDay, now = new Date()): string | undefined {
  const [from = '', to = ''] = [start, end].map((day) => normaliseDate(day.join('-')))
  if (!from) return '起始日期不合法（如2月31日、13月等）'
  if (!to) return '截止日期不合法（如2月31日、13月等）'
  if (from > to) return '起始日期不能晚于结束日期'
  if (to > formatDate(now)) return '截止日期不能超过今天'
}
