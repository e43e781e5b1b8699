/** Takeout for customers: nearby shops, their menus and goods, the basket and the checkout. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRowIds } from './basket'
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
import type { CommentKey } from './reviews'
import type { SearchKeyword } from './search'
import { path, type Amount, type Code, type Flag } from './values'

export interface TakeoutNearbyShop extends NearbyShop {
  id: Id
  /** Minimum order value. */
  moq: Amount
  deliveryFee: Amount
  /** The average spend. */
  avg: Amount
  coupons?: ShopDiscount[]
  /** Whether the shop accepts orders now, and how long delivery takes. Some servers send neither. */
  isOpen?: boolean
  deliveryMinutes?: number
}

export interface TakeoutCategory {
  id: Id
  /** The categories "1" to "5" have their own pages. */
  categoryId: string
  categoryName: string
  image: string
}

export interface TakeoutProduct extends NearbyGoods {
  skuList: Sku[]
  skuTree: SkuSpecification[]
}

/** The package insert of a medicine. */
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
  /** JSON text of an array of `{ title, description }`. */
  content?: string
  /** JSON text of the illnesses that a medicine treats. */
  indicationTags?: string
}

export interface TakeoutShop extends LocalShop {
  moq: Amount
  deliveryFee: Amount
  avg: Amount
  coupons?: ShopDiscount[]
  /** Whether the shop accepts orders now. */
  isOpen?: boolean
  /** Travel time to the shop, as display text. */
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
  /** Used for likes on the dish and medicine pages. */
  id: Id
  /** Used for reports. */
  prodCommId: Id
  childId?: Id
  username: string
  userPic?: string
  createTime: string
  skuContent: string
  /** Picture URLs, separated by commas. */
  skuPics?: string
  /** The star rating of the goods. */
  score?: number
  isLike: Flag
  likeNum: number
}

/** A customer's review of a shop. */
export interface TakeoutShopComment {
  prodCommId: Id
  username: string
  userPic?: string
  createTime: string
  score: number
  content: string
  /** Picture URLs, separated by commas. */
  pics?: string
  /** A separate text about the goods. */
  skuContent?: string
  skuPics?: string | string[]
  skuName?: string
  isLike: Flag
  likeNum: number
  /** The shop's reply. */
  replyContent?: string
  qmProdCommAppend?: CommentFollowUp
}

/** A customer's follow-up to a review. */
export interface CommentFollowUp {
  createTime: string
  content: string
  /** Picture URLs, separated by commas. */
  pics?: string
  replyContent?: string
}

export interface TakeoutTimeDay {
  name: string
  /** The day's time slots, each including its date, and the delivery fee of each slot. */
  data: string[]
  fee?: Amount[]
}

export interface TakeoutBuyRequest extends LocalBuyRequest {
  /** 1 if the customer picks up the order. */
  selfTake?: 1 | 0 | ''
  selfTakeTime?: string
  selfTakePhone?: string
  /** Empty for delivery as soon as possible. */
  reserveDeliveryTime?: string
  cutleryNum?: number | string
}

/** One shop's part of a checkout across several shops. */
export interface TakeoutShopPurchase extends Omit<LocalBuyRequest, 'submit'> {
  /** Absent for delivery as soon as possible. */
  reserveDeliveryTime?: string
  cutleryNum?: number
}

export interface TakeoutShopsQuote extends LocalBuyQuote {
  /** One quote per shop, in the order of the request. Absent once the orders are created. */
  orders?: LocalBuyQuote[]
}

export const listTakeoutNearby = (filter: NearbyFilter & { type?: Code<1 | 2> }, pageNum: number, pageSize: number) =>
  request<ApiResponse<TakeoutNearbyShop[]>>({
    url: path`/takeout/product/listV2/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

/** `parentId` 0 returns the top level. */
export const listTakeoutCategories = (parentId: Id) =>
  request<ApiResponse<TakeoutCategory[]>>({ url: path`/takeout/product/category/${parentId}` })

/** The categories whose names resemble the search text. */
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

/** The baskets of one shop or of all shops. With a position, the shops' distances are included. */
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

export const delTakeoutBasketItems = (rows: BasketRowIds) =>
  request<ApiResponse>({ url: '/takeout/basket/del', method: 'POST', data: rows })

export const listTakeoutShopHotSearches = (shopId: Id) =>
  request<ApiResponse<SearchKeyword[]>>({ url: path`/takeout/search/bp/hot/${shopId}`, method: 'POST' })

/** `shopIds` may hold several ids, separated by commas. */
export const getTakeoutRangeAddresses = (shops: { shopIds: Id }) =>
  request<ApiResponse<RangeAddresses>>({ url: '/takeout/order/getRangeShop', method: 'POST', data: shops })

interface SlotPlace {
  shopId: Id
  longitude?: Amount
  latitude?: Amount
}

/** The time slots for pick-up, or for delivery if a position is given. */
export const listTakeoutTimeSlots = (shop: SlotPlace) =>
  request<ApiResponse<TakeoutTimeDay[]>>({ url: '/takeout/business/time/area', method: 'POST', data: shop })

/** One list per shop, in the order of the request. The double slash is part of the server's path. */
export const listTakeoutShopsTimeSlots = (shops: SlotPlace[]) =>
  request<ApiResponse<TakeoutTimeDay[][]>>({ url: '/takeout//business/time/area/v2', method: 'POST', data: shops })

export const buyTakeoutOrder = (order: TakeoutBuyRequest) =>
  request<ApiResponse<LocalBuyQuote>>({ url: '/takeout/order/buy', method: 'POST', data: order })

/** Orders from several shops, which are paid together. */
export const buyTakeoutOrders = (order: { submit: 0 | 1; buyInfos: TakeoutShopPurchase[] }) =>
  request<ApiResponse<TakeoutShopsQuote>>({ url: '/takeout/order/buyV2', method: 'POST', data: order })

// Reviews on the page of a shop.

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

export const likeTakeoutComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/takeout/product/comm/like', method: 'POST', data: mark })

export const unlikeTakeoutComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/takeout/product/comm/isLike', method: 'POST', data: mark })

// Reviews on the page of a dish or medicine.

export const likeTakeoutSkuComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/takeout/product/comm/sku/like', method: 'POST', data: mark })

export const unlikeTakeoutSkuComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/takeout/product/comm/sku/isLike', method: 'POST', data: mark })

/** `msg` is the report's number. */
export const reportTakeoutComment = (report: CommentReport) =>
  request<ApiResponse>({ url: '/takeout/report/comm', method: 'POST', data: report })

/** `msg` is the report's number. */
export const reportTakeoutShop = (report: ShopReport) =>
  request<ApiResponse>({ url: '/takeout/report/business', method: 'POST', data: report })
