import { delBrowsingHistory, type BrowsingHistoryEntry } from '@/api/user'
import type { ManagedKind } from '@/components/list/managed/useManagedList'

export interface HistoryDayGroup {
  /** The date without the time. Empty for visits without one. */
  visitTime: string
  children: BrowsingHistoryEntry[]
}

/** Groups the visits by day, in the order in which the days first appear. */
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
  missingText: '请勾选的商品',
  doneText: '删除成功',
  idOf: ({ id }) => id,
  remove: delBrowsingHistory,
  canSelectAll: true,
  keepsHidden: true,
}
