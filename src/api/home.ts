/** What the home tab shows beside goods: its carousel, the announced activities and the app's versions. */
import { request, type ApiResponse, type Id } from '@/core/request'
import type { AppConfig } from '@/core/store'
import type { Coupon } from './coupons'
import type { Code } from './values'

export interface CarouselEntry {
  carouselImages: string
  linkUrl: string
  /** 0 pushes the page, any other value switches to the tab. */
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

/** What the user has not dealt with yet. */
export const listActivityPopups = () => request<ApiResponse<ActivityPopupEntry[]>>({ url: '/activity/list', method: 'POST', data: {} })

/** The user has closed or confirmed the popup: it is not shown again. */
export const markActivityPopupRead = (popup: { activityId: Id }) =>
  request<ApiResponse>({ url: '/activity/popup', method: 'POST', data: popup })
