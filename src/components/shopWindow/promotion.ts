/** Prepares the promotion figures of goods and shops for display. */
import type { PromoteStats } from '@/api/showcase'
import { addDecimal } from '@/core/money'

export const series = [
  { value: '1', text: '销量', daily: 'sold', total: 'soldCount' },
  { value: '2', text: '浏览量', daily: 'view', total: 'viewCount' },
  { value: '3', text: '出单达人数', daily: 'order', total: 'orderCount' },
] as const

export type Series = (typeof series)[number]

const WEEK = 7
const GROUP = 3

/** A week is charted by day. Longer periods are summed up in groups of three days, without an incomplete last group. */
export function chartOf(stats: PromoteStats | undefined, { daily }: Series) {
  const values = (stats?.[daily] ?? []).map(Number)
  const days = stats?.sold?.length ?? 0
  if (days === WEEK) return { values, labels: values.map((_, at) => at + 1) }
  const groups = Array.from({ length: Math.floor(values.length / GROUP) }, (_, at) => values.slice(at * GROUP, (at + 1) * GROUP))
  return { values: groups.map((group) => group.reduce(addDecimal, 0)), labels: groups.map((_, at) => (at + 1) * GROUP) }
}

/** Converts a score from 0 to 100 into 0 to 5 stars. */
export const countStars = (score: number | string | undefined) => Math.min(5, Math.max(0, Math.round((Number(score) || 0) / 20)))
