import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok } from '../../replies'
import { formatTime } from '../../times'
import { commissions } from '../live/records/windows'
import { orders } from '../mall/records/orders'
import { demoUser } from '../people/records'
import { toCents, toYuan, type Cents } from './cents'

/** 1 income, 2 spending, 5 refund, 6 recharge, 7 withdrawal. */
export type MovementKind = 1 | 2 | 5 | 6 | 7

/** Money that came into a wallet or left it. */
export interface Movement {
  id: number
  userId: number
  kind: MovementKind
  /** Below 0 when it left. */
  amount: Cents
  info: string
  /** What the wallet held then: its latest movement tells what it holds. */
  balance: Cents
  createdAt: number
}

const DAY = 24 * 3600_000

export const commissionInfo = (orderNumber: string) => `橱窗收益 订单${orderNumber}`

export const movements = table<Movement>('movements', ({ db, schedule }) => {
  const lines: [userId: number, kind: MovementKind, yuan: number, info: string, daysAgo: number][] = [
    [demoUser.buyer, 6, 4000, '支付宝充值', 40],
    [demoUser.buyer, 2, -368.9, '商城订单', 21],
    [demoUser.buyer, 5, 59, '商城订单退款', 12],
    [demoUser.seller, 6, 8000, '微信充值', 60],
    [demoUser.seller, 1, 5288.6, '店铺收入', 15],
    [demoUser.seller, 7, -500, '提现到招商银行', 8],
  ]
  const earned = db(commissions)
    .list(({ paidOut }) => paidOut)
    .map(({ userId, orderId, paidOut, settledAt }) => {
      const { orderNumber } = db(orders).need(orderId, '')
      return { userId, kind: 1 as const, amount: paidOut!, info: commissionInfo(orderNumber), createdAt: settledAt! }
    })
  const balances = new Map<number, Cents>()
  return lines
    .map(([userId, kind, yuan, info, daysAgo]) => ({
      userId,
      kind,
      amount: toCents(yuan),
      info,
      createdAt: schedule.now() - daysAgo * DAY,
    }))
    .concat(earned)
    .sort((a, b) => a.createdAt - b.createdAt)
    .map((movement) => {
      const balance = (balances.get(movement.userId) ?? 0) + movement.amount
      balances.set(movement.userId, balance)
      return { ...movement, balance }
    })
})

export const balanceOf = ({ db }: Platform, userId: number): Cents => db(movements).list({ userId }).at(-1)?.balance ?? 0

/** Puts money into a user's wallet, or with an amount below 0 takes it. The caller has seen that there is enough. */
export function moveMoney(platform: Platform, userId: number, amount: Cents, kind: MovementKind, info: string) {
  if (!amount) return
  const balance = balanceOf(platform, userId) + amount
  if (balance < 0) throw new Error(`The wallet of user ${userId} has too little`)
  platform.db(movements).add({ userId, kind, amount, info, balance, createdAt: platform.schedule.now() })
}

export function wallet(platform: Platform) {
  const { api, db } = platform
  api.get('/user/getBalance', 'user', ({ user }) => ok({ number: balanceOf(platform, user.id) / 100 }))

  api.get('/user/getBalanceInfo', 'user', ({ user, text, pageNum, pageSize }) => {
    const lines = db(movements).list(({ userId, kind }) => userId === user.id && ['', String(kind)].includes(text('status')))
    return ok(
      lines
        .reverse()
        .slice((pageNum - 1) * pageSize, pageNum * pageSize)
        .map(({ kind, amount, info, balance, createdAt }) => ({
          status: String(kind),
          number: toYuan(amount),
          info,
          balance: toYuan(balance),
          createTime: formatTime(createdAt),
        })),
    )
  })
}
