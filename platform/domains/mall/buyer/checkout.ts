import type { BuyQuote, BuyRequest, OrderReceiverInfo } from '@/api/orders'
import type { WarehouseOrderRequest } from '@/api/warehouse'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import { servedLines, toCoupon, whyNot, type PricedLine } from '../../money/coupons'
import { freightOf } from '../course/freight'
import { ON_SALE } from '../records/goods'
import { shareOut, sumOf, toCents, toYuan, type Cents } from '../../money/cents'
import { closeUnpaid, statusOf, toPay } from '../course/orderLife'
import { readReceiver, toPickupReceiver } from '../course/places'
import { userCoupons, type UserCoupon } from '../../money/couponRecords'
import { basketRows, orders, type BasketRow, type Order } from '../records/orders'
import { findSku, toGoodsInfo, type FoundSku, type Kind } from '../records/units'

export interface BoughtLine extends PricedLine, FoundSku {
  num: number
  /** Through whom the buyer came to the goods; empty for nobody. */
  showcaseId: string
  liveId: string
  /** For the shop. */
  remark: string
  /** Where it differs from the order's. */
  receiver?: OrderReceiverInfo
}

interface BuyEntry {
  skuId?: unknown
  num?: unknown
  showcaseId?: unknown
  liveId?: unknown
  remark?: unknown
}

