/** An order from several shops: the buyer's choices for each shop, and the request made from them. */
import type { UserAddress } from '@/api/addresses'
import type { BasketGroup } from '@/api/basket'
import type { LocalBuyQuote } from '@/api/localOrders'
import type { TakeoutBasketItem, TakeoutBasketShop, TakeoutShopPurchase } from '@/api/takeout'
import { toBuyList } from '@/components/localShops/cart/basket'
import type { CartSelection } from '@/components/localShops/cart/cartSelection'
import { noCoupon, type ChosenCoupon } from '@/components/localShops/checkout/coupon'
import { isSameId } from '@/core/request'
import { IMMEDIATE_DELIVERY, isImmediate } from './timeDays'

type TakeoutBasket = BasketGroup<TakeoutBasketItem, TakeoutBasketShop>

export interface ShopOrder extends TakeoutBasket {
  coupon: ChosenCoupon
  /** Text of the chosen slot. Undefined for immediate delivery. */
  time?: string
  cutlery: number
  remark: string
  quote?: LocalBuyQuote
}

/** Creates one order per shop, with the chosen rows that are still in the cart. */
export const toShopOrders = (groups: readonly TakeoutBasket[], selection: CartSelection): ShopOrder[] =>
  Object.entries(selection).flatMap(([shopId, chosen]) => {
    const group = groups.find(({ shop }) => isSameId(shop?.id, shopId))
    const ids = new Set(chosen.map(String))
    const baskets = group?.baskets.filter(({ basketId }) => ids.has(String(basketId))) ?? []
    return group && baskets.length ? [{ shop: group.shop, baskets, coupon: noCoupon(), cutlery: 1, remark: '' }] : []
  })

export const toPurchase = (
  { baskets, coupon, time, cutlery, remark }: ShopOrder,
  address: UserAddress | undefined,
): TakeoutShopPurchase => ({
  buyList: toBuyList(baskets),
  receiverInfo: { confirm_id: address?.id ?? '' },
  couponId: coupon.id,
  reserveDeliveryTime: time,
  cutleryNum: cutlery,
  remark,
})

export const timeText = ({ time }: ShopOrder) => (!time || isImmediate(time) ? IMMEDIATE_DELIVERY : `预计 ${time} 送达`)
