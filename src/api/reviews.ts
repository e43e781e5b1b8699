/** Reviews of the mall's goods. Product agency and the cloud warehouse use the same types. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Code, type Flag } from './values'

export interface ProdComment {
  prodCommId: Id
  username: string
  userPic?: string
  content: string
  /** Picture URLs, separated by commas. */
  pics?: string
  skuName?: string
  /** A separate text about the product, if the buyer wrote one. */
  skuContent?: string
  skuPics?: string | string[]
  createTime: string
  score?: number
  isAnonymous?: Flag
  isLike: Flag
  likeNum: number
  video?: string
  /** The video's poster image. */
  posterUrl?: string
  /** The shop's reply. */
  replyContent?: string
  /** The buyer's follow-up. */
  followContent?: string
}

export interface CommentFilter {
  prodId: Id
  /** Only reviews with pictures. */
  isPic?: 1 | ''
  /** Only reviews with a follow-up. */
  follow?: 1 | ''
  /** 0 good, 1 medium, 2 bad. */
  evaluate?: Code<0 | 1 | 2> | ''
  /** 1 default order, 2 newest first. */
  orderBy?: 1 | 2
}

export interface CommentStats {
  isPicNum: number
  followNum: number
  goodNum: number
  mediumNum: number
  badNum: number
}

export interface CommentKey {
  /** The `prodCommId` of the review. */
  commId: Id
}

export interface NewComment {
  /** Id of the order line. */
  orderItemId: Id
  content?: string
  describeScore: number
  logisticsScore: number
  businessScore: number
  /** Picture URLs, separated by commas. */
  pics?: string
  video?: string
  posterUrl?: string
}

export interface NewComments {
  isAnonymous: Flag
  list: NewComment[]
}

export const listProductComments = (filter: CommentFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ProdComment>>({ url: path`/product/comm/${pageNum}/${pageSize}`, method: 'POST', data: filter })

export const getProductCommentStats = (prodId: Id) => request<ApiResponse<CommentStats>>({ url: path`/product/comm/num/${prodId}` })

export const likeProductComment = (mark: CommentKey) => request<ApiResponse>({ url: '/product/comm/like', method: 'POST', data: mark })

export const unlikeProductComment = (mark: CommentKey) => request<ApiResponse>({ url: '/product/comm/isLike', method: 'POST', data: mark })

export const addProductComment = (comments: NewComments) =>
  request<ApiResponse>({ url: '/product/comm/add', method: 'POST', data: comments })
