import type { Platform } from '../../platform'
import { refuse } from '../../replies'
import { isSameId, type TableDefinition } from '../../records'
import { splitByWeight, sumOf, toCents, toYuan, type Cents } from '../money/cents'
import { servePayType } from '../money/payments'
import { adjustBalance } from '../money/wallet'
import { localCoupons, type LocalCoupon } from './coupons'
import { findSku, localBaskets, type Family, type LocalGoods, type LocalOrderRecord, type LocalSku, type OrderLine } from './records'

export interface BoughtLine {
  goods: LocalGoods
  sku: LocalSku
  num: number
  total: Cents
  /** The line as the app has sent it. */
  sent: Record<string, unknown>
}

const MAX_QUANTITY = 999

/** Reads the goods to buy; refuses those that are off sale or out of stock. */
export function readBuyList(platform: Platform, family: Family, buyList: unknown): BoughtLine[] {
  const sentLines = Array.isArray(buyList) ? buyList.map((line) => Object(line) as Record<string, unknown>) : []
  return sentLines.map((sent) => {
    const found = findSku(platform, family, Number(sent.skuId))
    const num = Number(sent.num)
    if (found?.goods.status !== 1) throw refuse('商品已下架，请重新选择')
    if (!Number.isInteger(num) || num < 1 || num > MAX_QUANTITY) throw refuse('购买数量不正确')
    const totalNum = sumOf(sentLines, (line) => (isSameId(line.skuId, found.sku.id) ? Number(line.num) : 0))
    if (totalNum > found.sku.actualStocks) throw refuse(`“${found.goods.prodName}”库存不足`)
    return { ...found, num, total: toCents(found.sku.price) * num, sent }
  })
}

export function groupByShop(lines: BoughtLine[]): [shopId: number, lines: BoughtLine[]][] {
  const groups = new Map<number, BoughtLine[]>()
  for (const line of lines) groups.set(line.goods.shopId, [...(groups.get(line.goods.shopId) ?? []), line])
  return [...groups]
}

export const subtotalOf = (lines: BoughtLine[]): Cents => sumOf(lines, ({ total }) => total)

export const discountOf = (coupon: LocalCoupon | undefined, lines: BoughtLine[]): Cents =>
  coupon ? Math.min(toCents(coupon.value), subtotalOf(lines)) : 0

export const paidFor = ({ price, num, discount }: OrderLine): Cents => price * num - discount

export const totalDue = ({ lines, fees }: LocalOrderRecord): Cents => sumOf(lines, paidFor) + fees

export const PAY_WITHIN = 15 * 60_000
export const payUntil = ({ createdAt }: LocalOrderRecord) => createdAt + PAY_WITHIN

/** Longer than the app waits for a reply. */
const DUPLICATE_WITHIN = 2 * 60_000

/** The unpaid orders that the same request has just created, so that a double tap does not order twice. */
export function findDuplicateOrders<Order extends LocalOrderRecord>(
  { db, schedule }: Platform,
  orders: TableDefinition<Order>,
  signature: string,
): Order[] {
  const earlier = db(orders).list(
    (order) => order.signature === signature && order.pay === 'open' && schedule.now() - order.createdAt < DUPLICATE_WITHIN,
  )
  return earlier.filter(({ checkoutNumber }) => checkoutNumber === earlier.at(-1)!.checkoutNumber)
}

const toSkuKey = (lines: readonly { skuId?: unknown }[]) =>
  lines
    .map(({ skuId }) => String(skuId))
    .sort()
    .join()

/**
 * When the reply to an order is lost, the buyer may send the same purchase again with other options. This cancels the first
 * order, and releases its goods and its coupon.
 */
export function cancelReplacedOrders<Order extends LocalOrderRecord>(
  platform: Platform,
  family: Family,
  orders: TableDefinition<Order>,
  userId: number,
  buyList: unknown,
) {
  const skuKey = toSkuKey(Array.isArray(buyList) ? buyList.map(Object) : [])
  const isReplaced = (order: Order) => order.userId === userId && order.pay === 'open' && toSkuKey(order.lines) === skuKey
  for (const order of platform.db(orders).list(isReplaced)) cancelUnpaid(platform, family, order, 'cancelled')
}

/** The fields that all new orders start with. */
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
  const shares = splitByWeight(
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

/** Reserves the goods, removes them from the basket, and ends the order if it is not paid in time. */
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
    if (order.pay === 'open') cancelUnpaid(platform, family, order, 'late')
  })
  return order
}

export function restock(platform: Platform, family: Family, { skuId }: OrderLine, num: number) {
  const found = findSku(platform, family, skuId)
  if (found) found.sku.actualStocks += num
}

export function cancelUnpaid(platform: Platform, family: Family, order: LocalOrderRecord, outcome: 'cancelled' | 'late') {
  order.pay = outcome
  for (const line of order.lines) restock(platform, family, line, line.num)
  const coupon = platform.db(localCoupons).get(order.couponId)
  if (coupon) coupon.isUsed = false
}

/** Refunds to the pay app first, then to the balance. */
export function refundMoney(platform: Platform, order: LocalOrderRecord, amount: Cents) {
  const toApp = Math.min(amount, Math.max(0, order.paidByApp - order.refunded))
  if (toApp) platform.log(`订单${order.orderNumber}退款￥${toYuan(toApp)}，已原路退回支付账户`)
  adjustBalance(platform, order.userId, amount - toApp, 5, `订单${order.orderNumber}退款`)
  order.refunded += amount
}

interface PaymentOptions<Order extends LocalOrderRecord> {
  /** The id of this kind of order in the pay sheet. */
  id: string
  /** The name of the order in the wallet's history. */
  name: string
  orders: TableDefinition<Order>
  /** Refuses orders that cannot be paid yet. */
  check?: (order: Order) => void
  onPaid: (order: Order) => void
}

/** Payment of single orders by their number, or of a whole checkout by the number that its orders share. */
export function servePayments<Order extends LocalOrderRecord>(
  platform: Platform,
  family: Family,
  { id, name, orders, check, onPaid }: PaymentOptions<Order>,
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
        amount: sumOf(open, totalDue),
        subject: open.map((order) => order.id).join(),
        info: `${name}${wanted || found[0]!.orderNumber}`,
      }
    },
    fulfil({ subject, amount, fromBalance, way }) {
      const paid = subject.split(',').map((orderId) => db(orders).need(orderId, '订单不存在'))
      if (paid.some(({ pay }) => pay !== 'open') || sumOf(paid, totalDue) !== amount) return false
      let byApp = amount - fromBalance
      for (const order of paid) {
        const part = Math.min(byApp, totalDue(order))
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
