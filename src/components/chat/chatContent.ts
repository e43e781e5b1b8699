/** The kinds of chat messages, and how their content is read and previewed. */
import type { ChatContentType } from '@/api/messages'
import type { Id } from '@/core/reply'

export const ContentType = { text: 1, picture: 2, video: 3, voice: 4, order: 5, goods: 6 } as const satisfies Record<
  string,
  ChatContentType
>

export interface VoiceContent {
  /** Whole seconds. */
  time: number
  /** Address of the recording. */
  content: string
}

export interface OrderCardContent {
  orderNumber: string
  skuName: string
  skuPrice: number | string
  skuPic: string
  skuNum: number
  createTime: string
}

export interface ProductCardContent {
  id: Id
  prodName: string
  price: number | string
  pic: string
  /** "true" for agency goods. */
  isAgent?: string
}

export const goodsTitle = ({ isAgent, prodName }: ProductCardContent) => (isAgent === 'true' ? '【代理商品】' : '') + prodName

/** The parsed content of messages that are sent as JSON text; null when the text is damaged. */
export type CardContent = VoiceContent | OrderCardContent | ProductCardContent | null

export const hasJsonContent = (type: number) => type >= ContentType.voice && type <= ContentType.goods

/** Some servers send the content already parsed. */
export const toText = (content: unknown) => (typeof content === 'string' ? content : (JSON.stringify(content) ?? ''))

export function readCard(content: unknown): CardContent {
  if (typeof content !== 'string') return (content as CardContent) ?? null
  try {
    const card: unknown = JSON.parse(content)
    return typeof card === 'object' ? (card as CardContent) : null
  } catch {
    return null
  }
}

const previews: Record<number, string> = { 2: '[图片]', 3: '[视频]', 4: '[语音]', 5: '[订单卡片]', 6: '[商品卡片]' }

/** One-line preview of a message, for lists of conversations. */
export const previewOf = ({ contentType, content }: { contentType: number; content: string }) =>
  previews[contentType] ?? (Number(contentType) === ContentType.text ? content : '')
