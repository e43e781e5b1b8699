import type { Platform } from '../../../platform'
import { receive, receiverOf, refund, restock } from './orderLife'
import { sendParcel } from './parcels'
import type { Order, OrderLine, Parcel, ServeRecord, ServeStep } from '../records/orders'
import { returnAddressOf } from './places'
import { findSku, type Kind } from '../records/units'

/** What happens to an after-sales application on its way, whoever sets it off: the buyer, the seller or the platform. */
export interface ServeCase {
  order: Order
  line: OrderLine
  serve: ServeRecord
}

const DAY = 24 * 3600_000

/** What the buyer wants. Warehouses exchange nothing: there type 3 is a refund for goods that never came. */
export function wayOf(kind: Kind, type: ServeRecord['type']): 'refund' | 'return' | 'exchange' {
  if (type === 2) return 'return'
  return type === 3 && kind !== 'warehouse' ? 'exchange' : 'refund'
}

const statuses: Record<ServeStep, 1 | 2 | 3 | 4 | 5> = {
  applied: 1,
  agreed: 2,
  sentBack: 2,
  returned: 2,
  replaced: 2,
  done: 3,
  refused: 4,
  withdrawn: 5,
}

/** 1 applied, 2 under way, 3 done, 4 refused, 5 withdrawn. */
export const serveStatusOf = ({ step }: ServeRecord) => statuses[step]

export const isServeOpen = (serve: ServeRecord) => serveStatusOf(serve) <= 2

/** One that was withdrawn or refused leaves the way free for another. */
export const isServeStanding = ({ step }: ServeRecord) => step !== 'withdrawn' && step !== 'refused'

export function agree({ schedule }: Platform, { serve }: ServeCase) {
  serve.step = 'agreed'
  serve.reviewedAt = schedule.now()
}

/** A refused application closes after a day. */
export function refuseServe({ schedule }: Platform, { serve }: ServeCase, reason: string) {
  Object.assign(serve, { step: 'refused', rejectReason: reason, reviewedAt: schedule.now() })
  schedule.after(DAY, () => {
    if (serve.step === 'refused') serve.step = 'withdrawn'
  })
}

/** The buyer has handed the goods to a courier. */
export function sendBack(
  platform: Platform,
  { order, line, serve }: ServeCase,
  waybill: Pick<Parcel, 'deliveryCode' | 'logisticsNo'>,
  onSigned?: () => void,
) {
  const journey = { from: receiverOf(order, line).city_name ?? '', to: returnAddressOf(platform, order.storeId).cityName }
  serve.sentBack = sendParcel(platform, waybill, journey, onSigned)
  serve.step = 'sentBack'
}

/** The shop has the goods again. */
export function takeBack(platform: Platform, { order, line, serve }: ServeCase) {
  restock(platform, order, line)
  serve.step = 'returned'
}

/** The shop sends the goods wanted in exchange. */
export function replace(platform: Platform, { order, line, serve }: ServeCase, waybill: Pick<Parcel, 'deliveryCode' | 'logisticsNo'>) {
  const journey = { from: returnAddressOf(platform, order.storeId).cityName, to: serve.receiver?.city_name ?? '' }
  const wanted = serve.wantedGoods ?? line.goods
  const found = findSku(platform, order.kind, Number(wanted.skuId))
  if (found) found.kept.actualStocks = Math.max(0, found.kept.actualStocks - wanted.skuNum)
  serve.replacement = sendParcel(platform, waybill, journey)
  serve.step = 'replaced'
}

/** The buyer has the goods sent in exchange. */
export function finishExchange(platform: Platform, { order, line, serve }: ServeCase) {
  if (line.status === 2) receive(platform, order, line)
  serve.step = 'done'
}

export function payRefund(platform: Platform, { order, line, serve }: ServeCase) {
  // Goods that were never sent can be sold again.
  if (line.status === 1) restock(platform, order, line)
  refund(platform, order, line, serve.price)
  serve.step = 'done'
  serve.reviewedAt = platform.schedule.now()
}
