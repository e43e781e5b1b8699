import type { CarBrowsingRecord } from '@/api/cars'

export interface BrowsingDay {
  /** "2026-05-01" */
  day: string
  rows: CarBrowsingRecord[]
}

/** Groups viewed cars by day. Dates may contain "/", and a "T" before the time. */
export function groupByDay(rows: CarBrowsingRecord[]): BrowsingDay[] {
  const days = new Map<string, CarBrowsingRecord[]>()
  for (const row of rows) {
    const day = row.createTime?.split(/[ T]/)[0]!.replaceAll('/', '-')
    if (day) days.set(day, [...(days.get(day) ?? []), row])
  }
  return [...days].map(([day, group]) => ({ day, rows: group }))
}
