import type { SignInDay } from '@/api/points'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse } from '../../replies'
import { dayBreak } from '../../times'
import type { CouponOffer } from './couponRecords'
import { userCoupons } from './couponRecords'
import { toCoupon } from './coupons'
import { movePoints } from './points'

interface SignIn {
  id: number
  userId: number
  /** The day of the round, from 1. */
  day: number
  signedAt: number
}

const signIns = table<SignIn>('signIns')

const DAY = 24 * 3600_000
const POINTS_A_DAY = 10
/** What each day of a round brings: yuan, and the total from which they count. */
const rewards = [
  [2, 30],
  [3, 50],
  [5, 60],
  [3, 30],
  [5, 50],
  [8, 80],
  [20, 100],
] as const

/** The daily sign-in: rounds of seven days, each with a coupon and some points. A missed day only delays the next. */
export function attendance(platform: Platform) {
  const { api, db, schedule } = platform
  const last = (userId: number) => db(signIns).list({ userId }).at(-1)
  const hasSigned = (userId: number) => (last(userId)?.signedAt ?? 0) >= dayBreak(schedule.now())
  /** How many days of the present round are signed. A full round shows until its last day is over. */
  const countSigned = (userId: number) => {
    const { day = 0 } = last(userId) ?? {}
    return day === rewards.length && !hasSigned(userId) ? 0 : day
  }

  /** As of the day on which it was or can be had. */
  const couponOf = (day: number, signedAt: number): Omit<CouponOffer, 'id'> => {
    const [value, fullUsable] = rewards[day - 1]!
    const beginsAt = dayBreak(signedAt)
    return { name: `签到第${day}天红包`, value, fullUsable, type: 0, serves: [], beginsAt, endsAt: beginsAt + 15 * DAY - 1000 }
  }

  api.get('/activity/register/config', 'user', ({ user }) => {
    const signed = countSigned(user.id)
    const days = rewards.map((_, at): SignInDay => ({ id: at + 1, remake: `第${at + 1}天`, isRegister: at < signed ? 1 : 0 }))
    return { code: 200, msg: '查询成功', rows: days, total: days.length }
  })

  api.get('/activity/register/isRegister', 'user', ({ user }) => ok(null, hasSigned(user.id) ? 'Y' : 'N'))

  api.get('/activity/register/registerRecord', 'user', ({ user }) => ok(db(signIns).list({ userId: user.id })))

  api.get('/activity/register/registerReward/:day', 'user', ({ user, number }) => {
    const day = number('day')
    if (!rewards[day - 1]) throw refuse('签到奖励不存在')
    const signed = day <= countSigned(user.id) ? db(signIns).list({ userId: user.id, day }).at(-1) : undefined
    const coupon = { ...couponOf(day, signed?.signedAt ?? schedule.now()), id: day }
    return ok([{ coupon: toCoupon(coupon, schedule.now()) }, { point: POINTS_A_DAY }])
  })

  api.post('/activity/register', 'user', ({ user }) => {
    if (hasSigned(user.id)) throw refuse('今日已签到')
    const day = countSigned(user.id) + 1
    db(signIns).add({ userId: user.id, day, signedAt: schedule.now() })
    db(userCoupons).add({ ...couponOf(day, schedule.now()), userId: user.id, isUsed: false, activityId: 0 })
    movePoints(platform, user.id, POINTS_A_DAY, '每日签到', `签到第${day}天`)
    return ok(null, '签到成功')
  })
}
