import { native, type PayOutcome } from '@/kit/native'
import { payByAlipay, payByWechat, type PayData, type PayType } from '@/api/pay'
import { isOk } from '@/app/core/request'

export type PayApp = 'aliPay' | 'weChat'

interface AppPayment {
  type: PayType
  data: PayData
  useBalance: boolean
  /** Yuan, for the browser's stand-in. */
  amount: number | string
}

/** `refused` is an answer of the server that starts no payment; the person has been told why. */
export type AppOutcome = PayOutcome | 'refused'

/** Asks the server for a payment and hands it to the pay app, unless the balance has paid everything. */
export async function payByApp(app: PayApp, { type, data, useBalance, amount }: AppPayment): Promise<AppOutcome> {
  if (!(await native.isInstalled(app === 'aliPay' ? 'alipay' : 'wechat'))) return 'notInstalled'
  const body = { ...data, useBalance: useBalance ? ('1' as const) : ('0' as const) }

  if (app === 'aliPay') {
    const reply = await payByAlipay(type, body)
    if (!isOk(reply)) return 'refused'
    return Number(reply.data) === 1 ? 'paid' : native.pay({ way: 'alipay', order: String(reply.data), amount })
  }

  const reply = await payByWechat(type, body)
  if (!isOk(reply)) return 'refused'
  const payment = reply.data
  if (typeof payment !== 'object') return 'paid'
  return native.pay({
    way: 'wechat',
    appid: payment.appid,
    noncestr: payment.nonceStr,
    package: 'Sign=WXPay',
    partnerid: payment.mchId,
    prepayid: payment.prepayId,
    timestamp: payment.timeStamp,
    sign: payment.paySign,
    amount,
  })
}
