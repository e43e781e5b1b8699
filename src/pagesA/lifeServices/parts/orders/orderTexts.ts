/** The state and the buttons on the card of an order. */
import type { CityOrder } from '@/api/lifeServicesOrders'
import { hasAfterSales, afterSalesText, type CardHeader } from '@/components/localShops/orders/orderTexts'
import { isUnfinished } from './tickets'

export type OrderButton = '立即支付' | '查看券码' | '再来一单'
export const mainButtons: readonly OrderButton[] = ['立即支付', '查看券码']

interface Card {
  header?: CardHeader
  buttons: OrderButton[]
}

const cancelled: Card = { header: { text: '已取消' }, buttons: ['再来一单'] }
const unpaid: Card = { header: { text: '待付款', isMarked: true }, buttons: ['立即支付'] }
const paid: Record<number, Card> = {
  1: { header: { text: '待使用' }, buttons: ['查看券码', '再来一单'] },
  2: { header: { text: '服务中', isMarked: true }, buttons: ['查看券码', '再来一单'] },
  3: { header: { text: '已完成' }, buttons: ['再来一单'] },
}

/** A refund may concern only some of the tickets, while others can still be used. */
const hasTicketsLeft = ({ qmOrderOsa }: CityOrder) => qmOrderOsa?.some(isUnfinished)
const hasOpenCase = ({ qmServeOrderList }: CityOrder) => Number(qmServeOrderList?.[0]?.serveStatus) < 3

export function cardOf(order: CityOrder): Card {
  const byPayment: Record<number, Card | undefined> = { 1: unpaid, 2: paid[Number(order.orderStatus)], 3: cancelled, 5: cancelled }
  const card = byPayment[Number(order.payStatus)] ?? { buttons: [] }
  if (!hasAfterSales(order)) return card
  const header = { text: afterSalesText(order) }
  if (!hasTicketsLeft(order)) return { header, buttons: ['再来一单'] }
  return hasOpenCase(order) ? { ...card, header } : card
}
