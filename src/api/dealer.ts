/** Product agency: goods that approved agents order at agency prices. */
import { request, type ApiResponse, type ApiRows, type Id, type RequestOptions } from '@/core/request'
import type { ReturnParcel, ServeApplication, ServeOrder } from './afterSales'
import type { BasketAddition, BasketChange, BasketItem, BasketRowIds, BuyItem, OrderTotals } from './basket'
import type { ProductCard, ProductDetail } from './goods'
import type { MallOrder, MallOrderStatus, OrderLineIds } from './orders'
import type { CommentFilter, CommentKey, CommentStats, NewComments, ProdComment } from './reviews'
import { path, type Amount, type Code, type Flag, type Paging } from './values'

export { getDealerStatus } from '@/core/account'
export type { DealerStatus } from '@/core/store'

/** The basket's rows in one price band. */
export interface PriceZone {
  /** 1, 2 or 3, for the amounts 100, 1000 and 10000. */
  id: number
  amount: number
  baskets: DealerBasketItem[]
}

export interface DealerBasketItem extends BasketItem {
  /** Id of the price band. */
  regionId: number
}

/** A price band with its name in the storefront. */
export interface DealerRegion {
  id: number
  name: string
}

/** The price of an order before it is created. The order keeps this `orderNumber`. */
export interface DealerSettlement extends OrderTotals {
  createTime: string
  totalAmount: Amount
  discount: Amount
  freight: Amount
}

/** An order line of an agency order. */
export interface DealerOrderGoods {
  childId: Id
  orderId: Id
  prodId?: Id
  prodName: string
  skuName: string
  skuPic: string
  price: Amount
  num: number
  storeId?: Id
  storeName?: string
  storePic?: string
  skuId?: Id
  regionId?: number
  /** As in `MallOrderChild`; `severList` holds the ids of the after-sales records. */
  orderStatus?: MallOrderStatus
  isServe?: Flag
  serveStatus?: Code<1 | 2 | 3 | 4 | 5>
  severList?: Id[]
  isComment?: Flag
  /** The parcel. */
  deliveryCode?: string
  logisticsNo?: string
  /** JSON texts: `OrderReceiverInfo`, and the tracking entries of the parcel, newest first. */
  receiverInfo?: string
  logisticsInfo?: string
}

export interface DealerOrderDetail {
  id: Id
  /** Null until the order is submitted. */
  orderStatus: MallOrderStatus | null
  orderNumber: string
  createTime: string
  actualPrice: Amount
  totalPrice: Amount
  discount: Amount
  transportFee: Amount
  /** The agent's note to the shop. */
  remark?: string
  /** One entry per price band. `goodsList` is null if the order contains no goods of that band. */
  region: { id: number; amount: number; goodsList: DealerOrderGoods[] | null }[]
}

export const getDealerProductDetail = (prodId: Id) => request<ApiResponse<ProductDetail>>({ url: path`/dealer/region/product/${prodId}` })

export const listDealerRegions = () => request<ApiResponse<DealerRegion[]>>({ url: '/dealer/region' })

