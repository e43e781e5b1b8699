/** Other people's lives that are on air. */
import { request, type ApiResponse, type Id } from '@/core/request'
import type { Paging } from './values'

export interface LiveRoom {
  id: Id
  /** The streamer, with name and picture. */
  userId: Id
  nickName: string
  userAvatar: string
  liveTitle: string
  liveCover: string
  likeNum: number
}

export const listLiveRooms = (paging: Paging) =>
  request<ApiResponse<LiveRoom[]>>({ url: '/live/getLiveList', method: 'POST', data: paging })
