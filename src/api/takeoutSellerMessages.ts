/** Chats between a takeout store and its customers, for the merchant's console. */
import { takeoutSellerRequest, type ApiResponse, type ApiRows, type RequestOptions } from '@/core/request'
import type { ChatMessage } from './messages'
import type { Customer, CustomerInfo, StoreConversationRow } from './storeMessages'
import type { Paging } from './values'

export const listTakeoutSellerChatContacts = () =>
  takeoutSellerRequest<ApiRows<StoreConversationRow>>({ url: '/wmstore/takeout/message/personList' })

/** The latest message. Its `unreadMessagesSum` counts the messages that the store has not read. */
export const getTakeoutSellerChatFirstMessage = (customer: Customer) =>
  takeoutSellerRequest<ApiResponse<ChatMessage | null>>({ url: '/wmstore/takeout/message/firstMessage', params: customer })

export const getTakeoutSellerChatUser = (customer: Customer) =>
  takeoutSellerRequest<ApiResponse<CustomerInfo>>({ url: '/wmstore/takeout/message/getUserInfo', params: customer })

export const getTakeoutSellerUnreadMessageSum = () =>
  takeoutSellerRequest<ApiResponse<number>>({ url: '/wmstore/takeout/message/unreadMessagesSum' })

export const listTakeoutSellerChatMessages = (conversation: Customer & Paging, options?: RequestOptions) =>
  takeoutSellerRequest<ApiRows<ChatMessage>>({ url: '/wmstore/takeout/message/messageRecord', params: conversation, ...options })

export const markTakeoutSellerMessagesRead = (customer: Customer) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/message/userReadMessage', method: 'POST', params: customer })

export const markAllTakeoutSellerMessagesRead = () =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/message/allReadMessage', method: 'POST' })
