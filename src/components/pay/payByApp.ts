import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import { native, type PayOutcome, type PayRequest } from '@/kit/native'
import { nav } from '@/kit/nav'
import { payByAlipay, payByWechat, type PayData, type PayType } from '@/api/pay'
import { isOk } from '@/core/request'
import { createPaymentPoll } from './paymentConfirmation'

export type PayApp = 'aliPay' | 'weChat'

interface AppPayment {
  type: PayType
  data: PayData
  useBalance: boolean
  /** In yuan, for the simulated pay app in browsers. */
  amount: number | string
}

export const PAYMENT_ERROR = '支付遇到错误，请稍候重试'
const NOT_CONFIRMED_YET = '已付款，平台还在等待支付结果，到账前请勿重复支付。'
const NO_RESULT_YET = '还没有收到支付结果。如果已经付款，请勿重复支付，稍后再看。'

/** `refused`: the server did not start a payment, and the user was told why. */
export type AppOutcome = PayOutcome | 'refused'

/** Requests a payment from the server and opens the pay app with it, unless the balance covers everything. */
export async function payByApp(app: PayApp, { type, data, useBalance, amount }: AppPayment): Promise<AppOutcome> {
  if (!(await native.isInstalled(app === 'aliPay' ? 'alipay' : 'wechat'))) return 'notInstalled'
  const pollPayment = createPaymentPoll(type, data)
  const body = { ...data, useBalance: useBalance ? ('1' as const) : ('0' as const) }
  const reply = await (app === 'aliPay' ? payByAlipay(type, body) : payByWechat(type, body))
  const payment = reply.data
  if (!isOk(reply) || !payment) {
    toast((!isOk(reply) && reply.msg) || PAYMENT_ERROR)
    return 'refused'
  }
  if (Number(payment) === 1) return 'paid'

  const request: PayRequest =
    typeof payment === 'object'
      ? {
          way: 'wechat',
          appid: payment.appid,
          noncestr: payment.nonceStr,
          package: 'Sign=WXPay',
          partnerid: payment.mchId,
          prepayid: payment.prepayId,
          timestamp: payment.timeStamp,
          sign: payment.paySign,
          amount,
        }
      : { way: 'alipay', order: String(payment), amount }

  // Some pay apps report "cancelled" if the user pays and then leaves with the system keys, so the server is asked, too.
  const isDenied = (outcome: PayOutcome) => outcome === 'cancelled' || outcome === 'failed'
  async function confirm(outcome: PayOutcome, timeout = isDenied(outcome) ? 3000 : undefined): Promise<PayOutcome> {
    const isConfirmed = await maskWhile(pollPayment(timeout), '正在确认支付结果')
    if (isConfirmed) return 'paid'
    if (outcome === 'paid' && isConfirmed === false) await confirmDialog({ content: NOT_CONFIRMED_YET, showCancel: false })
    return outcome
  }

  // A user who has only looked at the page can return to the pay app at any time, and still pay.
  let lateOutcome: PayOutcome | undefined
  let isUnresolved = false
  async function onLateOutcome(answer: PayOutcome) {
    // The shell has given up as well, later than the page.
    if (answer === 'unknown') return
    lateOutcome = answer
    if (!isUnresolved || answer !== 'paid') return
    await confirm(answer)
    toast('支付成功')
    nav.refresh()
  }

  const answer = await native.pay(request, onLateOutcome).catch(() => 'failed' as const)
  if (answer === 'notInstalled') return answer
  let outcome = await confirm(answer)
  if (outcome === 'unknown' && !lateOutcome) {
    await confirmDialog({ content: NO_RESULT_YET, showCancel: false })
    outcome = await confirm(outcome, 3000)
  }
  if (outcome === 'unknown' && lateOutcome) outcome = lateOutcome === 'paid' ? await confirm(lateOutcome) : lateOutcome
  isUnresolved = outcome === 'unknown'
  return outcome
}
