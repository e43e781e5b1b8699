/** Co-hosts of a live room: the seats, the viewers who are waiting for one, and invitations. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path } from './values'

/** A seat, an application or an invitation. */
export interface CoHostRecord {
  /** Sent as `liveMicId` in all requests about this record. */
  id: Id
  liveId: Id
  userId: Id
  userNickname: string
  userPic: string
  /** Used if an application has no `userPic`. */
  avatar?: string
  /** Playback URL of the co-host's video. */
  liveUrl?: string
  /** Push URL of the co-host's video. Only in their own record. */
  pushUrl?: string
  /** When the co-host applied, "2024-03-05 18:00:00". */
  createTime?: string
  /** Only for answered invitations: 2 means that the viewer has joined. */
  status?: number
}

/** A viewer who can be invited. */
export interface LiveViewer {
  userId: Id
  nickName: string
  userPic?: string
  /** Used if there is no `userPic`. */
  avatar?: string
}

/** The occupied seats, in order. */
export const listCoHosts = (room: { liveId: Id }) =>
  request<ApiResponse<CoHostRecord[] | null>>({ url: '/live/getLiveMicList', method: 'POST', data: room })

/** Viewers waiting for a seat. `total` is their number. */
export const listCoHostQueue = (liveId: Id, pageNum: number, pageSize: number) =>
  request<ApiRows<CoHostRecord>>({ url: path`/live/liveMic/${pageNum}/${pageSize}`, method: 'POST', data: { liveId, type: 1 } })

// The viewer's side.

export const applyCoHost = (room: { liveId: Id }) => request<ApiResponse>({ url: '/live/addLiveMic', method: 'POST', data: room })

/** `type` 1 accepts and returns the viewer's own record, 0 declines. The seat only exists once `listCoHosts` includes it. */
export const answerCoHostInvitation = (answer: { liveMicId: Id; type: 0 | 1 }) =>
  request<ApiResponse<CoHostRecord | null>>({ url: '/live/selfMicAck', method: 'POST', data: answer })

export const endMyCoHost = (seat: { liveMicId: Id }) => request<ApiResponse>({ url: '/live/userLiveMicEnd', method: 'POST', data: seat })

// The streamer's side.

export const listLiveAudience = (page: { liveId: Id; page: number; size: number }) =>
  request<ApiResponse<{ data: LiveViewer[] }>>({ url: '/live/audience/list', method: 'POST', data: page })

export const acceptCoHostApplication = (application: { liveId: Id; liveMicId: Id }) =>
  request<ApiResponse>({ url: '/live/liveMicChoose', method: 'POST', data: application })

export const inviteCoHost = (invitation: { liveId: Id; invitedUserId: Id }) =>
  request<ApiResponse>({ url: '/live/inviteLiveMic', method: 'POST', data: invitation })

export const endCoHost = (seat: { liveId: Id; liveMicId: Id }) =>
  request<ApiResponse>({ url: '/live/liveMicEnd', method: 'POST', data: seat })
