/** The content of a basket as carts show it, including changes that the server has yet to confirm. */
import type { BasketGroup, BasketItem } from '@/api/basket'
import type { Sku } from '@/api/goods'
import { addDecimal, multiplyDecimal } from '@/core/money'
import type { Id } from '@/core/request'

export interface CartLine extends BasketItem {
  sku: Sku
  shopName: string
  shopLogo?: string
  /** The largest quantity, if it is limited by something other than the stock. */
  maxNum?: number
}

export type CartGroup = BasketGroup<CartLine>

export interface CartContent {
  groups: CartGroup[]
  /** Items whose SKU or shop no longer exists. They can only be removed. */
  unavailable: BasketItem[]
}

/** A change to some rows; `fields` is null if they are removed. */
export interface CartChange {
  ids: ReadonlySet<Id>
  fields: Partial<CartLine> | null
}

export const idsOf = (lines: readonly BasketItem[]) => lines.map(({ basketId }) => basketId)

export const limitOf = ({ maxNum, sku }: CartLine) => maxNum ?? sku.actualStocks ?? 0

export const isSelected = ({ checked }: BasketItem) => Number(checked) === 1

export const areSelected = (lines: readonly BasketItem[]) => lines.length > 0 && lines.every(isSelected)

const hasSku = (item: BasketItem): item is CartLine => !!item.sku

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/** Reads the server's basket. Unchanged lines and groups stay the same objects, so that they are not rendered again. */
export function readBasket(basket: readonly BasketGroup[], known: readonly CartGroup[] = []): CartContent {
  // `shop` is missing if the shop has closed.
  const open = basket.filter(({ shop }) => shop)
  const groups = open.map(({ shop, baskets }) => {
    const before = known.find((group) => group.shop.id === shop.id)
    const lines = baskets
      .filter(hasSku)
      .map((line): CartLine => ({
        ...line,
        basketCount: Number(line.basketCount ?? 0),
        shopName: shop.businessName,
        shopLogo: shop.storeBannerId,
      }))
      .map((line) => before?.baskets.find((other) => other.basketId === line.basketId && isSame(other, line)) ?? line)
    const isUntouched =
      before &&
      isSame(before.shop, shop) &&
      before.baskets.length === lines.length &&
      lines.every((line, at) => line === before.baskets[at])
    return isUntouched ? before : { shop, baskets: lines }
  })
  return {
    groups: groups.filter(({ baskets }) => baskets.length),
    unavailable: basket.flatMap(({ shop, baskets }) => baskets.filter((item) => !shop || !hasSku(item))),
  }
}

const changeRows = <Item extends BasketItem>(rows: Item[], { ids, fields }: CartChange): Item[] =>
  fields ? rows.map((row) => (ids.has(row.basketId) ? { ...row, ...fields } : row)) : rows.filter(({ basketId }) => !ids.has(basketId))

/** A group that the change does not affect stays the same object. */
const changeGroup = (group: CartGroup, change: CartChange): CartGroup =>
  group.baskets.some(({ basketId }) => change.ids.has(basketId)) ? { ...group, baskets: changeRows(group.baskets, change) } : group

export const applyChange = ({ groups, unavailable }: CartContent, change: CartChange): CartContent => ({
  groups: groups.map((group) => changeGroup(group, change)).filter(({ baskets }) => baskets.length),
  unavailable: changeRows(unavailable, change),
})

export const totalOf = (lines: readonly CartLine[]): number =>
  lines.reduce((total, { basketCount, sku }) => addDecimal(total, multiplyDecimal(basketCount, sku.price)), 0)
