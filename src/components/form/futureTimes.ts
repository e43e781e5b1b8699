import { inChina } from '@/core/dates'
import { digitWheel } from './numberWheels'

interface Notch {
  text: string
  value: string
}

const DAYS = 365
const week = '日一二三四五六'
const near = ['今天', '明天']

/** What the three wheels offer, from now on: days, and the hours and minutes that are left of the chosen ones. */
export function futureTimes(now: number, [day, hour]: readonly string[]): Notch[][] {
  const start = inChina(now)
  const days = Array.from({ length: DAYS }, (_, at) => {
    const date = start.add(at, 'day')
    return { text: near[at] ?? `${date.format('M月D日')} 周${week[date.day()]}`, value: date.format('YYYY-MM-DD') }
  })
  const isToday = !day || day === days[0]!.value
  const isNow = isToday && (!hour || Number(hour) <= start.hour())
  return [days, digitWheel(isToday ? start.hour() : 0, 23, '时'), digitWheel(isNow ? start.minute() : 0, 59, '分')]
}
