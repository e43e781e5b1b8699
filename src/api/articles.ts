/** The platform's news, and its agreements and rules. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path } from './values'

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
    url: path`/article/information/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const getInformationArticle = (id: Id) => request<ApiResponse<InformationArticle | null>>({ url: path`/article/information/${id}` })

/** `content` is HTML, its entities encoded once more. */
export const getProtocolArticle = (key: string) =>
  request<ApiResponse<{ content: string }>>({
    url: path`/article/protocol/protocolArticle/${key}`,
    headers: { isToken: false },
  })
