/** Reviews of the mall's goods. Product agency and the cloud warehouse take and return the same records. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Code, type Flag } from './values'

export interface ProdComment {
  prodCommId: Id
  username: string
  userPic?: string
  content: string
  /** Addresses joined with ",". */
  pics?: string
  skuName?: string
  /** About the goods alone, where somebody has written that too. */
  skuContent?: string
  skuPics?: string | string[]
  createTime: string
  score?: number
  isAnonymous?: Flag
  isLike: Flag
  likeNum: number
  video?: string
  /** A still picture of the video. */
  posterUrl?: string
  /** The shop's answer. */
  replyContent?: string
  /** What the buyer has added later. */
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
  /** 1 overall, 2 newest first. */
  orderBy?: 1 | 2
}

export interface CommentStats {
  isPicNum: number
  followNum: number
  goodNum: number
  mediumNum: number
  badNum: number
}

export interface CommentMark {
  /** The `prodCommId` of the review. */
  commId: Id
}

export interface NewComment {
  /** The goods line of the order. */
  orderItemId: Id
  content?: string
  describeScore: number
  logisticsScore: number
  businessScore: number
  /** Addresses joined with ",". */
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

export const likeProductComment = (mark: CommentMark) => request<ApiResponse>({ url: '/product/comm/like', method: 'POST', data: mark })

export const unlikeProductComment = (mark: CommentMark) => request<ApiResponse>({ url: '/product/comm/isLike', method: 'POST', data: mark })

export const addProductComment = (comments: NewComments) =>
  request<ApiResponse>({ url: '/product/comm/add', method: 'POST', data: comments })
