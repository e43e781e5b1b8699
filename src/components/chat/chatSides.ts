/** How a signed-in user chats: in person, or as one of the user's shops. */
import {
  listChatMessages,
  markMessagesRead,
  type ChatContentType,
  type ChatFilter,
  type ChatMessage,
  type SenderType,
} from '@/api/messages'
import type { SocketRole } from '@/core/messageSocket'
import { isSameId, type ApiRows, type Id } from '@/core/reply'
import { myId } from '@/core/session'
import { shopChatSettings } from './shopChatSettings'

/** The other party, as given in the page's query. */
export interface ChatPartner {
  id: string
  type: string
}

export interface ChatFrame {
  receiver: string
  receiverType: string
  sender?: Id
  senderType?: string
  content: string
  msgType: 1
  contentType: ChatContentType
}

/** How one side of a conversation loads, marks and sends messages. */
export interface ChatSide {
  role: SocketRole
  other: ChatPartner
  /** Loads a page of the history, newest message first. `isQuiet` hides errors, for requests the user did not start. */
  listMessages: (pageNum: number, pageSize: number, isQuiet: boolean) => Promise<ApiRows<ChatMessage>>
  markRead: () => Promise<unknown>
  toFrame: (contentType: ChatContentType, content: string) => ChatFrame
}

/** Timeout of a history request: messages that wait for the history can't be sent before it ends. */
const HISTORY_TIMEOUT = 10_000

/** `sender` is the user's id, for takeout and life services shops too: the server knows the shop from the connection. */
const toPersonalFrame =
  ({ id, type }: ChatPartner): ChatSide['toFrame'] =>
  (contentType, content) => ({
    receiverType: type,
    receiver: id,
    sender: myId(),
    content,
    msgType: 1,
    contentType,
  })

function userSide(other: ChatPartner): ChatSide {
  const { id: receiver, type: receiverType } = other
  // The values of the query are sent unchanged, as text.
  const filter = { senderType: '1', receiver, receiverType, msgType: '1' } as unknown as ChatFilter
  const sender = { sender: receiver, senderType: receiverType as unknown as SenderType }
  return {
    role: '',
    other,
    listMessages: (pageNum, pageSize, isQuiet) => listChatMessages(filter, pageNum, pageSize, { isQuiet, timeout: HISTORY_TIMEOUT }),
    markRead: () => markMessagesRead({ sender, msgType: 1, all: false }),
    toFrame: toPersonalFrame(other),
  }
}

export function chatSide(role: SocketRole, other: ChatPartner): ChatSide {
  if (role === '') return userSide(other)
  const { api, toFrame } = shopChatSettings[role]
  const userId = other.id
  return {
    role,
    other,
    listMessages: (pageNum, pageSize, isQuiet) => api.listMessages({ userId, pageNum, pageSize }, { isQuiet, timeout: HISTORY_TIMEOUT }),
    markRead: () => api.markRead({ userId }),
    toFrame: toFrame?.(other) ?? toPersonalFrame(other),
  }
}

/** Whether the other party sent a message. Ids are unique only per type: store 12 and user 12 are different. */
export const isFrom = ({ id, type }: ChatPartner, { sender, senderType }: Pick<ChatMessage, 'sender' | 'senderType'>) =>
  isSameId(sender, id) && (senderType === undefined || String(senderType) === type)
