/** The status that sellers see for an order and its goods lines, which takes after-sales into account. */
import type { MallOrderStatus } from '@/api/orders'
import { detailStatusOf, openStatusOf, plainStatusOf, deriveLineStatus, afterSalesStatusOf } from '@/components/orders/orderStatus'
import type { ConsoleLine, ConsoleOrder } from './consoleOrder'

/**
 * In a list, lines only have the number of their after-sales applications. On the order page, they also have the state of the
 * latest one.
 */
function lineStatusOf({ orderStatus, serveSum, serveFinishSum, isServe, serveStatus }: ConsoleLine): MallOrderStatus {
  if (Number(serveSum) > 0) return '9'
  if (isServe !== undefined || !Number(serveFinishSum)) return deriveLineStatus({ orderStatus, isServe, serveStatus })
  return deriveLineStatus({ orderStatus, isServe: 1, serveStatus: 3 })
}

/** The order with the status that says what can be done next. */
export function deriveOpenStatus(order: ConsoleOrder): ConsoleOrder {
  const childOrderList = order.childOrderList.map((line) => ({ ...line, orderStatus: lineStatusOf(line) }))
  const isCancelled = childOrderList.every(({ orderStatus }) => Number(orderStatus) === 4)
  const baseStatus = isCancelled ? '4' : (plainStatusOf(childOrderList) ?? order.orderStatus)
  return { ...order, childOrderList, orderStatus: detailStatusOf(baseStatus, childOrderList) }
}

/**
 * For the list of a mall store, where the order's status can also say that some of its goods are in after-sales. The buttons
 * there depend on the goods lines instead.
 */
export function deriveListedStatus(order: ConsoleOrder): ConsoleOrder {
  const derived = deriveOpenStatus(order)
  return { ...derived, orderStatus: afterSalesStatusOf(derived.childOrderList) ?? derived.orderStatus }
}

/** The order after its next step. The goods lines that had the order's status move on to the new one. */
export function advanceOrder(order: ConsoleOrder, to: MallOrderStatus): ConsoleOrder {
  const advances = (line: ConsoleLine) => Number(line.orderStatus) === Number(order.orderStatus)
  const childOrderList = order.childOrderList.map((line) => (advances(line) ? { ...line, orderStatus: to } : line))
  return { ...order, childOrderList, orderStatus: openStatusOf(childOrderList) ?? to }
}
