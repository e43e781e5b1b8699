/** Life services for customers: nearby shops, their services and time slots, the basket and the checkout. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRowIds } from './basket'
import type { Sku } from './goods'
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
  ShopPlace,
} from './localShops'
import type { CommentKey, ProdComment } from './reviews'
import type { SearchKeyword } from './search'
import { path, type Amount, type Code, type Flag } from './values'

/** 1 at the shop, 2 at the customer's door; a shop may offer both (3). */
export type ServiceType = Code<1 | 2 | 3>

export interface CityNearbyShop extends NearbyShop {
  serviceType: ServiceType
  areaName: string
  street: string
}

export interface CityCategory {
  id: Id
  categoryId: Id
  categoryName: string
  image: string
}

export interface CityShop extends LocalShop {
  serviceType: ServiceType
  areaName: string
  street: string
  /** Travel time to the shop, as display text. */
  drive?: string
  walk?: string
}

/** A service has a single SKU. */
export interface CityProduct extends NearbyGoods {
  serviceType: ServiceType
  skuList: Sku[]
}

export interface CityProductDetail extends CityProduct {
  shopId: Id
  /** JSON text of an array of `{ title, description }`. */
  content: string
  /** "1" for services that are booked. */
  onlineReservation: Flag
  availableUseTime: string
  /** Number of days after the purchase for which a ticket is valid. */
  validDay: number
  reservationRules: string
  refundPolicy: string
  suitableStores: { businessName: string; address: string }[]
  /** HTML of the pictures below the details. */
  brief?: string
  /** The merchant's notes for buyers. */
  buyDescriptionDTOList?: { title: string; description: string }[]
  /** The merchant's service promises. */
  merchantServices?: { serveName: string; remark?: string }[]
}

export interface CityBasketItem extends BasketItem {
  product?: { serviceType: ServiceType }
}

export interface CityBasketShop {
  id: Id
  businessName: string
  dis?: string | number
  street?: string
  address?: string
}

export interface TimeSlot {
  id: Id
  start: string
  end: string
  /** Number of bookings still available. */
  num: number
}

export interface AppointmentDay {
  /** Display text. */
  dateStr: string
  /** "2026-05-01" */
  localDate: string
  data: TimeSlot[]
}

export const listCityNearby = (filter: NearbyFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<CityNearbyShop[]>>({ url: path`/city/products/${pageNum}/${pageSize}`, method: 'POST', data: filter })

/** `parentId` 0 returns the top level. Its first category contains all services. */
export const listCityCategories = (parentId: Id) => request<ApiResponse<CityCategory[]>>({ url: path`/city/product/category/${parentId}` })

export const getCityShopDetail = (shop: ShopPlace) => request<ApiResponse<CityShop>>({ url: '/city/business', method: 'POST', data: shop })

export const listCityShopProducts = (menu: { shopId: Id; keywords?: string }) =>
  request<ApiResponse<MenuCategory<CityProduct>[]>>({ url: '/city/product/list', method: 'POST', data: menu })

export const listCityShopHotSearch = (shopId: Id) =>
  request<ApiResponse<SearchKeyword[]>>({ url: path`/city/search/bp/hot/${shopId}`, method: 'POST' })

export const getCityProductDetail = (prodId: Id) => request<ApiResponse<CityProductDetail>>({ url: path`/city/product/${prodId}` })

export const listCityAppointmentSlots = (service: { businessId: Id; prodId: Id }) =>
  request<ApiResponse<AppointmentDay[]>>({ url: '/city/osa/list', method: 'POST', data: service })

export const listCityDayAppointmentSlots = (service: { businessId: Id; prodId: Id; date: string }) =>
  request<ApiResponse<TimeSlot[]>>({ url: '/city/osa/list/v2', method: 'POST', data: service })

// The basket and the checkout.

/** One group per shop, so at most one if `shopId` is given. */
export const listCityBasket = (shop: { shopId?: Id; longitude?: Amount; latitude?: Amount }) =>
  request<ApiResponse<BasketGroup<CityBasketItem, CityBasketShop>[]>>({ url: '/city/basket/list', method: 'POST', data: shop })

export const addCityBasketItem = (item: BasketAddition) => request<ApiResponse>({ url: '/city/basket/add', method: 'POST', data: item })

export const updateCityBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/city/basket/update', method: 'POST', data: change })

export const delCityBasketItems = (rows: BasketRowIds) => request<ApiResponse>({ url: '/city/basket/del', method: 'POST', data: rows })

/** Appointments are made later, separately for each ticket. */
export const buyCityOrder = (order: LocalBuyRequest) =>
  request<ApiResponse<LocalBuyQuote>>({ url: '/city/order/buy', method: 'POST', data: order })

/** `shopIds` may hold several ids, separated by commas. */
export const getCityRangeAddresses = (shops: { shopIds: Id }) =>
  request<ApiResponse<RangeAddresses>>({ url: '/city/order/getRangeShop', method: 'POST', data: shops })

// Reviews.

export interface CityCommentFilter {
  /** 2 for bad reviews only. */
  evaluate?: Code<2> | ''
  /** 1 for reviews with pictures only. */
  isPic?: 1 | ''
}

export const listCityShopComments = (filter: CityCommentFilter & { storeId: Id }, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({ url: path`/city/product/comm/store/${pageNum}/${pageSize}`, method: 'POST', data: filter })

export const listCityProductComments = (filter: CityCommentFilter & { prodId: Id }, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({ url: path`/city/product/comm/${pageNum}/${pageSize}`, method: 'POST', data: filter })

export const getCityCommentStats = (subject: { storeId: Id } | { prodId: Id }) =>
  request<ApiResponse<LocalCommentStats>>({ url: '/city/product/comm/num/prod', method: 'POST', data: subject })

export const likeCityComment = (mark: CommentKey) => request<ApiResponse>({ url: '/city/product/comm/like', method: 'POST', data: mark })

export const unlikeCityComment = (mark: CommentKey) =>
  request<ApiResponse>({ url: '/city/product/comm/isLike', method: 'POST', data: mark })

/** `msg` is the report's number. */
export const reportCityComment = (report: CommentReport) =>
  request<ApiResponse>({ url: '/city/product/comm/report', method: 'POST', data: report })
