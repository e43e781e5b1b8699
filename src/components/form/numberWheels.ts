/** Columns of numbers for `WheelPicker`. */
import { twoDigits } from '@/core/format'

const numbers = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, at) => first + at)

/** "1月" to "12月", with numbers as values. */
export const numberWheel = (first: number, last: number, unit: string) =>
  numbers(first, last).map((value) => ({ value, text: `${value}${unit}` }))

/** "01时" to "23时", with two-digit texts as values. */
export const digitWheel = (first: number, last: number, unit: string) =>
  numbers(first, last)
    .map(twoDigits)
    .map((value) => ({ value, text: value + unit }))
