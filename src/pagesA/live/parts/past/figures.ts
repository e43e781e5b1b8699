import type { LiveDayStats, LiveEndStats } from '@/api/myLiveStreams'
import { toChinaTime } from '@/core/dates'

/** Names of the figures for a live stream, or for all live streams of a day. */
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

/** Start and end of a live stream, with its length and its pauses in minutes. All zero if the times can't be read. */
export function readStreamTimes({ startTime, endTime, pauseTime }: Partial<LiveEndStats['live']> = {}) {
  const [start, end] = [toChinaTime(startTime ?? null), toChinaTime(endTime ?? null)]
  if (!start.isValid() || !end.isValid()) return { start: '0', end: '0', minutes: 0, paused: 0 }
  const pattern = 'MM-DD HH:mm'
  return { start: start.format(pattern), end: end.format(pattern), minutes: Math.round(end.diff(start) / 60_000), paused: pauseTime ?? 0 }
}
