/*
 * Defines the coupons on offer and the copies that users hold, with demo data for both. A user's
 * coupon repeats the offer's terms instead of pointing to it, so it can be checked without looking
 * the offer up. Validity is stored as moments computed from the start of the current day.
 */
import { table } from '../../records'
import { startOfDay } from '../../times'
import { demoUser } from '../people/records'

export interface CouponOffer {
  id: number
  name: string
  /** In yuan. `fullUsable` is the order total that the coupon requires. */
  value: number
  fullUsable: number
  /** Valid for 0 all goods, 1 certain shops, 2 certain categories. */
  type: 0 | 1 | 2
  /** The ids of those shops or top-level categories. */
  serves: number[]
  beginsAt: number
  /**
   * Exclusive: the coupon checks treat this very moment as expired.
   */
  endsAt: number
}

export interface UserCoupon extends CouponOffer {
  userId: number
  isUsed: boolean
  /** The announcement that came with the coupon; 0 for none. */
  activityId: number
}

const DAY = 24 * 3600_000
/** Coupons expire with the last second of a day. */
const LAST_SECOND = -1000

export const couponOffers = table<CouponOffer>('couponOffers', ({ schedule }) => {
  const today = startOfDay(schedule.now())
  // Defaults that a row can override, as its own fields follow the spread. With today as 1 May,
  // `endsAt` is midnight of 1 June less one second, 31 May 23:59:59.
  const offer = { type: 0 as const, serves: [], beginsAt: today - 10 * DAY, endsAt: today + 31 * DAY + LAST_SECOND }
  return [
    { ...offer, name: '满200减30', value: 30, fullUsable: 200 },
    { ...offer, name: '无门槛红包', value: 5, fullUsable: 0 },
    { ...offer, name: '林夏的生活馆专享券', value: 20, fullUsable: 99, type: 1, serves: [1] },
    { ...offer, name: '数码尖货立减券', value: 200, fullUsable: 2000, type: 2, serves: [10000, 20000] },
    { ...offer, name: '周末满500减80', value: 80, fullUsable: 500, beginsAt: today + DAY },
    { ...offer, name: '年货节满300减50', value: 50, fullUsable: 300 },
    { ...offer, name: '夏日清凉券', value: 15, fullUsable: 100, beginsAt: today - 90 * DAY, endsAt: today - 60 * DAY + LAST_SECOND },
    { ...offer, name: '美妆个护满199减25', value: 25, fullUsable: 199, type: 2, serves: [80000, 90000] },
  ]
})

export const userCoupons = table<UserCoupon>('userCoupons', ({ db, schedule }) => {
  // Leaves out the offer's id, as the copy is a record of its own. The offer with id 6 becomes a
  // used coupon.
  const taken = [demoUser.buyer, demoUser.seller].flatMap((userId) =>
    db(couponOffers)
      .list()
      .map(({ id, ...offer }) => ({ ...offer, userId, isUsed: id === 6, activityId: 0 })),
  )
  // The defaults precede `...coupon` below, so the third coupon keeps its type 2 and its
  // categories.
  const welcome = [
    { name: '新人无门槛券', value: 5, fullUsable: 0 },
    { name: '新人满减券', value: 20, fullUsable: 199 },
    { name: '数码家电券', value: 100, fullUsable: 1999, type: 2 as const, serves: [10000, 20000, 30000] },
  ].map((coupon) => ({
    type: 0 as const,
    serves: [],
    ...coupon,
    userId: demoUser.newcomer,
    isUsed: false,
    activityId: 2,
    beginsAt: startOfDay(schedule.now()),
    endsAt: startOfDay(schedule.now()) + 31 * DAY + LAST_SECOND,
  }))
  return [...taken, ...welcome]
})
