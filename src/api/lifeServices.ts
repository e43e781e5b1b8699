/** Life services for their customers: services at a shop or at the door, with tickets and appointments. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { ServeStatus } from './afterSales'
import type { BasketChange, BasketGroup, BasketItem, BasketRows, BuyItem } from './basket'
import type { CommentMark, ProdComment } from './reviews'
import type { LocalBuyQuote, LocalBuyRequest, LocalOrder, LocalOrderFilter } from './localOrders'
import type {
  CommentReport,
  FaqVerdict,
  LocalShop,
  MenuCategory,
  NearbyFilter,
  NearbyGoods,
  NearbyShop,
  RangeAddresses,
  ShopPlace,
} from './localShops'
import { path, type Amount, type Code, type Flag, type Paging } from './values'

/** 1 at the shop, 2 at the customer's door; a shop may offer both (3). */
export type ServiceType = Code<1 | 2 | 3>

export interface CityNearbyShop extends NearbyShop {
  serviceType: ServiceType
  areaName: string
  street: string
}

export interface CityShop extends LocalShop {
  serviceType: ServiceType
}

export interface CityProduct extends NearbyGoods {
  serviceType: ServiceType
}

export interface CityBasketItem extends BasketItem {
  product?: { serviceType: ServiceType }
}

export interface CityBasketShop {
  id: Id
  businessName: string
  dis?: string
  street?: string
  address?: string
}

/** One bought unit of a service. */
export interface ServiceTicket {
  id: Id
  prodId: Id
  prodName: string
  prodPic?: string
  prodPrice?: Amount
  /** What the customer shows at the shop. */
  code: string
  /**
   * 1 booked, 2 appointment cancelled by the customer, 3 not used yet, 4 complete, 5 written off,
   * 6 staff assigned, 7 appointment cancelled by the shop, 8 refund failed.
   */
  status: Code<1 | 2 | 3 | 4 | 5 | 6 | 7 | 8>
  isServe: Flag
  serveStatus?: ServeStatus
  serviceType: ServiceType
  /** The appointment. */
  date?: string
  startTime?: string
  endTime?: string
  address?: string
  userName?: string
  userPhone?: string
  actualPay?: Amount
  /** 1 while an after-sale can be asked for. */
  canServe?: Flag
  createTime?: string
}

export interface CityOrder extends LocalOrder {
  qmOrderOsa: ServiceTicket[]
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
  /** As an order sends it back. */
  localDate: string
  data: TimeSlot[]
}

export interface Appointment {
  /** The ticket. */
  id: Id
  date: string
  /** The time slot. */
  osaId: Id
  osaUserObj: { userName: string; address: string; phone: string; distance?: Amount }
  businessId: Id
}

/** Visits with one `timeString` stand under one heading. */
export interface CityVisit {
  /** The visit itself; `id` is what was looked at. */
  logId: Id
  id: Id
  timeString: string
  serviceType: ServiceType
  monthSalesCount: number
  /** Whether the user follows the shop. */
  favor: boolean | number
}

export interface CityShopVisit extends CityVisit {
  businessPic: string
  businessName: string
  score: number
}

export interface CityProductVisit extends CityVisit {
  pic: string
  prodName: string
  price: Amount
  shopId: Id
  shopName: string
}

