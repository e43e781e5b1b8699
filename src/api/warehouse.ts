/** The cloud warehouse for buyers: goods of nearby warehouses, which the buyer picks up there. */
import { request, type ApiResponse, type ApiRows, type Id, type NestedPage, type RequestOptions } from '@/core/request'
import type { AddressRegion } from './addresses'
import type { ServeApplyItem, ServeOrder } from './afterSales'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRowIds, BasketShop, BuyItem } from './basket'
import type { ProductCard, ProductDetail, Sku } from './goods'
import type { MallOrder, MallOrderStatus, OrderLineIds, OrderReceiverInfo } from './orders'
import type { CommentFilter, CommentKey, CommentStats, NewComments, ProdComment } from './reviews'
import { path, type Amount, type Flag, type Paging, type SortOrder } from './values'

export interface WarehousePlace {
  longitude: Amount
  latitude: Amount
  /** The maximum distance in km, as text. */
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
  /** Distance and travel time, as display text. */
  dis: string
  time?: string
  /** Some of the shop's products. */
  products?: Pick<ProductCard, 'prodName' | 'price' | 'pic'>[]
}

export interface WarehouseProductFilter extends Partial<WarehousePlace> {
  shopId?: Id
  categoryId?: Id
  brandId?: Id
  price?: SortOrder
  soldNum?: SortOrder
  /** Minimum and maximum price: "0,10000000". */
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
  /** The phone number's country code: "+86". */
  noCard?: string
}

/**
 * The after-sales application for one order line. Both type 1 and type 3 are refunds without a return; there are no exchanges.
 */
export type WarehouseServeApplyItem = Pick<
  ServeApplyItem,
  'supplementPic' | 'goodsInfoDto' | 'serveType' | 'applyReason' | 'supplement' | 'goodStatus' | 'price' | 'orderId'
>

export interface WarehouseApplication {
  name: string
  idNumber: string
  mobile: string
  /** The phone number's country code. */
  phoneCode: string
  /** Picture URLs of the identity card's two sides. */
  idCard: string
  idCard2: string
  /** Always empty, because each warehouse has its own scope. */
  licenseBusinessScope: string
  licenseBusinessScopeName: string
  warehouses: WarehouseApplyItem[]
}

/** A warehouse that a user wants to open. Fields with pictures hold their URLs, separated by commas. */
export interface WarehouseApplyItem {
  businessName: string
  /** The warehouse's size, as typed. */
  area: string
  addressInfo: Omit<AddressRegion, 'lon' | 'lat'> & { info: string }
  longitude: string
  latitude: string
  /** The chosen region level: -1 none, 0 province, 1 city, 2 district. `regionId` is the id of that level. */
  regionSelectIndex: number
  regionId?: Id
  licenseBusinessScope?: Id
  licenseBusinessScopeName?: string
  ownership: string
  storeBannerId: string
  images: string
}

