/** How far a buyer's application is: a cancellation goes to the shop at once, a refund to the platform first. */
import type { LocalOrder, LocalOrderChild, LocalServeOrder } from '@/api/localOrders'
import { interferenceText, payTypeText } from '@/components/localShops/orders/orderTexts'
import type { ProgressStep } from '@/components/localShops/refunds/progressStep'
import { cancelProgress, receiverOf, refundProgress, type Progress } from './orderTexts'

export type ServeKind = 'cancel' | 'refund'

export const progressOf = (kind: ServeKind, record: LocalServeOrder) => (kind === 'cancel' ? cancelProgress(record) : refundProgress(record))

const stepPicture = (number: number) => `/static/takeout/order_review_${number}.png`

export function progressSteps(kind: ServeKind, record: LocalServeOrder): ProgressStep[] {
  const progress = progressOf(kind, record)
  const interference = interferenceText(record)
  const { applyTime = '', revieweTime, businessRevieweTime, interfereTime } = record
  // A refund has come to the shop once the platform has let it pass.
  const isWithShop = progress?.stage !== (kind === 'cancel' ? 'shop' : 'platform')
  return [
    { picture: stepPicture(2), title: '提交申请', note: applyTime },
    ...(kind === 'refund' ? [{ picture: stepPicture(3), title: '平台审核', note: revieweTime || '预计1小时内完成' }] : []),
    { picture: stepPicture(isWithShop ? 5 : 4), title: progress?.review ?? '', note: businessRevieweTime || '预计12小时内完成' },
    ...(interference ? [{ picture: stepPicture(10), title: interference.title, note: interfereTime || '将在24小时内为您跟进处理' }] : []),
    ...(progress?.stage === 'refused' && !interference
      ? []
      : [{ picture: stepPicture(progress?.stage === 'refunded' ? 7 : 6), title: '退款到账', note: '预计1-3个工作日到账' }]),
  ]
}

export const statusPicture = (kind: ServeKind, { stage }: Progress) => (stage === 'refused' ? 8 : stage === 'refunded' && kind === 'cancel' ? 2 : 1)

/** The lines that the application is about, with how many of each. */
export const servedGoods = (kind: ServeKind, { orderChildList }: LocalOrder): { line: LocalOrderChild; count?: number }[] =>
  kind === 'cancel'
    ? orderChildList.map((line) => ({ line, count: line.skuNum }))
    : orderChildList.filter(({ serveStatus }) => Number(serveStatus)).map((line) => ({ line, count: line.serveNum }))

export function serveFacts(kind: ServeKind, order: LocalOrder, isWhole: boolean): Record<string, string> {
  const { orderNumber, payType, payTime, qmOrderInfo, qmServeOrderList } = order
  const reason = kind === 'cancel' ? qmServeOrderList?.[0]?.applyReason : servedGoods(kind, order)[0]?.line.serveReason
  return {
    ...(reason && { 退款原因: reason }),
    ...(orderNumber && { 订单号码: orderNumber }),
    ...(isWhole && {
      ...(qmOrderInfo?.address && { 收货地址: qmOrderInfo.address }),
      收货人信息: receiverOf(order),
      ...(payType && { 支付方式: payTypeText({ payType }) }),
      ...(payTime && { 下单时间: payTime }),
    }),
  }
}
