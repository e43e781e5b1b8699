/** What a buyer has selected in a cart with several shops. */
import type { BasketGroup, BasketItem } from '@/api/basket'
import type { CityBasketItem, CityBasketShop } from '@/api/lifeServices'
import type { TakeoutBasketItem, TakeoutBasketShop } from '@/api/takeout'
import type { Amount } from '@/api/values'
import { isSameId, type Id } from '@/core/request'

export type CartRow = BasketItem & { product?: Partial<TakeoutBasketItem['product'] & CityBasketItem['product']> }
export type CartGroup = BasketGroup<CartRow, CityBasketShop & Partial<Omit<TakeoutBasketShop, 'dis'>>>

/** The selected rows by shop id, in the order in which they were selected. */
export type CartSelection = Record<string, Id[]>

export const idsOf = ({ baskets }: CartGroup) => baskets.map(({ basketId }) => basketId)

/** Applies a selection to a reloaded cart. Rows that are gone are no longer selected. */
export const keepSelection = (groups: readonly CartGroup[], before: CartSelection = {}): CartSelection =>
  Object.fromEntries(groups.map((group) => [group.shop.id, (before[group.shop.id] ?? []).filter((id) => idsOf(group).includes(id))]))

/** The shops with only their selected rows, by ascending shop id. Shops without any are left out. */
export const chosenGroups = (groups: readonly CartGroup[], selection: CartSelection): CartGroup[] =>
  Object.entries(selection).flatMap(([shopId, ids]) => {
    const group = groups.find(({ shop }) => isSameId(shop.id, shopId))
    const baskets = ids.flatMap((id) => group?.baskets.find(({ basketId }) => isSameId(basketId, id)) ?? [])
    return group && baskets.length ? [{ shop: group.shop, baskets }] : []
  })

/** The selection reduced to one shop. */
export const keepOneShop = (shopId: Id, selection: CartSelection = {}): CartSelection =>
  Object.fromEntries(Object.entries(selection).map(([id, ids]) => [id, isSameId(id, shopId) ? ids : []]))

export const needsPrescription = ({ shop, baskets }: CartGroup) =>
  String(shop.businessType) === '2' && baskets.some(({ product }) => String(product?.medicineType) === '1')

export interface CartPrice {
  actualPay: Amount
  /** The amount still missing to the minimum order of the shops. */
  moqTotal?: Amount
}

export const CHECKOUT_TEXT = '一键结算'
export const PRESCRIPTION_TEXT = '含处方药'

/** The text on the cart's button. The checkout only opens while it is `CHECKOUT_TEXT`. */
export function checkoutText({ actualPay, moqTotal = 0 }: CartPrice, chosen: readonly CartGroup[]): string {
  if (!Number(actualPay)) return CHECKOUT_TEXT
  if (Number(moqTotal) > 0) return `差￥${moqTotal}起送`
  return chosen.length > 1 && chosen.some(needsPrescription) ? PRESCRIPTION_TEXT : CHECKOUT_TEXT
}
