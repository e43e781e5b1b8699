/*
 * Keeps each wallet as a list of entries that carry their own running balance, so there is no
 * separate balance to update. `balanceOf` reads the last entry of a user, and `adjustBalance`
 * builds the next entry on top of it. This works only while entries stay in time order, which is
 * why the demo entries are sorted before their balances are worked out. The endpoints turn cents
 * into yuan on the way out.
 */
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok } from '../../replies'
import { formatTime } from '../../times'
import { commissions } from '../live/records/windows'
import { orders } from '../mall/records/orders'
import { demoUser } from '../people/records'
import { toCents, toYuan, type Cents } from './cents'

/** 1 income, 2 spending, 5 refund, 6 recharge, 7 withdrawal. */
export type TransactionKind = 1 | 2 | 5 | 6 | 7

/** An entry in the history of a wallet. */
export interface WalletTransaction {
  id: number
  userId: number
  kind: TransactionKind
  /** Negative for money that left the wallet. */
  amount: Cents
  info: string
  /** The balance after this entry. That of the latest entry is the current balance. */
  balance: Cents
  createdAt: number
}

const DAY = 24 * 3600_000

/**
 * Demo payouts take their `info` from here, so a change of wording also changes those entries.
 */
export const commissionInfo = (orderNumber: string) => `橱窗收益 订单${orderNumber}`

export const walletTransactions = table<WalletTransaction>('movements', ({ db, schedule }) => {
  const lines: [userId: number, kind: TransactionKind, yuan: number, info: string, daysAgo: number][] = [
    [demoUser.buyer, 6, 4000, '支付宝充值', 40],
    [demoUser.buyer, 2, -368.9, '商城订单', 21],
    [demoUser.buyer, 5, 59, '商城订单退款', 12],
    [demoUser.seller, 6, 8000, '微信充值', 60],
    [demoUser.seller, 1, 5288.6, '店铺收入', 15],
    [demoUser.seller, 7, -500, '提现到招商银行', 8],
  ]
  // Commissions without a payout, or with a payout of 0, get no entry. The filter is also what
  // makes `paidOut!` below hold.
  const earned = db(commissions)
    .list(({ paidOut }) => paidOut)
    .map(({ userId, orderId, paidOut, settledAt }) => {
      const { orderNumber } = db(orders).need(orderId, '')
      return { userId, kind: 1 as const, amount: paidOut!, info: commissionInfo(orderNumber), createdAt: settledAt! }
    })
  // The running balance of each user, in cents, while the sorted entries are walked from old to
  // new. For the buyer's own lines, 4000 yuan, then -368.9, then 59 give 400000, 363110 and
  // 369010.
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
    .map((transaction) => {
      const balance = (balances.get(transaction.userId) ?? 0) + transaction.amount
      balances.set(transaction.userId, balance)
      return { ...transaction, balance }
    })
})

/**
 * A user without entries has a balance of 0.
 */
export const balanceOf = ({ db }: Platform, userId: number): Cents => db(walletTransactions).list({ userId }).at(-1)?.balance ?? 0

/** Adds money to a user's wallet, or takes it when negative. The caller has to check that there is enough. */
export function adjustBalance(platform: Platform, userId: number, amount: Cents, kind: TransactionKind, info: string) {
  // A change of 0 leaves no entry in the history.
  if (!amount) return
  const balance = balanceOf(platform, userId) + amount
  // A balance of exactly 0 is allowed. The error is thrown before the entry is added, so the
  // history stays as it was.
  if (balance < 0) throw new Error(`The wallet balance of user ${userId} is too low`)
  platform.db(walletTransactions).add({ userId, kind, amount, info, balance, createdAt: platform.schedule.now() })
}

export function serveWallet(platform: Platform) {
  const { api, db } = platform
  api.get('/user/getBalance', 'user', ({ user }) => ok({ number: balanceOf(platform, user.id) / 100 }))

  api.get('/user/getBalanceInfo', 'user', ({ user, text, pageNum, pageSize }) => {
    // `status` holds a transaction kind here, and an empty one selects all kinds. Page 2 with 10
    // per page then takes entries 10 to 19, counted from 0 with the newest first.
    const lines = db(walletTransactions).list(({ userId, kind }) => userId === user.id && ['', String(kind)].includes(text('status')))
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
