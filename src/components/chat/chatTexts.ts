import { toChinaTime, toTimestamp } from '@/core/dates'
import { twoDigits } from '@/core/format'
import { addDecimal, divideDecimal, multiplyDecimal, subtractDecimal } from '@/core/money'

/** Parses the server's times, such as "2024-03-05 14:07:09", which are in China's time zone. */
export const toTime = (text: string) => toTimestamp(text)

/** Label between messages: "14:07" for today, "昨天 09:05", "03-05 09:05", or with the year. */
export function chatTimeLabel(text: string, now = new Date()): string {
  const [date, today] = [toChinaTime(text), toChinaTime(now)]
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

const MIN_WIDTH = 130
const MAX_WIDTH = 400

/** Width in rpx; longer recordings get wider bubbles. */
export function voiceBubbleWidth(seconds: number): number {
  if (seconds >= 60) return MAX_WIDTH
  return addDecimal(MIN_WIDTH, multiplyDecimal(seconds, divideDecimal(subtractDecimal(MAX_WIDTH, MIN_WIDTH), 60)))
}
