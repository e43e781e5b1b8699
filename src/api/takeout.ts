/** Takeout for its customers: nearby shops, their menus and goods, the basket and the checkout. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRows } from './basket'
import type { Sku, SkuSpecification } from './goods'
import type { LocalBuyQuote, LocalBuyRequest } from './localOrders'
import type {
  CommentReport,
  LocalCommentStats,
  LocalShop,
  MenuCategory,
  NearbyFilter,
  NearbyGoods,
  NearbyShop,
  RangeAddresses,
  ShopDiscount,
  ShopPlace,
  ShopReport,
  TakeoutBusinessType,
} from './localShops'
import type { CommentMark } from './reviews'
import type { SearchKeyword } from './search'
import { path, type Amount, type Code, type Flag } from './values'

export interface TakeoutNearbyShop extends NearbyShop {
  id: Id
  /** The smallest order. */
  moq: Amount
  deliveryFee: Amount
  /** The average spend. */
  avg: Amount
  coupons?: ShopDiscount[]
  /** Whether it takes orders now, and how long one takes to the customer; not every server tells. */
  isOpen?: boolean
  deliveryMinutes?: number
}

export interface TakeoutCategory {
  id: Id
  /** "1" to "5" have pages of their own. */
  categoryId: string
  categoryName: string
  image: string
}

export interface TakeoutProduct extends NearbyGoods {
  skuList: Sku[]
  skuTree: SkuSpecification[]
}

/** What is written in a package. */
export interface MedicineInsert {
  indications?: string
  dosage?: string
  storage?: string
  ingredients?: string
  appearance?: string
  sideEffects?: string
  contraindications?: string
  precautions?: string
  drugInteractions?: string
  specification?: string
  packaging?: string
  shelfLife?: string
  approvalNumber?: string
  manufacturer?: string
}

export interface TakeoutProductDetail extends TakeoutProduct, MedicineInsert {
  shopId?: Id
  /** JSON text of rows, each with a `title` and a `description`. */
  content?: string
  /** JSON text of the illnesses that a medicine helps with. */
  indicationTags?: string
}

export interface TakeoutShop extends LocalShop {
  moq: Amount
  deliveryFee: Amount
  avg: Amount
  coupons?: ShopDiscount[]
  /** Whether it takes orders now. */
  isOpen?: boolean
  /** How long the way to the shop takes, as it is shown. */
  drive?: string
  walk?: string
}

export interface TakeoutBasketItem extends BasketItem {
  product?: { medicineType?: string }
}

export interface TakeoutBasketShop {
  id: Id
  businessName: string
  businessType: TakeoutBusinessType
  dis?: string
  coupons?: ShopDiscount[]
}

export interface TakeoutComment {
  /** For the marks of the dish and medicine pages. */
  id: Id
  /** For reports. */
  prodCommId: Id
  childId?: Id
  username: string
  userPic?: string
  createTime: string
  skuContent: string
  /** Addresses joined with ",". */
  skuPics?: string
  /** The stars of the goods. */
  score?: number
  isLike: Flag
  likeNum: number
}

/** What a customer says of a shop. */
export interface TakeoutShopComment {
  prodCommId: Id
  username: string
  userPic?: string
  createTime: string
  score: number
  content: string
  /** Addresses joined with ",". */
  pics?: string
  /** About the goods alone. */
  skuContent?: string
  skuPics?: string | string[]
  skuName?: string
  isLike: Flag
  likeNum: number
  /** The shop's answer. */
  replyContent?: string
  qmProdCommAppend?: CommentFollowUp
}

/** What a customer has added later. */
export interface CommentFollowUp {
  createTime: string
  content: string
  /** Addresses joined with ",". */
  pics?: string
  replyContent?: string
}

export interface TakeoutTimeDay {
  name: string
  /** The day's time slots, each with its date, and the delivery fee of each. */
  data: string[]
  fee?: Amount[]
}

export interface TakeoutBuyRequest extends LocalBuyRequest {
  /** 1 picks the order up. */
  selfTake?: 1 | 0 | ''
  selfTakeTime?: string
  selfTakePhone?: string
  /** Empty delivers at once. */
  reserveDeliveryTime?: string
  cutleryNum?: number | string
}

/** One shop's part of a checkout over several shops. */
export interface TakeoutShopPurchase extends Omit<LocalBuyRequest, 'submit'> {
  /** Absent delivers at once. */
  reserveDeliveryTime?: string
  cutleryNum?: number
}

export interface TakeoutShopsQuote extends LocalBuyQuote {
  /** In the order of the request; absent once the orders are created. */
  orders?: LocalBuyQuote[]
}

