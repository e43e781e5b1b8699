import { readTime } from '@/core/dates'
import { formatDuration } from '@/core/playTime'

/** How long a service has until its end, or goes on after it; undefined without a readable end. */
export function timeLeft(day: string, end: string, at: number): { label: string; text: string } | undefined {
  const left = end ? readTime(`${day} ${end}`) - at : NaN
  if (Number.isNaN(left)) return undefined
  return { label: left > 0 ? '剩余服务时间' : '超出服务时间', text: formatDuration(Math.abs(left) / 1000) }
}
