/** Reports about short videos, their comments and live rooms. */
import { request, type ApiResponse, type Id } from '@/core/request'

/**
 * The three report calls share these fields, and each adds its own target under a different name:
 * `videoId`, `commentId` or `liveId`.
 */
interface ReportText {
  /** The reason's id. */
  reason: Id
  /** Up to 200 characters. */
  intro: string
}

/**
 * The `id` of a chosen row goes into a report as `reason`; the `title` is not sent back.
 */
export const listReportReasons = () => request<ApiResponse<{ id: Id; title: string }[]>>({ url: '/live/report/reason' })

export const reportShortVideo = (report: ReportText & { videoId: Id }) =>
  request<ApiResponse>({ url: '/live/report/', method: 'POST', data: report })

export const reportVideoComment = (report: ReportText & { commentId: Id }) =>
  request<ApiResponse>({ url: '/live/report/comment', method: 'POST', data: report })

export const reportLiveRoom = (report: ReportText & { liveId: Id }) =>
  request<ApiResponse>({ url: '/live/report/v2', method: 'POST', data: report })
