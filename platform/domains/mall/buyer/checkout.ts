import type { BuyQuote, BuyRequest, OrderReceiverInfo } from '@/api/orders'
import type { WarehouseOrderRequest } from '@/api/warehouse'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import { eligibleLines, toCoupon, couponProblem, type PricedLine } from '../../money/coupons'
import { freightOf } from '../lifecycle/freight'
import { ON_SALE } from '../records/goods'
import { splitByWeight, sumOf, toCents, toYuan, type Cents } from '../../money/cents'
import { scheduleCancellation, statusOf, totalDue } from '../lifecycle/orderLife'
import { readReceiver, toPickupReceiver } from '../lifecycle/addresses'
import { userCoupons, type UserCoupon } from '../../money/couponRecords'
import { basketRows, orders, type BasketRow, type Order } from '../records/orders'
import { findSku, toGoodsInfo, type FoundSku, type GoodsKind } from '../records/skus'

export interface BoughtLine extends PricedLine, FoundSku {
  num: number
  /** `showcaseId` is the user whose shop window or video led to the purchase, `liveId` the live room. Empty for none. */
  showcaseId: string
  liveId: string
  /** The buyer's note to the shop. */
  remark: string
  /** Overrides the receiver of the order. */
  receiver?: OrderReceiverInfo
}

interface BuyEntry {
  skuId?: unknown
  num?: unknown
  showcaseId?: unknown
  liveId?: unknown
  remark?: unknown
}

/** Reads and checks the goods to buy. Entries with the same SKU become one line. */
export function readBuyList(platform: Platform, kind: GoodsKind, buyList: unknown): BoughtLine[] {
  const lines = new Map<number, BoughtLine>()
  for (const entry of (Array.isArray(buyList) ? buyList : []) as BuyEntry[]) {
    const skuId = Number(entry?.skuId)
    const num = Number(entry?.num)
    const found = findSku(platform, kind, skuId)
    if (found?.product.status !== ON_SALE) throw refuse('商品已下架，请重新选择')
    if (!Number.isInteger(num) || num < 1) throw refuse('购买数量不正确')
    const total = num + (lines.get(skuId)?.num ?? 0)
    if (total > found.storedSku.actualStocks) throw refuse(`“${found.product.prodName}”库存不足，仅剩${found.storedSku.actualStocks}件`)
    const from = { showcaseId: String(entry.showcaseId ?? ''), liveId: String(entry.liveId ?? '') }
    const remark = String(entry.remark ?? '').slice(0, 100)
    lines.set(skuId, { ...found, ...from, remark, num: total, total: toCents(found.sku.price) * total })
  }
  if (!lines.size) throw refuse('请选择要购买的商品')
  if (lines.size > 99) throw refuse('一次最多购买99种商品')
  return [...lines.values()]
}

function groupByShop(lines: BoughtLine[]): [shopId: number, lines: BoughtLine[]][] {
  const ids = new Set(lines.map(({ product }) => product.shopId))
  return [...ids].map((id) => [id, lines.filter(({ product }) => product.shopId === id)])
}

interface Quote {
  lines: BoughtLine[]
  coupon?: UserCoupon
  /** The coupon's discount on each line. */
  discounts: Map<BoughtLine, Cents>
  freights: Map<number, Cents>
  actualPay: Cents
}

const subtotalOf = (lines: BoughtLine[]) => sumOf(lines, ({ total }) => total)

/** Prices the goods. A coupon that does not apply to them is ignored. */
function makeQuote(platform: Platform, lines: BoughtLine[], receiver: OrderReceiverInfo, chosen?: UserCoupon): Quote {
  const coupon = chosen && !couponProblem(chosen, lines, platform.schedule.now()) ? chosen : undefined
  const eligible = coupon ? eligibleLines(coupon, lines) : []
  const discount = coupon ? Math.min(toCents(coupon.value), subtotalOf(eligible)) : 0
  const shares = splitByWeight(
    discount,
    eligible.map(({ total }) => total),
  )
  const freights = new Map(groupByShop(lines).map(([shopId, group]) => [shopId, freightOf(platform, shopId, group, receiver)]))
  return {
    lines,
    coupon,
    discounts: new Map(eligible.map((line, at) => [line, shares[at]!])),
    freights,
    actualPay: subtotalOf(lines) - discount + sumOf(freights.values(), (part) => part),
  }
}

