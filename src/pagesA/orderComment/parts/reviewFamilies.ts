/** The three families of goods: each has its own orders and reviews, in the same records. */
import * as dealer from '@/api/dealer'
import { getOrderById, type MallOrder } from '@/api/orders'
import * as mall from '@/api/reviews'
import * as warehouse from '@/api/warehouse'
import type { OrderKind } from '@/components/orders/orderRecord'
import type { ApiResponse, ApiRows, Id } from '@/core/request'

export interface ReviewFamily {
  kind: OrderKind
  /** Its name in addresses; the mall's goods go without one. */
  type?: string
  getOrder: (id: Id) => Promise<ApiRows<MallOrder>>
  add: (comments: mall.NewComments) => Promise<ApiResponse>
  list: (filter: mall.CommentFilter, pageNum: number, pageSize: number) => Promise<ApiRows<mall.ProdComment>>
  getStats: (prodId: Id) => Promise<ApiResponse<mall.CommentStats>>
  like: (mark: mall.CommentMark) => Promise<ApiResponse>
  unlike: (mark: mall.CommentMark) => Promise<ApiResponse>
}

const mallFamily: ReviewFamily = {
  kind: 'mall',
  getOrder: getOrderById,
  add: mall.addProductComment,
  list: mall.listProductComments,
  getStats: mall.getProductCommentStats,
  like: mall.likeProductComment,
  unlike: mall.unlikeProductComment,
}

const agentFamily: ReviewFamily = {
  kind: 'dealer',
  type: 'agent',
  getOrder: dealer.getDealerOrderById,
  add: dealer.addDealerProductComment,
  list: dealer.listDealerProductComments,
  getStats: dealer.getDealerProductCommentStats,
  like: dealer.likeDealerProductComment,
  unlike: dealer.unlikeDealerProductComment,
}

export const warehouseFamily: ReviewFamily = {
  kind: 'warehouse',
  type: 'wareHouse',
  getOrder: (id) => warehouse.listWarehouseOrders({ pageNum: 1, pageSize: 10, id }),
  add: warehouse.addWarehouseProductComment,
  list: warehouse.listWarehouseProductComments,
  getStats: warehouse.getWarehouseProductCommentStats,
  like: warehouse.likeWarehouseProductComment,
  unlike: warehouse.unlikeWarehouseProductComment,
}

export const familyOf = (type: string | undefined): ReviewFamily =>
  [agentFamily, warehouseFamily].find((family) => family.type === type) ?? mallFamily
