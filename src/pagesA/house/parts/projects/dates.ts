/** Typed figures as "2026-5-1"; undefined when the calendar has no such day. */
export function toDate({ year, month, day }: { year: string; month: string; day: string }): string | undefined {
  const date = new Date(Number(year), Number(month) - 1, Number(day))
  const text = [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-')
  return text === [year, month, day].join('-') ? text : undefined
}
