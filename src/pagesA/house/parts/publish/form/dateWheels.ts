import dayjs from 'dayjs'

const YEARS = 3

const notches = (first: number, last: number, unit: string) =>
  Array.from({ length: last - first + 1 }, (_, at) => `${first + at}`.padStart(2, '0')).map((value) => ({ value, text: value + unit }))

/** Year, month and day from `min` ("2026-05-01") on, as far as the wheels before leave them. */
export function dateWheels(min: string, [year = '', month = '']: readonly string[]) {
  const first = dayjs(min)
  const isFirstYear = year <= min.slice(0, 4)
  const isFirstMonth = `${year}-${month}` <= min.slice(0, 7)
  return [
    notches(first.year(), first.year() + YEARS - 1, '年'),
    notches(isFirstYear ? first.month() + 1 : 1, 12, '月'),
    notches(isFirstMonth ? first.date() : 1, (isFirstMonth ? first : dayjs(`${year}-${month}-01`)).daysInMonth(), '日'),
  ]
}
