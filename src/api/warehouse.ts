/** The cloud warehouse as its buyers see it: goods of nearby shops, picked up there. */
import { request, type ApiResponse, type ApiRows, type Id, type NestedPage } from '@/core/request'
import type { ServeOrder } from './afterSales'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRows, BasketShop, BuyItem } from './basket'
import type { ProductCard, ProductDetail } from './goods'
import type { MallOrder, MallOrderStatus, OrderLines, OrderReceiverInfo } from './orders'
import type { CommentFilter, CommentMark, CommentStats, NewComments, ProdComment } from './reviews'
import { path, type Amount, type Flag, type Paging, type SortOrder } from './values'

export interface WarehousePlace {
  longitude: Amount
  latitude: Amount
  /** The radius in km, as a text. */
  dis: string
  keywords?: string
}

export interface WarehouseShop {
  id: Id
  shopId?: Id
  businessName: string
  storeBannerId?: string
  /** JSON text with the names of city, area and street. */
  address?: string
  longitude?: Amount
  latitude?: Amount
  /** The distance and the time to get there, as they are shown. */
  dis: string
  time?: string
  /** Some of its goods. */
  products?: Pick<ProductCard, 'prodName' | 'price' | 'pic'>[]
}

export interface WarehouseProductFilter extends Partial<WarehousePlace> {
  shopId?: Id
  categoryId?: Id
  brandId?: Id
  price?: SortOrder
  soldNum?: SortOrder
  /** The lowest and the highest price: "0,10000000". */
  priceRange?: string
}

export interface WarehouseBasketShop extends BasketShop {
  /** JSON text of the region and the street. */
  address?: string
  phone?: string
  longitude?: Amount
  latitude?: Amount
}

export interface PickupPerson {
  id: Id
  userId: Id
  userName: string
  phone: string
  isDefault: Flag
}

export interface WarehouseApplication {
  name: string
  idNumber: string
  mobile: string
  /** The number's calling code. */
  phoneCode: string
  /** Addresses of the pictures of the identity card's two sides. */
  idCard: string
  idCard2: string
  warehouses: { id: Id; businessName: string; /** JSON text. */ address?: string }[]
}

export const listNearbyWarehouseShops = (place: WarehousePlace, pageNum: number, pageSize: number) =>
  request<ApiResponse<NestedPage<WarehouseShop>>>({
    url: path`/warehouse/product/listV2/${pageNum}/${pageSize}`,
    method: 'POST',
    data: place,
  })

export const listWarehouseProducts = (filter: WarehouseProductFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<NestedPage<ProductCard>>>({
    url: path`/warehouse/product/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const getWarehouseProductDetail = (prodId: Id) =>
  request<ApiResponse<ProductDetail>>({ url: path`/warehouse/product/${prodId}` })

export const addWarehouseBasketItem = (item: BasketAddition) =>
  request<ApiResponse>({ url: '/warehouse/basket/add', method: 'POST', data: item })

export const listWarehouseBasket = (shop: { shopId: Id }) =>
  request<ApiResponse<BasketGroup<BasketItem, WarehouseBasketShop>[]>>({
    url: '/warehouse/basket/list',
    method: 'POST',
    data: shop,
  })

export const updateWarehouseBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/warehouse/basket/update', method: 'POST', data: change })

export const delWarehouseBasketItems = (rows: BasketRows) =>
  request<ApiResponse>({ url: '/warehouse/basket/del', method: 'POST', data: rows })

export interface WarehouseOrderRequest {
  buyList: BuyItem[]
  /** The pick-up person. */
  receiverInfo?: { pickupId: Id; confirm_person: string; confirm_phone: string }
}

export const submitWarehouseOrder = (order: WarehouseOrderRequest) =>
  request<ApiResponse<{ orderNumber: string }>>({ url: '/warehouse/order/buy', method: 'POST', data: order })

/** With an `id`, the application that holds this warehouse. */
export const getWarehouseApplication = (filter: { id?: Id } = {}) =>
  request<ApiResponse<WarehouseApplication>>({ url: '/warehouse/getApply', method: 'POST', data: filter })

export interface WarehouseOrderFilter extends Partial<Paging> {
  id?: Id
  orderNumber?: string
  orderStatus?: MallOrderStatus | ''
  goodsName?: string
}

export const listWarehouseOrders = (filter: WarehouseOrderFilter) =>
  request<ApiRows<MallOrder>>({ url: '/warehouse/order/list', method: 'POST', data: filter })

export const delWarehouseOrder = (orderId: Id) =>
  request<ApiResponse>({ url: path`/warehouse/order/del/${orderId}`, method: 'POST' })

export const listWarehousePickupPersons = () =>
  request<ApiRows<PickupPerson>>({ url: '/warehouse/pickup/list', method: 'POST', data: {} })

export const updateWarehousePickupPerson = (person: Omit<PickupPerson, 'userId'>) =>
  request<ApiResponse>({ url: '/warehouse/pickup/update', method: 'POST', data: person })

export const confirmWarehouseOrderReceipt = (lines: OrderLines) =>
  request<ApiResponse>({ url: '/warehouse/order/confirm', method: 'POST', data: lines })

export const cancelWarehouseOrder = (order: { orderId: Id }) =>
  request<ApiResponse>({ url: '/warehouse/order/cancel', method: 'POST', data: order })

/** Names another pick-up person: `confirm_id` is the person's `userId`. */
export const updateWarehouseOrderReceiver = (change: {
  orderId: Id
  receiverInfoDto: OrderReceiverInfo & { pickupId: Id }
}) => request<ApiResponse>({ url: '/warehouse/order/update', method: 'POST', data: change })

export const listWarehouseProductComments = (filter: CommentFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({
    url: path`/warehouse/product/comm/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const getWarehouseProductCommentStats = (prodId: Id) =>
  request<ApiResponse<CommentStats>>({ url: path`/warehouse/product/comm/num/${prodId}` })

export const likeWarehouseProductComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/warehouse/product/comm/like', method: 'POST', data: mark })

export const unlikeWarehouseProductComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/warehouse/product/comm/isLike', method: 'POST', data: mark })

export const addWarehouseProductComment = (comments: NewComments) =>
  request<ApiResponse>({ url: '/warehouse/product/comm/add', method: 'POST', data: comments })

export const getWarehouseServeOrderDetail = (id: Id) =>
  request<ApiResponse<ServeOrder>>({ url: path`/warehouse/order/serveOrder/info/${id}` })

export const delWarehouseServeOrder = ({ id }: { id: Id }) =>
  request<ApiResponse>({ url: path`/warehouse/order/serveOrder/${id}`, method: 'DELETE' })

export const listWarehouseServeOrders = (paging: Paging) =>
  request<ApiResponse<ServeOrder[]>>({ url: '/warehouse/order/serveOrder/list', method: 'POST', data: paging })

/**
 * The tokens of the warehouse stores that the user runs, as JSON text: a list of records, each with a store's id as
 * its key and `{ token, warehouseName }` as the value. Empty without a store.
 */
export const listWarehouseStoreTokens = () =>
  request<ApiResponse<string | null>>({ url: '/warehouse/token', method: 'POST' })
