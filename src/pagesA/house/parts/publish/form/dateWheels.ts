import dayjs from 'dayjs'
import { digitWheel } from '@/components/form/numberWheels'

const YEARS = 3

/**
 * Columns for year, month and day, starting at `min` ("2026-05-01"). Months and days depend on the year and month chosen so far.
 */
export function dateWheels(min: string, [year = '', month = '']: readonly string[]) {
  const first = dayjs(min)
  const isFirstYear = year <= min.slice(0, 4)
  const isFirstMonth = `${year}-${month}` <= min.slice(0, 7)
  return [
    digitWheel(first.year(), first.year() + YEARS - 1, '年'),
    digitWheel(isFirstYear ? first.month() + 1 : 1, 12, '月'),
    digitWheel(isFirstMonth ? first.date() : 1, (isFirstMonth ? first : dayjs(`${year}-${month}-01`)).daysInMonth(), '日'),
  ]
}
