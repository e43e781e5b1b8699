/**
 * Own chat messages from the moment they are said. They stay on the device, a box a conversation, until the server's
 * history shows them: neither a bad line nor going back nor a restart of the app loses one.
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
  /** How often it has left, and by which connection last; an empty text until then. */
  tries: number
  line: string
  /** When it was said, or has left last. */
  leftAt: number
  /** The server does not take it: only the person can send it again. */
  isRefused?: boolean
}

export interface UnsentBox extends ChatPlace {
  /** The newest message that the server had before any of these left; absent when it had none. */
  after?: Id
  /** The latest look at the history: of several tabs, only the one that has asked last sends what is missing there. */
  look?: string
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

const ENDS = 'chatEnds'
const readEnds = () => storage.get<[key: string, newest: Id][]>(ENDS, [])

/** The newest message that the history of a conversation has shown, to whichever page or tab. The latest conversations have one. */
export const readEnd = (place: ChatPlace) => readEnds().find(([key]) => key === placeKey(place))?.[1]

export function saveEnd(place: ChatPlace, newest: Id) {
  const own = placeKey(place)
  storage.set(ENDS, [...readEnds().filter(([key]) => key !== own), [own, newest]].slice(-50))
}
