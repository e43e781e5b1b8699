import { ref } from 'vue'
import { formatDate, toTimestamp } from '@/core/dates'
import { whileVisible } from '@/kit/visibility'

/** One clock for all cards of a list. The list keeps it running with `useClock`. */
export const now = ref(Date.now())

export const useClock = () =>
  whileVisible(() => {
    const update = () => void (now.value = Date.now())
    update()
    const timer = setInterval(update, 30_000)
    return () => clearInterval(timer)
  })

const DAY = 24 * 3600_000

/** "今天", "明天" or "昨天", otherwise "05-01". */
export function toDayLabel(day: string, at: number): string {
  const dayNames: Record<string, string> = { [formatDate(at - DAY)]: '昨天', [formatDate(at)]: '今天', [formatDate(at + DAY)]: '明天' }
  return dayNames[day] ?? day.slice(5)
}

/** Whether a time ("09:00") of a day has passed. */
export const isPast = (day: string, time: string, at: number) => toTimestamp(`${day} ${time}`) < at

/** The latest time to arrive without being late: the start of the appointment, or its end if the whole day was booked. */
export const latestArrival = (start: string, end: string) => (start.startsWith('00:00') && end.startsWith('23:59') ? end : start)
