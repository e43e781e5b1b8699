/** The rows of a conversation and their order. */
import type { ChatContentType, ChatMessage } from '@/api/messages'
import type { Id } from '@/core/reply'
import type { UnsentMessage } from '@/core/unsentMessages'
import { hasJsonContent, readCard, toText, type CardContent } from './chatContent'
import { chatTimeLabel, toTime } from './chatTexts'
import { deliveryIssueOf, type HistoryComparison } from './delivery'

export interface ChatRow {
  key: number
  /** The server's id. Own messages get it when the history is read again. */
  id?: Id
  isMine: boolean
  contentType: ChatContentType
  content: string
  /** The parsed content of voice messages and cards; null when it is damaged. */
  card?: CardContent
  createTime: string
  /** `createTime` in milliseconds. */
  time: number
  /** Shown above the message. */
  timeLabel?: string
  /** Key of an own message that the server's history does not show yet. */
  unsent?: string
  /** `waiting`: delivery takes longer than usual. `refused`: not delivered, and only the user can resend it. */
  deliveryIssue?: 'waiting' | 'refused'
}

const LABEL_GAP = 5 * 60_000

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

/** Adds a time label to each row that follows a pause, and to the first row if nothing comes `before`. */
export function labelTimes(block: ChatRow[], before?: ChatRow) {
  block.forEach((row, index) => {
    const earlier = index ? block[index - 1] : before
    if (!earlier || row.time - earlier.time >= LABEL_GAP) row.timeLabel = chatTimeLabel(row.createTime)
  })
  return block
}

/**
 * Merges the shown rows with `found`, the end of the server's history, and with the messages stored on the device. Messages
 * missing from the history come last. Without `found`, only the device's messages are merged.
 */
export function mergeRows(
  shown: readonly ChatRow[],
  unsent: readonly UnsentMessage[],
  found: HistoryComparison | undefined,
  isMine: (message: ChatMessage) => boolean,
) {
  const known = new Map(shown.map((row) => [row.unsent ?? String(row.id), row]))
  const foundRows = (found?.recentMessages ?? []).map((message) => {
    const row = known.get(found!.arrived.get(String(message.id)) ?? '') ?? known.get(String(message.id))
    return row ? Object.assign(row, { id: message.id, unsent: undefined, deliveryIssue: undefined }) : toRow(message, isMine(message))
  })
  const unsentRows = unsent.map((message): ChatRow =>
    Object.assign(known.get(message.key) ?? toUnsentRow(message), { deliveryIssue: deliveryIssueOf(message) }),
  )
  const waiting = new Set(unsentRows.filter(({ deliveryIssue }) => deliveryIssue !== 'refused'))

  const isFound = (row: ChatRow) => foundRows.includes(row)
  const start = Math.max(shown.findIndex(isFound), 0)
  const isConfirmed = (row: ChatRow) => row.unsent === undefined
  // Another page or tab has found the message on the server. This page finds it the next time it loads the history.
  const isFoundElsewhere = (row: ChatRow) => !found && row.deliveryIssue !== 'refused' && !unsentRows.includes(row)
  const later = shown.slice(shown.findLastIndex(isFound) + 1).filter((row) => isConfirmed(row) || waiting.has(row) || isFoundElsewhere(row))
  const latestRows = [...new Set([...foundRows, ...later, ...waiting])]
  const rows = [...shown.slice(0, start).filter(isConfirmed), ...labelTimes(latestRows, shown[start - 1])]
  // Refused messages are not in the server's history, so they are inserted by time.
  for (const row of unsentRows.filter(({ deliveryIssue }) => deliveryIssue === 'refused'))
    rows.splice(rows.findLastIndex(({ time }) => time <= row.time) + 1, 0, row)
  return rows
}
