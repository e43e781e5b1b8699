/** The rows of a conversation, and how they follow each other. */
import type { ChatContentType, ChatMessage } from '@/api/messages'
import { isSameId, type Id } from '@/core/reply'
import type { UnsentMessage } from '@/core/unsentMessages'
import { hasJsonContent, readCard, type CardContent } from './chatContent'
import { chatTimeLabel, toTime } from './chatTexts'

export interface ChatRow {
  key: number
  /** The server's; own messages get theirs when the history is read again. */
  id?: Id
  isMine: boolean
  contentType: ChatContentType
  content: string
  /** The content of voices and cards; null when it is damaged. */
  card?: CardContent
  createTime: string
  /** Stands above the message. */
  timeLabel?: string
  /** Names an own message of which the server's history has not told yet. */
  unsent?: string
  /** Waiting for the line, or not taken by the server. */
  trouble?: 'waiting' | 'refused'
}

const PAUSE = 5 * 60_000

let lastKey = 0

export function toRow(message: Pick<ChatMessage, 'contentType' | 'content' | 'createTime'> & { id?: Id }, isMine: boolean): ChatRow {
  lastKey += 1
  const { id, contentType, createTime } = message
  const content = typeof message.content === 'string' ? message.content : JSON.stringify(message.content)
  return { key: lastKey, id, isMine, contentType, content, card: hasJsonContent(contentType) ? readCard(content) : undefined, createTime }
}

export const toUnsentRow = ({ key, frame, createTime }: UnsentMessage): ChatRow => ({
  ...toRow({ ...frame, contentType: frame.contentType as ChatContentType, createTime }, true),
  unsent: key,
})

/** The first row of a block has a label, and each that follows a pause. */
export function labelTimes(block: ChatRow[], before?: ChatRow) {
  block.forEach((row, index) => {
    const earlier = index ? block[index - 1] : before
    if (!earlier || toTime(row.createTime) - toTime(earlier.createTime) >= PAUSE) row.timeLabel = chatTimeLabel(row.createTime)
  })
  return block
}

interface EndOfConversation {
  /** What the server holds since the last message that is surely shown. */
  news: readonly ChatMessage[]
  isMine: (message: ChatMessage) => boolean
  /** Names the own messages among the news by the server's ids. */
  arrived: ReadonlyMap<string, string>
  /** Own messages that the server may not have. */
  unsent: readonly UnsentMessage[]
}

/** Puts the rows after the last sure one in the server's order, with what was missed there, and what waited on the device. */
export function arrangeEnd(shown: readonly ChatRow[], { news, isMine, arrived, unsent }: EndOfConversation) {
  const rest = [...shown]
  const take = (match: (row: ChatRow) => boolean) => {
    const index = rest.findIndex(match)
    return index < 0 ? undefined : rest.splice(index, 1)[0]
  }
  let missed = 0
  const tail = news.map((message) => {
    const key = arrived.get(String(message.id))
    const sent = key && take((row) => row.unsent === key)
    const read = take(({ id }) => isSameId(id, message.id))
    const known = sent || read
    if (known) return Object.assign(known, { id: message.id, unsent: undefined })
    if (!isMine(message)) missed += 1
    return toRow(message, isMine(message))
  })
  const isShown = ({ key }: UnsentMessage) => rest.some((row) => row.unsent === key)
  const restored = unsent.filter((message) => !isShown(message)).map(toUnsentRow)
  rest.push(...restored)
  const refused = new Set(unsent.filter(({ isRefused }) => isRefused).map(({ key }) => key))
  const isRefused = (row: ChatRow) => row.unsent !== undefined && refused.has(row.unsent)
  const end = [...tail, ...rest.filter((row) => !isRefused(row))]
  // These have no place in the server's order, and go by their time.
  for (const row of rest.filter(isRefused)) end.splice(end.findLastIndex(({ createTime }) => createTime <= row.createTime) + 1, 0, row)
  return { end, missed, restored: restored.length }
}
