/** Other people's lives that are on air. */
import { request, type ApiResponse, type Id } from '@/core/request'
import type { Flag, Paging } from './values'

export interface LiveRoom {
  id: Id
  /** The streamer, with name and picture. */
  userId: Id
  userName: string
  nickName: string
  userAvatar: string
  liveTitle: string
  liveCover: string
  /** Where the picture is played from. */
  liveUrl: string
  /** Likes of this live. */
  likeNum: number
  /** Whether the viewer follows the streamer. */
  isFollow: Flag
  /** The streamer's followers, and how many people the streamer follows. */
  fansNum: number
  followNum: number
  /** The streamer's shop in the mall, if there is one. */
  shopId?: Id
  /** Where the streamer is, if they tell. */
  city?: string
}

/**
 * Rooms on air, also those whose streamer pauses. A page past the end is empty. With a `liveId` that room is among them
 * for as long as it is open, though its streamer may be away.
 */
export const listLiveRooms = (paging: Paging & { liveId?: Id }) =>
  request<ApiResponse<LiveRoom[]>>({ url: '/live/getLiveList', method: 'POST', data: paging })

/** The room's new total comes to everybody in it as a message. */
export const likeLiveRoom = (like: { liveId: Id; likeCount: number }) =>
  request<ApiResponse>({ url: '/live/like', method: 'POST', data: like })
