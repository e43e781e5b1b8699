import { inChina, readTime } from '@/core/dates'
import { twoDigits } from '@/core/format'
import { addDecimal, divideDecimal, multiplyDecimal, subtractDecimal } from '@/core/money'

/** Times come as "2024-03-05 14:07:09", China's time. */
export const toTime = (text: string) => readTime(text)

/** The label between messages: the time of today, "昨天 09:05", "03-05 09:05", or with the year. */
export function chatTimeLabel(text: string, now = new Date()): string {
  const [date, today] = [inChina(text), inChina(now)]
  if (!date.isValid()) return ''
  if (date.isSame(today, 'day')) return date.format('HH:mm')
  if (date.isSame(today.subtract(1, 'day'), 'day')) return date.format('昨天 HH:mm')
  return date.format(date.isSame(today, 'year') ? 'MM-DD HH:mm' : 'YYYY-MM-DD  HH:mm')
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
