import type { SortOrder } from '@/api/values'

/** How a shop's goods are sorted. The servers expect `null` for a list that has not been sorted yet. */
export interface GoodsSorting {
  entry: SortOption
  price: SortOrder | null
  soldNum: SortOrder | null
}

export const sortOptions = ['综合', '销量', '新品', '价格'] as const
export type SortOption = (typeof sortOptions)[number]

export const unsorted: GoodsSorting = { entry: '综合', price: null, soldNum: null }

const nextDirection = (order: SortOrder | null, first: SortOrder): SortOrder => (order !== first ? first : first === 'asc' ? 'desc' : 'asc')

/** The sort order after a tap. Sales and price reverse their direction each time. */
export function nextSorting({ price, soldNum }: GoodsSorting, entry: SortOption, firstSold: SortOrder): GoodsSorting {
  return {
    entry,
    price: entry === '价格' ? nextDirection(price, 'desc') : '',
    soldNum: entry === '销量' ? nextDirection(soldNum, firstSold) : '',
  }
}
