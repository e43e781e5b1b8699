/** The ends for which a signed-in person can chat: as the user, or as one of the user's shops. */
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
import { shopDesks } from './shopDesks'

/** The other end, in the texts of the page's query. */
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

/** One side of a conversation. */
export interface ChatSide {
  role: SocketRole
  other: ChatPartner
  /** A page of the history, newest first. What the app asks by itself is quiet: nobody hears of its failure. */
  listMessages: (pageNum: number, pageSize: number, isQuiet: boolean) => Promise<ApiRows<ChatMessage>>
  markRead: () => Promise<unknown>
  toFrame: (contentType: ChatContentType, content: string) => ChatFrame
}

/** A request that hangs longer holds up the messages that wait for the history. */
const PATIENCE = 10_000

/** Who signs the frame is known by the connection; shops other than the mall's name the person. */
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
  // The query's own texts go out unchanged.
  const filter = { senderType: '1', receiver, receiverType, msgType: '1' } as unknown as ChatFilter
  const sender = { sender: receiver, senderType: receiverType as unknown as SenderType }
  return {
    role: '',
    other,
    listMessages: (pageNum, pageSize, isQuiet) => listChatMessages(filter, pageNum, pageSize, { isQuiet, timeout: PATIENCE }),
    markRead: () => markMessagesRead({ sender, msgType: 1, all: false }),
    toFrame: toPersonalFrame(other),
  }
}

export function chatSide(role: SocketRole, other: ChatPartner): ChatSide {
  if (role === '') return userSide(other)
  const { api, toFrame } = shopDesks[role]
  const userId = other.id
  return {
    role,
    other,
    listMessages: (pageNum, pageSize, isQuiet) => api.listMessages({ userId, pageNum, pageSize }, { isQuiet, timeout: PATIENCE }),
    markRead: () => api.markRead({ userId }),
    toFrame: toFrame?.(other) ?? toPersonalFrame(other),
  }
}

/** Whether the other end of a conversation has sent a message. Store 12 and user 12 are two. */
export const isFrom = ({ id, type }: ChatPartner, { sender, senderType }: Pick<ChatMessage, 'sender' | 'senderType'>) =>
  isSameId(sender, id) && (senderType === undefined || String(senderType) === type)
