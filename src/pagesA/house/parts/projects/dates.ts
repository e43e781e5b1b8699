/** Converts typed numbers to "2026-5-1". Undefined if there is no such date. */
export function toDate({ year, month, day }: { year: string; month: string; day: string }): string | undefined {
  const date = new Date(Number(year), Number(month) - 1, Number(day))
  const text = [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-')
  return text === [year, month, day].join('-') ? text : undefined
}
