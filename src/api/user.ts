/** The signed-in user's profile, counters, balance and browsing history. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { joinIds, path, type Amount } from './values'

export { getUserInfo } from '@/core/account'
export type { UserInfo } from '@/core/store'

export interface UserCounters {
  browseNumber: number
  businessFavouriteNumber: number
  productFavouriteNumber: number
}

export interface UserProfile {
  userName?: string
  nickName?: string
  sex?: string
  avatar?: string
  background?: string
  remark?: string
  address?: string
  birthday?: string
  introduce?: string
  constellation?: string
  inviterId?: Id
}

export interface BrowsingHistoryEntry {
  id: Id
  goodsId: Id
  prodPic: string
  prodPrice: Amount
  visitTime: string
}

export interface BrowsingHistoryFilter {
  startTime?: string
  endTime?: string
  prodName?: string
}

export const getUserData = () => request<ApiResponse<UserCounters>>({ url: '/user/getData' })

export const updateUserProfile = (profile: UserProfile) =>
  request<ApiResponse>({ url: '/user/update', method: 'POST', data: profile })

export const getUserBalance = () => request<ApiResponse<{ number: Amount }>>({ url: '/user/getBalance' })

export const getUserPoints = () => request<ApiResponse<number>>({ url: '/user/point' })

/** The bytes of a PNG picture, for `arrayBufferToImage`. */
export const getShareQrCode = (shared: { sort: 'product' | 'agent' | 'user'; id: Id }) =>
  request<ArrayBuffer>({ url: '/user/qrcode', method: 'POST', data: shared, responseType: 'arraybuffer' })

export const listBrowsingHistory = (filter: BrowsingHistoryFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<BrowsingHistoryEntry>>({ url: '/traces/browsing/list', data: { pageNum, pageSize, ...filter } })

export const delBrowsingHistory = (ids: Id | readonly Id[]) =>
  request<ApiResponse>({ url: path`/traces/browsing/${joinIds(ids)}`, method: 'DELETE' })
