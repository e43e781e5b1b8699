/** What is shown of a conversation, from its older pages to its last message. */
import { ref, shallowRef, watchEffect } from 'vue'
import { usePageInSight } from '@/kit/inSight'
import type { ChatMessage } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { divideDecimal } from '@/core/money'
import { isSameId, needReply } from '@/core/reply'
import { readBox, type ChatPlace } from '@/core/unsentMessages'
import { arrange, labelTimes, toRow, type ChatRow } from './chatRows'
import { isFrom, type ChatSide } from './chatSides'
import { toTime } from './chatTexts'
import { PAGE_SIZE, type Comparison } from './delivery'

export function useChatHistory(side: ChatSide) {
  const rows = shallowRef<ChatRow[]>([])
  /** Whether the server may hold older messages. */
  const hasOlder = ref(true)
  /** The key of the message that was the last one when the history came; null when there was none. */
  const openedAfter = ref<number | null>()
  /** Counts up with every message that should be seen at once. */
  const arrivals = ref(0)
  /** The next older one. */
  let page = 2

  // What comes while nobody looks stays unread until the person is back.
  const hasNews = ref(false)
  /** Then the next look at the history marks it again. */
  let isMarkLost = false
  const isSeen = usePageInSight()
  watchEffect(() => {
    if (!hasNews.value || !isSeen.value) return
    hasNews.value = isMarkLost = false
    side.markRead().catch(() => (isMarkLost = true))
  })

  const isMine = (message: ChatMessage) => !isFrom(side.other, message)
  const isKnown = ({ id }: ChatMessage) => rows.value.some((row) => isSameId(row.id, id))

  /**
   * What a page holds from before the first row. New messages shift the pages, and own ones cannot be told by their
   * ids, which they lack: so whatever is newer than the first row counts as shown.
   */
  function olderThanShown(found: ChatMessage[]): ChatMessage[] {
    const first = rows.value.find(({ id }) => id !== undefined)
    if (!first) return found
    const index = found.findIndex(({ id }) => isSameId(id, first.id))
    if (index >= 0) return found.slice(index + 1)
    const last = found.at(-1)
    const isNewer = found.some(isKnown) || (last && toTime(last.createTime) > first.time)
    return isNewer ? [] : found
  }

  /** Puts the next older page in front. */
  async function readOlder(isQuiet: boolean) {
    let added: ChatRow[] = []
    while (!added.length && hasOlder.value) {
      const reply = await needReply(side.listMessages(page, PAGE_SIZE, isQuiet))
      const older = olderThanShown(reply.rows ?? []).reverse()
      page += 1
      hasOlder.value = page <= Math.ceil(divideDecimal(reply.total, PAGE_SIZE))
      added = labelTimes(older.map((message) => toRow(message, isMine(message))))
    }
    rows.value = [...added, ...rows.value]
  }

  /** Shows what the device keeps of the conversation, and the news from the server. */
  function update(place: ChatPlace, found?: Comparison) {
    const { length } = rows.value
    rows.value = arrange(rows.value, readBox(place).messages, found, isMine)
    const isFirst = found && openedAfter.value === undefined
    const isLonger = rows.value.length > length
    if (isFirst) {
      // An own message that the server does not have yet can still be taken back.
      openedAfter.value = rows.value.findLast(({ id }) => id !== undefined)?.key ?? null
      hasOlder.value = found.hasOlder
    } else if (isLonger) arrivals.value += 1
    if (found && (isFirst || isLonger || isMarkLost)) hasNews.value = true
  }

  /** For a message of the other side, as it arrives. */
  function append(message: Readonly<ChatMessage>) {
    const row = toRow({ ...message, createTime: formatDate(new Date(), 1) }, false)
    rows.value = [...rows.value, ...labelTimes([row], rows.value.at(-1))]
    arrivals.value += 1
    // Marking takes in all that came before, too: that has to be shown first.
    hasNews.value = openedAfter.value !== undefined
  }

  return { rows, hasOlder, openedAfter, arrivals, isMine, isKnown, readOlder, update, append }
}
