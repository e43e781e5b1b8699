/** The rows of a conversation, and how they follow each other. */
import type { ChatContentType, ChatMessage } from '@/api/messages'
import type { Id } from '@/core/reply'
import type { UnsentMessage } from '@/core/unsentMessages'
import { hasJsonContent, readCard, toText, type CardContent } from './chatContent'
import { chatTimeLabel, toTime } from './chatTexts'
import { troubleOf, type Comparison } from './delivery'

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
  /** The same in milliseconds. */
  time: number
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
  const content = toText(message.content)
  const card = hasJsonContent(contentType) ? readCard(content) : undefined
  return { key: lastKey, id, isMine, contentType, content, card, createTime, time: toTime(createTime) }
}

export const toUnsentRow = ({ key, frame, createTime }: UnsentMessage): ChatRow => ({
  ...toRow({ ...frame, contentType: frame.contentType as ChatContentType, createTime }, true),
  unsent: key,
})

/** The first row of a block has a label, and each that follows a pause. */
export function labelTimes(block: ChatRow[], before?: ChatRow) {
  block.forEach((row, index) => {
    const earlier = index ? block[index - 1] : before
    if (!earlier || row.time - earlier.time >= PAUSE) row.timeLabel = chatTimeLabel(row.createTime)
  })
  return block
}

/**
 * Brings the rows in step with the news, which are the end of the server's history, and with what the device keeps. What
 * the history does not have yet comes last. Without news there is nothing but what the device keeps.
 */
export function arrange(
  shown: readonly ChatRow[],
  unsent: readonly UnsentMessage[],
  found: Comparison | undefined,
  isMine: (message: ChatMessage) => boolean,
) {
  const known = new Map(shown.map((row) => [row.unsent ?? String(row.id), row]))
  const told = (found?.news ?? []).map((message) => {
    const row = known.get(found!.arrived.get(String(message.id)) ?? '') ?? known.get(String(message.id))
    return row ? Object.assign(row, { id: message.id, unsent: undefined, trouble: undefined }) : toRow(message, isMine(message))
  })
  const own = unsent.map((message): ChatRow =>
    Object.assign(known.get(message.key) ?? toUnsentRow(message), { trouble: troubleOf(message) }),
  )
  const waiting = new Set(own.filter(({ trouble }) => trouble !== 'refused'))

  const isInNews = (row: ChatRow) => told.includes(row)
  const start = Math.max(shown.findIndex(isInNews), 0)
  const isTold = (row: ChatRow) => row.unsent === undefined
  // Another page or tab has found it at the server; the next news tell this one.
  const isFoundElsewhere = (row: ChatRow) => !found && row.trouble !== 'refused' && !own.includes(row)
  const later = shown.slice(shown.findLastIndex(isInNews) + 1).filter((row) => isTold(row) || waiting.has(row) || isFoundElsewhere(row))
  const end = [...new Set([...told, ...later, ...waiting])]
  const rows = [...shown.slice(0, start).filter(isTold), ...labelTimes(end, shown[start - 1])]
  // These have no place in the server's order, and go by their time.
  for (const row of own.filter(({ trouble }) => trouble === 'refused'))
    rows.splice(rows.findLastIndex(({ time }) => time <= row.time) + 1, 0, row)
  return rows
}
