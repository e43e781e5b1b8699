import { request, type ApiResponse, type Id } from '@/app/core/request'
import type { Code } from './values'

export interface CarouselEntry {
  carouselImages: string
  linkUrl: string
  /** 0 pushes the page, any other value switches to the tab. */
  isTarbarPage: Code<0 | 1>
}

export const listIndexCarousel = () =>
  request<ApiResponse<CarouselEntry[]>>({ url: '/allocation/config/indexCarousel' })

/** The user has closed or confirmed the popup: it is not shown again. */
export const markActivityPopupRead = (popup: { activityId: Id }) =>
  request<ApiResponse>({ url: '/activity/popup', method: 'POST', data: popup })

export const acknowledgeActivityPopup = markActivityPopupRead
