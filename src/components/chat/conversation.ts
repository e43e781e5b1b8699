/**
 * One conversation, whoever the two ends are: its history, what arrives and what is sent. Nothing is lost or doubled
 * when the line breaks: after each reconnect the conversation asks the server what it holds, adds what was missed and
 * sends again what never arrived.
 */
import { onBeforeUnmount, ref, shallowRef, triggerRef } from 'vue'
import { useBus } from '@/kit/bus'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import type { ChatContentType, ChatMessage } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { useFrames } from '@/core/messageSocket'
import { divideDecimal } from '@/core/money'
import { isSameId, type Id } from '@/core/reply'
import { needMyId } from '@/core/session'
import { pause } from '@/core/timing'
import { readBox, type ChatPlace, type UnsentMessage } from '@/core/unsentMessages'
import { hasJsonContent, readCard, type CardContent } from './chatContent'
import { chatTimeLabel, toTime } from './chatTexts'
import {
  currentLine,
  deliverUnsent,
  drop,
  inTurn,
  isLost,
  markShown,
  readNews,
  sendLost,
  sendNew,
  settle,
  SIGN_IN,
  troubleOf,
} from './delivery'
import { isFrom, type ChatSide } from './chatSides'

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

const PAGE_SIZE = 50
const PAUSE = 5 * 60_000
/** When the history is first asked for what has just been sent, and the longest pause between two questions. */
const FIRST_CHECK = 2000
const LONGEST_WAIT = 15_000

let lastKey = 0

function toRow(message: Pick<ChatMessage, 'contentType' | 'content' | 'createTime'> & { id?: Id }, isMine: boolean): ChatRow {
  lastKey += 1
  const { id, contentType, createTime } = message
  const content = typeof message.content === 'string' ? message.content : JSON.stringify(message.content)
  return { key: lastKey, id, isMine, contentType, content, card: hasJsonContent(contentType) ? readCard(content) : undefined, createTime }
}

const toUnsentRow = ({ key, frame, createTime }: UnsentMessage): ChatRow => ({
  ...toRow({ ...frame, contentType: frame.contentType as ChatContentType, createTime }, true),
  unsent: key,
})

