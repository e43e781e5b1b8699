/** The permission to stream live. */
import { request, type ApiResponse, type Id } from '@/core/request'
import type { Code } from './values'

export interface LiveAuthForm {
  /** Picture URLs of the identity card's front and back. */
  idCard1: string
  idCard2: string
  name: string
  idNo: string
  phone: string
}

/** The user's application and its status. */
export interface LiveAuthApplication extends Partial<LiveAuthForm> {
  userId: Id
  /** 0 not applied, 1 under review, 2 approved, 3 refused. */
  status: Code<0 | 1 | 2 | 3>
}

export const getLiveAuthStatus = () => request<ApiResponse<LiveAuthApplication>>({ url: '/live/user/auth', method: 'POST', data: {} })

export const applyLiveAuth = (form: LiveAuthForm) => request<ApiResponse>({ url: '/live/user/auth/apply', method: 'POST', data: form })
