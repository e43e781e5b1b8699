/** The two calls about the signed-in user that the core itself needs. */
import { request, type ApiResponse } from './request'
import type { DealerStatus, UserInfo } from './store'

export const getUserInfo = () => request<ApiResponse<UserInfo>>({ url: '/user/getInfo' })

/** Whether the user is a product agent. */
export const getDealerStatus = () => request<ApiResponse<DealerStatus>>({ url: '/dealer/getDealer' })