/** The first row of a block has a label, and each that follows a pause. */
function labelTimes(block: ChatRow[], before?: ChatRow) {
  block.forEach((row, index) => {
    const earlier = index ? block[index - 1] : before
    if (!earlier || toTime(row.createTime) - toTime(earlier.createTime) >= PAUSE) row.timeLabel = chatTimeLabel(row.createTime)
  })
  return block
}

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
  /** After this row messages may be missing, until the history has been read once more. */
  let doubtful: { after?: ChatRow } | null = null
  let place: ChatPlace | undefined
  let isGone = false

  const isFromOther = (message: ChatMessage) => isFrom(side.other, message)
  const isKnown = ({ id }: ChatMessage) => rows.value.some((row) => isSameId(row.id, id))
  const newestId = () => rows.value.findLast(({ id }) => id !== undefined)?.id

  /** Whose unsent messages these are. */
  async function needPlace(): Promise<ChatPlace> {
    if (place) return place
    const userId = String(await needMyId())
    place ??= { userId, role: side.role, other: side.other }
    if (!isGone) markShown(place, true)
    return place
  }
  onBeforeUnmount(() => {
    isGone = true
    if (!place) return
    markShown(place, false)
    if (readBox(place).messages.length) void deliverUnsent().catch(() => {})
  })

  /**
   * What a page holds from before the first row. New messages shift the pages, and own ones cannot be told by their
   * ids, which they lack: so whatever is newer than the first row counts as shown.
   */
  function olderThanShown(found: ChatMessage[]): ChatMessage[] {
    const first = rows.value[0]
    if (page === 1 || first?.id === undefined) return found
    const index = found.findIndex(({ id }) => isSameId(id, first.id))
    if (index >= 0) return found.slice(index + 1)
    const last = found.at(-1)
    const isNewer = found.some(isKnown) || (last && toTime(last.createTime) > toTime(first.createTime))
    return isNewer ? [] : found
  }

  /** Puts the next older page in front. New messages shift the pages: rows that are there already are left out. */
  async function loadOlder() {
    if (isLoading.value || !hasOlder.value) return
    const isFirst = page === 1
    isLoading.value = true
    hasFailed.value = false
    try {
      let added: ChatRow[] = []
      do {
        const reply = await side.listMessages(page, PAGE_SIZE)
        const older = olderThanShown(reply.rows ?? [])
        page += 1
        hasOlder.value = page <= Math.ceil(divideDecimal(reply.total, PAGE_SIZE))
        const unknown = older.filter((message) => !isKnown(message)).reverse()
        added = labelTimes(unknown.map((message) => toRow(message, !isFromOther(message))))
      } while (!added.length && hasOlder.value)
      rows.value = [...added, ...rows.value]
      openedAfter.value ??= rows.value.at(-1)?.key ?? null
      if (doubtful) doubtful.after ??= added.at(-1)
    } catch {
      hasFailed.value = true
    } finally {
      isLoading.value = false
    }
    if (isFirst && !hasFailed.value) await resume().catch(() => {}) // The request has shown why.
  }

  /** Takes up what was left unsent when the conversation was open before. */
  async function resume() {
    if (readBox(await needPlace()).messages.length) checkIn(0)
  }

  function append(row: ChatRow) {
    rows.value = [...rows.value, ...labelTimes([row], rows.value.at(-1))]
    arrivals.value += 1
  }

  function takeMessage(message: Readonly<ChatMessage>) {
    if (!isFromOther(message) || isKnown(message)) return
    append(toRow({ ...message, createTime: formatDate(new Date(), 1) }, false))
    vibrate(400)
    void side.markRead().catch(() => {})
  }

  /** True when the message is on its way. */
  async function send(contentType: ChatContentType, content: string): Promise<boolean> {
    const own = await needPlace().catch(() => null) // The request has shown why.
    if (!own) return false
    // What the server has by now is needed to know the message by.
    while (page === 1 && isLoading.value) await pause(50)
    // Those that got lost go out first.
    if (readBox(own).messages.some(isLost)) {
      await signedIn
      await inTurn(catchUp).catch(() => {})
    }
    try {
      append(toUnsentRow(await sendNew(own, side, contentType, content, newestId())))
    } catch (error) {
      toast((error as Error).message)
      return false
    }
    nextWait = FIRST_CHECK
    checkIn(FIRST_CHECK)
    return true
  }

  /** For a message that the server has not taken. */
  async function sendAgain(row: ChatRow) {
    if (await send(row.contentType, row.content)) remove(row)
  }
  function remove(row: ChatRow) {
    if (place && row.unsent) drop(place, row.unsent)
    rows.value = rows.value.filter((other) => other !== row)
  }

  /** Says below each own message what has become of it. */
  function showTroubles(own: ChatPlace) {
    const { messages } = readBox(own)
    for (const row of rows.value) {
      const message = row.unsent === undefined ? undefined : messages.find(({ key }) => key === row.unsent)
      row.trouble = message && troubleOf(message)
    }
    triggerRef(rows)
  }

  /** Compares the end of the conversation with the server's history, and sends what is missing there. */
  async function catchUp() {
    const own = await needPlace()
    const line = currentLine()
    const before = rows.value
    const box = readBox(own)
    const after = box.messages.length ? box.after : newestId()
    const afterIndex = before.findIndex(({ id }) => isSameId(id, after))
    const sureEnd = doubtful ? before.indexOf(doubtful.after!) + 1 : before.length
    const settledRows = before.slice(0, Math.min(afterIndex + 1, sureEnd)).filter(({ id }) => id !== undefined)
    const settled = new Set(settledRows.map(({ id }) => String(id)))
    // It can be older than what is shown.
    if (afterIndex < 0 && after !== undefined) settled.add(String(after))
    const news = await readNews(side, ({ id }) => settled.has(String(id)))
    if (isGone || line !== currentLine()) return
    doubtful = null

    // The rows after the last settled one stand anew, in the server's order.
    const arrived = settle(own, news, after)
    const anchor = rows.value.lastIndexOf(settledRows.at(-1)!)
    const rest = rows.value.slice(anchor + 1)
    const take = (match: (row: ChatRow) => boolean) => {
      const index = rest.findIndex(match)
      return index < 0 ? undefined : rest.splice(index, 1)[0]
    }
    let missed = 0
    const tail = news.map((message) => {
      const key = arrived.get(String(message.id))
      const sent = key && take(({ unsent }) => unsent === key)
      const read = take(({ id }) => isSameId(id, message.id))
      const known = sent || read
      if (known) return Object.assign(known, { id: message.id, unsent: undefined })
      if (isFromOther(message)) missed += 1
      return toRow(message, !isFromOther(message))
    })
    const { messages } = readBox(own)
    const isShown = ({ key }: UnsentMessage) => rest.some(({ unsent }) => unsent === key)
    const restored = messages.filter((message) => !isShown(message)).map(toUnsentRow)
    const refused = new Set(messages.filter(({ isRefused }) => isRefused).map(({ key }) => key))
    const isRefused = ({ unsent }: ChatRow) => unsent !== undefined && refused.has(unsent)
    const block = [...tail, ...[...rest, ...restored].filter((row) => !isRefused(row))]
    // These have no place in the server's order, and go by their time.
    for (const row of [...rest, ...restored].filter(isRefused))
      block.splice(block.findLastIndex(({ createTime }) => createTime <= row.createTime) + 1, 0, row)
    labelTimes(block, rows.value[anchor])
    rows.value = [...rows.value.slice(0, anchor + 1), ...block]
    if (missed || restored.length) arrivals.value += 1
    if (missed) void side.markRead().catch(() => {})
    await sendLost(own).finally(() => showTroubles(own))
  }

  let signedIn: Promise<void> = Promise.resolve()
  let timer: ReturnType<typeof setTimeout> | undefined
  let due = Infinity
  let nextWait = FIRST_CHECK

  /** Of several wishes the earliest counts. */
  function checkIn(ms: number) {
    const time = performance.now() + ms
    if (isGone || time >= due) return
    due = time
    clearTimeout(timer)
    timer = setTimeout(check, ms)
  }

  /** Catches up, until nothing is in doubt. The line can be up again before the server answers. */
  async function check() {
    due = Infinity
    if (isLoading.value) return checkIn(100)
    // Before the first page there is nothing to compare.
    if (page > 1) await inTurn(catchUp).catch(() => {})
    if (!doubtful && !(place && readBox(place).messages.some(({ isRefused }) => !isRefused))) return
    checkIn(nextWait)
    nextWait = Math.min(nextWait * 2, LONGEST_WAIT)
  }
  onBeforeUnmount(() => clearTimeout(timer))

  useFrames([1], takeMessage)
  useBus('wsLinkSuccess', () => {
    doubtful ??= { after: rows.value.at(-1) }
    if (place) showTroubles(place)
    signedIn = pause(SIGN_IN)
    nextWait = FIRST_CHECK
    checkIn(SIGN_IN)
  })

  return { rows, isLoading, hasFailed, hasOlder, openedAfter, arrivals, loadOlder, send, sendAgain, remove }
}

export type Conversation = ReturnType<typeof useConversation>
