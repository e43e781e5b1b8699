import type { PageQuery } from '@/kit/nav'
import type { SenderType } from '@/api/messages'
import { readJsonText } from '@/core/jsonText'
import type { Id } from '@/core/reply'
import { appSettings } from '@/core/settings'
import { encodeText } from '@/kit/pages/address'
import type { OrderCardContent, ProductCardContent } from './chatContent'

/** An order the chat page was opened about. */
export interface ChatOrderEntry extends OrderCardContent {
  orderId?: Id
}

/** Chat pages take addresses, such as a picture's, URL-encoded and then in Base64. */
export const encodeAddress = (address: string | null | undefined) => btoa(encodeText(address ?? ''))

function decodeAddress(text: string | undefined): string {
  try {
    return decodeURIComponent(atob(text ?? ''))
  } catch {
    return ''
  }
}

function readOrders(text: string | undefined): ChatOrderEntry[] {
  const list = readJsonText(text)
  return Array.isArray(list) ? list : []
}

export type ChatSubject = ReturnType<typeof readChatQuery>

/** Reads from the query whom a chat page talks to, and about what. */
export function readChatQuery(query: PageQuery) {
  const { id = '', prodName = '', price = '', pic = '' } = query
  const goods: ProductCardContent = { id, prodName, price, pic, isAgent: query.isAgent ?? 'false' }
  return {
    receiver: query.receiver ?? '',
    receiverType: query.receiverType ?? '',
    name: query.name || appSettings.defaultNickname,
    avatar: decodeAddress(query.avatar) || appSettings.defaultAvatar,
    goods: query.isStore ? goods : undefined,
    orders: query.isNormalOrder || query.isAgentOrder ? readOrders(query.orderList) : [],
    isNormalOrder: query.isNormalOrder === 'true',
    isAgentOrder: query.isAgentOrder === 'true',
    afterSalePageUrl: decodeAddress(query.afterSalePageUrl),
    shopKind: query.isTakeoutStore ? ('takeout' as const) : query.isLifeServiceStore ? ('lifeServices' as const) : ('mall' as const),
  }
}

const shopPages: Partial<Record<string, string>> = {
  2: '/pages/shop/product',
  5: '/pagesA/takeout/store/index',
  6: '/pagesA/lifeServices/store/index',
}

/** Route of the other party's shop page; undefined for a person. */
export const shopPageOf = (receiverType: string) => shopPages[receiverType]

export const isUser = (type: string | SenderType) => Number(type) === 1
