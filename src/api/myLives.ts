/** A streamer's own lives: the present one, announced and past ones, their messages and figures. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Code } from './values'

export interface LiveRecord {
  id: Id
  liveCover: string
  liveTitle: string
  /** When it began, or is to begin. */
  createTime?: string
}

/** The room in which the user goes live. */
export interface MyLiveRoom {
  id: Id
  /** 1 and 2 (paused) stand for a live that has not been closed. */
  liveStatus?: Code<number>
  /** Where the camera's picture goes: only the room's owner gets it. */
  pushUrl?: string
  liveTitle?: string
  liveCover?: string
  /** Likes so far. */
  likeNum?: number
}

export interface NewLiveRoom {
  liveTitle: string
  liveClassId: Id
  liveStatus: '0'
  liveCover: string
  prodIds: ''
  in_top: ''
  /** Whether it can be watched later. */
  canBackPlay: 0 | 1
  /** The goods of its window. */
  data: { businessId: Id; prodId: Id }[]
  /** Where the streamer is, if the viewers may know. */
  city?: string
}

export interface LiveDayStats {
  viewerCount: number
  viewerFansCount: number
  thumbCount: number
  thumbUserCount: number
  presentUserCount: number
  productClickCount: number
  orderCount: number
  money: Amount
  fansIncrement: number
}

/** The figures of a live that has ended, and of its day. */
export interface LiveEndStats {
  now: LiveDayStats
  /** `hours` is the time on air, in minutes. */
  today: Pick<LiveDayStats, 'viewerCount' | 'fansIncrement' | 'presentUserCount' | 'thumbCount' | 'orderCount'> & { hours: number }
  /** Local times, "2024-06-14T05:35:00", and the minutes of all pauses. */
  live: { startTime: string; endTime: string; pauseTime: number }
}

/** One value a day. */
export interface LiveRangeStats {
  viewerArr: Amount[]
  presentUserArr: Amount[]
  fansIncrementArr: Amount[]
}

export interface LiveRoomMessage {
  nickName: string
  createTime: string
  content: string
}

export const getMyLiveRoom = () => request<ApiResponse<MyLiveRoom | null>>({ url: '/live/getMyLiveRoom', method: 'POST' })

export const listLiveClasses = () => request<ApiResponse<{ id: Id; className: string }[]>>({ url: '/live/getLiveClass', method: 'POST' })

/** The room is there, but nobody sees it before `startLiveRoom`. */
export const createLiveRoom = (room: NewLiveRoom) =>
  request<ApiResponse<{ id: Id; pushUrl: string }>>({ url: '/live/addLive', method: 'POST', data: room })

/** Puts a room on air; also one that was left without being closed. */
export const startLiveRoom = (room: { id: Id }) => request<ApiResponse>({ url: '/live/startLive', method: 'POST', data: room })

/** 2 pauses, 1 goes on. */
export const setLiveRoomStatus = (change: { liveId: Id; status: 1 | 2 }) =>
  request<ApiResponse>({ url: '/live/status/modify', method: 'POST', data: change })

/** Ends the user's present live. */
export const closeLiveRoom = () => request<ApiResponse>({ url: '/live/closeLive', method: 'POST', data: {} })

export const getLiveEndStats = (room: { liveId: Id }) =>
  request<ApiResponse<LiveEndStats>>({ url: '/live/msg/data', method: 'POST', data: room })

/** Past lives of the last days; all of them without `time`. */
export const listMyLives = (period: { time?: 7 | 30 }, pageNum: number, pageSize: number) =>
  request<ApiRows<LiveRecord>>({ url: path`/live/getMyLive/${pageNum}/${pageSize}`, method: 'POST', data: period })

export const listMyLivePreviews = (pageNum: number, pageSize: number) =>
  request<ApiRows<LiveRecord>>({ url: path`/live/getMyLive/preview/${pageNum}/${pageSize}`, method: 'POST' })

export const listMyLivePlaybacks = (pageNum: number, pageSize: number) =>
  request<ApiRows<LiveRecord>>({ url: path`/live/getMyLive/playback/${pageNum}/${pageSize}`, method: 'POST' })

export const listLiveRoomMessages = (liveId: Id, pageNum: number, pageSize: number) =>
  request<ApiResponse<LiveRoomMessage[]>>({ url: path`/live/msg/${liveId}/${pageNum}/${pageSize}` })

export const listMyLiveRoomMessages = (liveId: Id, pageNum: number, pageSize: number) =>
  request<ApiResponse<LiveRoomMessage[]>>({ url: path`/live/msg/my/${liveId}/${pageNum}/${pageSize}` })

/** The last days of which `getLiveDataStats` gives the series. */
export type LiveRange = 7 | '7' | '30' | '3650'

/** The figures of one day ("2024-03-05"), or the series of a range. */
export function getLiveDataStats(period: { date: string }): Promise<ApiResponse<LiveDayStats>>
export function getLiveDataStats(period: { time: LiveRange }): Promise<ApiResponse<LiveRangeStats>>
export function getLiveDataStats(period: object) {
  return request({ url: '/live/msg/data/v2', method: 'POST', data: period })
}
