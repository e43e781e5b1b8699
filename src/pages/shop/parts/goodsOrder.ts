import type { SortOrder } from '@/api/values'

/** How a shop's goods are ordered. The servers take `null` for a list that no one has sorted yet. */
export interface GoodsOrder {
  entry: OrderEntry
  price: SortOrder | null
  soldNum: SortOrder | null
}

export const orderEntries = ['综合', '销量', '新品', '价格'] as const
export type OrderEntry = (typeof orderEntries)[number]

export const unsorted: GoodsOrder = { entry: '综合', price: null, soldNum: null }

const turned = (order: SortOrder | null, first: SortOrder): SortOrder => (order !== first ? first : first === 'asc' ? 'desc' : 'asc')

/** The order after a tap: sales and prices change their direction each time. */
export function nextOrder({ price, soldNum }: GoodsOrder, entry: OrderEntry, firstSold: SortOrder): GoodsOrder {
  return {
    entry,
    price: entry === '价格' ? turned(price, 'desc') : '',
    soldNum: entry === '销量' ? turned(soldNum, firstSold) : '',
  }
}
