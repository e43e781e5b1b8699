/** Documents that the platform publishes for download. */
import { request, type ApiRows } from '@/core/request'
import { path } from './values'

export interface PlatformDocument {
  name: string
  /** The file type, such as "PDF". */
  type: string
  /** The file size with its unit. */
  size: string
  downloadUrl: string
}

/** Documents that the platform has to disclose. */
export const listDisclosureFiles = (pageNum: number, pageSize: number) =>
  request<ApiRows<PlatformDocument>>({ url: path`/activity/file/list/${pageNum}/${pageSize}`, method: 'POST', data: {} })

/** Documents for merchants who want to join. */
export const listOnboardingFiles = (pageNum: number, pageSize: number) =>
  request<ApiRows<PlatformDocument>>({ url: path`/activity/settle/file/list/${pageNum}/${pageSize}`, method: 'POST', data: {} })
