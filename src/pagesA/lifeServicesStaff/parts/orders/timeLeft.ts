import { toTimestamp } from '@/core/dates'
import { formatDuration } from '@/core/playTime'

/** The time left until the end of a service, or by how much it has overrun. Undefined if the end cannot be read. */
export function timeLeft(day: string, end: string, at: number): { label: string; text: string } | undefined {
  const left = end ? toTimestamp(`${day} ${end}`) - at : NaN
  if (Number.isNaN(left)) return undefined
  return { label: left > 0 ? '剩余服务时间' : '超出服务时间', text: formatDuration(Math.abs(left) / 1000) }
}
