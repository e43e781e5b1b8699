import type { ServeOrder } from '@/api/afterSales'
import type { CardContext } from './orderButtons'
import type { OrderKind, OrderRecord } from './orderRecord'

/** By status. `dealerStatusTexts` and `proxyStatusTexts` override some of them. */
export const statusTexts: Partial<Record<number, string>> = {
  1: '待发货',
  2: '待收货',
  3: '已完成',
  4: '已取消',
  5: '已退款',
  6: '待支付',
  7: '库存不足取消',
  8: '待评价',
  9: '售后处理中',
  10: '售后完成已退款',
  11: '售后完成',
  12: '部分订单售后处理中',
  13: '部分售后完成已退款',
  14: '部分售后完成',
}
const dealerStatusTexts: Partial<Record<number, string>> = {
  0: '订单待确认',
  4: '订单已取消',
  7: '无法配货',
  12: '部分商品售后处理中',
  13: '部分商品售后完成已退款',
  14: '部分商品售后完成',
}
const proxyStatusTexts: Partial<Record<number, string>> = { 4: '订单已取消', 5: '退货', 7: '' }
const serveStatusTexts = ['', '售后申请中', '售后受理中', '售后已完成', '售后已驳回', '售后已取消']

export function orderStatusText({ kind, orderStatus }: Pick<OrderRecord, 'kind' | 'orderStatus'>, context: CardContext = {}): string {
  const status = Number(orderStatus ?? 0)
  const contextTexts = context.isProxy ? proxyStatusTexts : kind === 'dealer' ? dealerStatusTexts : {}
  return contextTexts[status] ?? statusTexts[status] ?? ''
}

export const serveStatusText = (kind: OrderKind, { serveStatus }: Pick<ServeOrder, 'serveStatus'>): string =>
  kind === 'dealer' && Number(serveStatus) === 2 ? '售后处理中' : (serveStatusTexts[Number(serveStatus)] ?? '')
