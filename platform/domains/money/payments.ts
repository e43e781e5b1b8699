import { randomBytes } from 'node:crypto'
import { addresses } from '../../addresses'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse } from '../../replies'
import type { Call } from '../../routes'
import { toYuan, type Cents } from './cents'
import { balanceOf, adjustBalance } from './wallet'

/** What a user is about to pay. */
export interface Bill {
  amount: Cents
  /** Tells `fulfil` what is paid for. */
  subject: string
  /** Describes the payment in the wallet. */
  info: string
}

export interface Payment extends Bill {
  id: number
  /** A secret that proves that a payment report is genuine. */
  sign: string
  type: string
  userId: number
  /** 1 WeChat Pay, 2 Alipay, 3 the balance alone. */
  way: 1 | 2 | 3
  /** The part paid from the balance; a pay app pays the rest. */
  fromBalance: Cents
  /** `returned`: the payment was not accepted, and the money was refunded. */
  state: 'open' | 'paid' | 'returned'
}

/** Something that can be paid for, such as an order or a recharge. Domains register theirs with `servePayType`. */
export interface PayType {
  /** The name of the pay type in the app. */
  id: string
  alipay: string
  wechat: string
  /** Absent when paying from the balance is not possible. */
  balance?: string
  /** Returns what the request wants to pay, or refuses. */
  findBill(call: Call<'user'>): Bill
  /** Delivers what was paid for. Returns false when that is no longer possible. */
  fulfil(payment: Payment): boolean
}

const payTypes = table<PayType>('payTypes')
const payments = table<Payment>('payments')

export function servePayType(platform: Platform, type: PayType) {
  const { api, db } = platform
  db(payTypes).add(type)

  /** Opens a payment. If the balance covers all of it, it is completed at once. */
  function open(call: Call<'user'>, balance: Cents, app: 1 | 2): Payment {
    const bill = type.findBill(call)
    const fromBalance = Math.min(balance, bill.amount)
    const payment = db(payments).add({
      ...bill,
      sign: randomBytes(24).toString('base64url'),
      type: type.id,
      userId: call.user.id,
      way: fromBalance === bill.amount ? 3 : app,
      fromBalance,
      state: 'open',
    })
    if (payment.fromBalance === bill.amount) complete(platform, payment)
    return payment
  }

  const openForApp = (call: Call<'user'>, app: 1 | 2) =>
    open(call, type.balance && call.text('useBalance') === '1' ? balanceOf(platform, call.user.id) : 0, app)

  api.post(type.alipay, 'user', (call) => {
    const { id, sign, state, amount, fromBalance } = openForApp(call, 2)
    if (state === 'paid') return ok(1)
    const order = { method: 'alipay.trade.app.pay', out_trade_no: String(id), total_amount: toYuan(amount - fromBalance), sign }
    return ok(String(new URLSearchParams(order)))
  })

  api.post(type.wechat, 'user', (call) => {
    const { id, sign, state } = openForApp(call, 1)
    if (state === 'paid') return ok(1)
    const timeStamp = String(Math.floor(platform.schedule.now() / 1000))
    return ok({ appid: 'wx-local', nonceStr: sign.slice(0, 16), mchId: 'local', prepayId: `wx${id}`, timeStamp, paySign: sign })
  })

  if (type.balance)
    api.post(type.balance, 'user', (call) => {
      const balance = balanceOf(platform, call.user.id)
      if (type.findBill(call).amount > balance) throw refuse('余额不足')
      open(call, balance, 1)
      return ok(null, '支付成功')
    })
}

/** Completes a payment when the money has arrived. A second report of the same payment changes nothing. */
function complete(platform: Platform, payment: Payment) {
  const { db } = platform
  if (payment.state === 'paid') return
  const isFulfilled =
    payment.state === 'open' &&
    balanceOf(platform, payment.userId) >= payment.fromBalance &&
    db(payTypes).need(payment.type, '').fulfil(payment)
  payment.state = isFulfilled ? 'paid' : 'returned'
  if (!isFulfilled) throw refuse('订单已关闭或余额有变动，支付的金额已原路退回')
  adjustBalance(platform, payment.userId, -payment.fromBalance, 2, payment.info)
}

/** Lists the payment methods, and takes the reports of the payment providers. */
export function servePayWays(platform: Platform) {
  const { api, site, db } = platform

  api.get('/product/pay/way', 'anyone', () =>
    ok([
      { id: 1, name: '微信支付' },
      { id: 2, name: '支付宝' },
      { id: 3, name: '余额' },
    ]),
  )

  // Takes what the app has passed to the pay app: `sign` for WeChat Pay, `order` for Alipay.
  site.post(`${addresses.payApps}/paid`, 'anyone', ({ text }) => {
    const sign = text('sign') || new URLSearchParams(text('order')).get('sign')
    const payment = sign && db(payments).find({ sign })
    if (!payment) throw refuse('支付订单不存在')
    complete(platform, payment)
    return ok(null)
  })
}
