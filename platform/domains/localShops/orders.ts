import type { Platform } from '../../platform'
import { refuse } from '../../replies'
import { isSameId, type TableOf } from '../../records'
import { shareOut, sumOf, toCents, toYuan, type Cents } from '../money/cents'
import { servePayType } from '../money/payments'
import { moveMoney } from '../money/wallet'
import { localCoupons, type LocalCoupon } from './coupons'
import { findSku, localBaskets, type Family, type LocalGoods, type LocalOrderRecord, type LocalSku, type OrderLine } from './records'

export interface BoughtLine {
  goods: LocalGoods
  sku: LocalSku
  num: number
  total: Cents
  /** What the app has sent for it. */
  sent: Record<string, unknown>
}

const MOST = 999

/** What a request wants to buy. */
export function readBuyList(platform: Platform, family: Family, buyList: unknown): BoughtLine[] {
  const sentLines = Array.isArray(buyList) ? buyList.map((line) => Object(line) as Record<string, unknown>) : []
  return sentLines.map((sent) => {
    const found = findSku(platform, family, Number(sent.skuId))
    const num = Number(sent.num)
    if (found?.goods.status !== 1) throw refuse('商品已下架，请重新选择')
    if (!Number.isInteger(num) || num < 1 || num > MOST) throw refuse('购买数量不正确')
    const inAll = sumOf(sentLines, (line) => (isSameId(line.skuId, found.sku.id) ? Number(line.num) : 0))
    if (inAll > found.sku.actualStocks) throw refuse(`“${found.goods.prodName}”库存不足`)
    return { ...found, num, total: toCents(found.sku.price) * num, sent }
  })
}

export function groupByShop(lines: BoughtLine[]): [shopId: number, lines: BoughtLine[]][] {
  const groups = new Map<number, BoughtLine[]>()
  for (const line of lines) groups.set(line.goods.shopId, [...(groups.get(line.goods.shopId) ?? []), line])
  return [...groups]
}

export const valueOf = (lines: BoughtLine[]): Cents => sumOf(lines, ({ total }) => total)

export const discountOf = (coupon: LocalCoupon | undefined, lines: BoughtLine[]): Cents =>
  coupon ? Math.min(toCents(coupon.value), valueOf(lines)) : 0

export const paidFor = ({ price, num, discount }: OrderLine): Cents => price * num - discount

export const toPay = ({ lines, fees }: LocalOrderRecord): Cents => sumOf(lines, paidFor) + fees

export const PAY_WITHIN = 15 * 60_000
export const payUntil = ({ createdAt }: LocalOrderRecord) => createdAt + PAY_WITHIN

/** Longer than the app waits for a reply. */
const REPEATED_WITHIN = 2 * 60_000

/** The orders that the same request has created just before: a double tap makes no second one. */
export function findRepeated<Order extends LocalOrderRecord>(
  { db, schedule }: Platform,
  orders: TableOf<Order>,
  signature: string,
): Order[] {
  const earlier = db(orders).list(
    (order) => order.signature === signature && order.pay === 'open' && schedule.now() - order.createdAt < REPEATED_WITHIN,
  )
  return earlier.filter(({ checkoutNumber }) => checkoutNumber === earlier.at(-1)!.checkoutNumber)
}

const unitsOf = (lines: readonly { skuId?: unknown }[]) =>
  lines
    .map(({ skuId }) => String(skuId))
    .sort()
    .join()

/**
 * When the reply to an order gets lost, its buyer knows of none, and may send the same purchase again with other wishes
 * or counts. The first one makes way, with its goods and its coupon.
 */
export function replaceOpen<Order extends LocalOrderRecord>(
  platform: Platform,
  family: Family,
  orders: TableOf<Order>,
  userId: number,
  buyList: unknown,
) {
  const units = unitsOf(Array.isArray(buyList) ? buyList.map(Object) : [])
  const isMeant = (order: Order) => order.userId === userId && order.pay === 'open' && unitsOf(order.lines) === units
  for (const order of platform.db(orders).list(isMeant)) endUnpaid(platform, family, order, 'cancelled')
}

