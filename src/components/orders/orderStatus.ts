/** Derives the status that buyers see from the status of an order and the after-sales cases of its goods. */
import type { MallOrder, MallOrderChild, MallOrderStatus } from '@/api/orders'

type Line = Pick<MallOrderChild, 'orderStatus' | 'isServe' | 'serveStatus'>
type Order = Pick<MallOrder, 'orderStatus'> & { orderChildList: Line[] | null }

/** True for a partly refunded line that is still to be delivered. It stays an ordinary part of the order. */
const isPartlyRefunded = ({ orderStatus, serveStatus }: Pick<Line, 'orderStatus' | 'serveStatus'>) =>
  Number(serveStatus) === 3 && [1, 2, 7].includes(Number(orderStatus))

/** Whether an after-sales case decides the status of a goods line. */
export const hasAfterSalesStatus = (line: Line) => Number(line.isServe) === 1 && !isPartlyRefunded(line)

/** The status of a goods line, including its after-sales case: 9 in progress, 10 refunded, 11 completed in another way. */
export function deriveLineStatus(line: Line): MallOrderStatus {
  const { orderStatus, serveStatus } = line
  if (!hasAfterSalesStatus(line)) return orderStatus
  if (Number(serveStatus) === 1 || Number(serveStatus) === 2) return '9'
  if (Number(serveStatus) === 3) return Number(orderStatus) === 5 ? '10' : '11'
  return orderStatus
}

type Statuses = readonly Pick<Line, 'orderStatus'>[]
const isAt = (code: MallOrderStatus) => (line: Statuses[number]) => String(line.orderStatus) === code

/** An order gets the first of these statuses that any of its lines has. */
const plainCodes = ['6', '1', '2', '3'] as const
/** The same for after-sales. The second status of a pair applies if only some lines have the first. */
const afterSalesCodes = [['9', '12'], ['10', '13'], ['11', '14']] as const // prettier-ignore

/** The order's status according to the statuses that the server gives its lines. Undefined if none of them decides. */
export const plainStatusOf = (lines: Statuses): MallOrderStatus | undefined => plainCodes.find((code) => lines.some(isAt(code)))

/** The order's status according to the after-sales statuses of its lines. Undefined if there are none. */
export function afterSalesStatusOf(lines: Statuses): MallOrderStatus | undefined {
  const afterSales = afterSalesCodes.find(([code]) => lines.some(isAt(code)))
  return afterSales && (lines.every(isAt(afterSales[0])) ? afterSales[0] : afterSales[1])
}

/**
 * The first of these that any line has says what comes next. After-sales (9) is last, so that it does not hold up the other
 * goods.
 */
const openCodes = ['6', '1', '2', '9'] as const
const doneCodes = ['3', '4', '5', '7', '8'] as const

/** The order's status according to its open lines, as the platform's filters use it. Undefined if no line is open. */
export const openStatusOf = (lines: Statuses): MallOrderStatus | undefined => openCodes.find((code) => lines.some(isAt(code)))

/** The status on the order's own page. A completed after-sales case only shows there once all lines have the same status. */
export function detailStatusOf<Status>(baseStatus: Status, lines: Statuses): Status | MallOrderStatus {
  const open = openStatusOf(lines)
  const afterSales = afterSalesStatusOf(lines)
  if (open || !afterSales) return open ?? baseStatus
  return lines.every(isAt(afterSales)) ? afterSales : (doneCodes.find((code) => lines.some(isAt(code))) ?? baseStatus)
}

/** Replaces the server's statuses in an order and its lines, in place. */
export function deriveOrderStatus<T extends Order>(order: T): T {
  const lines = order.orderChildList ?? []
  const plain = plainStatusOf(lines) ?? order.orderStatus
  for (const line of lines) line.orderStatus = deriveLineStatus(line)
  order.orderStatus = afterSalesStatusOf(lines) ?? plain
  return order
}
