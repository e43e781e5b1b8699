import type { CarBrowsingRecord } from '@/api/cars'

export interface VisitDay {
  /** "2026-05-01" */
  day: string
  rows: CarBrowsingRecord[]
}

/** The cars that somebody has looked at, a group a day. Dates may be written with "/", and a "T" before the time. */
export function groupVisits(rows: CarBrowsingRecord[]): VisitDay[] {
  const days = new Map<string, CarBrowsingRecord[]>()
  for (const row of rows) {
    const day = row.createTime?.split(/[ T]/)[0]!.replaceAll('/', '-')
    if (day) days.set(day, [...(days.get(day) ?? []), row])
  }
  return [...days].map(([day, group]) => ({ day, rows: group }))
}
