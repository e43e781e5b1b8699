/**
 * The user's own chat messages from the moment they are written. They stay on the device, in one box per conversation, until they
 * appear in the server's history. Neither a bad connection, nor leaving the chat, nor restarting the app loses one.
 */
import { storage } from '@/kit/storage'
import type { SocketRole } from './messageSocket'
import type { Id } from './reply'

/** Identifies a conversation as one side sees it: the user, the role in which they chat, and the other person or shop. */
export interface ConversationId {
  userId: string
  role: SocketRole
  other: { id: string; type: string }
}

export interface UnsentMessage {
  key: string
  /** What is sent, and sent again if necessary. */
  frame: { contentType: number; content: string }
  createTime: string
  /** How often it has been sent. */
  tries: number
  /** The connection over which it was sent last, or an empty string. */
  line: string
  /** When it was written, or sent last. */
  leftAt: number
  /** The server has refused it: only the user can send it again. */
  isRefused?: boolean
}

export interface UnsentBox extends ConversationId {
  /** The newest message on the server before any of these were sent; absent if there was none. */
  after?: Id
  /** Identifies the latest request for the history. Of several tabs, only the one that sent it resends the missing messages. */
  look?: string
  messages: UnsentMessage[]
}

const KEY = 'unsentMessages'

export const conversationKey = ({ userId, role, other }: ConversationId) => [userId, role, other.type, other.id].join(':')

export const readBoxes = (): UnsentBox[] => storage.get<UnsentBox[]>(KEY, []).filter((box) => box.other && Array.isArray(box.messages))

export const hasUnsentMessages = () => readBoxes().length > 0

export const readBox = (conversation: ConversationId): UnsentBox =>
  readBoxes().find((box) => conversationKey(box) === conversationKey(conversation)) ?? { ...conversation, messages: [] }

/** Reads the box from storage again before changing it, because several pages may write to it. */
export function updateBox(conversation: ConversationId, change: (box: UnsentBox) => void): UnsentBox {
  const box = readBox(conversation)
  change(box)
  const others = readBoxes().filter((other) => conversationKey(other) !== conversationKey(conversation))
  const boxes = box.messages.length ? [...others, box] : others
  if (boxes.length) storage.set(KEY, boxes)
  else storage.remove(KEY)
  return box
}

const LAST_SEEN_KEY = 'chatEnds'
const readLastSeenIds = () => storage.get<[key: string, newest: Id][]>(LAST_SEEN_KEY, [])

/**
 * Id of the newest message that the history of a conversation has shown, on any page or tab. Kept for the 50 latest
 * conversations.
 */
export const readLastSeenId = (conversation: ConversationId) =>
  readLastSeenIds().find(([key]) => key === conversationKey(conversation))?.[1]

export function saveLastSeenId(conversation: ConversationId, newest: Id) {
  const ownKey = conversationKey(conversation)
  storage.set(LAST_SEEN_KEY, [...readLastSeenIds().filter(([key]) => key !== ownKey), [ownKey, newest]].slice(-50))
}
