/** A streamer's own live streams: the current one, announced and past ones, their messages and statistics. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Code } from './values'

export interface LiveRecord {
  id: Id
  liveCover: string
  liveTitle: string
  /** When the live stream started, or is planned to start. */
  createTime?: string
}

/** The room in which the user streams. */
export interface MyLiveRoom {
  id: Id
  /** 1 (on air) and 2 (paused) mean that the live stream has not been closed. */
  liveStatus?: Code<number>
  /** Push URL for the camera's video. Only the room's owner receives it. */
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
  /** Whether a recording can be watched afterwards. */
  canBackPlay: 0 | 1
  /** The goods in the room's shop window. */
  data: { businessId: Id; prodId: Id }[]
  /** The streamer's city, if viewers may see it. */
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

/** Statistics of a live stream that has ended, and of its day. */
export interface LiveEndStats {
  now: LiveDayStats
  /** `hours` is the time on air, in minutes despite its name. */
  today: Pick<LiveDayStats, 'viewerCount' | 'fansIncrement' | 'presentUserCount' | 'thumbCount' | 'orderCount'> & { hours: number }
  /** Local times such as "2024-06-14T05:35:00", and the total length of all pauses in minutes. */
  live: { startTime: string; endTime: string; pauseTime: number }
}

/** One value per day. */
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

/** Creates a room, which is invisible to others until `startLiveRoom` is called. */
export const createLiveRoom = (room: NewLiveRoom) =>
  request<ApiResponse<{ id: Id; pushUrl: string }>>({ url: '/live/addLive', method: 'POST', data: room })

/** Puts a room on air, including one that was left without being closed. */
export const startLiveRoom = (room: { id: Id }) => request<ApiResponse>({ url: '/live/startLive', method: 'POST', data: room })

/** `status` 2 pauses the live stream, 1 resumes it. */
export const setLiveRoomStatus = (change: { liveId: Id; status: 1 | 2 }) =>
  request<ApiResponse>({ url: '/live/status/modify', method: 'POST', data: change })

/** Ends the user's current live stream. */
export const closeLiveRoom = () => request<ApiResponse>({ url: '/live/closeLive', method: 'POST', data: {} })

export const getLiveEndStats = (room: { liveId: Id }) =>
  request<ApiResponse<LiveEndStats>>({ url: '/live/msg/data', method: 'POST', data: room })

/** Past live streams of the last `time` days, or all of them without `time`. */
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

/** Number of past days for which `getLiveDataStats` returns daily values. */
export type LiveRange = 7 | '7' | '30' | '3650'

/** Statistics of one day ("2024-03-05"), or daily values for a number of past days. */
export function getLiveDataStats(period: { date: string }): Promise<ApiResponse<LiveDayStats>>
export function getLiveDataStats(period: { time: LiveRange }): Promise<ApiResponse<LiveRangeStats>>
export function getLiveDataStats(period: object) {
  return request({ url: '/live/msg/data/v2', method: 'POST', data: period })
}
