/** Seats beside the streamer: who sits there, who waits for one, and who is invited. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path } from './values'

/** A seat, an application or an invitation. */
export interface CoHostRecord {
  /** The `liveMicId` of all that is done with it. */
  id: Id
  liveId: Id
  userId: Id
  userNickname: string
  userPic: string
  /** The picture, where an application has no `userPic`. */
  avatar?: string
  /** Where the co-host's picture is played from. */
  liveUrl?: string
  /** Where the co-host's picture goes: in their own record only. */
  pushUrl?: string
  /** When the application was made, "2024-03-05 18:00:00". */
  createTime?: string
  /** Of an answered invitation: 2 has joined. */
  status?: number
}

/** Somebody who can be invited. */
export interface LiveViewer {
  userId: Id
  nickName: string
  userPic?: string
  /** The picture, where there is no `userPic`. */
  avatar?: string
}

/** The seats, in their order. */
export const listCoHosts = (room: { liveId: Id }) =>
  request<ApiResponse<CoHostRecord[] | null>>({ url: '/live/getLiveMicList', method: 'POST', data: room })

/** Who waits for a seat: `total` counts them. */
export const listCoHostQueue = (liveId: Id, pageNum: number, pageSize: number) =>
  request<ApiRows<CoHostRecord>>({ url: path`/live/liveMic/${pageNum}/${pageSize}`, method: 'POST', data: { liveId, type: 1 } })

// The viewer's side.

export const applyCoHost = (room: { liveId: Id }) => request<ApiResponse>({ url: '/live/addLiveMic', method: 'POST', data: room })

/** 1 accepts and brings the viewer's own record, 0 declines. The seat itself is there once the list of seats has it. */
export const answerCoHostInvitation = (answer: { liveMicId: Id; type: 0 | 1 }) =>
  request<ApiResponse<CoHostRecord | null>>({ url: '/live/selfMicAck', method: 'POST', data: answer })

export const endMyCoHost = (seat: { liveMicId: Id }) => request<ApiResponse>({ url: '/live/userLiveMicEnd', method: 'POST', data: seat })

// The streamer's side.

/** Who is in the room. */
export const listLiveAudience = (page: { liveId: Id; page: number; size: number }) =>
  request<ApiResponse<{ data: LiveViewer[] }>>({ url: '/live/audience/list', method: 'POST', data: page })

export const acceptCoHostApplication = (application: { liveId: Id; liveMicId: Id }) =>
  request<ApiResponse>({ url: '/live/liveMicChoose', method: 'POST', data: application })

export const inviteCoHost = (invitation: { liveId: Id; invitedUserId: Id }) =>
  request<ApiResponse>({ url: '/live/inviteLiveMic', method: 'POST', data: invitation })

export const endCoHost = (seat: { liveId: Id; liveMicId: Id }) =>
  request<ApiResponse>({ url: '/live/liveMicEnd', method: 'POST', data: seat })
