/** Content of the home tab other than goods: the carousel, the activity popups and the app's versions. */
import { request, type ApiResponse, type Id } from '@/core/request'
import type { AppConfig } from '@/core/store'
import type { Coupon } from './coupons'
import type { Code } from './values'

export interface CarouselEntry {
  carouselImages: string
  linkUrl: string
  /** 0 opens a page, any other value switches to a tab. */
  isTarbarPage: Code<0 | 1>
}

/** An activity that the platform announces: coupons (type 2) or a notice. */
export interface ActivityPopupEntry {
  id: Id
  type: Code<1 | 2>
  title: string
  content: string | Pick<Coupon, 'id' | 'name' | 'fullUsable' | 'endTime' | 'value'>[]
}

export const getAppConfig = () => request<ApiResponse<AppConfig>>({ url: '/allocation/config' })

export const listIndexCarousel = () => request<ApiResponse<CarouselEntry[]>>({ url: '/allocation/config/indexCarousel' })

/** The activities that the user has not closed or confirmed yet. */
export const listActivityPopups = () => request<ApiResponse<ActivityPopupEntry[]>>({ url: '/activity/list', method: 'POST', data: {} })

/** Called once the user has closed or confirmed the popup, so that it isn't shown again. */
export const markActivityPopupRead = (popup: { activityId: Id }) =>
  request<ApiResponse>({ url: '/activity/popup', method: 'POST', data: popup })
