import type { CreatOrderItem } from '@/core/orderDraft'
import { isSameId, type Id } from '@/core/reply'

/** What is bought at one shop. */
export interface ShopGroup {
  shopId?: Id
  list: CreatOrderItem[]
  /** The shop's freight, once it is known. */
  fee?: number | string
  remark: string
}

/** How many there are of a unit. */
export const stockOf = ({ sku }: CreatOrderItem) => (sku ? (sku.actualStocks ?? 0) : Infinity)

/** The shops stand in the order in which they first occur. */
export function groupByShop(items: readonly CreatOrderItem[]): ShopGroup[] {
  const groups: ShopGroup[] = []
  for (const item of items) {
    const group = groups.find(({ shopId }) => isSameId(shopId ?? '', item.shopId ?? ''))
    if (group) group.list.push(item)
    else groups.push({ shopId: item.shopId, list: [item], remark: '' })
  }
  return groups
}
