/** Builds the cards for orders and for after-sales records, with the texts of their `OrderSide`. */
import type { OrderButton, AfterSalesButton } from './consoleButtons'
import type { ConsoleOrder, AfterSalesRecord } from './consoleOrder'
import type { Card } from './ListCard.vue'
import { afterSalesStatusText, type OrderSide } from './orderSides'

export function orderCard(side: OrderSide, order: ConsoleOrder): Card<OrderButton> {
  const statusText = ({ orderStatus }: Pick<ConsoleOrder, 'orderStatus'>) => side.statusTexts[Number(orderStatus)] ?? ''
  // If the lines are in different states, each shows its own, so that nobody hands over goods that have been refunded.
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

/** The amount to be refunded, if it is not the whole price. */
const refundNote = (price: unknown, total: unknown) => (Number(price) && Number(price) !== Number(total) ? `退款￥${price}` : '')

export function afterSalesCard(side: OrderSide, record: AfterSalesRecord, isSearch = false): Card<AfterSalesButton> {
  const total = side.afterSalesTotal(record)
  return {
    title: side.afterSalesLabel + record.serveNumber,
    status: afterSalesStatusText(side, record),
    isWaiting: Number(record.serveStatus) === 1,
    lines: [{ id: record.id, goods: record.goodsInfo, note: refundNote(record.price, total), total, buttons: [] }],
    buttons: side.afterSalesButtons(record, isSearch),
  }
}
