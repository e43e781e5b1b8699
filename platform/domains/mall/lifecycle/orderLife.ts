/** The lifecycle of an order from payment to refund, whether the buyer, the seller or the platform moves it on. */
import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { refuse } from '../../../replies'
import { sumOf, toYuan, type Cents } from '../../money/cents'
import { userCoupons } from '../../money/couponRecords'
import { recordCommissions } from '../../live/windows/commissions'
import { orders, type LineStatus, type Order, type OrderLine, type Parcel } from '../records/orders'
import { findSku, catalogues, type GoodsKind } from '../records/skus'
import { adjustPoints } from '../../money/points'
import { adjustBalance } from '../../money/wallet'
import { hasOpenAfterSales } from './afterSalesStatus'

const PAY_WITHIN = 24 * 3600_000

/**
 * The status of the least advanced line. A line with an open after-sales case only counts if no other line is unfinished. 8 means
 * received but not yet reviewed.
 */
export function statusOf({ lines }: Order): LineStatus | 8 {
  const isAt = (status: LineStatus) => (line: OrderLine) => line.status === status
  const has = (status: LineStatus) => lines.some(isAt(status))
  const withoutAfterSales = lines.filter((line) => !hasOpenAfterSales(line))
  const open = ([6, 1, 2] as const).find((status) => withoutAfterSales.some(isAt(status))) ?? ([1, 2] as const).find(has)
  if (open) return open
  if (has(3)) return lines.some((line) => line.status === 3 && !line.isReviewed) ? 8 : 3
  return ([5, 7] as const).find(has) ?? 4
}

export const receiverOf = (order: Order, line: OrderLine) => line.receiver ?? order.receiver

export const paidFor = ({ total, discount }: OrderLine): Cents => total - discount

/** What was paid for a line, less refunds. */
export const remainingAmount = (line: OrderLine): Cents => Math.max(0, paidFor(line) - line.refunded)

export const totalDue = ({ lines, freight }: Order): Cents => sumOf(lines, paidFor) + freight

export const findOrderOfLine = ({ db }: Platform, lineId: number) => db(orders).get(Math.floor(lineId / 100))

/** Returns these lines with their orders. Refuses if one is not the buyer's own. */
export function needOwnLines(platform: Platform, kind: GoodsKind, userId: number, ids: string[]) {
  if (!ids.length) throw refuse('请选择商品')
  return [...new Set(ids)].map((id) => {
    const order = findOrderOfLine(platform, Number(id))
    const line = order?.lines.find((one) => isSameId(one.id, id))
    if (!line || order?.userId !== userId || order.kind !== kind || order.isDeleted) throw refuse('订单不存在')
    return { order, line }
  })
}

/** Returns goods to the stock. */
export function restock(platform: Platform, { kind }: Order, { goods }: OrderLine, count = goods.skuNum) {
  const found = findSku(platform, kind, Number(goods.skuId))
  if (found) found.storedSku.actualStocks += count
}

/**
 * Releases the coupon of goods that were cancelled, or refunded before they were sent. It may cover other goods of the same
 * checkout, and is released with the last of them.
 */
export function releaseCoupon({ db }: Platform, { couponId, checkoutNumber }: Order) {
  const coupon = db(userCoupons).get(couponId)
  const lines = db(orders)
    .list({ checkoutNumber })
    .flatMap((order) => order.lines)
  if (coupon && lines.every(({ status, shippedAt }) => status === 4 || (status === 5 && !shippedAt))) coupon.isUsed = false
}

/** Cancels an unpaid order, and releases its stock and its coupon. */
export function cancelUnpaid(platform: Platform, order: Order) {
  for (const line of order.lines) {
    line.status = 4
    restock(platform, order, line)
  }
  releaseCoupon(platform, order)
}

/** Cancels the order if it is not paid in time. */
export const scheduleCancellation = (platform: Platform, order: Order) =>
  platform.schedule.after(PAY_WITHIN, () => {
    if (statusOf(order) === 6) cancelUnpaid(platform, order)
  })

/** Marks an order as paid. `paidByApp` is the part that did not come from the balance. */
export function markPaid(platform: Platform, order: Order, paidByApp: Cents, payWay: Order['payWay']) {
  Object.assign(order, { paidByApp, payWay, paidAt: platform.schedule.now() })
  for (const line of order.lines) {
    line.status = 1
    const product = platform.db(catalogues[order.kind].goods).get(line.goods.prodId)
    if (product) product.soldNum += line.goods.skuNum
  }
  recordCommissions(platform, order)
}

/** Marks lines as sent. For warehouse goods, which have no parcel, this means ready for pick-up. */
export function markShipped({ schedule }: Platform, lines: OrderLine[], parcel?: Parcel) {
  for (const line of lines) {
    line.status = 2
    line.shippedAt ??= schedule.now()
    if (parcel) line.parcels.push(parcel)
  }
}

/** Marks a line as received, and credits its points. */
export function markReceived(platform: Platform, order: Order, line: OrderLine) {
  line.status = 3
  line.receivedAt = platform.schedule.now()
  adjustPoints(platform, order.userId, line.points, '购物奖励', `订单${order.orderNumber}`)
}

/**
 * Refunds money to where it came from: first to the pay app, then to the balance. A partial refund closes the line only if the
 * goods were received or returned. Otherwise they are still delivered.
 */
export function refund(platform: Platform, order: Order, line: OrderLine, amount: Cents, isReturned: boolean) {
  const refunded = sumOf(order.lines, (one) => one.refunded)
  const toApp = Math.min(amount, Math.max(0, (order.paidByApp ?? 0) - refunded))
  if (toApp) platform.log(`订单${order.orderNumber}退款￥${toYuan(toApp)}，已原路退回支付账户`)
  adjustBalance(platform, order.userId, amount - toApp, 5, `订单${order.orderNumber}退款`)
  line.refunded += amount
  if (line.status !== 3 && !isReturned && remainingAmount(line)) return
  if (line.status === 3) adjustPoints(platform, order.userId, -line.points, '退款扣回', `订单${order.orderNumber}`)
  line.status = 5
}