/** A submitted `WarehouseApplyItem`, with the state of its review. */
export interface WarehouseApplyRecord extends Omit<WarehouseApplyItem, 'addressInfo'> {
  id: Id
  /** JSON text of `addressInfo`. */
  address: string
  /** 1 in review, 2 approved, 0 refused. */
  isAuditing: '0' | '1' | '2'
  reason: string
  time: string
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

export const getWarehouseProductDetail = (prodId: Id) => request<ApiResponse<ProductDetail>>({ url: path`/warehouse/product/${prodId}` })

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

export const delWarehouseBasketItems = (rows: BasketRowIds) =>
  request<ApiResponse>({ url: '/warehouse/basket/del', method: 'POST', data: rows })

export interface WarehouseOrderRequest {
  buyList: BuyItem[]
  /** The pick-up person. */
  receiverInfo?: { pickupId: Id; confirm_person: string; confirm_phone: string }
}

export const submitWarehouseOrder = (order: WarehouseOrderRequest) =>
  request<ApiResponse<{ orderNumber: string }>>({ url: '/warehouse/order/buy', method: 'POST', data: order })

/** With an `id`, returns the application that contains this warehouse. */
export const getWarehouseApplication = (filter: { id?: Id } = {}) =>
  request<ApiResponse<(Omit<WarehouseApplication, 'warehouses'> & { warehouses: WarehouseApplyRecord[] }) | null>>({
    url: '/warehouse/getApply',
    method: 'POST',
    data: filter,
  })

export const submitWarehouseApplication = (application: WarehouseApplication) =>
  request<ApiResponse>({ url: '/warehouse/apply', method: 'POST', data: application })

export const listWarehouseTopCategories = () =>
  request<ApiResponse<{ categoryId: Id; categoryName: string }[]>>({
    url: '/warehouse/prod/getCateTop',
    method: 'POST',
    data: {},
  })

export interface WarehouseOrderFilter extends Partial<Paging> {
  id?: Id
  orderNumber?: string
  orderStatus?: MallOrderStatus | ''
  goodsName?: string
}

export const listWarehouseOrders = (filter: WarehouseOrderFilter, options?: RequestOptions) =>
  request<ApiRows<MallOrder>>({ url: '/warehouse/order/list', method: 'POST', data: filter, ...options })

export const delWarehouseOrder = (orderId: Id) => request<ApiResponse>({ url: path`/warehouse/order/del/${orderId}`, method: 'POST' })

export const listWarehousePickupPersons = () => request<ApiRows<PickupPerson>>({ url: '/warehouse/pickup/list', method: 'POST', data: {} })

export const updateWarehousePickupPerson = (person: Omit<PickupPerson, 'userId'>) =>
  request<ApiResponse>({ url: '/warehouse/pickup/update', method: 'POST', data: person })

export const addWarehousePickupPerson = (person: Omit<PickupPerson, 'id' | 'userId'>) =>
  request<ApiResponse>({ url: '/warehouse/pickup/add', method: 'POST', data: person })

export const delWarehousePickupPerson = (id: Id) => request<ApiResponse>({ url: path`/warehouse/pickup/${id}`, method: 'DELETE' })

export const confirmWarehouseOrderReceipt = (lines: OrderLineIds) =>
  request<ApiResponse>({ url: '/warehouse/order/confirm', method: 'POST', data: lines })

export const cancelWarehouseOrder = (order: { orderId: Id }) =>
  request<ApiResponse>({ url: '/warehouse/order/cancel', method: 'POST', data: order })

/** Changes the pick-up person. `confirm_id` is the person's `userId`. */
export const updateWarehouseOrderReceiver = (change: { orderId: Id; receiverInfoDto: OrderReceiverInfo & { pickupId: Id } }) =>
  request<ApiResponse>({ url: '/warehouse/order/update', method: 'POST', data: change })

export const listWarehouseProductComments = (filter: CommentFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({
    url: path`/warehouse/product/comm/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const getWarehouseProductCommentStats = (prodId: Id) =>
  request<ApiResponse<CommentStats>>({ url: path`/warehouse/product/comm/num/${prodId}` })

export const likeWarehouseProductComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/warehouse/product/comm/like', method: 'POST', data: mark })

export const unlikeWarehouseProductComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/warehouse/product/comm/isLike', method: 'POST', data: mark })

export const addWarehouseProductComment = (comments: NewComments) =>
  request<ApiResponse>({ url: '/warehouse/product/comm/add', method: 'POST', data: comments })

export const submitWarehouseServeOrder = (application: { list: WarehouseServeApplyItem[] }) =>
  request<ApiResponse>({ url: '/warehouse/order/serveOrder', method: 'POST', data: application })

export const getWarehouseServeOrderDetail = (id: Id) =>
  request<ApiResponse<ServeOrder>>({ url: path`/warehouse/order/serveOrder/info/${id}` })

export const delWarehouseServeOrder = ({ id }: { id: Id }) =>
  request<ApiResponse>({ url: path`/warehouse/order/serveOrder/${id}`, method: 'DELETE' })

export const listWarehouseServeOrders = (paging: Paging) =>
  request<ApiResponse<ServeOrder[]>>({ url: '/warehouse/order/serveOrder/list', method: 'POST', data: paging })

/**
 * The tokens of the user's warehouse stores, as JSON text: an array of objects, each with a store's id as its key and `{ token,
 * warehouseName }` as the value. Empty if the user has no store.
 */
export const listWarehouseStoreTokens = () => request<ApiResponse<string | null>>({ url: '/warehouse/token', method: 'POST' })

// Strategic supplies: emergency stocks that the platform keeps. They are shown, but not for sale.

export const listWarehouseSupplyCategories = (businessId: Id) =>
  request<ApiResponse<{ id: Id; categoryName: string }[]>>({
    url: path`/warehouse/business/supplies/category/${businessId}`,
  })

export const listWarehouseSupplies = (filter: Paging & { categoryId: Id }) =>
  request<ApiRows<ProductCard>>({ url: '/warehouse/supplies', method: 'POST', data: filter })

export const listWarehouseSupplySkus = (id: Id) => request<ApiResponse<Sku[]>>({ url: path`/warehouse/supplies/sku/${id}` })
