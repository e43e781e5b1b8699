/*
 * Decides which order lines a coupon covers and whether it can be used, and serves the coupon
 * lists. Both lists go through one path: records become the app's form, are filtered on that form
 * and then paged. Validity is worked out from the current time on each call, never stored.
 */
import type { Coupon, CouponScope } from '@/api/coupons'
import type { Platform } from '../../platform'
import { rows } from '../../replies'
import type { Call } from '../../routes'
import { formatTime } from '../../times'
import type { Product } from '../mall/records/goods'
import { sumOf, toCents, type Cents } from './cents'
import { couponOffers, userCoupons, type CouponOffer, type UserCoupon } from './couponRecords'

export interface PricedLine {
  product: Product
  total: Cents
}

/**
 * Clears the last four digits: 20315 becomes 20000, the form in which `serves` holds categories.
 */
const topCategory = ({ categoryId }: Product) => Math.floor(categoryId / 10000) * 10000

/** The lines that a coupon applies to. */
export function eligibleLines<Line extends PricedLine>({ type, serves }: CouponOffer, lines: Line[]): Line[] {
  if (type === 0) return lines
  return lines.filter(({ product }) => serves.includes(type === 1 ? product.shopId : topCategory(product)))
}

/** Why a coupon cannot be used for these lines. Empty when it can. */
export function couponProblem(coupon: UserCoupon, lines: PricedLine[], now: number): string {
  // The first failing check supplies the message, so a used coupon that has also expired is
  // reported as used.
  if (coupon.isUsed) return '优惠券已使用'
  if (now >= coupon.endsAt) return '优惠券已过期'
  if (now < coupon.beginsAt) return '优惠券尚未到使用时间'
  const eligible = eligibleLines(coupon, lines)
  // Needed for coupons without a minimum: the sum of no lines is 0, which is not below 0, so the
  // next check would let them pass.
  if (!eligible.length) return '没有适用此优惠券的商品'
  // Only eligible lines count towards the minimum. For 199 yuan, 19899 cents fall short and 19900
  // are enough.
  return sumOf(eligible, ({ total }) => total) < toCents(coupon.fullUsable) ? `适用商品未满${coupon.fullUsable}元` : ''
}

export function toCoupon(coupon: CouponOffer & { isUsed?: boolean }, now: number): Coupon {
  const { id, name, value, fullUsable, type, beginsAt, endsAt, isUsed } = coupon
  return {
    id,
    name,
    value,
    fullUsable,
    type: String(type) as CouponScope,
    beginTime: formatTime(beginsAt),
    endTime: formatTime(endsAt),
    state: now >= endsAt ? 1 : now < beginsAt ? 2 : 0,
    used: isUsed ? 1 : 0,
  }
}

/** A user's coupons, and those on offer. */
export function coupons({ api, db, schedule }: Platform) {
  const list = (call: Call, records: CouponOffer[]) => {
    // An empty filter field matches everything.
    const matchesFilter = (field: 'state' | 'type' | 'used', value: unknown) => ['', String(value)].includes(call.text(field))
    const found = records
      .map((coupon) => toCoupon(coupon, schedule.now()))
      // Coupons that are not valid yet (2) are listed with the valid ones (0).
      .filter(
        ({ state, type, used }) =>
          matchesFilter('state', state === 2 ? 0 : state) && matchesFilter('type', type) && matchesFilter('used', used),
      )
    return rows(found, call)
  }

  api.post('/activity/coupon/user/list/:pageNum/:pageSize', 'user', (call) => list(call, db(userCoupons).list({ userId: call.user.id })))

  api.post('/activity/coupon/list/:pageNum/:pageSize', 'anyone', (call) => list(call, db(couponOffers).list()))
}
