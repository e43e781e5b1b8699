/** Gifts in live rooms, paid for from the balance of `getLiveBalance`, and the history of gifts sent and received. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount } from './values'

export interface Gift {
  id: Id
  name: string
  imgUrl: string
  price: Amount
  /** The animation that the room shows. */
  svgaUrl: string
}

/** Dates such as "2024-03-05", both inclusive. */
export interface GiftPeriod {
  start: string
  end: string
}

/** The total number of one kind of gift. */
export interface GiftSummaryRow {
  imgUrl: string
  giftName: string
  num: number
  /** Price of a single gift. */
  giftPrice: Amount
}

export interface GiftRecord {
  id: Id
  giftName: string
  giftNum: number
  /** Price of a single gift. */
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

/** Only pays for the gift. The buyer's app then announces it to the room with a `RoomGift` frame. */
export const buyGift = (purchase: { giftId: Id; number: 1 }) =>
  request<ApiResponse>({ url: '/live/gift/buy', method: 'POST', data: purchase })

/** Gifts that the user received as a streamer, latest first. */
export const listReceivedGifts = (period: GiftPeriod, pageNum: number, pageSize: number) =>
  request<ApiRows<ReceivedGift>>({ url: path`/live/present/receive/${pageNum}/${pageSize}`, method: 'POST', data: period })

export const getReceivedGiftSummary = (period: GiftPeriod) =>
  request<ApiResponse<GiftSummaryRow[]>>({ url: '/live/present/receive/data', method: 'POST', data: period })

/** Gifts that the user gave to streamers, latest first. */
export const listSentGifts = (period: GiftPeriod, pageNum: number, pageSize: number) =>
  request<ApiRows<SentGift>>({ url: path`/live/present/send/${pageNum}/${pageSize}`, method: 'POST', data: period })

export const getSentGiftSummary = (period: GiftPeriod) =>
  request<ApiResponse<GiftSummaryRow[]>>({ url: '/live/present/send/data', method: 'POST', data: period })
