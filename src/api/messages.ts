/** Chats and notices of the signed-in user. */
import { request, type ApiResponse, type ApiRows, type Id, type RequestOptions } from '@/core/request'
import { path, type Paging } from './values'

/** 1 user, 2 mall store, 5 takeout store, 6 life-services store. */
export type SenderType = 1 | 2 | 5 | 6

/** 1 chat, 2 parcel notice, 3 after-sales notice. */
export type MessageType = 1 | 2 | 3

/** 1 text, 2 picture, 3 video, 4 voice, 5 order card, 6 goods card. */
export type ChatContentType = 1 | 2 | 3 | 4 | 5 | 6

export interface ChatMessage {
  id: Id
  sender: Id
  senderType: SenderType
  receiver: Id
  receiverType: SenderType
  msgType: MessageType
  contentType: ChatContentType
  /** A text, an address, or JSON text: of the content types 4 to 6 and of every notice. */
  content: string
  createTime: string
  /** After-sales notices only: the headline. */
  msg?: string
  /** Seller consoles only. */
  unreadMessagesSum?: number
}

export interface ConversationRow {
  /** The other end. */
  id: Id
  type: SenderType
  name: string
  /** The picture; the servers spell it so. */
  avartar: string
}

export interface UnreadCount {
  sender: Id
  /** Some servers leave it out. */
  senderType?: SenderType
  num: number
}

/** One conversation, or all notices of a kind. */
export type ChatFilter = { senderType: SenderType; receiver: Id; receiverType: SenderType; msgType: 1 } | { msgType: 2 | 3 }

export interface MessageSender {
  sender: Id
  senderType: SenderType
}

export const listChatMessages = (filter: ChatFilter, pageNum: number, pageSize: number, options?: RequestOptions) =>
  request<ApiRows<ChatMessage>>({ url: path`/message/list/${pageNum}/${pageSize}`, method: 'POST', data: filter, ...options })

export const listMessageContacts = (end: { senderType: SenderType }) =>
  request<ApiResponse<ConversationRow[]>>({ url: '/message/contact/list', method: 'POST', data: end })

/** All chats, or the one with the named sender, who is the other end and never the user. */
export const markMessagesRead = (messages: { msgType: 1; all: true } | { msgType: 1; all: false; sender: MessageSender }) =>
  request<ApiResponse>({ url: '/message/received', method: 'POST', data: messages })

/** The notices that are no chats. */
export const markNoticesRead = () => request<ApiResponse>({ url: '/message/notice/read/all', method: 'POST', data: {} })

/** One row a sender with unread chats. */
export const listUnreadMessageCounts = () => request<ApiResponse<UnreadCount[]>>({ url: '/message/unreceived', method: 'POST' })

export const getMessageSenderInfo = (sender: MessageSender) =>
  request<ApiResponse<Pick<ConversationRow, 'name' | 'avartar'>>>({
    url: '/message/sender/info',
    method: 'POST',
    data: sender,
  })

/** How many messages about short videos are unread. */
export const getUnreadVideoMessageCount = () =>
  request<ApiResponse<number>>({ url: '/live/video/message/unreceived', method: 'POST', data: {} })

/** What others did with the user's short videos and posts. */
export interface SystemNotice {
  id: Id
  /**
   * Of a video: 1 liked, 2 commented, 3 shared, 4 collected. Of the user's comment: 5 liked, 6 answered.
   * Of a post: 7 liked, 8 commented, and further kinds.
   */
  type: number
  /** Who did it. */
  userId: Id
  userName: string
  userUrl?: string
  createTime: string
  /** The video or the post. */
  videoId?: Id
  videoTitle?: string
  posterUrl?: string
  commentId?: Id
  /** The comment of a post. */
  evaluateId?: Id
  /** The user's own comment. */
  oldContent?: string
  content?: string
}

export const listVideoMessages = (paging: Paging) =>
  request<ApiRows<SystemNotice>>({ url: '/live/video/get/msg', method: 'POST', data: paging })

/** Every notice about videos and posts becomes read. */
export const markVideoMessagesRead = () =>
  request<ApiResponse>({ url: '/live/video/message/received', method: 'POST', data: { all: true } })
