import { formatDate, toChinaTime } from '@/core/dates'

/** The first and the last day, such as "2024-03-05". Empty for no limit. */
export interface Days {
  startTime: string
  endTime: string
}

/** Today and `count` days before it. 0 means no limit. */
export const lastDays = (count: number): Days =>
  count
    ? { startTime: toChinaTime().subtract(count, 'day').format('YYYY-MM-DD'), endTime: formatDate(Date.now()) }
    : { startTime: '', endTime: '' }
