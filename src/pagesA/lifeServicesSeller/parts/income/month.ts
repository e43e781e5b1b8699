/** Months as the server writes them: "2026-05". */
const FIRST_YEAR = 1950
const LAST_YEAR = 2300

const wheel = (first: number, last: number, unit: string) =>
  Array.from({ length: last - first + 1 }, (_, at) => ({ text: `${first + at}${unit}`, value: first + at }))

export const monthWheels = [wheel(FIRST_YEAR, LAST_YEAR, '年'), wheel(1, 12, '月')]

export const readMonth = (month: string) => month.split('-').map(Number) as [year: number, month: number]
export const writeMonth = ([year, month]: [year: number, month: number]) => `${year}-${String(month).padStart(2, '0')}`

/** "2026-05-01 08:30:00" → "05-01 08:30"; nothing for a text of another shape. */
export const shortTime = (time: string | undefined) =>
  time
    ?.match(/^[^-\s]+-([^-\s]+-[^-\s]+) ([^:\s]+:[^:\s]+):[^:\s]+$/)
    ?.slice(1)
    .join(' ') ?? ''
