import type { OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import type { Cents } from '../../money/cents'
import type { GoodsKind } from './skus'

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
 * The progress of an after-sales application. `sentBack`: the buyer has returned the goods. `returned`: the shop has received
 * them. `replaced`: the shop has sent the replacement.
 */
export type ServeStep = 'applied' | 'agreed' | 'sentBack' | 'returned' | 'replaced' | 'done' | 'refused' | 'withdrawn'

/** An application for a refund, a return or an exchange of one goods line. */
export interface ServeRecord {
  /** Begins with the id of its line. */
  id: number
  /** As the app sends it; see `remedyOf` for its meaning. */
  type: 1 | 2 | 3
  step: ServeStep
  /** The amount to refund; 0 for an exchange. */
  price: Cents
  reason: string
  supplement: string
  /** Addresses joined with ",". */
  pictures: string
  rejectReason: string
  /** For an exchange: the goods wanted, and who gets them. */
  wantedGoods?: OrderGoodsInfo
  receiver?: OrderReceiverInfo
  sentBack?: Parcel
  replacement?: Parcel
  createdAt: number
  /** When the shop last decided or paid; 0 until then. */
  reviewedAt: number
}

/** One SKU in an order, with a state of its own. */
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
  /** `showcaseId` is the user whose shop window or video led to the purchase, `liveId` the live room. Empty for none. */
  showcaseId: string
  liveId: string
  isReviewed: boolean
  shippedAt?: number
  receivedAt?: number
  /** Overrides the receiver of the order. */
  receiver?: OrderReceiverInfo
  /** The shop's address from which its owner has sent the goods. Returns go there. */
  shipFromId?: number
  parcels: Parcel[]
  serves: ServeRecord[]
}

/** What one buyer ordered from one shop. */
export interface Order {
  id: number
  kind: GoodsKind
  userId: number
  storeId: number
  orderNumber: string
  /** Shared by the orders that were created together: they can be paid together. */
  checkoutNumber: string
  receiver: OrderReceiverInfo
  lines: OrderLine[]
  freight: Cents
  /** The buyer's note to the shop. */
  remark?: string
  couponId: number
  /** The part paid by a pay app; the rest came from the balance. Set once the order is paid. */
  paidByApp?: Cents
  paidAt?: number
  /** 1 WeChat Pay, 2 Alipay, 3 the balance alone. */
  payWay?: 1 | 2 | 3
  /** Identifies the request that created the order, to recognise a repeated one. */
  signature: string
  isDeleted: boolean
  createdAt: number
}