/** What is to be bought, each unit once. */
export function readLines(platform: Platform, kind: Kind, buyList: unknown): BoughtLine[] {
  const lines = new Map<number, BoughtLine>()
  for (const entry of (Array.isArray(buyList) ? buyList : []) as BuyEntry[]) {
    const skuId = Number(entry?.skuId)
    const num = Number(entry?.num)
    const found = findSku(platform, kind, skuId)
    if (found?.product.status !== ON_SALE) throw refuse('商品已下架，请重新选择')
    if (!Number.isInteger(num) || num < 1) throw refuse('购买数量不正确')
    const total = num + (lines.get(skuId)?.num ?? 0)
    if (total > found.kept.actualStocks) throw refuse(`“${found.product.prodName}”库存不足，仅剩${found.kept.actualStocks}件`)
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

interface Offer {
  lines: BoughtLine[]
  coupon?: UserCoupon
  /** What the coupon takes off each line. */
  discounts: Map<BoughtLine, Cents>
  freights: Map<number, Cents>
  actualPay: Cents
}

const valueOf = (lines: BoughtLine[]) => sumOf(lines, ({ total }) => total)

/** A coupon that does not fit these goods takes nothing off. */
function makeOffer(platform: Platform, lines: BoughtLine[], receiver: OrderReceiverInfo, chosen?: UserCoupon): Offer {
  const coupon = chosen && !whyNot(chosen, lines, platform.schedule.now()) ? chosen : undefined
  const served = coupon ? servedLines(coupon, lines) : []
  const discount = coupon ? Math.min(toCents(coupon.value), valueOf(served)) : 0
  const shares = shareOut(
    discount,
    served.map(({ total }) => total),
  )
  const freights = new Map(groupByShop(lines).map(([shopId, group]) => [shopId, freightOf(platform, shopId, group, receiver)]))
  return {
    lines,
    coupon,
    discounts: new Map(served.map((line, at) => [line, shares[at]!])),
    freights,
    actualPay: valueOf(lines) - discount + sumOf(freights.values(), (part) => part),
  }
}

interface Creation {
  kind: Kind
  userId: number
  offer: Pick<Offer, 'lines' | 'coupon' | 'discounts' | 'freights'>
  receiver: OrderReceiverInfo
  signature: string
  /** Given where the order has had its number before. */
  checkoutNumber?: string
}

const numberLetters: Record<Kind, string> = { mall: 'M', warehouse: 'W', dealer: 'D' }

/** One order a shop. They can be paid together under their `checkoutNumber`. */
export function createOrders(platform: Platform, { kind, userId, offer, receiver, signature, ...given }: Creation): Order[] {
  const { db, schedule } = platform
  const checkoutNumber = given.checkoutNumber ?? `${numberLetters[kind]}${schedule.now()}${String(db(orders).count() + 1).padStart(4, '0')}`
  const groups = groupByShop(offer.lines)
  const created = groups.map(([storeId, lines], at) => {
    const order = db(orders).add({
      kind,
      userId,
      storeId,
      orderNumber: groups.length === 1 ? checkoutNumber : `${checkoutNumber}${String(at + 1).padStart(2, '0')}`,
      checkoutNumber,
      receiver,
      lines: [],
      freight: offer.freights.get(storeId)!,
      remark: lines[0]!.remark,
      couponId: offer.coupon?.id ?? 0,
      signature,
      isDeleted: false,
      createdAt: schedule.now(),
    })
    order.lines = lines.map((line, lineAt) => ({
      id: order.id * 100 + lineAt,
      status: 6,
      goods: toGoodsInfo(line, line.num),
      total: line.total,
      discount: offer.discounts.get(line) ?? 0,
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

  for (const { kept, num } of offer.lines) kept.actualStocks -= num
  if (offer.coupon) offer.coupon.isUsed = true
  const bought = new Set(offer.lines.map(({ sku }) => sku.id))
  // The warehouses' baskets have no ticks: what was ordered just as it lies there goes.
  const isOrdered = ({ skuId, count, isChecked }: BasketRow) =>
    bought.has(skuId) && (kind === 'warehouse' ? offer.lines.some(({ sku, num }) => sku.id === skuId && num === count) : isChecked)
  db(basketRows).removeAll((row) => row.kind === kind && row.userId === userId && isOrdered(row))
  for (const order of created) closeUnpaid(platform, order)
  return created
}

/** Longer than the app waits for a reply. */
const REPEATED_WITHIN = 2 * 60_000

/** The quote and the creation of the mall's orders, and the creation of the warehouses'. */
export function checkout(platform: Platform) {
  const { api, db, schedule } = platform

  /** The app sends a creation again when it has lost the reply: the orders that still wait for their payment are its answer. */
  function findCreated(signature: string): Order[] {
    const now = schedule.now()
    const earlier = db(orders).list(
      (order) => order.signature === signature && now - order.createdAt < REPEATED_WITHIN && statusOf(order) === 6,
    )
    return earlier.filter(({ checkoutNumber }) => checkoutNumber === earlier.at(-1)!.checkoutNumber)
  }

  // Goods of a warehouse are picked up there, by a person who may be named later.
  api.post('/warehouse/order/buy', 'user', ({ user, body }) => {
    const { buyList, receiverInfo } = Object(body) as Partial<WarehouseOrderRequest>
    const receiver = toPickupReceiver(platform, user.id, receiverInfo?.pickupId)
    const signature = JSON.stringify(['warehouse', user.id, buyList, receiver])
    const [created] = findCreated(signature)
    if (created) return ok({ orderNumber: created.checkoutNumber })
    const lines = readLines(platform, 'warehouse', buyList)
    const freights = new Map(lines.map(({ product }) => [product.shopId, 0]))
    const [order] = createOrders(platform, {
      kind: 'warehouse',
      userId: user.id,
      offer: { lines, discounts: new Map(), freights },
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
    const created = isCreation ? findCreated(signature) : []
    if (created.length) return ok<BuyQuote>({ orderNumber: created[0]!.checkoutNumber, actualPay: toYuan(sumOf(created, toPay)) })

    const couponId = call.text('couponId')
    const coupon = couponId ? db(userCoupons).need(couponId, '优惠券不存在', { userId }) : undefined
    // The buyer has seen a price with it.
    if (isCreation && coupon && (coupon.isUsed || now >= coupon.endsAt)) throw refuse('优惠券已使用或已过期，请重新选择')

    const lines = readLines(platform, 'mall', buyList)
    const offer = makeOffer(platform, lines, receiver, coupon)
    const usable = db(userCoupons).list((own) => own.userId === userId && !whyNot(own, lines, now))
    const quote: BuyQuote = {
      freight: toYuan(sumOf(offer.freights.values(), (part) => part)),
      discount: toYuan(sumOf(offer.discounts.values(), (part) => part)),
      actualPay: toYuan(offer.actualPay),
      usableCoupon: usable.map((own) => toCoupon(own, now)),
    }
    if (!isCreation) return ok(quote)
    const [order] = createOrders(platform, { kind: 'mall', userId, offer, receiver, signature })
    return ok({ ...quote, orderNumber: order!.checkoutNumber })
  })
}
