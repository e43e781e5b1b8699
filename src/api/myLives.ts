/** A streamer's own lives: announced and past ones, their messages and figures. */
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
  /** 1 and 2 stand for a live that has not been closed. */
  liveStatus?: Code<number>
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

export const listMyLivePreviews = (pageNum: number, pageSize: number) =>
  request<ApiRows<LiveRecord>>({ url: path`/live/getMyLive/preview/${pageNum}/${pageSize}`, method: 'POST' })

export const listMyLivePlaybacks = (pageNum: number, pageSize: number) =>
  request<ApiRows<LiveRecord>>({ url: path`/live/getMyLive/playback/${pageNum}/${pageSize}`, method: 'POST' })

export const listLiveRoomMessages = (liveId: Id, pageNum: number, pageSize: number) =>
  request<ApiResponse<LiveRoomMessage[]>>({ url: path`/live/msg/${liveId}/${pageNum}/${pageSize}` })

export const listMyLiveRoomMessages = (liveId: Id, pageNum: number, pageSize: number) =>
  request<ApiResponse<LiveRoomMessage[]>>({ url: path`/live/msg/my/${liveId}/${pageNum}/${pageSize}` })

/** The figures of one day ("2024-03-05"), or the series of the last 7, 30 or 3650 days. */
export function getLiveDataStats(period: { date: string }): Promise<ApiResponse<LiveDayStats>>
export function getLiveDataStats(period: { time: 7 | 30 | 3650 }): Promise<ApiResponse<LiveRangeStats>>
export function getLiveDataStats(period: object) {
  return request({ url: '/live/msg/data/v2', method: 'POST', data: period })
}
