import type { OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import { table } from '../../records'
import { demoUser } from '../accounts/records'
import { products } from '../catalogue/records'
import { demoOrders } from './demoOrders'
import type { Cents } from './money'
import type { Kind } from './units'

export interface BasketRow {
  /** Sent as `basketId`. */
  id: number
  kind: Kind
  userId: number
  prodId: number
  skuId: number
  count: number
  isChecked: boolean
}

/** 1 to be shipped, 2 to be received, 3 received, 4 cancelled, 5 refunded, 6 to be paid, 7 out of stock. */
export type LineStatus = 1 | 2 | 3 | 4 | 5 | 6 | 7

export interface TraceEntry {
  time: string
  ftime: string
  context: string
  status: string
  statusCode: string
}

export interface Parcel {
  logisticsNo: string
  deliveryCode: string
  /** Newest first. */
  trace: TraceEntry[]
  isSigned: boolean
}

/**
 * How far an after-sales application is. Goods that go back are sent (sentBack) and received (returned); in an
 * exchange others follow (replaced).
 */
export type ServeStep = 'applied' | 'agreed' | 'sentBack' | 'returned' | 'replaced' | 'done' | 'refused' | 'withdrawn'

/** An application for a refund, a return or an exchange of one goods line. */
export interface ServeRecord {
  /** Begins with the id of its line. */
  id: number
  /** As the app sends it; `wayOf` tells what it means. */
  type: 1 | 2 | 3
  step: ServeStep
  /** What is to be refunded; 0 for an exchange. */
  price: Cents
  reason: string
  supplement: string
  /** Addresses joined with ",". */
  pictures: string
  rejectReason: string
  /** Of an exchange. */
  wantedGoods?: OrderGoodsInfo
  receiver?: OrderReceiverInfo
  sentBack?: Parcel
  replacement?: Parcel
  createdAt: number
  /** When the shop last decided or paid; 0 until then. */
  reviewedAt: number
}

/** The goods of one kind in an order. */
export interface OrderLine {
  /** Begins with the id of its order. */
  id: number
  status: LineStatus
  goods: OrderGoodsInfo
  /** Before the discount. */
  total: Cents
  discount: Cents
  refunded: Cents
  /** Points that the buyer gets with the goods. */
  points: number
  /** The shop window, or the video's author, and the live room through which the buyer came; empty for none. */
  showcaseId: string
  liveId: string
  isReviewed: boolean
  parcels: Parcel[]
  serves: ServeRecord[]
}

/** What one buyer ordered from one shop. */
export interface Order {
  id: number
  kind: Kind
  userId: number
  storeId: number
  orderNumber: string
  /** Shared by the orders that were created together: they can be paid together. */
  checkoutNumber: string
  receiver: OrderReceiverInfo
  lines: OrderLine[]
  freight: Cents
  /** What the buyer wants the shop to know. */
  remark?: string
  couponId: number
  /** Once the order is paid: what a pay app gave of it. The balance gave the rest. */
  paidByApp?: Cents
  /** Tells a creation that was sent twice from a new order. */
  signature: string
  isDeleted: boolean
  createdAt: number
}

export interface CouponOffer {
  id: number
  name: string
  /** Yuan. */
  value: number
  fullUsable: number
  /** 0 all goods, 1 the goods of some shops, 2 some goods. */
  type: 0 | 1 | 2
  /** The shops, or the categories of the goods, that it serves. */
  serves: number[]
  beginsAt: number
  endsAt: number
}

export interface UserCoupon extends CouponOffer {
  userId: number
  isUsed: boolean
  /** The announcement with which it came; 0 for none. */
  activityId: number
}

export const orders = table<Order>('orders', demoOrders)

/** The demo buyer's basket holds goods of three shops. */
export const basketRows = table<BasketRow>('basketRows', ({ db }) => {
  const row = (shopId: number, at: number, count: number, isChecked: boolean) => {
    const product = db(products).list({ shopId })[at]!
    const sku = product.skuList.find(({ actualStocks }) => actualStocks > count)!
    return { kind: 'mall' as const, userId: demoUser.buyer, prodId: product.id, skuId: sku.id, count, isChecked }
  }
  return [row(12, 2, 2, false), row(12, 4, 1, true), row(8, 3, 1, false), row(1, 0, 1, true), row(1, 3, 1, false)]
})

const DAY = 24 * 3600_000
/** Coupons begin with a day and end with one. */
const dayBreak = (time: number) => new Date(time).setHours(0, 0, 0, 0)
const LAST_SECOND = -1000

/** The coupons on offer. */
export const couponOffers = table<CouponOffer>('couponOffers', ({ schedule }) => {
  const today = dayBreak(schedule.now())
  const offer = { type: 0 as const, serves: [], beginsAt: today - 10 * DAY, endsAt: today + 31 * DAY + LAST_SECOND }
  return [
    { ...offer, name: '满200减30', value: 30, fullUsable: 200 },
    { ...offer, name: '无门槛红包', value: 5, fullUsable: 0 },
    { ...offer, name: '林夏的生活馆专享券', value: 20, fullUsable: 99, type: 1, serves: [1] },
    { ...offer, name: '数码尖货立减券', value: 200, fullUsable: 2000, type: 2, serves: [10000, 20000] },
    { ...offer, name: '周末满500减80', value: 80, fullUsable: 500, beginsAt: today + DAY },
    { ...offer, name: '年货节满300减50', value: 50, fullUsable: 300 },
    { ...offer, name: '夏日清凉券', value: 15, fullUsable: 100, beginsAt: today - 90 * DAY, endsAt: today - 60 * DAY + LAST_SECOND },
    { ...offer, name: '美妆个护满199减25', value: 25, fullUsable: 199, type: 2, serves: [80000, 90000] },
  ]
})

export const userCoupons = table<UserCoupon>('userCoupons', ({ db, schedule }) => {
  const taken = [demoUser.buyer, demoUser.seller].flatMap((userId) =>
    db(couponOffers)
      .list()
      .map(({ id, ...offer }) => ({ ...offer, userId, isUsed: id === 6, activityId: 0 })),
  )
  const welcome = [
    { name: '新人无门槛券', value: 5, fullUsable: 0 },
    { name: '新人满减券', value: 20, fullUsable: 199 },
    { name: '数码家电券', value: 100, fullUsable: 1999, type: 2 as const, serves: [10000, 20000, 30000] },
  ].map((coupon) => ({
    type: 0 as const,
    serves: [],
    ...coupon,
    userId: demoUser.newcomer,
    isUsed: false,
    activityId: 2,
    beginsAt: dayBreak(schedule.now()),
    endsAt: dayBreak(schedule.now()) + 31 * DAY + LAST_SECOND,
  }))
  return [...taken, ...welcome]
})
