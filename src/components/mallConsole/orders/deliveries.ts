/** Where the goods of an order go, and in which parcels. */
import type { LogisticsTraceEntry } from '@/api/afterSales'
import type { OrderParcel } from '@/api/orders'
import { readJsonText } from '@/core/jsonText'
import type { ConsoleLine, ConsoleOrder } from './consoleOrder'

type OrderWithLines = Pick<ConsoleOrder, 'childOrderList'>

const idsOf = (lines: readonly ConsoleLine[]) => lines.map(({ id }) => id).join()

/** The ids of the lines that have the same status as the order. Its next step applies to these. */
export const nextIds = ({ orderStatus, childOrderList }: ConsoleOrder) =>
  idsOf(childOrderList.filter((line) => Number(line.orderStatus) === Number(orderStatus)))

/** Whether the line can still be shipped, or sent to another address. */
const isWaiting = ({ orderStatus, serveSum }: ConsoleLine) => Number(orderStatus) === 1 && !Number(serveSum)
export const waitingIds = ({ childOrderList }: OrderWithLines) => idsOf(childOrderList.filter(isWaiting))

export interface Destination {
  receiver: ConsoleLine['receiverInfo']
  /** The ids of the lines still to be sent there, joined with ",". */
  waitingIds: string
}

/** The same text for receivers with the same fields, in whatever order the fields are. */
const keyOf = (receiver: object) => JSON.stringify(Object.entries(receiver).sort())

export function destinationsOf({ childOrderList }: OrderWithLines): Destination[] {
  const byReceiver = new Map(childOrderList.map((line) => [keyOf(line.receiverInfo), line.receiverInfo]))
  return [...byReceiver].map(([key, receiver]) => ({
    receiver,
    waitingIds: idsOf(childOrderList.filter((line) => isWaiting(line) && keyOf(line.receiverInfo) === key)),
  }))
}

export interface Delivery {
  line: ConsoleLine
  parcel: OrderParcel
  /** The latest tracking entry. */
  latestUpdate?: string
}

/**
 * Each parcel once. Goods lines that are shipped together have parcels with the same trace. While the trace is empty, courier and
 * waybill number tell parcels apart.
 */
export function deliveriesOf({ childOrderList }: OrderWithLines): Delivery[] {
  const found = new Map<string, Delivery>()
  for (const line of childOrderList) {
    for (const parcel of line.orderTransList ?? []) {
      const trace = readJsonText<LogisticsTraceEntry[]>(parcel.logisticsInfo)
      const key = trace?.length ? JSON.stringify(trace) : parcel.deliveryCode + parcel.logisticsNo
      if (!found.has(key)) found.set(key, { line, parcel, latestUpdate: trace?.[0]?.context })
    }
  }
  return [...found.values()]
}