export const listCityNearby = (filter: NearbyFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<CityNearbyShop[]>>({
    url: path`/city/products/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const getCityShopDetail = (shop: ShopPlace) =>
  request<ApiResponse<CityShop>>({ url: '/city/business', method: 'POST', data: shop })

export const listCityShopProducts = (menu: { shopId: Id; keywords?: string }) =>
  request<ApiResponse<MenuCategory<CityProduct>[]>>({ url: '/city/product/list', method: 'POST', data: menu })

/** The reply has one group at most. */
export const listCityBasket = (shop: { shopId: Id; longitude?: Amount; latitude?: Amount }) =>
  request<ApiResponse<BasketGroup<CityBasketItem, CityBasketShop>[]>>({
    url: '/city/basket/list',
    method: 'POST',
    data: shop,
  })

export const updateCityBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/city/basket/update', method: 'POST', data: change })

export const delCityBasketItems = (rows: BasketRows) =>
  request<ApiResponse>({ url: '/city/basket/del', method: 'POST', data: rows })

/** Puts the services of an order into the basket again. */
export const reorderCityOrder = (order: { orderId: Id }) =>
  request<ApiResponse>({ url: '/city/basket/order/again', method: 'POST', data: order })

/** A service at the door that is booked at once names its day and its time slot. */
export const buyCityOrder = (order: LocalBuyRequest<BuyItem & { date?: string; osaId?: Id }>) =>
  request<ApiResponse<LocalBuyQuote>>({ url: '/city/order/buy', method: 'POST', data: order })

export const followCityShop = (shop: { businessId: Id }) =>
  request<ApiResponse>({ url: '/city/business/favorite/add', method: 'POST', data: shop })

export const unfollowCityShop = (shopId: Id) =>
  request<ApiResponse>({ url: path`/city/business/favorite/del/${shopId}`, method: 'DELETE' })

export const listCityFollowedShops = (filter: Paging & { longitude?: Amount; latitude?: Amount }) =>
  request<ApiRows<CityShop>>({ url: '/city/business/favorite/list', method: 'POST', data: filter })

export const listCityOrders = (filter: LocalOrderFilter) =>
  request<ApiRows<CityOrder>>({ url: '/city/order/list', method: 'POST', data: filter })

/** Several shops go joined with ",". */
export const getCityRangeAddresses = (shops: { shopIds: Id }) =>
  request<ApiResponse<RangeAddresses>>({ url: '/city/order/getRangeShop', method: 'POST', data: shops })

export const getCityOrderDetail = (id: Id) => request<ApiResponse<CityOrder>>({ url: path`/city/order/get/${id}` })

export const getCityOrderByNumber = (orderNumber: string) =>
  request<ApiResponse<CityOrder>>({ url: path`/city/order/getId/${orderNumber}` })

/** `qrCode` is a PNG picture in Base64. */
export const getCityOrderQrcode = (ticket: { userId: Id; orderNumber: string; code: string }) =>
  request<ApiResponse<{ qrCode: string }>>({ url: '/city/order/qrcode', method: 'POST', data: ticket })

export const likeCityComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/city/product/comm/like', method: 'POST', data: mark })

export const unlikeCityComment = (mark: CommentMark) =>
  request<ApiResponse>({ url: '/city/product/comm/isLike', method: 'POST', data: mark })

/** `msg` is the number of the report. */
export const reportCityComment = (report: CommentReport) =>
  request<ApiResponse>({ url: '/city/product/comm/report', method: 'POST', data: report })

export const rateCityFaqAnswer = (verdict: FaqVerdict) =>
  request<ApiResponse>({ url: '/city/consult/comm', method: 'POST', data: verdict })

export const listCityAppointmentSlots = (service: { businessId: Id; prodId: Id }) =>
  request<ApiResponse<AppointmentDay[]>>({ url: '/city/osa/list', method: 'POST', data: service })

export const listCityDayAppointmentSlots = (service: { businessId: Id; prodId: Id; date: string }) =>
  request<ApiResponse<TimeSlot[]>>({ url: '/city/osa/list/v2', method: 'POST', data: service })

export const addCityAppointment = (appointment: Appointment) =>
  request<ApiResponse>({ url: '/city/order/osa/add', method: 'POST', data: appointment })

/** For a ticket that is already booked. */
export const updateCityAppointment = (appointment: Appointment) =>
  request<ApiResponse>({ url: '/city/order/osa/update', method: 'POST', data: appointment })

export const listCityShopHistory = (paging: Paging) =>
  request<ApiResponse<CityShopVisit[]>>({ url: '/city/business/log/list', method: 'POST', data: paging })

export const listCityProductHistory = (paging: Paging) =>
  request<ApiResponse<CityProductVisit[]>>({ url: '/city/prod/log/list', method: 'POST', data: paging })

/** The user's own evaluation, with the shop that it is about. */
export interface CityUserComment extends ProdComment {
  businessName: string
  businessPic: string
  totalScore: number
  qmProdCommAppend?: { content: string; pics?: string; createTime: string } | null
}

/** A service that the user has bought and not evaluated yet. */
export interface CityPendingComment {
  orderId: Id
  prodPic: string
  prodName: string
  serviceType: ServiceType
}

export const listCityUserComments = (pageNum: number, pageSize: number) =>
  request<ApiRows<CityUserComment>>({
    url: path`/city/product/comm/user/${pageNum}/${pageSize}`,
    method: 'POST',
    data: {},
  })

export const listCityPendingComments = (pageNum: number, pageSize: number) =>
  request<ApiRows<CityPendingComment>>({
    url: path`/city/product/comm/user/notComm/${pageNum}/${pageSize}`,
    method: 'POST',
    data: {},
  })

export const getCityComment = (id: Id) =>
  request<ApiResponse<CityUserComment>>({ url: path`/city/product/comm/${id}` })
