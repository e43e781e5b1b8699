import type { LiveDayStats, LiveEndStats } from '@/api/myLives'
import { inChina } from '@/core/dates'

/** What is told of a live, or of a day of lives. */
export const liveFigures = {
  viewerCount: '观看人数',
  viewerFansCount: '观看粉丝',
  fansIncrement: '粉丝净增',
  presentUserCount: '送礼人数',
  thumbUserCount: '点赞人数',
  thumbCount: '点赞次数',
  productClickCount: '商品点击数',
  orderCount: '下单数',
  money: '预计销售额',
} as const satisfies Record<keyof LiveDayStats, string>

/** When a live ran, and its length and pauses in minutes. Times that can't be read leave zeros. */
export function readCourse({ startTime, endTime, pauseTime }: Partial<LiveEndStats['live']> = {}) {
  const [start, end] = [inChina(startTime ?? null), inChina(endTime ?? null)]
  if (!start.isValid() || !end.isValid()) return { start: '0', end: '0', minutes: 0, paused: 0 }
  const pattern = 'MM-DD HH:mm'
  return { start: start.format(pattern), end: end.format(pattern), minutes: Math.round(end.diff(start) / 60_000), paused: pauseTime ?? 0 }
}
