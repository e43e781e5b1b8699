import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import { native, type PayOutcome, type PayRequest } from '@/kit/native'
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
  const outcome = await native.pay(request).catch(() => 'failed' as const)
  if (outcome === 'notInstalled') return outcome
  // Some pay apps call it cancelled when somebody has paid and then left by the phone's own keys.
  const isDenied = outcome === 'cancelled' || outcome === 'failed'
  const isHeard = await maskWhile(listen(isDenied ? 3000 : undefined), '正在确认支付结果')
  if (isHeard) return 'paid'
  if (outcome === 'paid' && isHeard === false) await confirmDialog({ content: UNHEARD, showCancel: false })
  if (outcome === 'unknown') {
    await confirmDialog({ content: UNKNOWN, showCancel: false })
    // Whoever had only looked in may have gone back to the pay app, and paid.
    if (await maskWhile(listen(3000), '正在确认支付结果')) return 'paid'
  }
  return outcome
}