/** What every new order begins with. */
export function newOrder(
  lines: BoughtLine[],
  {
    fees,
    coupon,
    ...order
  }: Pick<LocalOrderRecord, 'userId' | 'shopId' | 'orderNumber' | 'checkoutNumber' | 'fees' | 'remark' | 'signature' | 'createdAt'> & {
    coupon?: LocalCoupon
  },
): Omit<LocalOrderRecord, 'id'> {
  const shares = shareOut(
    discountOf(coupon, lines),
    lines.map(({ total }) => total),
  )
  return {
    ...order,
    fees,
    couponId: coupon?.id ?? 0,
    lines: lines.map(({ goods, sku, num }, index) => ({
      id: index,
      goodsId: goods.id,
      skuId: sku.id,
      prodName: goods.prodName,
      skuName: sku.skuName,
      pic: sku.pic || goods.pic,
      num,
      price: toCents(sku.price),
      discount: shares[index]!,
      refunded: 0,
      returned: 0,
    })),
    pay: 'open',
    payWay: 3,
    paidByApp: 0,
    refunded: 0,
    isReviewed: false,
    paidAt: 0,
  }
}

/** Takes the goods off the shelf and out of the basket, and waits a while for the payment. */
export function placeOrder<Order extends LocalOrderRecord>(platform: Platform, family: Family, order: Order): Order {
  const { db, schedule } = platform
  order.lines.forEach((line, index) => {
    line.id = order.id * 100 + index
    const found = findSku(platform, family, line.skuId)
    if (found) found.sku.actualStocks -= line.num
    db(localBaskets).removeAll({ family: family.name, userId: order.userId, skuId: line.skuId })
  })
  const coupon = db(localCoupons).get(order.couponId)
  if (coupon) coupon.isUsed = true
  schedule.after(PAY_WITHIN, () => {
    if (order.pay === 'open') endUnpaid(platform, family, order, 'late')
  })
  return order
}

export function restock(platform: Platform, family: Family, { skuId }: OrderLine, num: number) {
  const found = findSku(platform, family, skuId)
  if (found) found.sku.actualStocks += num
}

export function endUnpaid(platform: Platform, family: Family, order: LocalOrderRecord, why: 'cancelled' | 'late') {
  order.pay = why
  for (const line of order.lines) restock(platform, family, line, line.num)
  const coupon = platform.db(localCoupons).get(order.couponId)
  if (coupon) coupon.isUsed = false
}

/** Pays money back to where it came from: first to the pay app, then to the balance. */
export function payBack(platform: Platform, order: LocalOrderRecord, amount: Cents) {
  const toApp = Math.min(amount, Math.max(0, order.paidByApp - order.refunded))
  if (toApp) platform.log(`订单${order.orderNumber}退款￥${toYuan(toApp)}，已原路退回支付账户`)
  moveMoney(platform, order.userId, amount - toApp, 5, `订单${order.orderNumber}退款`)
  order.refunded += amount
}

interface Till<Order extends LocalOrderRecord> {
  /** As the pay sheet calls it. */
  id: string
  /** What the wallet calls the order. */
  name: string
  orders: TableOf<Order>
  /** Refuses what cannot be paid yet. */
  check?: (order: Order) => void
  onPaid: (order: Order) => void
}

/** Orders are paid by their own number, or all of a checkout by the number that they share. */
export function serveTill<Order extends LocalOrderRecord>(
  platform: Platform,
  family: Family,
  { id, name, orders, check, onPaid }: Till<Order>,
) {
  const { db } = platform
  servePayType(platform, {
    id,
    alipay: `${family.prefix}/order/pay/ali`,
    wechat: `${family.prefix}/order/pay`,
    balance: `${family.prefix}/order/pay/balance`,
    findBill({ user, text, number }) {
      const wanted = text('orderNumber')
      const found = db(orders).list(
        (order) =>
          order.userId === user.id &&
          (wanted ? [order.orderNumber, order.checkoutNumber].includes(wanted) : order.id === number('orderId')),
      )
      const open = found.filter(({ pay }) => pay === 'open')
      if (!found.length) throw refuse('订单不存在')
      if (!open.length) throw refuse(found.some(({ pay }) => pay === 'paid') ? '订单已支付' : '订单已取消')
      for (const order of open) check?.(order)
      return {
        amount: sumOf(open, toPay),
        subject: open.map((order) => order.id).join(),
        info: `${name}${wanted || found[0]!.orderNumber}`,
      }
    },
    settle({ subject, amount, fromBalance, way }) {
      const paid = subject.split(',').map((orderId) => db(orders).need(orderId, '订单不存在'))
      if (paid.some(({ pay }) => pay !== 'open') || sumOf(paid, toPay) !== amount) return false
      let byApp = amount - fromBalance
      for (const order of paid) {
        const part = Math.min(byApp, toPay(order))
        byApp -= part
        Object.assign(order, { pay: 'paid', paidByApp: part, payWay: way, paidAt: platform.schedule.now() })
        for (const { goodsId, num } of order.lines) {
          const goods = db(family.goods).get(goodsId)
          if (goods) goods.soldNum += num
        }
        onPaid(order)
      }
      return true
    },
  })
}
