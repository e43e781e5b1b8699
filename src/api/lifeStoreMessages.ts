/** Chats between a life-services shop and its customers, for the merchant's console. */
import { lifeStoreRequest, type ApiResponse, type ApiRows, type RequestOptions } from '@/core/request'
import type { ChatMessage } from './messages'
import type { Customer, CustomerInfo, StoreConversationRow } from './storeMessages'
import type { Paging } from './values'

export const listLifeStoreChatContacts = () => lifeStoreRequest<ApiRows<StoreConversationRow>>({ url: '/city-store/message/personList' })

/** The latest message. Its `unreadMessagesSum` counts the messages that the shop has not read. */
export const getLifeStoreChatFirstMessage = (customer: Customer) =>
  lifeStoreRequest<ApiResponse<ChatMessage | null>>({ url: '/city-store/message/firstMessage', params: customer })

export const getLifeStoreChatUser = (customer: Customer) =>
  lifeStoreRequest<ApiResponse<CustomerInfo>>({ url: '/city-store/message/getUserInfo', params: customer })

export const getLifeStoreUnreadCount = () => lifeStoreRequest<ApiResponse<number>>({ url: '/city-store/message/unreadMessagesSum' })

export const listLifeStoreChatMessages = (conversation: Customer & Paging, options?: RequestOptions) =>
  lifeStoreRequest<ApiRows<ChatMessage>>({ url: '/city-store/message/messageRecord', params: conversation, ...options })

/** Uses GET, unlike the other consoles. */
export const markLifeStoreMessagesRead = (customer: Customer) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/message/userReadMessage', params: customer })

export const markAllLifeStoreMessagesRead = () =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/message/allReadMessage', method: 'POST' })
