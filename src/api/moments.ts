/** Moments: short posts with pictures or a video, and their comments. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Code, type Flag, type Paging } from './values'

export interface MomentInfo {
  text: string
  /** Up to 9 URLs. */
  pic: string[]
  video: string
}

export interface Moment {
  id: Id
  userId: Id
  avatar: string
  nickName: string
  userName: string
  text?: string
  /** JSON text of `MomentInfo`. */
  info?: string
  /** JSON text of the picture URLs. */
  pic?: string
  video?: string
  posterUrl?: string
  createTime: string
  isPraise: Flag
  praiseNumber: number
  evaluateNumber: number
  /** Whether the user follows the author. */
  isFollow?: Flag
}

export interface MomentComment {
  id: Id
  userId: Id
  avatar: string
  nickName: string
  info: string
  createTime: string
  /** Set when the user likes the comment. */
  isEvaluate?: unknown
  evaluateLikeNum: number
  /** Replies, only one level deep. */
  child?: MomentComment[]
  /** Name of the person to whom a reply is addressed. */
  momentsName?: string
}

/** The user's own moments, or those of `userId`. */
export const listUserMoments = (filter: Paging & { userId?: Id }) =>
  request<ApiRows<Moment>>({ url: '/user/getMoments', method: 'POST', data: filter })

export const listAllMoments = (paging: Paging) => request<ApiRows<Moment>>({ url: '/user/moment/all', method: 'POST', data: paging })

/** The moments of people whom the user follows. */
export const listFollowedMoments = (paging: Paging) =>
  request<ApiRows<Moment>>({ url: '/user/moment/follow', method: 'POST', data: paging })

/** Replies with an array that holds only this moment. */
export const getMomentDetail = (moment: { id: Id }) => request<ApiResponse<Moment[]>>({ url: '/user/momentsById', data: moment })

/** Toggles the like. `msg` is 取消点赞 if it was removed. */
export const praiseMoment = (moment: { momentsId: Id }) => request<ApiResponse>({ url: '/user/praise', method: 'POST', data: moment })

/** `commentId` is the comment that a notice is about. */
export const listMomentComments = (moment: { id: Id; commentId?: Id }) =>
  request<ApiRows<MomentComment>>({ url: '/user/getEvaluate', method: 'POST', data: moment })

/** `parentId` is the comment to reply to. */
export const addMomentComment = (comment: { momentsId: Id; info: string; parentId?: Id }) =>
  request<ApiResponse>({ url: '/user/evaluate', method: 'POST', data: comment })

export const delMomentComment = (commentId: Id) => request<ApiResponse>({ url: path`/user/delEvaluate/${commentId}`, method: 'DELETE' })

export const likeMomentComment = (commentId: Id) => request<ApiResponse>({ url: path`/user/moment/evaluate/like/${commentId}` })

export const unlikeMomentComment = (commentId: Id) => request<ApiResponse>({ url: path`/user/moment/evaluate/isLike/${commentId}` })

export interface MomentForm {
  /** 1 for everyone, 2 only for the author. */
  status: Code<1 | 2>
  infoDto: MomentInfo
  posterUrl: string
  /** The title. */
  topic: string
  address: string
  /** The user who was mentioned last. */
  pickUser: Id
  isTiming: Flag
  timing: string
  /** 1 for a draft. */
  isCache: Flag | ''
  typeFlag?: 'picture' | 'video'
}

/** The form as it was saved, with `MomentInfo` as JSON text. */
export type MomentDraft = Omit<MomentForm, 'infoDto'> & { info: string }

export interface MomentFriend {
  userId: Id
  userName: string
  avatar: string
}

export const getMomentDraft = () => request<ApiResponse<MomentDraft | null>>({ url: '/user/moment/getCacheMoment' })

export const saveMomentDraft = (form: MomentForm) => request<ApiResponse>({ url: '/user/moment/addCache', method: 'POST', data: form })

export const publishMoment = (form: MomentForm) => request<ApiResponse>({ url: '/user/moment/addMoments', method: 'POST', data: form })

export const delMoment = (momentId: Id) => request<ApiResponse>({ url: path`/user/moment/delMoments/${momentId}`, method: 'DELETE' })

export const listMomentTopics = () =>
  request<ApiResponse<{ id: Id; name: string }[]>>({ url: '/user/moment/talk', method: 'POST', data: {} })

/** People whom a moment can mention: those who follow the user and are followed back. */
export const listMomentFriends = () => request<ApiResponse<MomentFriend[]>>({ url: '/user/moment/getFriend' })
