import type { Coupon } from '@/api/coupons'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { rows } from '../../replies'
import { startOfDay } from '../../times'
import { toCents, type Cents } from '../money/cents'
import { toCoupon } from '../money/coupons'
import type { Family } from './records'
import { visitedShops } from './visits'

/** A coupon for the customers of a shop, or with `shopId` 0 for everybody. */
export interface ShopOffer {
  id: number
  shopId: number
  name: string
  /** Yuan. */
  value: number
  fullUsable: number
}

export interface LocalCoupon extends Omit<ShopOffer, 'id'> {
  id: number
  family: Family['name']
  userId: number
  offerId: number
  isUsed: boolean
  beginsAt: number
  endsAt: number
}

export const localCoupons = table<LocalCoupon>('localCoupons')

const DAY = 24 * 3600_000

/** Gives a customer the coupons of a shop. Used coupons are replaced the next day. */
function giveCoupons({ db, schedule }: Platform, { name: family, offers }: Family, userId: number, shopId: number) {
  const today = startOfDay(schedule.now())
  for (const { id: offerId, ...offer } of db(offers).list({ shopId })) {
    const isGiven = db(localCoupons).find(
      (own) =>
        own.family === family &&
        own.userId === userId &&
        own.offerId === offerId &&
        own.endsAt > schedule.now() &&
        (!own.isUsed || own.beginsAt === today),
    )
    if (!isGiven)
      db(localCoupons).add({ ...offer, family, userId, offerId, isUsed: false, beginsAt: today, endsAt: today + 15 * DAY - 1000 })
  }
}

const show = (coupon: LocalCoupon, now: number): Coupon => toCoupon({ ...coupon, type: coupon.shopId ? 1 : 0, serves: [] }, now)

const isCurrent = (coupon: LocalCoupon, now: number) => !coupon.isUsed && now < coupon.endsAt

/**
 * The user's coupons in a shop for a purchase of this value: the usable ones, best first, and the others. `usedElsewhere` are the
 * ids of those that the same checkout uses in other shops.
 */
export function couponsForPurchase(
  platform: Platform,
  family: Family,
  userId: number,
  shopId: number,
  value: Cents,
  usedElsewhere: readonly number[] = [],
) {
  const { db, schedule } = platform
  const now = schedule.now()
  for (const source of [0, shopId]) giveCoupons(platform, family, userId, source)
  const own = db(localCoupons).list(
    (coupon) => coupon.family === family.name && coupon.userId === userId && [0, shopId].includes(coupon.shopId) && isCurrent(coupon, now),
  )
  own.sort((a, b) => b.value - a.value)
  const fits = ({ fullUsable }: LocalCoupon) => value >= toCents(fullUsable)
  const usable = own.filter((coupon) => fits(coupon) && !usedElsewhere.includes(coupon.id))
  return {
    usable,
    usableCoupon: usable.map((coupon) => show(coupon, now)),
    unavailableCoupons: own
      .filter((coupon) => !usable.includes(coupon))
      .map((coupon) => ({
        ...show(coupon, now),
        unavailableReason: fits(coupon) ? '已用于本次结算的其他店铺' : `商品金额未满${coupon.fullUsable}元`,
      })),
  }
}

export function serveCoupons(platform: Platform, family: Family) {
  const { api, db, schedule } = platform
  api.post(`${family.prefix}/coupon/user/list/:pageNum/:pageSize`, 'user', (call) => {
    for (const shopId of [0, ...visitedShops(platform, family, call.user.id)]) giveCoupons(platform, family, call.user.id, shopId)
    const matchesFilter = (field: 'state' | 'type' | 'used', value: unknown) => ['', String(value)].includes(call.text(field))
    const found = db(localCoupons)
      .list({ family: family.name, userId: call.user.id })
      .map((coupon) => show(coupon, schedule.now()))
      .filter(({ state, type, used }) => matchesFilter('state', state) && matchesFilter('type', type) && matchesFilter('used', used))
    return rows(found, call)
  })
}
