/** User endpoints that the core itself calls. */
import { request, type ApiResponse, type Id, type RequestOptions } from './request'
import type { DealerStatus, UserInfo } from './store'

/** After switching to another account, `user` is that account's id. */
export const getUserInfo = (account?: { user: Id }, options?: RequestOptions) =>
  request<ApiResponse<UserInfo>>({ url: '/user/getInfo', data: account, ...options })

/** The user's application to become a product agent, with its status. */
export const getDealerStatus = () => request<ApiResponse<DealerStatus>>({ url: '/dealer/getDealer' })
