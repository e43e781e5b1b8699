/** Where the categories of a long menu stand. Heads and rows have fixed heights, so nothing needs to be measured or drawn. */

/** In one unit, such as rpx. */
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

/** The category that has come up to a place, or passed it, last. */
export const categoryAt = (tops: readonly number[], place: number) =>
  Math.max(
    0,
    tops.slice(0, -1).findLastIndex((top) => top <= place),
  )

/** Which rows of a category lie between two places: from the first up to the end. */
export function rowsBetween(top: number, count: number, { head, row }: MenuSizes, from: number, to: number): [first: number, end: number] {
  const clamp = (index: number) => Math.min(count, Math.max(0, index))
  return [clamp(Math.floor((from - top - head) / row)), clamp(Math.ceil((to - top - head) / row))]
}
