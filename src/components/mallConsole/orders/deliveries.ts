/** Where the goods of an order go, and in which parcels. */
import type { LogisticsTraceEntry } from '@/api/afterSales'
import type { OrderParcel } from '@/api/orders'
import { readJsonText } from '@/core/jsonText'
import type { ConsoleLine, ConsoleOrder } from './consoleOrder'

type Lines = Pick<ConsoleOrder, 'childOrderList'>

const idsOf = (lines: readonly ConsoleLine[]) => lines.map(({ id }) => id).join()

/** What is as far as the order itself: its next step is about these. */
export const nextIds = ({ orderStatus, childOrderList }: ConsoleOrder) =>
  idsOf(childOrderList.filter((line) => Number(line.orderStatus) === Number(orderStatus)))

/** What can be shipped, or sent elsewhere. */
const isWaiting = ({ orderStatus, serveSum }: ConsoleLine) => Number(orderStatus) === 1 && !Number(serveSum)
export const waitingIds = ({ childOrderList }: Lines) => idsOf(childOrderList.filter(isWaiting))

export interface Destination {
  receiver: ConsoleLine['receiverInfo']
  /** The lines that wait to be sent there, joined with ",". */
  waitingIds: string
}

/** Equal for receivers that are equal in every field, in whatever order these come. */
const keyOf = (receiver: object) => JSON.stringify(Object.entries(receiver).sort())

export function destinationsOf({ childOrderList }: Lines): Destination[] {
  const byReceiver = new Map(childOrderList.map((line) => [keyOf(line.receiverInfo), line.receiverInfo]))
  return [...byReceiver].map(([key, receiver]) => ({
    receiver,
    waitingIds: idsOf(childOrderList.filter((line) => isWaiting(line) && keyOf(line.receiverInfo) === key)),
  }))
}

export interface Delivery {
  line: ConsoleLine
  parcel: OrderParcel
  /** What was last heard of it. */
  news?: string
}

/** Goods lines that travel together have parcels with the same trace. Nothing is heard yet of those with an empty one. */
export function deliveriesOf({ childOrderList }: Lines): Delivery[] {
  const found = new Map<string, Delivery>()
  for (const line of childOrderList) {
    for (const parcel of line.orderTransList ?? []) {
      const trace = readJsonText<LogisticsTraceEntry[]>(parcel.logisticsInfo)
      const key = trace?.length ? JSON.stringify(trace) : parcel.logisticsNo
      if (!found.has(key)) found.set(key, { line, parcel, news: trace?.[0]?.context })
    }
  }
  return [...found.values()]
}
