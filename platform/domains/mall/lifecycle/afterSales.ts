import type { Platform } from '../../../platform'
import { sumOf, type Cents } from '../../money/cents'
import { remainingAmount, markReceived, receiverOf, refund, releaseCoupon, restock, totalDue } from './orderLife'
import { sendParcel } from './parcels'
import type { Order, OrderLine, Parcel, ServeRecord } from '../records/orders'
import { returnAddressOf } from './addresses'
import { findSku } from '../records/skus'
import { remedyOf } from './afterSalesStatus'

/**
 * An after-sales application with its order and line. The functions below move it on, whether the buyer, the seller or the
 * platform acts.
 */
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

/** Refuses an application, which then closes after a day. */
export function refuseServe({ schedule }: Platform, { serve }: ServeCase, reason: string) {
  Object.assign(serve, { step: 'refused', rejectReason: reason, reviewedAt: schedule.now() })
  schedule.after(DAY, () => {
    if (serve.step === 'refused') serve.step = 'withdrawn'
  })
}

/** The buyer has handed the goods to a courier, to return them. */
export function sendBack(
  platform: Platform,
  { order, line, serve }: ServeCase,
  waybill: Pick<Parcel, 'deliveryCode' | 'logisticsNo'>,
  onSigned?: () => void,
) {
  const journey = { from: receiverOf(order, line).city_name ?? '', to: returnAddressOf(platform, order, line).cityName }
  serve.sentBack = sendParcel(platform, waybill, journey, onSigned)
  serve.step = 'sentBack'
}

/** The shop has received the returned goods. An exchange restocks only as many as are replaced. */
export function receiveReturn(platform: Platform, { order, line, serve }: ServeCase) {
  restock(platform, order, line, serve.wantedGoods?.skuNum)
  serve.step = 'returned'
}

/** Sends the replacement of an exchange. */
export function sendReplacement(
  platform: Platform,
  { order, line, serve }: ServeCase,
  waybill: Pick<Parcel, 'deliveryCode' | 'logisticsNo'>,
) {
  const journey = { from: returnAddressOf(platform, order).cityName, to: serve.receiver?.city_name ?? '' }
  const replacementGoods = serve.wantedGoods ?? line.goods
  const found = findSku(platform, order.kind, Number(replacementGoods.skuId))
  if (found) found.storedSku.actualStocks = Math.max(0, found.storedSku.actualStocks - replacementGoods.skuNum)
  serve.replacement = sendParcel(platform, waybill, journey)
  serve.step = 'replaced'
}

/** The buyer has received the replacement. */
export function finishExchange(platform: Platform, { order, line, serve }: ServeCase) {
  if (line.status === 2) markReceived(platform, order, line)
  serve.step = 'done'
}

/** The freight that is refunded with the last line of an order. Once anything was sent, the shop keeps the freight. */
function refundableFreight(order: Order, line: OrderLine, price: Cents): Cents {
  const isLastRefund = order.lines.every((one) => !one.shippedAt && (one === line ? price >= remainingAmount(one) : one.status === 5))
  return isLastRefund ? Math.max(0, totalDue(order) - sumOf(order.lines, ({ refunded }) => refunded) - price) : 0
}

export function payRefund(platform: Platform, { order, line, serve }: ServeCase) {
  // For a warehouse, type 1 means that the goods still wait there to be picked up.
  const isStillThere = line.status === 1 || (order.kind === 'warehouse' && line.status === 2 && serve.type === 1)
  serve.price += refundableFreight(order, line, serve.price)
  refund(platform, order, line, serve.price, remedyOf(order.kind, serve.type) === 'return')
  // Goods that were refunded before they left can be sold again.
  if (isStillThere && line.status === 5) {
    restock(platform, order, line)
    releaseCoupon(platform, order)
  }
  serve.step = 'done'
  serve.reviewedAt = platform.schedule.now()
}
