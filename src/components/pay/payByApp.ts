import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import { native, type PayOutcome, type PayRequest } from '@/kit/native'
import { nav } from '@/kit/nav'
import { payByAlipay, payByWechat, type PayData, type PayType } from '@/api/pay'
import { isOk } from '@/core/request'
import { listenForPayment } from './hearing'

export type PayApp = 'aliPay' | 'weChat'

interface AppPayment {
  type: PayType
  data: PayData
  useBalance: boolean
  /** Yuan, for the browser's stand-in. */
  amount: number | string
}

export const PAY_FAULT = '支付遇到错误，请稍候重试'
const UNHEARD = '已付款，平台还在等待支付结果，到账前请勿重复支付。'
const UNKNOWN = '还没有收到支付结果。如果已经付款，请勿重复支付，稍后再看。'

/** `refused` is an answer of the server that starts no payment; the person has been told why. */
export type AppOutcome = PayOutcome | 'refused'

/** Asks the server for a payment and hands it to the pay app, unless the balance has paid everything. */
export async function payByApp(app: PayApp, { type, data, useBalance, amount }: AppPayment): Promise<AppOutcome> {
  if (!(await native.isInstalled(app === 'aliPay' ? 'alipay' : 'wechat'))) return 'notInstalled'
  const listen = listenForPayment(type, data)
  const body = { ...data, useBalance: useBalance ? ('1' as const) : ('0' as const) }
  const reply = await (app === 'aliPay' ? payByAlipay(type, body) : payByWechat(type, body))
  const payment = reply.data
  if (!isOk(reply) || !payment) {
    toast((!isOk(reply) && reply.msg) || PAY_FAULT)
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

  // Some pay apps call it cancelled when somebody has paid and then left by the phone's own keys.
  const isDenied = (outcome: PayOutcome) => outcome === 'cancelled' || outcome === 'failed'
  async function confirm(outcome: PayOutcome, patience = isDenied(outcome) ? 3000 : undefined): Promise<PayOutcome> {
    const isHeard = await maskWhile(listen(patience), '正在确认支付结果')
    if (isHeard) return 'paid'
    if (outcome === 'paid' && isHeard === false) await confirmDialog({ content: UNHEARD, showCancel: false })
    return outcome
  }

  // Whoever had only looked in may go back to the pay app at any time, and pay.
  let late: PayOutcome | undefined
  let isLeftOpen = false
  async function hearLate(answer: PayOutcome) {
    // The shell has only given up later than the page.
    if (answer === 'unknown') return
    late = answer
    if (!isLeftOpen || answer !== 'paid') return
    await confirm(answer)
    toast('支付成功')
    nav.showAgain()
  }

  const answer = await native.pay(request, hearLate).catch(() => 'failed' as const)
  if (answer === 'notInstalled') return answer
  let outcome = await confirm(answer)
  if (outcome === 'unknown' && !late) {
    await confirmDialog({ content: UNKNOWN, showCancel: false })
    outcome = await confirm(outcome, 3000)
  }
  if (outcome === 'unknown' && late) outcome = late === 'paid' ? await confirm(late) : late
  isLeftOpen = outcome === 'unknown'
  return outcome
}
