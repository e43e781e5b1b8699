/** What an order and its goods lines are to the seller of a mall store, once after-sales are taken into account. */
import type { MallOrderStatus } from '@/api/orders'
import { plainStatusOf, servedLineStatus, servedStatusOf } from '@/components/orders/orderStatus'
import type { ConsoleLine, ConsoleOrder } from './consoleOrder'

/** By the numbers of its applications: 9 under way, 10 refunded, 11 done otherwise. */
function countedLineStatus({ orderStatus, serveSum, serveFinishSum }: ConsoleLine): MallOrderStatus {
  if (Number(serveSum) > 0) return '9'
  if (Number(serveFinishSum) > 0) return Number(orderStatus) === 5 ? '10' : '11'
  return orderStatus
}

const deriveWith =
  (lineStatusOf: (line: ConsoleLine) => MallOrderStatus) =>
  (order: ConsoleOrder): ConsoleOrder => {
    const childOrderList = order.childOrderList.map((line) => ({ ...line, orderStatus: lineStatusOf(line) }))
    const isCancelled = childOrderList.every(({ orderStatus }) => Number(orderStatus) === 4)
    const plain = isCancelled ? '4' : (plainStatusOf(order.childOrderList) ?? order.orderStatus)
    return { ...order, childOrderList, orderStatus: servedStatusOf(childOrderList) ?? plain }
  }

/**
 * The list counts the applications, and the order's own page goes by how the latest one stands: goods whose application
 * was refused are done with in the list, and on the page they go their way.
 */
export const deriveListedStatus = deriveWith(countedLineStatus)
export const deriveDetailStatus = deriveWith(servedLineStatus)
