/** The content of a warehouse's basket. */
import type { BasketGroup, BasketItem, BuyItem } from '@/api/basket'
import type { WarehouseBasketShop } from '@/api/warehouse'
import { addDecimal, multiplyDecimal } from '@/core/money'
import { isSameId, type Id } from '@/core/request'

export type WarehouseBasket = BasketGroup<BasketItem, WarehouseBasketShop>[]

const rowsOf = (basket: WarehouseBasket) => basket.flatMap(({ baskets }) => baskets)
const countRows = (rows: BasketItem[]) => rows.reduce((sum, { basketCount }) => sum + Number(basketCount ?? 0), 0)

export const countAll = (basket: WarehouseBasket) => countRows(rowsOf(basket))

export const countGoods = (basket: WarehouseBasket, prodId: Id) => countRows(rowsOf(basket).filter((row) => isSameId(row.prodId, prodId)))

export const withoutRow = (basket: WarehouseBasket, basketId: Id): WarehouseBasket =>
  basket
    .map((group) => ({ ...group, baskets: group.baskets.filter((row) => !isSameId(row.basketId, basketId)) }))
    .filter(({ baskets }) => baskets.length)

/** The total, such as "19.90"; "0" for an empty basket. */
export function totalOf(basket: WarehouseBasket): string {
  const total = rowsOf(basket).reduce((sum, { sku, basketCount }) => addDecimal(sum, multiplyDecimal(sku?.price, basketCount)), 0)
  return total ? total.toFixed(2) : '0'
}

export const toBuyList = (basket: WarehouseBasket): BuyItem[] =>
  rowsOf(basket).map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