interface NewOrders {
  kind: GoodsKind
  userId: number
  quote: Pick<Quote, 'lines' | 'coupon' | 'discounts' | 'freights'>
  receiver: OrderReceiverInfo
  signature: string
  /** For an order that already has a number; a new one is made otherwise. */
  checkoutNumber?: string
}

const numberLetters: Record<GoodsKind, string> = { mall: 'M', warehouse: 'W', dealer: 'D' }

/** Creates one order per shop. They can be paid together under their `checkoutNumber`. */
export function createOrders(platform: Platform, { kind, userId, quote, receiver, signature, ...given }: NewOrders): Order[] {
  const { db, schedule } = platform
  const checkoutNumber = given.checkoutNumber ?? `${numberLetters[kind]}${schedule.now()}${String(db(orders).count() + 1).padStart(4, '0')}`
  const groups = groupByShop(quote.lines)
  const created = groups.map(([storeId, lines], at) => {
    const order = db(orders).add({
      kind,
      userId,
      storeId,
      orderNumber: groups.length === 1 ? checkoutNumber : `${checkoutNumber}${String(at + 1).padStart(2, '0')}`,
      checkoutNumber,
      receiver,
      lines: [],
      freight: quote.freights.get(storeId)!,
      // Agents write one for each price band.
      remark: [...new Set(lines.map(({ remark }) => remark).filter(Boolean))].join('；'),
      couponId: quote.coupon?.id ?? 0,
      signature,
      isDeleted: false,
      createdAt: schedule.now(),
    })
    order.lines = lines.map((line, lineAt) => ({
      id: order.id * 100 + lineAt,
      status: 6,
      goods: toGoodsInfo(line, line.num),
      total: line.total,
      discount: quote.discounts.get(line) ?? 0,
      refunded: 0,
      points: line.product.refPoints * line.num,
      showcaseId: line.showcaseId,
      liveId: line.liveId,
      isReviewed: false,
      parcels: [],
      serves: [],
      ...(line.receiver && { receiver: line.receiver }),
    }))
    return order
  })

  for (const { storedSku, num } of quote.lines) storedSku.actualStocks -= num
  if (quote.coupon) quote.coupon.isUsed = true
  const bought = new Set(quote.lines.map(({ sku }) => sku.id))
  // Ordered goods leave the basket if they were ticked there. Warehouse baskets have no ticks, so there the count has to match
  // instead.
  const isOrdered = ({ skuId, count, isChecked }: BasketRow) =>
    bought.has(skuId) && (kind === 'warehouse' ? quote.lines.some(({ sku, num }) => sku.id === skuId && num === count) : isChecked)
  db(basketRows).removeAll((row) => row.kind === kind && row.userId === userId && isOrdered(row))
  for (const order of created) scheduleCancellation(platform, order)
  return created
}

/** Longer than the app waits for a reply. */
const DUPLICATE_WITHIN = 2 * 60_000

