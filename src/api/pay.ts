/** Payment methods, and the endpoints that pay orders and top up balances. */
import { request, type ApiResponse, type Id } from '@/core/request'

export type PayType = 'normal' | 'warehouse' | 'dealer' | 'recharge' | 'liveGift' | 'takeout' | 'lifeServices'

/** Identifies an order, or holds the amount of a top-up. */
export type PayData = { orderId?: Id; orderNumber?: string } | { amount: number }

/** 1 WeChat Pay, 2 Alipay, 3 the balance. */
export interface ServerPayWay {
  id: number
  name: string
}

/** The parameters that the WeChat app needs for a payment. */
export interface WechatPayment {
  appid: string
  nonceStr: string
  mchId: string
  prepayId: string
  timeStamp: string
  paySign: string
}

const orderPaths = (prefix: string) => ({ alipay: `${prefix}/pay/ali`, wechat: `${prefix}/pay`, balance: `${prefix}/pay/balance` })

const paths: Record<PayType, { alipay: string; wechat: string; balance?: string }> = {
  normal: orderPaths('/order'),
  warehouse: orderPaths('/warehouse/order'),
  dealer: orderPaths('/dealer/order'),
  takeout: orderPaths('/takeout/order'),
  lifeServices: orderPaths('/city/order'),
  recharge: { alipay: '/user/ali/recharge', wechat: '/user/recharge' },
  liveGift: { alipay: '/live/ali/recharge', wechat: '/live/recharge' },
}

export const listPayWays = () => request<ApiResponse<ServerPayWay[]>>({ url: '/product/pay/way' })

/** With `useBalance` "1", the balance is used first. The reply 1 means that it has covered the whole amount. */
type AppPayment = PayData & { useBalance: '0' | '1' }

/** Replies with the order string for the Alipay app. */
export const payByAlipay = (type: PayType, data: AppPayment) =>
  request<ApiResponse<1 | string>>({ url: paths[type].alipay, method: 'POST', data })

export const payByWechat = (type: PayType, data: AppPayment) =>
  request<ApiResponse<1 | WechatPayment>>({ url: paths[type].wechat, method: 'POST', data })

export const payByBalance = (type: PayType, data: PayData) =>
  request<ApiResponse>({ url: paths[type].balance ?? paths.normal.balance, method: 'POST', data })
