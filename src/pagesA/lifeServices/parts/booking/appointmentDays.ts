import { formatDate } from '@/core/dates'
import type { Id } from '@/core/request'

export interface ChosenSlot {
  /** "2026-05-01" */
  date: string
  osaId: Id
}

const BOOKABLE_DAYS = 14
const nearDays = ['今天', '明天', '后天']

/** The days on which appointments can be made, with their names. */
export function nextDays(today: Date) {
  return Array.from({ length: BOOKABLE_DAYS }, (_, index) => {
    const day = new Date(today.getFullYear(), today.getMonth(), today.getDate() + index)
    return {
      date: formatDate(day),
      name: nearDays[index] ?? `星期${'日一二三四五六'[day.getDay()]}`,
      text: `${day.getMonth() + 1}月${day.getDate()}日`,
    }
  })
}
