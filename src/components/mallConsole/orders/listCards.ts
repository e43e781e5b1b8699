/** What the cards of orders and of after-sales records show, in the words of their side. */
import type { OrderButton, ServeButton } from './consoleButtons'
import type { ConsoleOrder, ConsoleServe } from './consoleOrder'
import type { Card } from './ListCard.vue'
import { serveStatusText, type OrderSide } from './sides'

export const orderCard = (side: OrderSide, order: ConsoleOrder): Card<OrderButton> => ({
  title: side.numberLabel + order.orderNumber,
  status: side.statusTexts[Number(order.orderStatus)] ?? '',
  isWaiting: Number(order.orderStatus) === 1,
  lines: order.childOrderList.map((line) => ({
    id: line.id,
    goods: line.goodsInfo,
    total: side.lineTotal(line),
    buttons: side.lineButtons(line),
  })),
  buttons: side.orderButtons(order),
})

export const serveCard = (side: OrderSide, record: ConsoleServe, isSearch = false): Card<ServeButton> => ({
  title: side.serveLabel + record.serveNumber,
  status: serveStatusText(side, record),
  isWaiting: Number(record.serveStatus) === 1,
  lines: [{ id: record.id, goods: record.goodsInfo, total: side.serveTotal(record), buttons: [] }],
  buttons: side.serveButtons(record, isSearch),
})
