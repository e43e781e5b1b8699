/** The progress of a buyer's application. A cancellation goes directly to the shop, a refund to the platform first. */
import type { LocalOrder, LocalOrderChild, LocalServeOrder } from '@/api/localOrders'
import { payTypeText } from '@/components/localShops/orders/orderTexts'
import { caseSteps } from '@/components/localShops/refunds/caseSteps'
import type { ProgressStep } from '@/components/localShops/refunds/progressStep'
import { cancelProgress, receiverOf, refundProgress, type Progress } from './orderTexts'

export type AfterSalesKind = 'cancel' | 'refund'

export const progressOf = (kind: AfterSalesKind, record: LocalServeOrder) =>
  kind === 'cancel' ? cancelProgress(record) : refundProgress(record)

export function progressSteps(kind: AfterSalesKind, record: LocalServeOrder): ProgressStep[] {
  const progress = progressOf(kind, record)
  // A refund reaches the shop once the platform has approved it.
  const isWithShop = progress?.stage !== (kind === 'cancel' ? 'shop' : 'platform')
  const pictures = {
    application: 2,
    platform: 3,
    shop: isWithShop ? 5 : 4,
    interference: 10,
    money: progress?.stage === 'refunded' ? 7 : 6,
  }
  return caseSteps(record, progress?.reviewTitle, progress?.stage === 'refused')
    .filter(({ stage }) => kind === 'refund' || stage !== 'platform')
    .map(({ stage, title, note }) => ({ picture: `/static/takeout/order_review_${pictures[stage]}.png`, title, note }))
}

export const statusPicture = (kind: AfterSalesKind, { stage }: Progress) =>
  stage === 'refused' ? 8 : stage === 'refunded' && kind === 'cancel' ? 2 : 1

/** The order lines that the application covers, with the number of pieces. */
export const coveredGoods = (kind: AfterSalesKind, { orderChildList }: LocalOrder): { line: LocalOrderChild; count?: number }[] =>
  kind === 'cancel'
    ? orderChildList.map((line) => ({ line, count: line.skuNum }))
    : orderChildList.filter(({ serveStatus }) => Number(serveStatus)).map((line) => ({ line, count: line.serveNum }))

export function afterSalesFacts(kind: AfterSalesKind, order: LocalOrder, isDetailed: boolean): Record<string, string> {
  const { orderNumber, payType, payTime, qmOrderInfo, qmServeOrderList } = order
  const reason = kind === 'cancel' ? qmServeOrderList?.[0]?.applyReason : coveredGoods(kind, order)[0]?.line.serveReason
  return {
    ...(reason && { 退款原因: reason }),
    ...(orderNumber && { 订单号码: orderNumber }),
    ...(isDetailed && {
      ...(qmOrderInfo?.address && { 收货地址: qmOrderInfo.address }),
      收货人信息: receiverOf(order),
      ...(payType && { 支付方式: payTypeText({ payType }) }),
      ...(payTime && { 下单时间: payTime }),
    }),
  }
}
