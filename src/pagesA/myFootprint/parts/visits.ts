import { delBrowsingHistory, type BrowsingHistoryEntry } from '@/api/user'
import type { ManagedKind } from '@/components/list/managed/useManagedList'

export interface HistoryDayGroup {
  /** The day, as it stands before the time; empty for visits without one. */
  visitTime: string
  children: BrowsingHistoryEntry[]
}

/** The visits by their day, in the order in which the days come first. */
export function groupHistoryByDay(entries: readonly BrowsingHistoryEntry[]): HistoryDayGroup[] {
  const days = new Map<string, BrowsingHistoryEntry[]>()
  for (const entry of entries) {
    const day = (entry.visitTime ?? '').split(' ')[0]!
    const children = days.get(day)
    if (children) children.push(entry)
    else days.set(day, [entry])
  }
  return Array.from(days, ([visitTime, children]) => ({ visitTime, children }))
}

export const visitsKind: ManagedKind<BrowsingHistoryEntry> = {
  unit: '件宝贝',
  action: '删除',
  missing: '请勾选的商品',
  done: '删除成功',
  idOf: ({ id }) => id,
  remove: delBrowsingHistory,
  hasAll: true,
  keepsHidden: true,
}
