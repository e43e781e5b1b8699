import type { Coupon } from '@/api/coupons'
import type { LocalBuyQuote } from '@/api/localOrders'
import { isSameId, type Id } from '@/core/request'
import { nav } from '@/kit/nav'
import type { ShopArea } from '../nearby/shopPlace'

/** The coupon chosen in a checkout. Without an `id`, none is chosen. */
export type ChosenCoupon = Pick<Coupon, 'value'> & Partial<Coupon>

export const noCoupon = (): ChosenCoupon => ({ id: undefined, value: 0 })

type Offer = Partial<Pick<LocalBuyQuote, 'usableCoupon' | 'unavailableCoupons'>>

export function couponText(coupon: ChosenCoupon, { usableCoupon }: Offer): string {
  if (coupon.id) return `-￥${coupon.value}`
  return usableCoupon?.length ? '有可用优惠券' : '暂无可用优惠券'
}

/**
 * Keeps the chosen coupon after a new quote, unless it has expired, was used for another order or requires a higher total. The
 * server would refuse an order with such a coupon. While an order is unconfirmed, a used coupon stays chosen: that order may be the
 * one that uses it, and the next one replaces it.
 */
export function keepCoupon(
  chosen: ChosenCoupon,
  { usableCoupon, unavailableCoupons, discount }: LocalBuyQuote,
  hasUnconfirmedOrder: boolean,
): ChosenCoupon {
  const isIn = (coupons: Coupon[] = []) => coupons.some(({ id }) => isSameId(id, chosen.id))
  const isUnusable = !isIn(usableCoupon) && !Number(discount) && !hasUnconfirmedOrder
  return isUnusable || isIn(unavailableCoupons) ? noCoupon() : chosen
}

/**
 * Opens the coupons that a checkout offers. The choice arrives as an event. In a cart, `fromCarShopId` is the shop that the
 * coupon is for.
 */
export function openCoupons(
  area: ShopArea,
  coupon: ChosenCoupon,
  { usableCoupon = [], unavailableCoupons = [] }: Offer,
  fromCarShopId?: Id,
) {
  nav.push(`/pagesA/${area}/store/storeRedBag`, {
    couponsObj: JSON.stringify({ usableCoupon, unavailableCoupons }),
    selectCouponInfo: JSON.stringify(coupon),
    ...(fromCarShopId !== undefined && { fromCarShopId }),
  })
}
