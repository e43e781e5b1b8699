/** What is shown of a conversation, from its older pages to its last message. */
import { ref, shallowRef } from 'vue'
import type { ChatMessage } from '@/api/messages'
import { divideDecimal } from '@/core/money'
import { isSameId } from '@/core/reply'
import { labelTimes, toRow, type ChatRow } from './chatRows'
import { isFrom, type ChatSide } from './chatSides'
import { toTime } from './chatTexts'

const PAGE_SIZE = 50

export function useChatHistory(side: ChatSide) {
  const rows = shallowRef<ChatRow[]>([])
  const isLoading = ref(false)
  const hasFailed = ref(false)
  /** Whether the server may hold older messages. */
  const hasOlder = ref(true)
  /** The key of the message that was the last one when the history came; null when there was none. */
  const openedAfter = ref<number | null>()
  /** Counts up with every message that should be seen at once. */
  const arrivals = ref(0)
  /** After this row messages may be missing, until the end has been compared with the server's. */
  const doubtful = shallowRef<{ after?: ChatRow } | null>(null)
  let page = 1

  const isMine = (message: ChatMessage) => !isFrom(side.other, message)
  const isKnown = ({ id }: ChatMessage) => rows.value.some((row) => isSameId(row.id, id))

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
        added = labelTimes(unknown.map((message) => toRow(message, isMine(message))))
      } while (!added.length && hasOlder.value)
      rows.value = [...added, ...rows.value]
      openedAfter.value ??= rows.value.at(-1)?.key ?? null
      if (doubtful.value) doubtful.value.after ??= added.at(-1)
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

  return {
    rows,
    isLoading,
    hasFailed,
    hasOlder,
    openedAfter,
    arrivals,
    doubtful,
    isMine,
    isKnown,
    newestId: () => rows.value.findLast(({ id }) => id !== undefined)?.id,
    /** The newest page has been read. */
    hasBegun: () => page > 1,
    loadOlder,
    append,
  }
}

export type ChatHistory = ReturnType<typeof useChatHistory>
