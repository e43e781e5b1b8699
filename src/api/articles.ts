/** The platform's news, agreements and rules. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path } from './values'

export interface InformationArticle {
  id: Id
  /** The title, despite its name. */
  cover: string
  img?: string
  viewNum?: number
  createTime: string
  /** HTML. */
  content?: string
}

export interface InformationFilter {
  /** 1 sorts by number of views. */
  view: 1 | ''
  /** Search words for the title. */
  cover: string
}

export const listInformationArticles = (filter: InformationFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<InformationArticle>>({
    url: path`/article/information/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const getInformationArticle = (id: Id) => request<ApiResponse<InformationArticle | null>>({ url: path`/article/information/${id}` })

/** `content` is HTML whose tags may be escaped, such as "&lt;p&gt;". */
export const getProtocolArticle = (key: string) =>
  request<ApiResponse<{ content: string }>>({
    url: path`/article/protocol/protocolArticle/${key}`,
    headers: { isToken: false },
  })
