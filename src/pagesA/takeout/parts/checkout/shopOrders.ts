/** An order over several shops: what the buyer wants of each, and what is sent for it. */
import type { UserAddress } from '@/api/addresses'
import type { BasketGroup } from '@/api/basket'
import type { LocalBuyQuote } from '@/api/localOrders'
import type { TakeoutBasketItem, TakeoutBasketShop, TakeoutShopPurchase } from '@/api/takeout'
import { toBuyList } from '@/components/localShops/basket'
import type { CartSelection } from '@/components/localShops/cart/cartSelection'
import { noCoupon, type ChosenCoupon } from '@/components/localShops/coupon'

type TakeoutBasket = BasketGroup<TakeoutBasketItem, TakeoutBasketShop>

export interface ShopOrder extends TakeoutBasket {
  coupon: ChosenCoupon
  /** The text of the chosen slot; undefined delivers at once. */
  time?: string
  /** Its day and its place in the day. */
  slot: number[]
  cutlery: number
  remark: string
  quote?: LocalBuyQuote
}

/** One order a shop, with the chosen rows that are still in the cart. */
export const toShopOrders = (groups: readonly TakeoutBasket[], selection: CartSelection): ShopOrder[] =>
  Object.entries(selection).flatMap(([shopId, chosen]) => {
    const group = groups.find(({ shop }) => String(shop.id) === shopId)
    const ids = new Set(chosen.map(String))
    const baskets = group?.baskets.filter(({ basketId }) => ids.has(String(basketId))) ?? []
    return group && baskets.length ? [{ shop: group.shop, baskets, coupon: noCoupon(), slot: [], cutlery: 1, remark: '' }] : []
  })

export const toPurchase = ({ baskets, coupon, time, cutlery, remark }: ShopOrder, address: UserAddress | undefined): TakeoutShopPurchase => ({
  buyList: toBuyList(baskets),
  receiverInfo: { confirm_id: address?.id ?? '' },
  couponId: coupon.id,
  reserveDeliveryTime: time,
  cutleryNum: cutlery,
  remark,
})

const AT_ONCE = '立即配送'
export const timeText = ({ time }: ShopOrder) => (!time || time === AT_ONCE ? AT_ONCE : `预计 ${time} 送达`)

export function couponText({ coupon, quote }: ShopOrder, hasAddress: boolean): string {
  if (!hasAddress) return '填写地址后可选'
  if (coupon.id) return `-￥${coupon.value}`
  return quote?.usableCoupon?.length ? '有可用优惠券' : '暂无可用优惠券'
}
