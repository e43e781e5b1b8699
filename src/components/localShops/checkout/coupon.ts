import type { Coupon } from '@/api/coupons'
import type { LocalBuyQuote } from '@/api/localOrders'
import type { Id } from '@/core/request'
import { nav } from '@/kit/nav'
import type { ShopArea } from '../nearby/shopPlace'

/** A coupon of a checkout; without an `id` none is chosen. */
export type ChosenCoupon = Pick<Coupon, 'value'> & Partial<Coupon>

export const noCoupon = (): ChosenCoupon => ({ id: undefined, value: 0 })

type Offer = Partial<Pick<LocalBuyQuote, 'usableCoupon' | 'unavailableCoupons'>>

export function couponText(coupon: ChosenCoupon, { usableCoupon }: Offer): string {
  if (coupon.id) return `-￥${coupon.value}`
  return usableCoupon?.length ? '有可用优惠券' : '暂无可用优惠券'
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
