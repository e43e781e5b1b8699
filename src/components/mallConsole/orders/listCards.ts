/** What the cards of orders and of after-sales records show, in the words of their side. */
import type { OrderButton, ServeButton } from './consoleButtons'
import type { ConsoleOrder, ConsoleServe } from './consoleOrder'
import type { Card } from './ListCard.vue'
import { serveStatusText, type OrderSide } from './orderSides'

export function orderCard(side: OrderSide, order: ConsoleOrder): Card<OrderButton> {
  const statusText = ({ orderStatus }: Pick<ConsoleOrder, 'orderStatus'>) => side.statusTexts[Number(orderStatus)] ?? ''
  // Nobody hands goods over that have been paid back.
  const isMixed = new Set(order.childOrderList.map(({ orderStatus }) => Number(orderStatus))).size > 1
  return {
    title: side.numberLabel + (order.orderNumber ?? ''),
    status: statusText(order),
    isWaiting: Number(order.orderStatus) === 1,
    lines: order.childOrderList.map((line) => ({
      id: line.id,
      goods: line.goodsInfo,
      note: isMixed ? statusText(line) : '',
      total: side.lineTotal(line),
      buttons: side.lineButtons(line),
    })),
    remark: order.remark,
    buttons: side.orderButtons(order),
  }
}

/** What is asked back, where it is not the whole price. */
const refundNote = (price: unknown, total: unknown) => (Number(price) && Number(price) !== Number(total) ? `退款￥${price}` : '')

export function serveCard(side: OrderSide, record: ConsoleServe, isSearch = false): Card<ServeButton> {
  const total = side.serveTotal(record)
  return {
    title: side.serveLabel + record.serveNumber,
    status: serveStatusText(side, record),
    isWaiting: Number(record.serveStatus) === 1,
    lines: [{ id: record.id, goods: record.goodsInfo, note: refundNote(record.price, total), total, buttons: [] }],
    buttons: side.serveButtons(record, isSearch),
  }
}
