/** The endpoints for orders and reviews of each kind of goods. The records are the same. */
import * as dealer from '@/api/dealer'
import { getOrderById, type MallOrder } from '@/api/orders'
import * as mall from '@/api/reviews'
import * as warehouse from '@/api/warehouse'
import type { OrderKind } from '@/components/orders/orderRecord'
import type { ApiResponse, ApiRows, Id } from '@/core/request'

export interface ReviewApi {
  kind: OrderKind
  /** The value of `type` in queries. Absent for goods of the mall. */
  type?: string
  getOrder: (id: Id) => Promise<ApiRows<MallOrder>>
  add: (comments: mall.NewComments) => Promise<ApiResponse>
  list: (filter: mall.CommentFilter, pageNum: number, pageSize: number) => Promise<ApiRows<mall.ProdComment>>
  getStats: (prodId: Id) => Promise<ApiResponse<mall.CommentStats>>
  like: (mark: mall.CommentKey) => Promise<ApiResponse>
  unlike: (mark: mall.CommentKey) => Promise<ApiResponse>
}

const mallReviewApi: ReviewApi = {
  kind: 'mall',
  getOrder: getOrderById,
  add: mall.addProductComment,
  list: mall.listProductComments,
  getStats: mall.getProductCommentStats,
  like: mall.likeProductComment,
  unlike: mall.unlikeProductComment,
}

const agencyReviewApi: ReviewApi = {
  kind: 'dealer',
  type: 'agent',
  getOrder: dealer.getDealerOrderById,
  add: dealer.addDealerProductComment,
  list: dealer.listDealerProductComments,
  getStats: dealer.getDealerProductCommentStats,
  like: dealer.likeDealerProductComment,
  unlike: dealer.unlikeDealerProductComment,
}

export const warehouseReviewApi: ReviewApi = {
  kind: 'warehouse',
  type: 'wareHouse',
  getOrder: (id) => warehouse.listWarehouseOrders({ pageNum: 1, pageSize: 10, id }),
  add: warehouse.addWarehouseProductComment,
  list: warehouse.listWarehouseProductComments,
  getStats: warehouse.getWarehouseProductCommentStats,
  like: warehouse.likeWarehouseProductComment,
  unlike: warehouse.unlikeWarehouseProductComment,
}

export const reviewApiOf = (type: string | undefined): ReviewApi =>
  [agencyReviewApi, warehouseReviewApi].find((api) => api.type === type) ?? mallReviewApi
