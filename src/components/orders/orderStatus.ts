/** What an order's status is to its buyer, once the after-sales cases of its goods are taken into account. */
import type { MallOrder, MallOrderChild, MallOrderStatus } from '@/api/orders'

type Line = Pick<MallOrderChild, 'orderStatus' | 'isServe' | 'serveStatus'>
type Order = Pick<MallOrder, 'orderStatus'> & { orderChildList: Line[] | null }

/** A refund of a part has been paid for goods that are still to come: they go on with the rest. */
const goesOn = ({ orderStatus, serveStatus }: Pick<Line, 'orderStatus' | 'serveStatus'>) =>
  Number(serveStatus) === 3 && [1, 2, 7].includes(Number(orderStatus))

/** Whether after-sales have, or had, the last word on a goods line. */
export const isLineServed = (line: Line) => Number(line.isServe) === 1 && !goesOn(line)

/** The code that a goods line takes in after-sales: 9 under way, 10 refunded, 11 done otherwise. */
export function servedLineStatus(line: Line): MallOrderStatus {
  const { orderStatus, serveStatus } = line
  if (!isLineServed(line)) return orderStatus
  if (Number(serveStatus) === 1 || Number(serveStatus) === 2) return '9'
  if (Number(serveStatus) === 3) return Number(orderStatus) === 5 ? '10' : '11'
  return orderStatus
}

type Statuses = readonly Pick<Line, 'orderStatus'>[]
const isAt = (code: MallOrderStatus) => (line: Statuses[number]) => String(line.orderStatus) === code

/** The first of these that a line has is the order's. */
const plainCodes = ['6', '1', '2', '3'] as const
/** The same, each with the code for an order of which only some lines have it. */
const servedCodes = [['9', '12'], ['10', '13'], ['11', '14']] as const // prettier-ignore

/** What an order is by the codes that the server gives its lines; undefined when they say nothing. */
export const plainStatusOf = (lines: Statuses): MallOrderStatus | undefined => plainCodes.find((code) => lines.some(isAt(code)))

/** What an order is by the codes that its lines have in after-sales; undefined when none has one. */
export function servedStatusOf(lines: Statuses): MallOrderStatus | undefined {
  const served = servedCodes.find(([code]) => lines.some(isAt(code)))
  return served && (lines.every(isAt(served[0])) ? served[0] : served[1])
}

/** The first of these that a line has is what can be done next: goods in an open case do not hold up the others. */
const openCodes = ['6', '1', '2', '9'] as const
const doneCodes = ['3', '4', '5', '7', '8'] as const

/** What an order is by its lines that are still open, as the platform's filters know it; undefined once none is. */
export const openStatusOf = (lines: Statuses): MallOrderStatus | undefined => openCodes.find((code) => lines.some(isAt(code)))

/** What an order is on its own page, which tells of finished after-sales only once all lines are in the same state of it. */
export function detailStatusOf<Status>(given: Status, lines: Statuses): Status | MallOrderStatus {
  const open = openStatusOf(lines)
  const served = servedStatusOf(lines)
  if (open || !served) return open ?? given
  return lines.every(isAt(served)) ? served : (doneCodes.find((code) => lines.some(isAt(code))) ?? given)
}

/** Changes the codes of an order as the server sent it, and those of its goods lines. */
export function deriveOrderStatus<T extends Order>(order: T): T {
  const lines = order.orderChildList ?? []
  const plain = plainStatusOf(lines) ?? order.orderStatus
  for (const line of lines) line.orderStatus = servedLineStatus(line)
  order.orderStatus = servedStatusOf(lines) ?? plain
  return order
}
