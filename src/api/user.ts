/** The signed-in user's profile, counters, balance and browsing history. */
import { request, type ApiResponse, type ApiRows, type Id, type RequestOptions } from '@/core/request'
import { joinIds, path, type Amount, type Code, type Flag } from './values'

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

/** Another user, as the signed-in user sees them. */
export interface OtherUserInfo {
  userId: Id
  userCode: string
  nickName: string
  avatar: string
  background: string
  introduce: string
  /** 0 male, 1 female, 2 not specified. */
  sex: Code<0 | 1 | 2>
  years: number | string
  /** "2" shows the star sign, which is in `argAndCon`. */
  constellation: string
  argAndCon: string
  praise: number
  fans: number
  follow: number
  isFollow: Flag
  /** `isBlock`: the user has blocked this person. `blocked`: either of them has blocked the other, so their content is hidden. */
  isBlock: Flag
  blocked: Flag
  /** The person's shops in the mall. The score is 0 to 5. */
  businessList?: { id: Id; businessName: string; businessScore: Amount; fans?: number }[]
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

export const updateUserProfile = (profile: UserProfile) => request<ApiResponse>({ url: '/user/update', method: 'POST', data: profile })

export const getOtherUserInfo = (userId: Id) => request<ApiResponse<OtherUserInfo>>({ url: path`/user/getInfo/${userId}`, method: 'POST' })

/** Records that the user has answered the prompt about minor mode, so that it isn't shown again. */
export const confirmTeenPrompt = (isTeen: Id) => request<ApiResponse>({ url: path`/user/teen/${isTeen}`, method: 'POST' })

export const getUserBalance = (options?: RequestOptions) =>
  request<ApiResponse<{ number: Amount }>>({ url: '/user/getBalance', ...options })

export const getUserPoints = () => request<ApiResponse<number>>({ url: '/user/point' })

/** A PNG image, for `arrayBufferToImage`. */
export const getShareQrCode = (shared: { sort: 'product' | 'agent' | 'user' | 'video' | 'live'; id: Id }) =>
  request<ArrayBuffer>({ url: '/user/qrcode', method: 'POST', data: shared, responseType: 'arraybuffer' })

export const listBrowsingHistory = (filter: BrowsingHistoryFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<BrowsingHistoryEntry>>({ url: '/traces/browsing/list', data: { pageNum, pageSize, ...filter } })

export const delBrowsingHistory = (ids: Id | readonly Id[]) =>
  request<ApiResponse>({ url: path`/traces/browsing/${joinIds(ids)}`, method: 'DELETE' })
