import dayjs from 'dayjs'
import { digitWheel } from '@/components/form/numberWheels'

const YEARS = 3

/** Year, month and day from `min` ("2026-05-01") on, as far as the wheels before leave them. */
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
