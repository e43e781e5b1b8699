/** A user's account with the life services: followed shops, history, reviews, red packets and help. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { Coupon, CouponFilter } from './coupons'
import type { CityShop, ServiceType } from './lifeServices'
import type { FaqRating, HelpFeedback, HelpQuestion, HelpTopic, NewFollowUp, ShopVisit } from './localShops'
import type { ProdComment } from './reviews'
import { path, type Amount, type Paging } from './values'

export const followCityShop = (shop: { businessId: Id }) =>
  request<ApiResponse>({ url: '/city/business/favorite/add', method: 'POST', data: shop })

export const unfollowCityShop = (shopId: Id) => request<ApiResponse>({ url: path`/city/business/favorite/del/${shopId}`, method: 'DELETE' })

/** A shop in a list. `dis` is in kilometres. */
export type CityShopCard = Pick<CityShop, 'id' | 'businessName' | 'businessPic' | 'serviceType' | 'score' | 'monthSalesCount' | 'dis'>

export const listCityFollowedShops = (filter: Paging & { longitude?: Amount; latitude?: Amount }) =>
  request<ApiRows<CityShopCard>>({ url: '/city/business/favorite/list', method: 'POST', data: filter })

/** Adds a shop to the user's browsing history. */
export const logCityShopVisit = (shop: { businessId: Id }) =>
  request<ApiResponse>({ url: '/city/business/log/add', method: 'POST', data: shop })

export const logCityProductVisit = (service: { businessId: Id; prodId: Id }) =>
  request<ApiResponse>({ url: '/city/prod/log/add', method: 'POST', data: service })

export interface CityProductVisit extends ShopVisit {
  /** The service's id. */
  id: Id
  pic: string
  prodName: string
  price: Amount
  serviceType: ServiceType
  monthSalesCount: number
  shopId: Id
  shopName: string
}

export const listCityShopHistory = (paging: Paging) =>
  request<ApiResponse<(CityShopCard & ShopVisit)[]>>({ url: '/city/business/log/list', method: 'POST', data: paging })

export const listCityProductHistory = (paging: Paging) =>
  request<ApiResponse<CityProductVisit[]>>({ url: '/city/prod/log/list', method: 'POST', data: paging })

/** `type` is 1 for coupons of shops, 0 for coupons of the platform. */
export const listCityUserCoupons = (filter: CouponFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<Coupon>>({ url: path`/city/coupon/user/list/${pageNum}/${pageSize}`, method: 'POST', data: filter })

// Reviews.

/** The user's own review, with the shop it is about. */
export interface CityUserComment extends ProdComment {
  businessName: string
  businessPic: string
  totalScore: number
  qmProdCommAppend?: { content: string; pics?: string; createTime: string } | null
}

/** A service that the user has bought but not reviewed yet. */
export interface CityPendingComment {
  orderId: Id
  prodPic: string
  prodName: string
  serviceType: ServiceType
}

export const listCityUserComments = (pageNum: number, pageSize: number) =>
  request<ApiRows<CityUserComment>>({ url: path`/city/product/comm/user/${pageNum}/${pageSize}`, method: 'POST', data: {} })

export const listCityPendingComments = (pageNum: number, pageSize: number) =>
  request<ApiRows<CityPendingComment>>({ url: path`/city/product/comm/user/notComm/${pageNum}/${pageSize}`, method: 'POST', data: {} })

export const getCityComment = (id: Id) => request<ApiResponse<CityUserComment>>({ url: path`/city/product/comm/${id}` })

export const setCityCommentAnonymous = (id: Id) => request<ApiResponse>({ url: path`/city/product/comm/isAnonymous/${id}`, method: 'POST' })

export const delCityComment = (id: Id) => request<ApiResponse>({ url: path`/city/product/comm/${id}`, method: 'DELETE' })

export const appendCityComment = (followUp: NewFollowUp) =>
  request<ApiResponse>({ url: '/city/product/comm/append', method: 'POST', data: followUp })

// Help.

export const listCityFaqCategories = () => request<ApiResponse<HelpTopic[]>>({ url: '/city/consult/list' })

export const listCityFaqQuestions = (categoryId: Id) =>
  request<ApiResponse<HelpQuestion[]>>({ url: path`/city/consult/question/list/${categoryId}` })

export const rateCityFaqAnswer = (verdict: FaqRating) => request<ApiResponse>({ url: '/city/consult/comm', method: 'POST', data: verdict })

export const listCityFeedback = () => request<ApiResponse<HelpTopic[]>>({ url: '/city/consult/feedback/list' })

export const listCityFeedbackTypes = () => request<ApiResponse<{ id: Id; name: string }[]>>({ url: '/city/consult/feedback/type' })

export const addCityFeedback = (feedback: HelpFeedback) =>
  request<ApiResponse>({ url: '/city/consult/feedback/add', method: 'POST', data: feedback })
