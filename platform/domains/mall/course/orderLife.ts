import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { refuse } from '../../../replies'
import { sumOf, toYuan, type Cents } from '../../money/cents'
import { userCoupons } from '../../money/couponRecords'
import { noteCommissions } from '../../live/windows/commissions'
import { orders, type LineStatus, type Order, type OrderLine, type Parcel } from '../records/orders'
import { findSku, shelves, type Kind } from '../records/units'
import { movePoints } from '../../money/points'
import { moveMoney } from '../../money/wallet'
import { isInService } from './serveSteps'

/** What happens to an order on its way, whoever sets it off: the buyer, the seller or the platform. */

const PAY_WITHIN = 24 * 3600_000

/**
 * An order is as far as its line that is least far. Goods in after-sales hold up the others only once nothing else is
 * left to be done. 8: received, and not yet reviewed.
 */
export function statusOf({ lines }: Order): LineStatus | 8 {
  const isAt = (status: LineStatus) => (line: OrderLine) => line.status === status
  const has = (status: LineStatus) => lines.some(isAt(status))
  const going = lines.filter((line) => !isInService(line))
  const open = ([6, 1, 2] as const).find((status) => going.some(isAt(status))) ?? ([1, 2] as const).find(has)
  if (open) return open
  if (has(3)) return lines.some((line) => line.status === 3 && !line.isReviewed) ? 8 : 3
  return ([5, 7] as const).find(has) ?? 4
}

export const receiverOf = (order: Order, line: OrderLine) => line.receiver ?? order.receiver

export const paidFor = ({ total, discount }: OrderLine): Cents => total - discount

/** What was paid for goods, and has not been paid back. */
export const leftOf = (line: OrderLine): Cents => Math.max(0, paidFor(line) - line.refunded)

export const toPay = ({ lines, freight }: Order): Cents => sumOf(lines, paidFor) + freight

export const findOrderOf = ({ db }: Platform, lineId: number) => db(orders).get(Math.floor(lineId / 100))

/** The buyer's own lines among these, each with its order. */
export function needOwnLines(platform: Platform, kind: Kind, userId: number, ids: string[]) {
  if (!ids.length) throw refuse('请选择商品')
  return [...new Set(ids)].map((id) => {
    const order = findOrderOf(platform, Number(id))
    const line = order?.lines.find((one) => isSameId(one.id, id))
    if (!line || order?.userId !== userId || order.kind !== kind || order.isDeleted) throw refuse('订单不存在')
    return { order, line }
  })
}

/** Puts goods back on the shelf. */
export function restock(platform: Platform, { kind }: Order, { goods }: OrderLine, count = goods.skuNum) {
  const found = findSku(platform, kind, Number(goods.skuId))
  if (found) found.kept.actualStocks += count
}

/** Ends an order that nobody has paid. */
export function cancelUnpaid(platform: Platform, order: Order) {
  const { db } = platform
  for (const line of order.lines) {
    line.status = 4
    restock(platform, order, line)
  }
  // A coupon may have served several orders.
  const coupon = db(userCoupons).get(order.couponId)
  const isFree = db(orders)
    .list({ checkoutNumber: order.checkoutNumber })
    .every((one) => one.lines.every(({ status }) => status === 4))
  if (coupon && isFree) coupon.isUsed = false
}

/** An order waits for its payment only so long. */
export const closeUnpaid = (platform: Platform, order: Order) =>
  platform.schedule.after(PAY_WITHIN, () => {
    if (statusOf(order) === 6) cancelUnpaid(platform, order)
  })

/** The order is paid; `paidByApp` did not come from the balance. */
export function markPaid(platform: Platform, order: Order, paidByApp: Cents, payWay: Order['payWay']) {
  Object.assign(order, { paidByApp, payWay, paidAt: platform.schedule.now() })
  for (const line of order.lines) {
    line.status = 1
    const product = platform.db(shelves[order.kind].goods).get(line.goods.prodId)
    if (product) product.soldNum += line.goods.skuNum
  }
  noteCommissions(platform, order)
}

/** Goods of a warehouse come in no parcel: they can be picked up. */
export function ship({ schedule }: Platform, lines: OrderLine[], parcel?: Parcel) {
  for (const line of lines) {
    line.status = 2
    line.shippedAt ??= schedule.now()
    if (parcel) line.parcels.push(parcel)
  }
}

/** The buyer has the goods, and gets their points. */
export function receive(platform: Platform, order: Order, line: OrderLine) {
  line.status = 3
  line.receivedAt = platform.schedule.now()
  movePoints(platform, order.userId, line.points, '购物奖励', `订单${order.orderNumber}`)
}

/**
 * Pays money of a line back to where it came from: first to the pay app, then to the balance. A part of the price ends
 * only what the buyer has had already, or has given back: goods that are still to come go on with the rest.
 */
export function refund(platform: Platform, order: Order, line: OrderLine, amount: Cents, isReturned: boolean) {
  const refunded = sumOf(order.lines, (one) => one.refunded)
  const toApp = Math.min(amount, Math.max(0, (order.paidByApp ?? 0) - refunded))
  if (toApp) platform.log(`订单${order.orderNumber}退款￥${toYuan(toApp)}，已原路退回支付账户`)
  moveMoney(platform, order.userId, amount - toApp, 5, `订单${order.orderNumber}退款`)
  line.refunded += amount
  if (line.status !== 3 && !isReturned && leftOf(line)) return
  if (line.status === 3) movePoints(platform, order.userId, -line.points, '退款扣回', `订单${order.orderNumber}`)
  line.status = 5
}