export const listTakeoutNearby = (filter: NearbyFilter & { type?: Code<1 | 2> }, pageNum: number, pageSize: number) =>
  request<ApiResponse<TakeoutNearbyShop[]>>({
    url: path`/takeout/product/listV2/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

/** Below 0 the top level. */
export const listTakeoutCategories = (parentId: Id) =>
  request<ApiResponse<TakeoutCategory[]>>({ url: path`/takeout/product/category/${parentId}` })

/** The categories whose names go with what was searched for. */
export const searchTakeoutCategories = (search: { categoryName: string }) =>
  request<ApiResponse<TakeoutCategory[]>>({ url: '/takeout/product/category/list', method: 'POST', data: search })

export const getTakeoutProductDetail = (prodId: Id) => request<ApiResponse<TakeoutProductDetail>>({ url: path`/takeout/product/${prodId}` })

export interface TakeoutCommentFilter {
  storeId: Id
  prodId: Id
  evaluate?: Id
  isPic?: 1 | ''
}

export const listTakeoutProductComments = (filter: TakeoutCommentFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<TakeoutComment>>({
    url: path`/takeout/product/comm/sku/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const listTakeoutShopProducts = (menu: { shopId: Id; keywords?: string }) =>
  request<ApiResponse<MenuCategory<TakeoutProduct>[]>>({ url: '/takeout/product/list', method: 'POST', data: menu })

export const getTakeoutShopDetail = (shop: ShopPlace) =>
  request<ApiResponse<TakeoutShop>>({ url: '/takeout/business', method: 'POST', data: shop })

export const getTakeoutProductCommentStats = (goods: { storeId: Id; prodId: Id }) =>
  request<ApiResponse<LocalCommentStats>>({
    url: '/takeout/product/comm/num/prod/sku',
    method: 'POST',
    data: goods,
  })

/** The basket of one shop, or those of all shops, with their distances from a place. */
export const listTakeoutBasket = (filter: { shopId: Id } | Partial<Record<'longitude' | 'latitude', Amount>>) =>
  request<ApiResponse<BasketGroup<TakeoutBasketItem, TakeoutBasketShop>[]>>({
    url: '/takeout/basket/list',
    method: 'POST',
    data: filter,
  })

export const addTakeoutBasketItem = (item: BasketAddition) =>
  request<ApiResponse>({ url: '/takeout/basket/add', method: 'POST', data: item })

export const updateTakeoutBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/takeout/basket/update', method: 'POST', data: change })

export const delTakeoutBasketItems = (rows: BasketRows) => request<ApiResponse>({ url: '/takeout/basket/del', method: 'POST', data: rows })

export const listTakeoutShopHotSearches = (shopId: Id) =>
  request<ApiResponse<SearchKeyword[]>>({ url: path`/takeout/search/bp/hot/${shopId}`, method: 'POST' })

/** Several shops go joined with ",". */
export const getTakeoutRangeAddresses = (shops: { shopIds: Id }) =>
  request<ApiResponse<RangeAddresses>>({ url: '/takeout/order/getRangeShop', method: 'POST', data: shops })

interface SlotPlace {
  shopId: Id
  longitude?: Amount
  latitude?: Amount
}

/** The times to pick an order up, or with a place those to have it delivered there. */
export const listTakeoutTimeSlots = (shop: SlotPlace) =>
  request<ApiResponse<TakeoutTimeDay[]>>({ url: '/takeout/business/time/area', method: 'POST', data: shop })

/** One list a shop, in the order of the request. The server knows the address with two strokes. */
export const listTakeoutShopsTimeSlots = (shops: SlotPlace[]) =>
  request<ApiResponse<TakeoutTimeDay[][]>>({ url: '/takeout//business/time/area/v2', method: 'POST', data: shops })

export const buyTakeoutOrder = (order: TakeoutBuyRequest) =>
  request<ApiResponse<LocalBuyQuote>>({ url: '/takeout/order/buy', method: 'POST', data: order })

/** Orders of several shops, which are paid as one. */
export const buyTakeoutOrders = (order: { submit: 0 | 1; buyInfos: TakeoutShopPurchase[] }) =>
  request<ApiResponse<TakeoutShopsQuote>>({ url: '/takeout/order/buyV2', method: 'POST', data: order })

// Comments on the page of a shop.

export const listTakeoutShopComments = (
  filter: { storeId: Id; evaluate?: Code<2> | ''; isPic?: 1 | '' },
  pageNum: number,
  pageSize: number,
) =>
  request<ApiRows<TakeoutShopComment>>({
    url: path`/takeout/product/comm/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const getTakeoutShopCommentStats = (shopId: Id) =>
  request<ApiResponse<LocalCommentStats>>({ url: path`/takeout/product/comm/num/${shopId}` })

export const likeTakeoutComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/takeout/product/comm/like', method: 'POST', data: mark })

export const unlikeTakeoutComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/takeout/product/comm/isLike', method: 'POST', data: mark })

// Comments on the page of a dish or medicine.

export const likeTakeoutSkuComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/takeout/product/comm/sku/like', method: 'POST', data: mark })

export const unlikeTakeoutSkuComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/takeout/product/comm/sku/isLike', method: 'POST', data: mark })

/** `msg` is the number of the report. */
export const reportTakeoutComment = (report: CommentReport) =>
  request<ApiResponse>({ url: '/takeout/report/comm', method: 'POST', data: report })

/** `msg` is the number of the report. */
export const reportTakeoutShop = (report: ShopReport) =>
  request<ApiResponse>({ url: '/takeout/report/business', method: 'POST', data: report })
