/** What buyers read of every order with a shop near them. */
import type { LocalOrder, LocalServeOrder } from '@/api/localOrders'

export interface CardHead {
  text: string
  isMarked?: boolean
}

export const isServed = ({ isServe }: LocalOrder) => Number(isServe) === 1

/** An application that was refused, or a refund that has been paid, holds nothing up: the order is as open as before. */
export const isCaseClosed = ({ qmServeOrderList }: LocalOrder) => {
  const current = qmServeOrderList?.[0]
  return Number(current?.cancelSchedule) === 3 || [4, 5].includes(Number(current?.onlyReturnSchedule))
}

const serveTexts = ['', '售后申请中', '售后处理中', '售后完成', '售后驳回', '售后已取消']

/** How the latest request of an order in after-sales stands. */
export const serveText = ({ qmServeOrderList }: LocalOrder): string => serveTexts[Number(qmServeOrderList?.[0]?.serveStatus)] ?? ''

const payWays: Record<string, string> = { 1: '微信支付', 2: '支付宝支付' }
export const payTypeText = ({ payType }: Pick<LocalOrder, 'payType'>): string => payWays[payType ?? ''] ?? ''

export const piecesOf = ({ orderChildList }: LocalOrder) => orderChildList.reduce((sum, { skuNum }) => sum + Number(skuNum ?? 0), 0)

/** What the platform says to somebody who has called it; undefined for who has not. */
export function interferenceText({
  isInterfere,
  interfereStatus,
  interfereReason = '',
}: LocalServeOrder): { title: string; tip: string } | undefined {
  if (!Number(isInterfere)) return undefined
  const title = ['您已申请平台介入', '平台已同意您的申请', '平台已拒绝您的申请'][Number(interfereStatus ?? 0)]
  return title ? { title, tip: Number(interfereStatus) ? interfereReason : '平台客服将尽快为您处理' } : undefined
}
