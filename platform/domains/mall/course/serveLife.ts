import type { Platform } from '../../../platform'
import { sumOf, type Cents } from '../../money/cents'
import { leftOf, receive, receiverOf, refund, restock, toPay } from './orderLife'
import { sendParcel } from './parcels'
import type { Order, OrderLine, Parcel, ServeRecord } from '../records/orders'
import { returnAddressOf } from './places'
import { findSku } from '../records/units'
import { wayOf } from './serveSteps'

/** What happens to an after-sales application on its way, whoever sets it off: the buyer, the seller or the platform. */
export interface ServeCase {
  order: Order
  line: OrderLine
  serve: ServeRecord
}

const DAY = 24 * 3600_000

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
  const journey = { from: receiverOf(order, line).city_name ?? '', to: returnAddressOf(platform, order).cityName }
  serve.sentBack = sendParcel(platform, waybill, journey, onSigned)
  serve.step = 'sentBack'
}

/** The shop has the goods again; of an exchange, as many as it replaces. */
export function takeBack(platform: Platform, { order, line, serve }: ServeCase) {
  restock(platform, order, line, serve.wantedGoods?.skuNum)
  serve.step = 'returned'
}

/** The shop sends the goods wanted in exchange. */
export function replace(platform: Platform, { order, line, serve }: ServeCase, waybill: Pick<Parcel, 'deliveryCode' | 'logisticsNo'>) {
  const journey = { from: returnAddressOf(platform, order).cityName, to: serve.receiver?.city_name ?? '' }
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

/** Where nothing was ever sent, the refund of the last goods brings back the freight. Once sent, the shop keeps it. */
function freightBack(order: Order, line: OrderLine, price: Cents): Cents {
  const isOver = order.lines.every((one) => !one.shippedAt && (one === line ? price >= leftOf(one) : one.status === 5))
  return isOver ? Math.max(0, toPay(order) - sumOf(order.lines, ({ refunded }) => refunded) - price) : 0
}

export function payRefund(platform: Platform, { order, line, serve }: ServeCase) {
  const isUnsent = line.status === 1
  serve.price += freightBack(order, line, serve.price)
  refund(platform, order, line, serve.price, wayOf(order.kind, serve.type) === 'return')
  // Goods that were never sent, and have been paid back, can be sold again.
  if (isUnsent && line.status === 5) restock(platform, order, line)
  serve.step = 'done'
  serve.reviewedAt = platform.schedule.now()
}
