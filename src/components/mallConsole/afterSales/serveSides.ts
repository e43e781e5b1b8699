/** The sellers of mall stores and of cloud warehouses answer applications on twin pages: what these differ in. */
import type { OrderReceiverInfo } from '@/api/orders'
import * as api from '@/api/storeOrders'
import type { StoreOrder } from '@/api/storeOrders'
import { openBuyerChat } from '../buyerChat'
import { callBuyer } from '../callBuyer'

/** What the buyer wants. */
export type Way = 'refund' | 'return' | 'exchange'

export interface ServeSide {
  getOrder: typeof api.getStoreServeOrderInfo
  getRecord: typeof api.getStoreServeOrder
  getTrace: typeof api.getStoreOrderLogistics
  review: typeof api.reviewStoreServeOrder
  confirmReceipt: typeof api.confirmStoreServeOrder
  contactBuyer: (buyer: { phone?: string; receiver: Partial<OrderReceiverInfo>; user?: StoreOrder['user'] }) => unknown
  /** By the type of the record. */
  ways: readonly [Way, Way, Way]
  /** What each type is called in the name of its state, where that is not the plain word. */
  typeNames?: readonly [string, string, string]
  returnName: string
  /** How the buyer gives goods back. */
  giveBack: string
  giveBackStep: string
  /** The step at which the seller says that the goods have come back. */
  receivesAt: number
  receivedText?: string
  canCallPlatform: boolean
  /** What was typed as the reason of a refusal outlasts the back key. */
  keepsReason: boolean
}

export const mallServeSide: ServeSide = {
  getOrder: api.getStoreServeOrderInfo,
  getRecord: api.getStoreServeOrder,
  getTrace: api.getStoreOrderLogistics,
  review: api.reviewStoreServeOrder,
  confirmReceipt: api.confirmStoreServeOrder,
  contactBuyer: ({ receiver, user }) => openBuyerChat(receiver, user),
  ways: ['refund', 'return', 'exchange'],
  returnName: '退货',
  giveBack: '寄回',
  giveBackStep: '买家寄回',
  receivesAt: 3,
  canCallPlatform: true,
  keepsReason: true,
}

/** Nothing is exchanged there: the third type is a refund for goods that never came. */
export const warehouseServeSide: ServeSide = {
  getOrder: api.getWarehouseStoreServeOrderInfo,
  getRecord: api.getWarehouseStoreServeOrder,
  getTrace: api.getWarehouseStoreOrderLogistics,
  review: api.reviewWarehouseStoreServeOrder,
  confirmReceipt: api.confirmWarehouseStoreServeOrder,
  contactBuyer: ({ phone }) => callBuyer(phone, 'wareHouseAfterServiceDetail'),
  ways: ['refund', 'return', 'refund'],
  typeNames: ['仅退款（货在自提点）', '退货退款（已提货）', '仅退款（缺货/货未送达）'],
  returnName: '退货退款',
  giveBack: '退回',
  giveBackStep: '退回商品',
  receivesAt: 2,
  receivedText: '已确认收货',
  canCallPlatform: false,
  keepsReason: false,
}
