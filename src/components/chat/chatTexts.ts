import { twoDigits } from '@/core/format'
import { addDecimal, divideDecimal, multiplyDecimal, subtractDecimal } from '@/core/money'

/** Times come as "2024-03-05 14:07:09", local time. */
export const toTime = (text: string) => new Date(text.replaceAll('-', '/')).getTime()

const dayOf = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate())

/** The label between messages: the time of today, "昨天 09:05", "03-05 09:05", or with the year. */
export function chatTimeLabel(text: string, now = new Date()): string {
  const date = new Date(toTime(text))
  if (Number.isNaN(date.getTime())) return ''
  const time = `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
  const day = `${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
  const today = dayOf(now)
  const yesterday = new Date(today.getFullYear(), today.getMonth(), today.getDate() - 1)
  if (dayOf(date).getTime() === today.getTime()) return time
  if (dayOf(date).getTime() === yesterday.getTime()) return `昨天 ${time}`
  if (date.getFullYear() !== now.getFullYear()) return `${date.getFullYear()}-${day}  ${time}`
  return `${day} ${time}`
}

/** 7'' or 1'05'' */
export function voiceDurationLabel(seconds: number): string {
  const minutes = Math.floor(seconds / 60)
  return minutes ? `${minutes}'${twoDigits(seconds % 60)}''` : `${seconds}''`
}

const SHORTEST = 130
const LONGEST = 400

/** In rpx: the longer a recording, the wider its bubble. */
export function voiceBubbleWidth(seconds: number): number {
  if (seconds >= 60) return LONGEST
  return addDecimal(SHORTEST, multiplyDecimal(seconds, divideDecimal(subtractDecimal(LONGEST, SHORTEST), 60)))
}
