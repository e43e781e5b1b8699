/** What buyers read about their orders, in takeout and in life services. */
import type { LocalOrder, LocalServeOrder } from '@/api/localOrders'

export interface CardHeader {
  text: string
  isMarked?: boolean
}

export const hasAfterSales = ({ isServe }: LocalOrder) => Number(isServe) === 1

/** Whether the after-sales case is over, by a refusal or by a paid refund. The order is then as open as before. */
export const isCaseClosed = ({ qmServeOrderList }: LocalOrder) => {
  const current = qmServeOrderList?.[0]
  return Number(current?.cancelSchedule) === 3 || [4, 5].includes(Number(current?.onlyReturnSchedule))
}

const afterSalesTexts = ['', '售后申请中', '售后处理中', '售后完成', '售后驳回', '售后已取消']

/** The state of an order's latest after-sales request. */
export const afterSalesText = ({ qmServeOrderList }: LocalOrder): string =>
  afterSalesTexts[Number(qmServeOrderList?.[0]?.serveStatus)] ?? ''

const payMethods: Record<string, string> = { 1: '微信支付', 2: '支付宝支付' }
export const payTypeText = ({ payType }: Pick<LocalOrder, 'payType'>): string => payMethods[payType ?? ''] ?? ''

export const countPieces = ({ orderChildList }: LocalOrder) => orderChildList.reduce((sum, { skuNum }) => sum + Number(skuNum ?? 0), 0)

/** The platform's answer to a buyer who has asked it to step in. Undefined if the buyer has not. */
export function interventionText({
  isInterfere,
  interfereStatus,
  interfereReason = '',
}: LocalServeOrder): { title: string; tip: string } | undefined {
  if (!Number(isInterfere)) return undefined
  const title = ['您已申请平台介入', '平台已同意您的申请', '平台已拒绝您的申请'][Number(interfereStatus ?? 0)]
  return title ? { title, tip: Number(interfereStatus) ? interfereReason : '平台客服将尽快为您处理' } : undefined
}
