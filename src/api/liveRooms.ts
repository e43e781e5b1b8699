/** Other users' live streams that are on air. */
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
  /** Playback URL. */
  liveUrl: string
  /** Likes of this live stream. */
  likeNum: number
  /** Whether the viewer follows the streamer. */
  isFollow: Flag
  /** Number of the streamer's followers, and of people the streamer follows. */
  fansNum: number
  followNum: number
  /** The streamer's shop in the mall, if there is one. */
  shopId?: Id
  /** The streamer's city, if they share it. */
  city?: string
}

/**
 * Rooms on air, including paused ones. A page past the end is empty. The room with the given `liveId` is included for as long as
 * it is open, even if its streamer is away.
 */
export const listLiveRooms = (paging: Paging & { liveId?: Id }) =>
  request<ApiResponse<LiveRoom[]>>({ url: '/live/getLiveList', method: 'POST', data: paging })

/** Everybody in the room receives the new total as a message. */
export const likeLiveRoom = (like: { liveId: Id; likeCount: number }) =>
  request<ApiResponse>({ url: '/live/like', method: 'POST', data: like })
