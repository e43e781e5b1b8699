import type { OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import type { Cents } from '../../money/cents'
import type { Kind } from './units'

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
  /** When the goods left, and when the buyer had them. */
  shippedAt?: number
  receivedAt?: number
  /** Where they differ from the order's. */
  receiver?: OrderReceiverInfo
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
  paidAt?: number
  /** 1 WeChat Pay, 2 Alipay, 3 the balance alone. */
  payWay?: 1 | 2 | 3
  /** Tells a creation that was sent twice from a new order. */
  signature: string
  isDeleted: boolean
  createdAt: number
}
