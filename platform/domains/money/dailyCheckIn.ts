import type { SignInDay } from '@/api/points'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse } from '../../replies'
import { startOfDay } from '../../times'
import type { CouponOffer } from './couponRecords'
import { userCoupons } from './couponRecords'
import { toCoupon } from './coupons'
import { adjustPoints } from './points'

interface CheckIn {
  id: number
  userId: number
  /** The day within a round, from 1. */
  day: number
  signedAt: number
}

const checkIns = table<CheckIn>('signIns')

const DAY = 24 * 3600_000
const POINTS_PER_DAY = 10
/** The coupon of each day: its value, and the minimum order total, in yuan. */
const rewards = [
  [2, 30],
  [3, 50],
  [5, 60],
  [3, 30],
  [5, 50],
  [8, 80],
  [20, 100],
] as const

/**
 * The daily check-in, in rounds of seven days. Each day earns a coupon and some points, and a missed day does not restart the
 * round.
 */
export function serveDailyCheckIn(platform: Platform) {
  const { api, db, schedule } = platform
  const last = (userId: number) => db(checkIns).list({ userId }).at(-1)
  const hasCheckedIn = (userId: number) => (last(userId)?.signedAt ?? 0) >= startOfDay(schedule.now())
  /** The number of days checked in during the current round. A completed round still counts until the day is over. */
  const countCheckIns = (userId: number) => {
    const { day = 0 } = last(userId) ?? {}
    return day === rewards.length && !hasCheckedIn(userId) ? 0 : day
  }

  /** The coupon for a day of the round. It is valid from the day of `signedAt`. */
  const couponOf = (day: number, signedAt: number): Omit<CouponOffer, 'id'> => {
    const [value, fullUsable] = rewards[day - 1]!
    const beginsAt = startOfDay(signedAt)
    return { name: `签到第${day}天红包`, value, fullUsable, type: 0, serves: [], beginsAt, endsAt: beginsAt + 15 * DAY - 1000 }
  }

  api.get('/activity/register/config', 'user', ({ user }) => {
    const signed = countCheckIns(user.id)
    const days = rewards.map((_, at): SignInDay => ({ id: at + 1, remake: `第${at + 1}天`, isRegister: at < signed ? 1 : 0 }))
    return { code: 200, msg: '查询成功', rows: days, total: days.length }
  })

  api.get('/activity/register/isRegister', 'user', ({ user }) => ok(null, hasCheckedIn(user.id) ? 'Y' : 'N'))

  api.get('/activity/register/registerRecord', 'user', ({ user }) => ok(db(checkIns).list({ userId: user.id })))

  api.get('/activity/register/registerReward/:day', 'user', ({ user, number }) => {
    const day = number('day')
    if (!rewards[day - 1]) throw refuse('签到奖励不存在')
    const signed = day <= countCheckIns(user.id) ? db(checkIns).list({ userId: user.id, day }).at(-1) : undefined
    const coupon = { ...couponOf(day, signed?.signedAt ?? schedule.now()), id: day }
    return ok([{ coupon: toCoupon(coupon, schedule.now()) }, { point: POINTS_PER_DAY }])
  })

  api.post('/activity/register', 'user', ({ user }) => {
    if (hasCheckedIn(user.id)) throw refuse('今日已签到')
    const day = countCheckIns(user.id) + 1
    db(checkIns).add({ userId: user.id, day, signedAt: schedule.now() })
    db(userCoupons).add({ ...couponOf(day, schedule.now()), userId: user.id, isUsed: false, activityId: 0 })
    adjustPoints(platform, user.id, POINTS_PER_DAY, '每日签到', `签到第${day}天`)
    return ok(null, '签到成功')
  })
}
