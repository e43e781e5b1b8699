/** Documents that the platform publishes for download. */
import { request, type ApiRows } from '@/core/request'
import { path } from './values'

export interface PlatformDocument {
  name: string
  /** Its kind, such as "PDF". */
  type: string
  /** As a text with its unit. */
  size: string
  downloadUrl: string
}

/** What the platform has to disclose. */
export const listDisclosureFiles = (pageNum: number, pageSize: number) =>
  request<ApiRows<PlatformDocument>>({ url: path`/activity/file/list/${pageNum}/${pageSize}`, method: 'POST', data: {} })

/** What merchants need to join. */
export const listOnboardingFiles = (pageNum: number, pageSize: number) =>
  request<ApiRows<PlatformDocument>>({ url: path`/activity/settle/file/list/${pageNum}/${pageSize}`, method: 'POST', data: {} })
