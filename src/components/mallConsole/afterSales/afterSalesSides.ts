/** What differs between the after-sales pages of mall stores and of cloud warehouses. */
import type { OrderReceiverInfo } from '@/api/orders'
import * as api from '@/api/storeOrders'
import type { StoreOrder } from '@/api/storeOrders'
import { openBuyerChat } from '../buyerChat'
import { callBuyer } from '../callBuyer'

/** What the buyer wants. */
export type CaseKind = 'refund' | 'return' | 'exchange'

export interface AfterSalesSide {
  getOrder: typeof api.getStoreServeOrderInfo
  getRecord: typeof api.getStoreServeOrder
  getTrace: typeof api.getStoreOrderLogistics
  review: typeof api.reviewStoreServeOrder
  confirmReceipt: typeof api.confirmStoreServeOrder
  contactBuyer: (buyer: { phone?: string; receiver: Partial<OrderReceiverInfo>; user?: StoreOrder['user'] }) => unknown
  /** By the record's `serveType`, which starts at 1. */
  kinds: readonly [CaseKind, CaseKind, CaseKind]
  /** The names of the types in the title of the notice, if they differ from the usual words. */
  typeNames?: readonly [string, string, string]
  returnName: string
  /** The word for returning goods to the seller. */
  returnVerb: string
  returnStepName: string
  /** The step in which the seller confirms that the goods have come back. */
  receiptStep: number
  receivedText?: string
  canCallPlatform: boolean
  /** Whether the typed reason for a refusal is kept when the popup is closed with the back key. */
  keepsReason: boolean
}

export const mallAfterSales: AfterSalesSide = {
  getOrder: api.getStoreServeOrderInfo,
  getRecord: api.getStoreServeOrder,
  getTrace: api.getStoreOrderLogistics,
  review: api.reviewStoreServeOrder,
  confirmReceipt: api.confirmStoreServeOrder,
  contactBuyer: ({ receiver, user }) => openBuyerChat(receiver, user),
  kinds: ['refund', 'return', 'exchange'],
  returnName: '退货',
  returnVerb: '寄回',
  returnStepName: '买家寄回',
  receiptStep: 3,
  canCallPlatform: true,
  keepsReason: true,
}

/** Cloud warehouses have no exchanges. Their third type is a refund for goods that never arrived. */
export const warehouseAfterSales: AfterSalesSide = {
  getOrder: api.getWarehouseStoreServeOrderInfo,
  getRecord: api.getWarehouseStoreServeOrder,
  getTrace: api.getWarehouseStoreOrderLogistics,
  review: api.reviewWarehouseStoreServeOrder,
  confirmReceipt: api.confirmWarehouseStoreServeOrder,
  contactBuyer: ({ phone }) => callBuyer(phone, 'wareHouseAfterServiceDetail'),
  kinds: ['refund', 'return', 'refund'],
  typeNames: ['仅退款（货在自提点）', '退货退款（已提货）', '仅退款（缺货/货未送达）'],
  returnName: '退货退款',
  returnVerb: '退回',
  returnStepName: '退回商品',
  receiptStep: 2,
  receivedText: '已确认收货',
  canCallPlatform: false,
  keepsReason: false,
}
