/** Life services for their customers: nearby shops, their services and slots, the basket and the checkout. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { BasketAddition, BasketChange, BasketGroup, BasketItem, BasketRows } from './basket'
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
import type { CommentMark, ProdComment } from './reviews'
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
  /** How long the way to the shop takes, as it is shown. */
  drive?: string
  walk?: string
}

/** A service has one specification. */
export interface CityProduct extends NearbyGoods {
  serviceType: ServiceType
  skuList: Sku[]
}

export interface CityProductDetail extends CityProduct {
  shopId: Id
  /** JSON text of rows, each with a `title` and a `description`. */
  content: string
  /** "1" for services that are booked. */
  onlineReservation: Flag
  availableUseTime: string
  /** For how many days after the purchase a ticket can be used. */
  validDay: number
  reservationRules: string
  refundPolicy: string
  suitableStores: { businessName: string; address: string }[]
  /** HTML of the pictures below the details. */
  brief?: string
  /** What the merchant wants buyers to know. */
  buyDescriptionDTOList?: { title: string; description: string }[]
  /** What the merchant promises. */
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
  /** How many more bookings fit in. */
  num: number
}

export interface AppointmentDay {
  /** As it is shown. */
  dateStr: string
  /** "2026-05-01" */
  localDate: string
  data: TimeSlot[]
}

export const listCityNearby = (filter: NearbyFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<CityNearbyShop[]>>({ url: path`/city/products/${pageNum}/${pageSize}`, method: 'POST', data: filter })

/** Below 0 the top level, whose first category holds everything. */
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

/** One group a shop, so one at most where `shopId` names it. */
export const listCityBasket = (shop: { shopId?: Id; longitude?: Amount; latitude?: Amount }) =>
  request<ApiResponse<BasketGroup<CityBasketItem, CityBasketShop>[]>>({ url: '/city/basket/list', method: 'POST', data: shop })

export const addCityBasketItem = (item: BasketAddition) => request<ApiResponse>({ url: '/city/basket/add', method: 'POST', data: item })

export const updateCityBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/city/basket/update', method: 'POST', data: change })

export const delCityBasketItems = (rows: BasketRows) => request<ApiResponse>({ url: '/city/basket/del', method: 'POST', data: rows })

/** Appointments are made later, ticket by ticket. */
export const buyCityOrder = (order: LocalBuyRequest) =>
  request<ApiResponse<LocalBuyQuote>>({ url: '/city/order/buy', method: 'POST', data: order })

/** Several shops go joined with ",". */
export const getCityRangeAddresses = (shops: { shopIds: Id }) =>
  request<ApiResponse<RangeAddresses>>({ url: '/city/order/getRangeShop', method: 'POST', data: shops })

// What customers say.

export interface CityCommentFilter {
  /** 2 the bad ones. */
  evaluate?: Code<2> | ''
  /** 1 those with pictures. */
  isPic?: 1 | ''
}

export const listCityShopComments = (filter: CityCommentFilter & { storeId: Id }, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({ url: path`/city/product/comm/store/${pageNum}/${pageSize}`, method: 'POST', data: filter })

export const listCityProductComments = (filter: CityCommentFilter & { prodId: Id }, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({ url: path`/city/product/comm/${pageNum}/${pageSize}`, method: 'POST', data: filter })

export const getCityCommentStats = (subject: { storeId: Id } | { prodId: Id }) =>
  request<ApiResponse<LocalCommentStats>>({ url: '/city/product/comm/num/prod', method: 'POST', data: subject })

export const likeCityComment = (mark: CommentMark) => request<ApiResponse>({ url: '/city/product/comm/like', method: 'POST', data: mark })

export const unlikeCityComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/city/product/comm/isLike', method: 'POST', data: mark })

/** `msg` is the number of the report. */
export const reportCityComment = (report: CommentReport) =>
  request<ApiResponse>({ url: '/city/product/comm/report', method: 'POST', data: report })
