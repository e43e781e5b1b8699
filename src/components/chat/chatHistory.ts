/** The messages shown in a conversation, from older pages to the latest one. */
import { ref, shallowRef, watchEffect } from 'vue'
import { usePageVisible } from '@/kit/visibility'
import type { ChatMessage } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { divideDecimal } from '@/core/money'
import { isSameId, needReply } from '@/core/reply'
import { readBox, type ConversationId } from '@/core/unsentMessages'
import { mergeRows, labelTimes, toRow, type ChatRow } from './chatRows'
import { isFrom, type ChatSide } from './chatSides'
import { toTime } from './chatTexts'
import { PAGE_SIZE, type HistoryComparison } from './delivery'

export function useChatHistory(side: ChatSide) {
  const rows = shallowRef<ChatRow[]>([])
  /** Whether the server may hold older messages. */
  const hasOlder = ref(true)
  /** Key of the last message when the history was first loaded; null when there was none. */
  const newMessagesAfter = ref<number | null>()
  /** Incremented for every new message that should scroll into view. */
  const arrivals = ref(0)
  /** Number of the next older page. */
  let page = 2

  // New messages stay unread until the user is looking at the page.
  const hasUnread = ref(false)
  /** Marking as read has failed, and is repeated the next time the history is loaded. */
  let hasMarkingFailed = false
  const isPageVisible = usePageVisible()
  watchEffect(() => {
    if (!hasUnread.value || !isPageVisible.value) return
    hasUnread.value = hasMarkingFailed = false
    side.markRead().catch(() => (hasMarkingFailed = true))
  })

  const isMine = (message: ChatMessage) => !isFrom(side.other, message)
  const isKnown = ({ id }: ChatMessage) => rows.value.some((row) => isSameId(row.id, id))

  /**
   * The messages of a page that are older than the first row. New messages shift the pages, so a page may repeat what is already
   * shown. Own messages may lack an id to recognise them by, so the time is compared as well.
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

  /** Inserts the next older page at the top. */
  async function loadOlder(isQuiet: boolean) {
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

  /** Merges the messages stored on the device, and the latest ones from the server, into the rows. */
  function update(conversation: ConversationId, found?: HistoryComparison) {
    const { length } = rows.value
    rows.value = mergeRows(rows.value, readBox(conversation).messages, found, isMine)
    const isFirst = found && newMessagesAfter.value === undefined
    const isLonger = rows.value.length > length
    if (isFirst) {
      // An own message without an id can still be deleted, so it can't mark the position.
      newMessagesAfter.value = rows.value.findLast(({ id }) => id !== undefined)?.key ?? null
      hasOlder.value = found.hasOlder
    } else if (isLonger) arrivals.value += 1
    if (found && (isFirst || isLonger || hasMarkingFailed)) hasUnread.value = true
  }

  /** Adds a message of the other party as it arrives. */
  function append(message: Readonly<ChatMessage>) {
    const row = toRow({ ...message, createTime: formatDate(new Date(), 1) }, false)
    rows.value = [...rows.value, ...labelTimes([row], rows.value.at(-1))]
    arrivals.value += 1
    // Marking as read includes all earlier messages, so the history has to be shown first.
    hasUnread.value = newMessagesAfter.value !== undefined
  }

  return { rows, hasOlder, newMessagesAfter, arrivals, isMine, isKnown, loadOlder, update, append }
}
