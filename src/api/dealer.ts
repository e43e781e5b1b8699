/** Product agency: goods that approved agents order at agency prices. */
import { request, type ApiResponse, type ApiRows, type Id, type RequestOptions } from '@/core/request'
import type { ReturnParcel, ServeApplication, ServeOrder } from './afterSales'
import type { BasketAddition, BasketChange, BasketItem, BasketRows, BuyItem, OrderTotals } from './basket'
import type { ProductCard, ProductDetail } from './goods'
import type { MallOrder, MallOrderStatus, OrderLines } from './orders'
import type { CommentFilter, CommentMark, CommentStats, NewComments, ProdComment } from './reviews'
import { path, type Amount, type Code, type Flag, type Paging } from './values'

export { getDealerStatus } from '@/core/account'
export type { DealerStatus } from '@/core/store'

/** The rows of one price band. */
export interface PriceZone {
  /** 1, 2 or 3, with the amounts 100, 1000 and 10000. */
  id: number
  amount: number
  baskets: DealerBasketItem[]
}

export interface DealerBasketItem extends BasketItem {
  /** The price band. */
  regionId: number
}

/** A price band as the storefront names it. */
export interface DealerRegion {
  id: number
  name: string
}

/** What an order will cost; `orderNumber` names it from the settlement on. */
export interface DealerSettlement extends OrderTotals {
  createTime: string
  totalAmount: Amount
  discount: Amount
  freight: Amount
}

/** A goods line of an agency order. */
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
  /** JSON texts: `OrderReceiverInfo`, and the trace entries of the parcel, newest first. */
  receiverInfo?: string
  logisticsInfo?: string
}

export interface DealerOrderDetail {
  id: Id
  /** Null while the order is not confirmed. */
  orderStatus: MallOrderStatus | null
  orderNumber: string
  createTime: string
  actualPrice: Amount
  totalPrice: Amount
  discount: Amount
  transportFee: Amount
  /** What the agent has told the shop. */
  remark?: string
  /** By price band: null where the order holds nothing of it. */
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
  /** The document's kind and number: "身份证". */
  cardType: string
  card: string
  /** "中国大陆". */
  area: string
  phone: string
  /** Both sides of the document, joined with ",": only once the server has asked for them. */
  cardPictures?: string
}

export const submitDealerApplication = (application: DealerApplication) =>
  request<ApiResponse>({ url: '/dealer/apply', method: 'POST', data: application })

export const listDealerBasket = () => request<ApiResponse<PriceZone[]>>({ url: '/dealer/basket/list', method: 'POST', data: {} })

export const addDealerBasketItem = (item: BasketAddition) => request<ApiResponse>({ url: '/dealer/basket/add', method: 'POST', data: item })

export const updateDealerBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/dealer/basket/update', method: 'POST', data: change })

export const delDealerBasketItems = (rows: BasketRows) => request<ApiResponse>({ url: '/dealer/basket/del', method: 'POST', data: rows })

export const checkDealerBasketItems = (rows: BasketRows) =>
  request<ApiResponse>({ url: '/dealer/basket/check', method: 'POST', data: rows })

export const uncheckDealerBasketItems = (rows: BasketRows) =>
  request<ApiResponse>({ url: '/dealer/basket/unCheck', method: 'POST', data: rows })

/** Code 900 carries a notice for the buyer in `msg`. */
export const getDealerOrderSettlement = (order: { buyList: BuyItem[] }) =>
  request<ApiResponse<DealerSettlement>>({ url: '/dealer/order/settlement', method: 'POST', data: order })

export interface DealerOrderRequest {
  /** Each row has an address of its own; `remark` is for the shop of the goods. */
  buyList: (BuyItem & { address?: Id; remark?: string })[]
  /** The settlement's. */
  orderNumber: string
  /** 0 works out the totals, 1 creates the order. */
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

/** The order is the only row. */
export const getDealerOrderById = (id: Id) => listDealerOrders({ pageNum: 1, pageSize: 10, id })

export const cancelDealerOrder = (order: { orderNumber: string }) =>
  request<ApiResponse>({ url: '/dealer/order/cancel', method: 'POST', data: order })

/** Agency orders go by their order number. */
export const delDealerOrder = (orderNumber: Id) => request<ApiResponse>({ url: path`/dealer/order/del/${orderNumber}`, method: 'POST' })

export const confirmDealerOrderReceipt = (lines: OrderLines) =>
  request<ApiResponse>({ url: '/dealer/order/confirm', method: 'POST', data: lines })

export const listDealerProductComments = (filter: CommentFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({ url: path`/dealer/product/comm/${pageNum}/${pageSize}`, method: 'POST', data: filter })

export const getDealerProductCommentStats = (prodId: Id) =>
  request<ApiResponse<CommentStats>>({ url: path`/dealer/product/comm/num/${prodId}` })

export const likeDealerProductComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/dealer/product/comm/like', method: 'POST', data: mark })

export const unlikeDealerProductComment = (mark: CommentMark) =>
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

/** The goods sent in exchange have arrived. */
export const confirmDealerServeReceipt = (id: Id) =>
  request<ApiResponse>({ url: path`/dealer/order/serveOrder/confirm/${id}`, method: 'POST' })

export const addDealerServeTransNo = (parcel: ReturnParcel) =>
  request<ApiResponse>({ url: '/dealer/order/serveOrder/addTransNo', method: 'POST', data: parcel })
