/**
 * One conversation, whoever the two ends are: its history, what arrives and what is sent. Sides differ only in
 * `ChatSide`. Nothing is lost or doubled when the line breaks: after each reconnect the conversation asks the
 * server what it holds, adds what was missed and sends again what never arrived.
 */
import { onBeforeUnmount, ref, shallowRef, triggerRef } from 'vue'
import { useBus } from '@/kit/bus'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import type { ChatContentType, ChatMessage } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { sendFrame } from '@/core/messageSocket'
import { divideDecimal } from '@/core/money'
import type { ApiRows, Id } from '@/core/reply'
import { pause } from '@/core/timing'
import { hasJsonContent, readCard, type CardContent } from './chatContent'
import { chatTimeLabel, toTime } from './chatTexts'

/** What differs between the users' chat and those of the shops. */
export interface ChatSide {
  /** A page of the history, newest first. */
  listMessages: (pageNum: number, pageSize: number) => Promise<ApiRows<ChatMessage>>
  markRead: () => Promise<unknown>
  toFrame: (contentType: ChatContentType, content: string) => object
  /** Whether the other end of this conversation has sent a message. */
  isFromOther: (message: Pick<ChatMessage, 'sender' | 'senderType'>) => boolean
}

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
  /** Which connection an own message left by, until the server is known to have it. */
  line?: number
}

const PAGE_SIZE = 50
const PAUSE = 5 * 60_000
/** So long after a reconnect the server surely knows who is there. What it got before that, only the history has. */
const SIGN_IN = 400

let lastKey = 0

