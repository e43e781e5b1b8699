import dayjs from 'dayjs'

interface Notch {
  text: string
  value: string
}

const DAYS = 365
const week = '日一二三四五六'
const near = ['今天', '明天']

const notches = (first: number, count: number, unit: string): Notch[] =>
  Array.from({ length: count - first }, (_, at) => String(first + at).padStart(2, '0')).map((value) => ({ text: value + unit, value }))

/** What the three wheels offer, from now on: days, and the hours and minutes that are left of the chosen ones. */
export function futureTimes(now: number, [day, hour]: readonly string[]): Notch[][] {
  const start = dayjs(now)
  const days = Array.from({ length: DAYS }, (_, at) => {
    const date = start.add(at, 'day')
    return { text: near[at] ?? `${date.format('M月D日')} 周${week[date.day()]}`, value: date.format('YYYY-MM-DD') }
  })
  const isToday = !day || day === days[0]!.value
  const isNow = isToday && (!hour || Number(hour) <= start.hour())
  return [days, notches(isToday ? start.hour() : 0, 24, '时'), notches(isNow ? start.minute() : 0, 60, '分')]
}
