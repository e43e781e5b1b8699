/** What a buyer reads on the card of an order, and can do there. */
import type { CityOrder } from '@/api/lifeServicesOrders'
import { isServed, serveText, type CardHead } from '@/components/localShops/orders/orderTexts'
import { isAhead } from './tickets'

export type OrderButton = '立即支付' | '查看券码' | '再来一单'
export const mainButtons: readonly OrderButton[] = ['立即支付', '查看券码']

interface Card {
  /** Undefined where a card shows no head. */
  head?: CardHead
  buttons: OrderButton[]
}

const cancelled: Card = { head: { text: '已取消' }, buttons: ['再来一单'] }
const unpaid: Card = { head: { text: '待付款', isMarked: true }, buttons: ['立即支付'] }
const paid: Record<number, Card> = {
  1: { head: { text: '待使用' }, buttons: ['查看券码', '再来一单'] },
  2: { head: { text: '服务中', isMarked: true }, buttons: ['查看券码', '再来一单'] },
  3: { head: { text: '已完成' }, buttons: ['再来一单'] },
}

/** For some of its tickets a refund was asked, and others are still to be used. */
const hasTicketsLeft = ({ qmOrderOsa }: CityOrder) => qmOrderOsa?.some(isAhead)
const isBeingServed = ({ qmServeOrderList }: CityOrder) => Number(qmServeOrderList?.[0]?.serveStatus) < 3

export function cardOf(order: CityOrder): Card {
  const byPayment: Record<number, Card | undefined> = { 1: unpaid, 2: paid[Number(order.orderStatus)], 3: cancelled, 5: cancelled }
  const card = byPayment[Number(order.payStatus)] ?? { buttons: [] }
  if (!isServed(order)) return card
  const head = { text: serveText(order) }
  if (!hasTicketsLeft(order)) return { head, buttons: ['再来一单'] }
  return isBeingServed(order) ? { ...card, head } : card
}
