import type { CreatOrderItem } from '@/core/orderDraft'
import { isSameId, type Id } from '@/core/reply'

/** What the buyer orders from one shop. */
export interface ShopGroup {
  shopId?: Id
  list: CreatOrderItem[]
  /** The shop's freight, once known. */
  fee?: number | string
  remark: string
}

/** The stock of an item's SKU. Unlimited while the SKU is unknown. */
export const stockOf = ({ sku }: CreatOrderItem) => (sku ? (sku.actualStocks ?? 0) : Infinity)

/** The groups keep the order in which their shops first appear. */
export function groupByShop(items: readonly CreatOrderItem[]): ShopGroup[] {
  const groups: ShopGroup[] = []
  for (const item of items) {
    const group = groups.find(({ shopId }) => isSameId(shopId ?? '', item.shopId ?? ''))
    if (group) group.list.push(item)
    else groups.push({ shopId: item.shopId, list: [item], remark: '' })
  }
  return groups
}
