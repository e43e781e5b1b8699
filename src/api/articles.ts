/** The platform's news, and its agreements and rules. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/app/core/request'

export interface InformationArticle {
  id: Id
  /** The title. */
  cover: string
  img?: string
  viewNum?: number
  createTime: string
  /** HTML. */
  content?: string
}

export interface InformationFilter {
  /** 1 puts the most read first. */
  view: 1 | ''
  /** Words of the title. */
  cover: string
}

export const listInformationArticles = (filter: InformationFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<InformationArticle>>({
    url: `/article/information/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

/** `content` is HTML, its entities encoded once more. */
export const getProtocolArticle = (key: string) =>
  request<ApiResponse<{ content: string }>>({
    url: `/article/protocol/protocolArticle/${encodeURIComponent(key)}`,
    headers: { isToken: false },
  })
