/** Chats between a mall store and its customers, for the store's console. The other consoles work alike. */
import { storeRequest, type ApiResponse, type ApiRows, type Id, type RequestOptions } from '@/core/request'
import type { ChatMessage, SenderType } from './messages'
import type { Paging } from './values'

/** A customer who has written to a shop. */
export interface StoreConversationRow {
  id: Id
  userId: Id
  nickName: string
  /** Shown instead of the nickname. */
  name?: string
  avatar?: string
  type?: SenderType
}

export type CustomerInfo = Pick<StoreConversationRow, 'nickName' | 'avatar'>

export interface Customer {
  userId: Id
}

export const listStoreChatContacts = () => storeRequest<ApiRows<StoreConversationRow>>({ url: '/store/message/im/personList' })

/** The latest message. Its `unreadMessagesSum` counts the messages that the store has not read. */
export const getStoreChatFirstMessage = (customer: Customer) =>
  storeRequest<ApiResponse<ChatMessage | null>>({ url: '/store/message/im/firstMessage', params: customer })

export const getStoreChatUserInfo = (customer: Customer) =>
  storeRequest<ApiResponse<CustomerInfo>>({ url: '/store/user/user/getUserInfo', params: customer })

export const getStoreUnreadMessageSum = () => storeRequest<ApiResponse<number>>({ url: '/store/message/im/unreadMessagesSum' })

export const listStoreChatMessages = (conversation: Customer & Paging, options?: RequestOptions) =>
  storeRequest<ApiRows<ChatMessage>>({ url: '/store/message/im/messageRecord', params: conversation, ...options })

export const markStoreMessagesRead = (customer: Customer) =>
  storeRequest<ApiResponse>({ url: '/store/message/im/userReadMessage', method: 'POST', params: customer })
