import { formatDate, inChina } from '@/core/dates'

/** From the first day to the last one, as "2024-03-05"; empty for an open end. */
export interface Days {
  startTime: string
  endTime: string
}

/** Today and so many days before it; 0 for all there are. */
export const lastDays = (count: number): Days =>
  count
    ? { startTime: inChina().subtract(count, 'day').format('YYYY-MM-DD'), endTime: formatDate(Date.now()) }
    : { startTime: '', endTime: '' }
