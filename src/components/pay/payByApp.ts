import { toast } from '@/kit/feedback'
import { native, type PayOutcome, type PayRequest } from '@/kit/native'
import { payByAlipay, payByWechat, type PayData, type PayType } from '@/api/pay'
import { isOk } from '@/core/request'

export type PayApp = 'aliPay' | 'weChat'

interface AppPayment {
  type: PayType
  data: PayData
  useBalance: boolean
  /** Yuan, for the browser's stand-in. */
  amount: number | string
}

export const PAY_FAULT = '支付遇到错误，请稍候重试'

/** `refused` is an answer of the server that starts no payment; the person has been told why. */
export type AppOutcome = PayOutcome | 'refused'

/** Asks the server for a payment and hands it to the pay app, unless the balance has paid everything. */
export async function payByApp(app: PayApp, { type, data, useBalance, amount }: AppPayment): Promise<AppOutcome> {
  if (!(await native.isInstalled(app === 'aliPay' ? 'alipay' : 'wechat'))) return 'notInstalled'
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
  return native.pay(request).catch(() => 'failed')
}