export function useConversation(side: ChatSide) {
  const rows = shallowRef<ChatRow[]>([])
  const isLoading = ref(false)
  const hasFailed = ref(false)
  /** Whether the server may hold older messages. */
  const hasOlder = ref(true)
  /** The key of the message that was the last one when the history came; null when there was none. */
  const openedAfter = ref<number | null>()
  /** Counts up with every message that should be seen at once. */
  const arrivals = ref(0)
  let page = 1
  let line = 0
  /** After this row messages may be missing, until the history has been read once more. */
  let doubtful: { after?: ChatRow } | null = null
  let isGone = false
  onBeforeUnmount(() => (isGone = true))

  function toRow(message: ChatMessage): ChatRow {
    lastKey += 1
    const { id, contentType, createTime } = message
    const content = typeof message.content === 'string' ? message.content : JSON.stringify(message.content)
    return {
      key: lastKey,
      id,
      isMine: !side.isFromOther(message),
      contentType,
      content,
      card: hasJsonContent(contentType) ? readCard(content) : undefined,
      createTime,
    }
  }

  /** The first row of a block has a label, and each that follows a pause. */
  function labelTimes(block: ChatRow[], before?: ChatRow) {
    block.forEach((row, index) => {
      const earlier = index ? block[index - 1] : before
      if (!earlier || toTime(row.createTime) - toTime(earlier.createTime) >= PAUSE) row.timeLabel = chatTimeLabel(row.createTime)
    })
    return block
  }

  const isKnown = ({ id }: ChatMessage) => id !== undefined && rows.value.some((row) => String(row.id) === String(id))

  /**
   * What a page holds from before the first row. New messages shift the pages, and own ones cannot be told by their
   * ids, which they lack: so whatever is newer than the first row counts as shown.
   */
  function olderThanShown(found: ChatMessage[]): ChatMessage[] {
    const first = rows.value[0]
    if (page === 1 || first?.id === undefined) return found
    const place = found.findIndex(({ id }) => String(id) === String(first.id))
    if (place >= 0) return found.slice(place + 1)
    const last = found.at(-1)
    const isNewer = found.some(isKnown) || (last && toTime(last.createTime) > toTime(first.createTime))
    return isNewer ? [] : found
  }

  /** Puts the next older page in front. New messages shift the pages: rows that are there already are left out. */
  async function loadOlder() {
    if (isLoading.value || !hasOlder.value) return
    isLoading.value = true
    hasFailed.value = false
    try {
      let added: ChatRow[] = []
      do {
        const reply = await side.listMessages(page, PAGE_SIZE)
        const older = olderThanShown(reply.rows ?? [])
        page += 1
        hasOlder.value = page <= Math.ceil(divideDecimal(reply.total, PAGE_SIZE))
        added = labelTimes(older.filter((message) => !isKnown(message)).map(toRow).reverse())
      } while (!added.length && hasOlder.value)
      rows.value = [...added, ...rows.value]
      openedAfter.value ??= rows.value.at(-1)?.key ?? null
      if (doubtful) doubtful.after ??= added.at(-1)
    } catch {
      hasFailed.value = true
    } finally {
      isLoading.value = false
    }
  }

  function append(row: ChatRow) {
    rows.value = [...rows.value, ...labelTimes([row], rows.value.at(-1))]
    arrivals.value += 1
  }

  function takeFrame(text: string) {
    let message: ChatMessage
    try {
      message = JSON.parse(text)
    } catch {
      return
    }
    if (!message || typeof message !== 'object' || Number(message.msgType ?? 1) !== 1) return
    if (!side.isFromOther(message) || isKnown(message)) return
    append(toRow({ ...message, createTime: formatDate(new Date(), 1) }))
    vibrate(400)
    void side.markRead().catch(() => {})
  }

  /** Left by a line that broke, and the server may not have it. */
  const isOpen = (row: ChatRow) => row.line !== undefined && row.line < line

  let catchingUp: Promise<void> = Promise.resolve()

  const putOnLine = ({ contentType, content }: Pick<ChatRow, 'contentType' | 'content'>) =>
    sendFrame(JSON.stringify(side.toFrame(contentType, content)))

  /** True when the message is on its way. */
  async function send(contentType: ChatContentType, content: string): Promise<boolean> {
    // Those that got lost go out first.
    if (rows.value.some(isOpen)) await catchingUp
    try {
      await putOnLine({ contentType, content })
    } catch (error) {
      toast((error as Error).message)
      return false
    }
    lastKey += 1
    append({
      key: lastKey,
      isMine: true,
      contentType,
      content,
      card: hasJsonContent(contentType) ? readCard(content) : undefined,
      createTime: formatDate(new Date(), 1),
      line,
    })
    return true
  }

  /** The messages that the server holds since the last row of which both sides know. */
  async function readNews(isSettled: (message: ChatMessage) => boolean): Promise<ChatMessage[]> {
    const news: ChatMessage[] = []
    for (let pageNum = 1; ; pageNum += 1) {
      const { rows: found = [], total } = await side.listMessages(pageNum, PAGE_SIZE)
      for (const message of found) {
        if (isSettled(message)) return news.reverse()
        if (!news.some(({ id }) => String(id) === String(message.id))) news.push(message)
      }
      if (!found.length || pageNum * PAGE_SIZE >= total) return news.reverse()
    }
  }

  async function catchUp(current: number) {
    const before = rows.value
    const firstOpen = before.findIndex(isOpen)
    const sureEnd = doubtful?.after ? before.indexOf(doubtful.after) + 1 : 0
    const settledRows = before.slice(0, firstOpen < 0 ? sureEnd : Math.min(firstOpen, sureEnd)).filter(({ id }) => id !== undefined)
    const settled = new Set(settledRows.map(({ id }) => String(id)))
    const news = await readNews(({ id }) => settled.has(String(id)))
    if (isGone || current !== line) return
    doubtful = null

    // The rows after the last settled one stand anew, in the server's order.
    const anchor = rows.value.lastIndexOf(settledRows.at(-1)!)
    const old = rows.value.slice(anchor + 1)
    const take = (match: (row: ChatRow) => boolean) => {
      const index = old.findIndex(match)
      return index < 0 ? undefined : old.splice(index, 1)[0]
    }
    let missed = 0
    const tail = news.map((message) => {
      const row = toRow(message)
      const known =
        take(({ id }) => id !== undefined && String(id) === String(message.id)) ??
        (row.isMine ? take((own) => own.line !== undefined && own.contentType === row.contentType && own.content === row.content) : undefined)
      if (!known && !row.isMine) missed += 1
      return known ? Object.assign(known, { id: message.id, line: undefined }) : row
    })
    labelTimes(tail, rows.value[anchor])
    const lost = old.filter(isOpen)
    rows.value = [...rows.value.slice(0, anchor + 1), ...tail, ...old]
    if (missed) {
      arrivals.value += 1
      void side.markRead().catch(() => {})
    }
    for (const row of lost) {
      await putOnLine(row)
      row.line = current
    }
    triggerRef(rows)
  }

  /** The line can be up again before the server answers. What stays open is looked at after the next reconnect. */
  async function keepCatchingUp(current: number) {
    doubtful ??= { after: rows.value.at(-1) }
    await pause(SIGN_IN)
    while (isLoading.value) await pause(100)
    if (page === 1) return // Nothing is shown yet.
    for (let tries = 0; tries < 5 && current === line && !isGone; tries += 1) {
      try {
        return await catchUp(current)
      } catch {
        await pause(1000)
      }
    }
  }

  useBus('receiveMsg', takeFrame)
  useBus('wsLinkSuccess', () => {
    line += 1
    catchingUp = keepCatchingUp(line)
  })

  return { rows, isLoading, hasFailed, hasOlder, openedAfter, arrivals, loadOlder, send }
}

export type Conversation = ReturnType<typeof useConversation>
