import dayjs from 'dayjs'
import type { Id } from '@/core/request'

export interface ChosenSlot {
  /** "2026-05-01" */
  date: string
  osaId: Id
}

const BOOKABLE_DAYS = 14
const nearDays = ['今天', '明天', '后天']

/** The days that can be booked, with their names. */
export function nextDays(today: string) {
  return Array.from({ length: BOOKABLE_DAYS }, (_, index) => {
    const day = dayjs(today).add(index, 'day')
    return {
      date: day.format('YYYY-MM-DD'),
      name: nearDays[index] ?? `星期${'日一二三四五六'[day.day()]}`,
      text: day.format('M月D日'),
    }
  })
}
