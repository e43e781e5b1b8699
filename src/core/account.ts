/** The two calls about the signed-in user that the core itself needs. */
import { request, type ApiResponse, type Id, type RequestOptions } from './request'
import type { DealerStatus, UserInfo } from './store'

/** `user` names the account that has just been switched to. */
export const getUserInfo = (account?: { user: Id }, options?: RequestOptions) =>
  request<ApiResponse<UserInfo>>({ url: '/user/getInfo', data: account, ...options })

/** Whether the user is a product agent. */
export const getDealerStatus = () => request<ApiResponse<DealerStatus>>({ url: '/dealer/getDealer' })
