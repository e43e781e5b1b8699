/** Months as the server writes them: "2026-05". */
import { numberWheel } from '@/components/form/numberWheels'
import { twoDigits } from '@/core/format'

const FIRST_YEAR = 1950
const LAST_YEAR = 2300

export const monthWheels = [numberWheel(FIRST_YEAR, LAST_YEAR, '年'), numberWheel(1, 12, '月')]

export const parseMonth = (month: string) => month.split('-').map(Number) as [year: number, month: number]
export const formatMonth = ([year, month]: [year: number, month: number]) => `${year}-${twoDigits(month)}`

/** "2026-05-01 08:30:00" becomes "05-01 08:30". Returns an empty text for other formats. */
export const shortTime = (time: string | undefined) =>
  time
    ?.match(/^[^-\s]+-([^-\s]+-[^-\s]+) ([^:\s]+:[^:\s]+):[^:\s]+$/)
    ?.slice(1)
    .join(' ') ?? ''
