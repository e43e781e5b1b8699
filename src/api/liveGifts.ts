/** Gifts in live rooms, and who has given which. They are paid from the balance of `getLiveBalance`. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount } from './values'

export interface Gift {
  id: Id
  name: string
  imgUrl: string
  price: Amount
  /** The animation that the room sees. */
  svgaUrl: string
}

/** Days, "2024-03-05"; both count. */
export interface GiftPeriod {
  start: string
  end: string
}

/** How many of one gift. */
export interface GiftSummaryRow {
  imgUrl: string
  giftName: string
  num: number
  /** Of one. */
  giftPrice: Amount
}

export interface GiftRecord {
  id: Id
  giftName: string
  giftNum: number
  /** Of one. */
  giftPrice: Amount
  createTime: string
}

export interface ReceivedGift extends GiftRecord {
  senderUserImg: string
  sendUserName: string
}

export interface SentGift extends GiftRecord {
  receiveUserImg: string
  receiveUserName: string
}

export const listGifts = () => request<ApiResponse<Gift[]>>({ url: '/live/gift/list', method: 'POST', data: {} })

/** Pays for it. The room learns of it by the message that the giver sends then. */
export const buyGift = (purchase: { giftId: Id; number: 1 }) =>
  request<ApiResponse>({ url: '/live/gift/buy', method: 'POST', data: purchase })

/** What the user was given as a streamer, the latest first. */
export const listReceivedGifts = (period: GiftPeriod, pageNum: number, pageSize: number) =>
  request<ApiRows<ReceivedGift>>({ url: path`/live/present/receive/${pageNum}/${pageSize}`, method: 'POST', data: period })

export const getReceivedGiftSummary = (period: GiftPeriod) =>
  request<ApiResponse<GiftSummaryRow[]>>({ url: '/live/present/receive/data', method: 'POST', data: period })

/** What the user gave to streamers, the latest first. */
export const listSentGifts = (period: GiftPeriod, pageNum: number, pageSize: number) =>
  request<ApiRows<SentGift>>({ url: path`/live/present/send/${pageNum}/${pageSize}`, method: 'POST', data: period })

export const getSentGiftSummary = (period: GiftPeriod) =>
  request<ApiResponse<GiftSummaryRow[]>>({ url: '/live/present/send/data', method: 'POST', data: period })
