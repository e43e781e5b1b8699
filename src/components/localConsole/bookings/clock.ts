import { ref } from 'vue'
import { formatDate, readTime } from '@/core/dates'
import { whileSeen } from '@/kit/inSight'

/** One clock for all cards of a list; the list keeps it going by `useClock`. */
export const now = ref(Date.now())

export const useClock = () =>
  whileSeen(() => {
    const look = () => void (now.value = Date.now())
    look()
    const timer = setInterval(look, 30_000)
    return () => clearInterval(timer)
  })

const DAY = 24 * 3600_000

/** "今天", "明天", "昨天", else "05-01". */
export function nameDay(day: string, at: number): string {
  const near: Record<string, string> = { [formatDate(at - DAY)]: '昨天', [formatDate(at)]: '今天', [formatDate(at + DAY)]: '明天' }
  return near[day] ?? day.slice(5)
}

/** Whether a time ("09:00") of a day has passed. */
export const isPast = (day: string, time: string, at: number) => readTime(`${day} ${time}`) < at

/** Until when somebody can come without being late: to the start, or any time when the whole day was booked. */
export const latestArrival = (start: string, end: string) => (start.startsWith('00:00') && end.startsWith('23:59') ? end : start)