export const listDealerRegionProducts = (filter: { regionId: Id; status: 1; prodName?: string }, pageNum: number, pageSize: number) =>
  request<ApiRows<ProductCard>>({
    url: path`/dealer/region/product/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export interface DealerApplication {
  name: string
  /** Type of the identity document, such as "身份证", and its number. */
  cardType: string
  card: string
  /** "中国大陆". */
  area: string
  phone: string
  /** Picture URLs of both sides of the document, separated by commas. Only sent if the server has asked for them. */
  cardPictures?: string
}

export const submitDealerApplication = (application: DealerApplication) =>
  request<ApiResponse>({ url: '/dealer/apply', method: 'POST', data: application })

export const listDealerBasket = () => request<ApiResponse<PriceZone[]>>({ url: '/dealer/basket/list', method: 'POST', data: {} })

export const addDealerBasketItem = (item: BasketAddition) => request<ApiResponse>({ url: '/dealer/basket/add', method: 'POST', data: item })

export const updateDealerBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/dealer/basket/update', method: 'POST', data: change })

export const delDealerBasketItems = (rows: BasketRowIds) => request<ApiResponse>({ url: '/dealer/basket/del', method: 'POST', data: rows })

export const checkDealerBasketItems = (rows: BasketRowIds) =>
  request<ApiResponse>({ url: '/dealer/basket/check', method: 'POST', data: rows })

export const uncheckDealerBasketItems = (rows: BasketRowIds) =>
  request<ApiResponse>({ url: '/dealer/basket/unCheck', method: 'POST', data: rows })

/** With code 900, `msg` is a notice for the buyer. */
export const getDealerOrderSettlement = (order: { buyList: BuyItem[] }) =>
  request<ApiResponse<DealerSettlement>>({ url: '/dealer/order/settlement', method: 'POST', data: order })

export interface DealerOrderRequest {
  /** Each item has its own delivery address. `remark` is a note to the shop that sells it. */
  buyList: (BuyItem & { address?: Id; remark?: string })[]
  /** The `orderNumber` of the settlement. */
  orderNumber: string
  /** 0 calculates the totals, 1 creates the order. */
  submit: 0 | 1
}

export const submitDealerOrder = (order: DealerOrderRequest) =>
  request<ApiResponse<DealerSettlement>>({ url: '/dealer/order/submit', method: 'POST', data: order })

export const getDealerOrderDetail = (orderNumber: Id) =>
  request<ApiResponse<DealerOrderDetail>>({ url: path`/dealer/order/info/${orderNumber}` })

export interface DealerOrderFilter extends Paging {
  id?: Id
  orderStatus?: MallOrderStatus | ''
  prodName?: string
}

export const listDealerOrders = (filter: DealerOrderFilter, options?: RequestOptions) =>
  request<ApiRows<MallOrder>>({ url: '/dealer/order/listV2', data: filter, ...options })

/** Replies with the order as the only row. */
export const getDealerOrderById = (id: Id) => listDealerOrders({ pageNum: 1, pageSize: 10, id })

export const cancelDealerOrder = (order: { orderNumber: string }) =>
  request<ApiResponse>({ url: '/dealer/order/cancel', method: 'POST', data: order })

/** Agency orders are identified by their order number, not by their id. */
export const delDealerOrder = (orderNumber: Id) => request<ApiResponse>({ url: path`/dealer/order/del/${orderNumber}`, method: 'POST' })

export const confirmDealerOrderReceipt = (lines: OrderLineIds) =>
  request<ApiResponse>({ url: '/dealer/order/confirm', method: 'POST', data: lines })

export const listDealerProductComments = (filter: CommentFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({ url: path`/dealer/product/comm/${pageNum}/${pageSize}`, method: 'POST', data: filter })

export const getDealerProductCommentStats = (prodId: Id) =>
  request<ApiResponse<CommentStats>>({ url: path`/dealer/product/comm/num/${prodId}` })

export const likeDealerProductComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/dealer/product/comm/like', method: 'POST', data: mark })

export const unlikeDealerProductComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/dealer/product/comm/isLike', method: 'POST', data: mark })

export const addDealerProductComment = (comments: NewComments) =>
  request<ApiResponse>({ url: '/dealer/product/comm/add', method: 'POST', data: comments })

export const submitDealerServeOrder = (application: ServeApplication) =>
  request<ApiResponse>({ url: '/dealer/order/serveOrder', method: 'POST', data: application })

export const getDealerServeOrderDetail = (id: Id) => request<ApiResponse<ServeOrder>>({ url: path`/dealer/order/serveOrder/info/${id}` })

export const delDealerServeOrder = (record: { id: Id }) =>
  request<ApiResponse>({ url: '/dealer/order/serveOrder/delete', method: 'POST', data: record })

export const listDealerServeOrders = (paging: Paging) =>
  request<ApiResponse<ServeOrder[]>>({ url: '/dealer/order/serveOrder/list', method: 'POST', data: paging })

/** Confirms that the replacement has arrived. */
export const confirmDealerServeReceipt = (id: Id) =>
  request<ApiResponse>({ url: path`/dealer/order/serveOrder/confirm/${id}`, method: 'POST' })

export const addDealerServeTransNo = (parcel: ReturnParcel) =>
  request<ApiResponse>({ url: '/dealer/order/serveOrder/addTransNo', method: 'POST', data: parcel })
