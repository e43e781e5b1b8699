/** How far a buyer's application is: a cancellation goes to the shop at once, a refund to the platform first. */
import type { LocalOrder, LocalOrderChild, LocalServeOrder } from '@/api/localOrders'
import { payTypeText } from '@/components/localShops/orders/orderTexts'
import { caseSteps } from '@/components/localShops/refunds/caseSteps'
import type { ProgressStep } from '@/components/localShops/refunds/progressStep'
import { cancelProgress, receiverOf, refundProgress, type Progress } from './orderTexts'

export type ServeKind = 'cancel' | 'refund'

export const progressOf = (kind: ServeKind, record: LocalServeOrder) =>
  kind === 'cancel' ? cancelProgress(record) : refundProgress(record)

export function progressSteps(kind: ServeKind, record: LocalServeOrder): ProgressStep[] {
  const progress = progressOf(kind, record)
  // A refund has come to the shop once the platform has let it pass.
  const isWithShop = progress?.stage !== (kind === 'cancel' ? 'shop' : 'platform')
  const pictures = {
    application: 2,
    platform: 3,
    shop: isWithShop ? 5 : 4,
    interference: 10,
    money: progress?.stage === 'refunded' ? 7 : 6,
  }
  return caseSteps(record, progress?.review, progress?.stage === 'refused')
    .filter(({ stage }) => kind === 'refund' || stage !== 'platform')
    .map(({ stage, title, note }) => ({ picture: `/static/takeout/order_review_${pictures[stage]}.png`, title, note }))
}

export const statusPicture = (kind: ServeKind, { stage }: Progress) =>
  stage === 'refused' ? 8 : stage === 'refunded' && kind === 'cancel' ? 2 : 1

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
