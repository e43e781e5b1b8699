import { toChinaTime } from '@/core/dates'
import { digitWheel } from './numberWheels'

interface WheelOption {
  text: string
  value: string
}

const DAYS = 365
const weekdays = '日一二三四五六'
const dayNames = ['今天', '明天']

/** Options of the three wheels, from now on: days, and the hours and minutes left of the chosen day and hour. */
export function futureTimes(now: number, [day, hour]: readonly string[]): WheelOption[][] {
  const start = toChinaTime(now)
  const days = Array.from({ length: DAYS }, (_, at) => {
    const date = start.add(at, 'day')
    return { text: dayNames[at] ?? `${date.format('M月D日')} 周${weekdays[date.day()]}`, value: date.format('YYYY-MM-DD') }
  })
  const isToday = !day || day === days[0]!.value
  const isNow = isToday && (!hour || Number(hour) <= start.hour())
  return [days, digitWheel(isToday ? start.hour() : 0, 23, '时'), digitWheel(isNow ? start.minute() : 0, 59, '分')]
}
