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
  /** Plain text or a URL. JSON text for the content types 4 to 6 and for all notices. */
  content: string
  createTime: string
  /** The headline. Only in after-sales notices. */
  msg?: string
  /** Only in seller consoles. */
  unreadMessagesSum?: number
}

export interface ConversationRow {
  /** The other participant. */
  id: Id
  type: SenderType
  name: string
  /** The avatar, as the servers spell it. */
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

/** Marks all chats as read, or only the one with `sender`. `sender` is the other participant, never the user. */
export const markMessagesRead = (messages: { msgType: 1; all: true } | { msgType: 1; all: false; sender: MessageSender }) =>
  request<ApiResponse>({ url: '/message/received', method: 'POST', data: messages })

/** Marks the parcel and after-sales notices as read. */
export const markNoticesRead = () => request<ApiResponse>({ url: '/message/notice/read/all', method: 'POST', data: {} })

/** One row per sender with unread chat messages. */
export const listUnreadMessageCounts = () => request<ApiResponse<UnreadCount[]>>({ url: '/message/unreceived', method: 'POST' })

export const getMessageSenderInfo = (sender: MessageSender) =>
  request<ApiResponse<Pick<ConversationRow, 'name' | 'avartar'>>>({
    url: '/message/sender/info',
    method: 'POST',
    data: sender,
  })

export const getUnreadVideoMessageCount = () =>
  request<ApiResponse<number>>({ url: '/live/video/message/unreceived', method: 'POST', data: {} })

/** A notice that somebody has reacted to the user's short video, post or comment. */
export interface SystemNotice {
  id: Id
  /**
   * On a video: 1 liked, 2 commented, 3 shared, 4 added to favourites. On a comment below a video: 5 liked, 6 replied to. On a
   * post: 7 liked, 8 commented. On a comment below a post: 9 liked, 10 replied to. 11 followed the user.
   */
  type: number
  /** The person who reacted. */
  userId: Id
  userName: string
  userUrl?: string
  createTime: string
  /** The video or the post. */
  videoId?: Id
  videoTitle?: string
  posterUrl?: string
  commentId?: Id
  /** Id of the comment on a post. */
  evaluateId?: Id
  /** The user's own comment. */
  oldContent?: string
  content?: string
}

export const listVideoMessages = (paging: Paging) =>
  request<ApiRows<SystemNotice>>({ url: '/live/video/get/msg', method: 'POST', data: paging })

/** Marks all notices about videos and posts as read. */
export const markVideoMessagesRead = () =>
  request<ApiResponse>({ url: '/live/video/message/received', method: 'POST', data: { all: true } })
