/**
 * Own chat messages that the server may not have. They stay on the device, a box a conversation, until the server's
 * history shows them: neither going back nor a restart of the app loses one.
 */
import { storage } from '@/kit/storage'
import type { SocketRole } from './messageSocket'
import type { Id } from './reply'

/** A conversation, as one side has it. */
export interface ChatPlace {
  userId: string
  role: SocketRole
  other: { id: string; type: string }
}

export interface UnsentMessage {
  key: string
  /** What goes out, and goes out again. */
  frame: { contentType: number; content: string }
  createTime: string
  /** The connection by which it left last. */
  line: string
  leftAt: number
  tries: number
  /** The server does not take it: only the person can send it again. */
  isRefused?: boolean
}

export interface UnsentBox extends ChatPlace {
  /** The newest message that the server had before these; absent when it had none. */
  after?: Id
  messages: UnsentMessage[]
}

const KEY = 'unsentMessages'

export const placeKey = ({ userId, role, other }: ChatPlace) => [userId, role, other.type, other.id].join(':')

export const readBoxes = (): UnsentBox[] => storage.get<UnsentBox[]>(KEY, []).filter((box) => box.other && Array.isArray(box.messages))

export const hasUnsentMessages = () => readBoxes().length > 0

export const readBox = (place: ChatPlace): UnsentBox =>
  readBoxes().find((box) => placeKey(box) === placeKey(place)) ?? { ...place, messages: [] }

/** Changes what is stored now: several pages may have added to it. */
export function changeBox(place: ChatPlace, change: (box: UnsentBox) => void): UnsentBox {
  const box = readBox(place)
  change(box)
  const others = readBoxes().filter((other) => placeKey(other) !== placeKey(place))
  const boxes = box.messages.length ? [...others, box] : others
  if (boxes.length) storage.set(KEY, boxes)
  else storage.remove(KEY)
  return box
}
