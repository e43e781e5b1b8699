/** What an order and its goods lines are to their seller, once after-sales are taken into account. */
import type { MallOrderStatus } from '@/api/orders'
import { detailStatusOf, openStatusOf, plainStatusOf, servedLineStatus, servedStatusOf } from '@/components/orders/orderStatus'
import type { ConsoleLine, ConsoleOrder } from './consoleOrder'

/** Lists count the applications, and an order's own page also tells how the latest one stands. */
function lineStatusOf({ orderStatus, serveSum, serveFinishSum, isServe, serveStatus }: ConsoleLine): MallOrderStatus {
  if (Number(serveSum) > 0) return '9'
  if (isServe !== undefined || !Number(serveFinishSum)) return servedLineStatus({ orderStatus, isServe, serveStatus })
  return servedLineStatus({ orderStatus, isServe: 1, serveStatus: 3 })
}

/** An order by what can be done next. */
export function deriveOpenStatus(order: ConsoleOrder): ConsoleOrder {
  const childOrderList = order.childOrderList.map((line) => ({ ...line, orderStatus: lineStatusOf(line) }))
  const isCancelled = childOrderList.every(({ orderStatus }) => Number(orderStatus) === 4)
  const given = isCancelled ? '4' : (plainStatusOf(childOrderList) ?? order.orderStatus)
  return { ...order, childOrderList, orderStatus: detailStatusOf(given, childOrderList) }
}

/** The list of a mall store has the buttons at the goods, and also says when some of these are in after-sales. */
export function deriveListedStatus(order: ConsoleOrder): ConsoleOrder {
  const derived = deriveOpenStatus(order)
  return { ...derived, orderStatus: servedStatusOf(derived.childOrderList) ?? derived.orderStatus }
}

/** The order once its goods that were as far as itself have gone on. */
export function moveOn(order: ConsoleOrder, to: MallOrderStatus): ConsoleOrder {
  const isAlong = (line: ConsoleLine) => Number(line.orderStatus) === Number(order.orderStatus)
  const childOrderList = order.childOrderList.map((line) => (isAlong(line) ? { ...line, orderStatus: to } : line))
  return { ...order, childOrderList, orderStatus: openStatusOf(childOrderList) ?? to }
}