/** Quotes and creates mall orders, and creates warehouse orders. */
export function serveMallCheckout(platform: Platform) {
  const { api, db, schedule } = platform

  /** The unpaid orders that the same request has just created. The app repeats a request whose reply was lost. */
  function findDuplicateOrders(signature: string): Order[] {
    const now = schedule.now()
    const earlier = db(orders).list(
      (order) => order.signature === signature && now - order.createdAt < DUPLICATE_WITHIN && statusOf(order) === 6,
    )
    return earlier.filter(({ checkoutNumber }) => checkoutNumber === earlier.at(-1)!.checkoutNumber)
  }

  /**
   * Who recommended goods from the cart, which doesn't pass that on. If the buyer changes the checkout after ordering, the app
   * cancels the order and places a new one. The goods have left the cart by then, so the cancelled order tells.
   */
  function findOrigin(userId: number, skuId: number): BasketRow['origin'] {
    const row = db(basketRows).find({ kind: 'mall', userId, skuId, isChecked: true })
    if (row) return row.origin
    const own = db(orders).list({ kind: 'mall', userId })
    const latest = own.filter(({ checkoutNumber }) => checkoutNumber === own.at(-1)!.checkoutNumber).flatMap(({ lines }) => lines)
    const cancelled = latest.find(({ status, goods }) => status === 4 && goods.skuId === skuId)
    return cancelled && { showcaseId: cancelled.showcaseId, liveId: cancelled.liveId }
  }

  // Warehouse goods are picked up, so there is no freight. The pick-up person can be chosen later.
  api.post('/warehouse/order/buy', 'user', ({ user, body }) => {
    const { buyList, receiverInfo } = Object(body) as Partial<WarehouseOrderRequest>
    const receiver = toPickupReceiver(platform, user.id, receiverInfo?.pickupId)
    const signature = JSON.stringify(['warehouse', user.id, buyList, receiver])
    const [created] = findDuplicateOrders(signature)
    if (created) return ok({ orderNumber: created.checkoutNumber })
    const lines = readBuyList(platform, 'warehouse', buyList)
    const freights = new Map(lines.map(({ product }) => [product.shopId, 0]))
    const [order] = createOrders(platform, {
      kind: 'warehouse',
      userId: user.id,
      quote: { lines, discounts: new Map(), freights },
      receiver,
      signature,
    })
    return ok({ orderNumber: order!.checkoutNumber })
  })

  api.post('/order/buy', 'user', (call) => {
    const userId = call.user.id
    const { buyList, receiverInfo } = Object(call.body) as Partial<BuyRequest>
    const receiver = readReceiver(platform, userId, receiverInfo)
    const isCreation = call.text('submit') !== '0'

    const signature = JSON.stringify([userId, buyList, receiver, call.text('couponId')])
    const now = schedule.now()
    const created = isCreation ? findDuplicateOrders(signature) : []
    if (created.length) return ok<BuyQuote>({ orderNumber: created[0]!.checkoutNumber, actualPay: toYuan(sumOf(created, totalDue)) })

    const couponId = call.text('couponId')
    const coupon = couponId ? db(userCoupons).need(couponId, '优惠券不存在', { userId }) : undefined
    // The buyer has already seen a price with this coupon, so it cannot just be ignored.
    if (isCreation && coupon && (coupon.isUsed || now >= coupon.endsAt)) throw refuse('优惠券已使用或已过期，请重新选择')

    const lines = readBuyList(platform, 'mall', buyList)
    for (const line of lines.filter(({ showcaseId, liveId }) => !showcaseId && !liveId))
      Object.assign(line, findOrigin(userId, line.storedSku.id))
    const quote = makeQuote(platform, lines, receiver, coupon)
    const usable = db(userCoupons).list((own) => own.userId === userId && !couponProblem(own, lines, now))
    const quoteReply: BuyQuote = {
      freight: toYuan(sumOf(quote.freights.values(), (part) => part)),
      discount: toYuan(sumOf(quote.discounts.values(), (part) => part)),
      actualPay: toYuan(quote.actualPay),
      usableCoupon: usable.map((own) => toCoupon(own, now)),
    }
    if (!isCreation) return ok(quoteReply)
    const [order] = createOrders(platform, { kind: 'mall', userId, quote, receiver, signature })
    return ok({ ...quoteReply, orderNumber: order!.checkoutNumber })
  })
}
