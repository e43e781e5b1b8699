import type { Coupon } from '@/api/coupons'
import type { LocalBuyQuote } from '@/api/localOrders'
import { isSameId, type Id } from '@/core/request'
import { nav } from '@/kit/nav'
import type { ShopArea } from '../nearby/shopPlace'
import { hasLostOrder } from './placeOrder'

/** A coupon of a checkout; without an `id` none is chosen. */
export type ChosenCoupon = Pick<Coupon, 'value'> & Partial<Coupon>

export const noCoupon = (): ChosenCoupon => ({ id: undefined, value: 0 })

type Offer = Partial<Pick<LocalBuyQuote, 'usableCoupon' | 'unavailableCoupons'>>

export function couponText(coupon: ChosenCoupon, { usableCoupon }: Offer): string {
  if (coupon.id) return `-￥${coupon.value}`
  return usableCoupon?.length ? '有可用优惠券' : '暂无可用优惠券'
}

/**
 * The chosen coupon after a new quote, or none: one that has run out, has gone into another order or asks for more goods would
 * have the order refused.
 */
export function keepCoupon(chosen: ChosenCoupon, { usableCoupon, unavailableCoupons, discount }: LocalBuyQuote): ChosenCoupon {
  const isIn = (coupons: Coupon[] = []) => coupons.some(({ id }) => isSameId(id, chosen.id))
  const isGone = !isIn(usableCoupon) && !Number(discount) && !hasLostOrder()
  return isGone || isIn(unavailableCoupons) ? noCoupon() : chosen
}

/** Opens the coupons of a checkout. The choice comes as an event; `fromCarShopId` is the shop of a cart that it is for. */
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
