/** A user's takeout account: followed shops, history, reviews, red packets and help. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { Coupon, CouponFilter } from './coupons'
import type { FaqRating, HelpFeedback, HelpQuestion, HelpTopic, NewFollowUp, ShopVisit } from './localShops'
import type { CommentFollowUp, TakeoutNearbyShop } from './takeout'
import { path, type Flag, type Paging } from './values'

export type TakeoutShopCard = Omit<TakeoutNearbyShop, 'prods'> & { score?: number }

/** Adds a shop to the user's browsing history. */
export const addTakeoutShopHistory = (shop: { businessId: Id }) =>
  request<ApiResponse>({ url: '/takeout/business/log/add', method: 'POST', data: shop })

export const listTakeoutShopHistory = (paging: Paging) =>
  request<ApiResponse<(TakeoutShopCard & ShopVisit)[]>>({ url: '/takeout/business/log/list', method: 'POST', data: paging })

export const listTakeoutFollowedShops = (paging: Paging) =>
  request<ApiResponse<TakeoutShopCard[]>>({ url: '/takeout/business/favorite/list', method: 'POST', data: paging })

export const followTakeoutShop = (shop: { businessId: Id }) =>
  request<ApiResponse>({ url: '/takeout/business/favorite/add', method: 'POST', data: shop })

export const unfollowTakeoutShop = (shopId: Id) =>
  request<ApiResponse>({ url: path`/takeout/business/favorite/del/${shopId}`, method: 'DELETE' })

/** `type` is 1 for coupons of shops, 0 for coupons of the platform. */
export const listTakeoutUserCoupons = (filter: CouponFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<Coupon>>({ url: path`/takeout/coupon/user/list/${pageNum}/${pageSize}`, method: 'POST', data: filter })

/** The user's review of an order. */
export interface OwnTakeoutComment {
  prodCommId: Id
  businessName: string
  businessPic: string
  createTime: string
  totalScore: number
  /** 1 if the customer was satisfied with the rider. */
  riderComm?: Flag | ''
  content: string
  /** Picture URLs, separated by commas. */
  pics?: string
  /** A separate text about the goods. */
  skuContent?: string
  skuPics?: string | string[]
  replyContent?: string
  isAnonymous: Flag
  qmProdCommAppend?: CommentFollowUp
}

export const listTakeoutUserComments = (pageNum: number, pageSize: number) =>
  request<ApiRows<OwnTakeoutComment>>({ url: path`/takeout/product/comm/user/${pageNum}/${pageSize}`, method: 'POST', data: {} })

export const getTakeoutComment = (prodCommId: Id) =>
  request<ApiResponse<OwnTakeoutComment>>({ url: path`/takeout/product/comm/${prodCommId}` })

export const setTakeoutCommentAnonymous = (prodCommId: Id) =>
  request<ApiResponse>({ url: path`/takeout/product/comm/isAnonymous/${prodCommId}`, method: 'POST' })

export const deleteTakeoutComment = (prodCommId: Id) =>
  request<ApiResponse>({ url: path`/takeout/product/comm/${prodCommId}`, method: 'DELETE' })

export const appendTakeoutComment = (followUp: NewFollowUp) =>
  request<ApiResponse>({ url: '/takeout/product/comm/append', method: 'POST', data: followUp })

export const listTakeoutFaqTopics = () => request<ApiResponse<HelpTopic[]>>({ url: '/takeout/consult/list' })

export const listTakeoutFaqAnswers = (topicId: Id) =>
  request<ApiResponse<HelpQuestion[]>>({ url: path`/takeout/consult/question/list/${topicId}` })

export const rateTakeoutFaqAnswer = (verdict: FaqRating) =>
  request<ApiResponse>({ url: '/takeout/consult/comm', method: 'POST', data: verdict })

export const listTakeoutFeedbackTopics = () => request<ApiResponse<HelpTopic[]>>({ url: '/takeout/consult/feedback/list' })

export const listTakeoutFeedbackTypes = () => request<ApiResponse<{ id: Id; name: string }[]>>({ url: '/takeout/consult/feedback/type' })

export const addTakeoutFeedback = (feedback: HelpFeedback) =>
  request<ApiResponse>({ url: '/takeout/consult/feedback/add', method: 'POST', data: feedback })
