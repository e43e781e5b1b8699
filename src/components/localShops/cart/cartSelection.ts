/** What a buyer has chosen in a cart of several shops. */
import type { BasketGroup, BasketItem } from '@/api/basket'
import type { CityBasketItem, CityBasketShop } from '@/api/lifeServices'
import type { TakeoutBasketItem, TakeoutBasketShop } from '@/api/takeout'
import type { Amount } from '@/api/values'
import { isSameId, type Id } from '@/core/request'

export type CartRow = BasketItem & { product?: Partial<TakeoutBasketItem['product'] & CityBasketItem['product']> }
export type CartGroup = BasketGroup<CartRow, CityBasketShop & Partial<Omit<TakeoutBasketShop, 'dis'>>>

/** The chosen rows of each shop, by the shop's id and in the order in which they were chosen. */
export type CartSelection = Record<string, Id[]>

export const idsOf = ({ baskets }: CartGroup) => baskets.map(({ basketId }) => basketId)

/** The same choice for another state of the cart: what has left it is not chosen any more. */
export const keepSelection = (groups: readonly CartGroup[], before: CartSelection = {}): CartSelection =>
  Object.fromEntries(groups.map((group) => [group.shop.id, (before[group.shop.id] ?? []).filter((id) => idsOf(group).includes(id))]))

/** The groups with nothing but their chosen rows, in ascending order of the shops; those without any are left out. */
export const chosenGroups = (groups: readonly CartGroup[], selection: CartSelection): CartGroup[] =>
  Object.entries(selection).flatMap(([shopId, ids]) => {
    const group = groups.find(({ shop }) => isSameId(shop.id, shopId))
    const baskets = ids.flatMap((id) => group?.baskets.find(({ basketId }) => isSameId(basketId, id)) ?? [])
    return group && baskets.length ? [{ shop: group.shop, baskets }] : []
  })

/** The choice in one of the shops alone. */
export const onlyIn = (shopId: Id, selection: CartSelection = {}): CartSelection =>
  Object.fromEntries(Object.entries(selection).map(([id, ids]) => [id, isSameId(id, shopId) ? ids : []]))

export const needsPrescription = ({ shop, baskets }: CartGroup) =>
  String(shop.businessType) === '2' && baskets.some(({ product }) => String(product?.medicineType) === '1')

export interface CartPrice {
  actualPay: Amount
  /** What is missing to the shops' smallest order. */
  moqTotal?: Amount
}

export const SETTLE = '一键结算'
export const PRESCRIBED = '含处方药'

/** What the button of the cart says; only with the first text does it lead on. */
export function settleText({ actualPay, moqTotal = 0 }: CartPrice, chosen: readonly CartGroup[]): string {
  if (!Number(actualPay)) return SETTLE
  if (Number(moqTotal) > 0) return `差￥${moqTotal}起送`
  return chosen.length > 1 && chosen.some(needsPrescription) ? PRESCRIBED : SETTLE
}
