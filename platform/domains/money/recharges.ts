import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse } from '../../replies'
import type { Call } from '../../routes'
import { bankCards, demoUser, type User } from '../people/records'
import { toCents, type Cents } from './cents'
import { servePayType } from './payments'
import { balanceOf, adjustBalance } from './wallet'

/** What a user can spend on gifts in live rooms. */
export interface LiveBalance {
  /** The user's id. */
  id: number
  balance: Cents
}

export const liveBalances = table<LiveBalance>('liveBalances', () => [
  { id: demoUser.seller, balance: toCents(200) },
  { id: demoUser.buyer, balance: toCents(50) },
])

export const liveBalanceOf = ({ db }: Platform, userId: number): Cents => db(liveBalances).get(userId)?.balance ?? 0

/** Adds to the balance for gifts, or takes from it when negative. The caller has to check that there is enough. */
export function adjustLiveBalance(platform: Platform, userId: number, amount: Cents) {
  const balance = liveBalanceOf(platform, userId) + amount
  if (balance < 0) throw new Error(`The gift balance of user ${userId} is too low`)
  platform.db(liveBalances).add({ id: userId, balance })
}

/** Nobody can recharge or send gifts while the minor mode is on. */
export function refuseInMinorMode({ minorMode }: User) {
  if (minorMode) throw refuse('未成年人模式下无法进行打赏、充值等操作')
}

function readAmount({ number }: Call<'user'>): Cents {
  const amount = toCents(number('amount'))
  if (amount <= 0) throw refuse('请输入正确的金额')
  return amount
}

/** Recharges of the wallet and of the balance for gifts, and withdrawals to a bank card. */
export function serveRecharges(platform: Platform) {
  const { api, db } = platform

  servePayType(platform, {
    id: 'recharge',
    alipay: '/user/ali/recharge',
    wechat: '/user/recharge',
    findBill(call) {
      refuseInMinorMode(call.user)
      return { amount: readAmount(call), subject: 'wallet', info: '余额充值' }
    },
    fulfil({ userId, amount, way }) {
      adjustBalance(platform, userId, amount, 6, way === 1 ? '微信充值' : '支付宝充值')
      return true
    },
  })

  servePayType(platform, {
    id: 'liveGift',
    alipay: '/live/ali/recharge',
    wechat: '/live/recharge',
    findBill(call) {
      refuseInMinorMode(call.user)
      return { amount: readAmount(call), subject: 'live', info: '直播余额充值' }
    },
    fulfil({ userId, amount }) {
      adjustLiveBalance(platform, userId, amount)
      return true
    },
  })

  api.get('/live/user/balance', 'user', ({ user }) => ok(liveBalanceOf(platform, user.id) / 100))

  api.post('/user/balance/withdraw', 'user', (call) => {
    const { user, text } = call
    const amount = readAmount(call)
    const card = db(bankCards).find({ userId: user.id, number: text('bankNumber') })
    if (!card) throw refuse('银行卡不存在')
    if (amount > balanceOf(platform, user.id)) throw refuse('余额不足')
    // Every request is a new withdrawal. When a reply is lost, the app checks the balance before it tries again.
    adjustBalance(platform, user.id, -amount, 7, `提现到${card.bank}（${card.number.slice(-4)}）`)
    return ok(null, '提现申请已提交')
  })
}
