import { request, type ApiRows, type Id } from '@/core/request'
import type { Code, Flag, Paging } from './values'

export interface ShortVideo {
  id: Id
  /** The author, with name and picture. */
  userId: Id
  userName: string
  pic: string
  title: string
  description: string
  releaseTime: string
  videoUrl: string
  posterUrl: string
  /** The goods that the video shows. */
  prodId?: Id
  /** 3 while the upload has not finished. */
  status: Code<number>
  /** Who may watch: 0 everyone, 1 the author, 2 followers, 3 mutual followers. */
  watchPermi: Code<0 | 1 | 2 | 3>
  commentPermi?: Code<number>
  videoClassId?: Id
  videoTopicId?: Id
  lat?: number
  lng?: number
  address?: string
  isTiming?: Flag
  timing?: string
  /** The user who is mentioned. */
  pickUser?: Id
  likeNum: number
  userlike: Flag
  collectNum: number
  isCollect: Flag
  commentNum: number
  forwardNum: number
  /** Whether the viewer follows the author. */
  isFans: Flag
}

/** The user's own videos; with `watchPermi` only the private ones. */
export const listUserVideos = (filter: Paging & { watchPermi?: 1 }) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/list/user', method: 'POST', data: filter })

export const listMyLikedVideos = (paging: Paging) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/myLike/list', method: 'POST', data: paging })

export const listMyCollectedVideos = (paging: Paging) =>
  request<ApiRows<ShortVideo>>({ url: '/live/video/myCollect/list', method: 'POST', data: paging })
