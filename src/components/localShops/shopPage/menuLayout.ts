/**
 * Calculates where the categories of a long menu are. Headings and rows have fixed heights, so nothing has to be rendered or
 * measured.
 */

/** Both in the same unit, such as rpx. */
interface MenuSizes {
  head: number
  row: number
}

/** The top of each category, and the end of the last one. */
export function layOut(counts: readonly number[], { head, row }: MenuSizes): number[] {
  const tops = [0]
  for (const count of counts) tops.push(tops.at(-1)! + head + count * row)
  return tops
}

/** The last category that starts at or above a position. */
export const categoryAt = (tops: readonly number[], position: number) =>
  Math.max(
    0,
    tops.slice(0, -1).findLastIndex((top) => top <= position),
  )

/** The rows of a category between two positions. `end` is exclusive. */
export function rowsBetween(top: number, count: number, { head, row }: MenuSizes, from: number, to: number): [first: number, end: number] {
  const clamp = (index: number) => Math.min(count, Math.max(0, index))
  return [clamp(Math.floor((from - top - head) / row)), clamp(Math.ceil((to - top - head) / row))]
}
