/** The conversations of one side, with their latest messages and unread counts. */
import { ref, shallowRef, triggerRef } from 'vue'
import { onPageShow, usePage, useRetry } from '@/kit/page'
import type { ChatMessage, ConversationRow, SenderType } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { latestOnly } from '@/core/latest'
import { useFrames } from '@/core/messageSocket'
import { isLost, isSameId, type Id } from '@/core/reply'

/** A conversation with its latest message. */
export interface InboxRow extends ConversationRow {
  msg?: ChatMessage
  unreadNum: number
}

/** What differs between the users' list and those of the shops. */
export interface ListSide {
  listContacts: () => Promise<ConversationRow[]>
  readLatest: (contact: Pick<ConversationRow, 'id' | 'type'>) => Promise<ChatMessage | undefined>
  /** Resolves with what stands in the title, and gives each row its count unless `readUnread` does. */
  countUnread: (rows: InboxRow[]) => Promise<number>
  /** For servers that tell a conversation's count with its latest message. */
  readUnread?: (latest: ChatMessage | undefined) => number
  findSender: (sender: Pick<ChatMessage, 'sender' | 'senderType'>) => Promise<Pick<ConversationRow, 'name' | 'avartar'> | undefined>
  /** Which chat messages count while the list is shown; all of them unless it says so. */
  isHeard?: (message: ChatMessage) => boolean
}

/** Ends are told apart by their kind too: store 12 and user 12 are two. Some servers leave the kind out. */
export const isEnd = (end: Pick<ConversationRow, 'id' | 'type'>, id: Id, type?: SenderType) =>
  isSameId(end.id, id) && (type === undefined || Number(end.type) === Number(type))

/** So many latest messages are asked for at once: more of them would keep waiting what the person does next. */
const AT_ONCE = 10

export function useConversationList(side: ListSide) {
  const list = shallowRef<InboxRow[]>([])
  const state = ref<'loading' | 'shown' | 'failed'>('loading')
  const unreadCount = ref(0)
  const { isTop } = usePage()

  async function recount() {
    unreadCount.value = await side.countUnread(list.value)
    triggerRef(list)
  }

  async function readRow(row: InboxRow) {
    const before = row.msg
    const latest = await side.readLatest(row)
    // Another one may have arrived meanwhile.
    if (row.msg !== before) return
    row.msg = latest
    if (side.readUnread) row.unreadNum = side.readUnread(latest)
  }

  const begin = latestOnly()

  /** From the top on. Whoever leaves the page finds all of it asked for anew on coming back. */
  async function readLatest(isLatest: () => boolean) {
    const rows = list.value
    for (let at = 0; at < rows.length && isTop.value && isLatest(); at += AT_ONCE) {
      await Promise.all(rows.slice(at, at + AT_ONCE).map(readRow))
      triggerRef(list)
    }
  }

  /** Everything anew. */
  async function refresh() {
    const isLatest = begin()
    const contacts = await side.listContacts()
    if (!isLatest()) return
    const known = list.value
    list.value = contacts.map((contact) => ({
      unreadNum: 0,
      ...known.find((row) => isEnd(row, contact.id, contact.type)),
      ...contact,
    }))
    state.value = 'shown'
    await Promise.all([recount(), readLatest(isLatest)])
  }

  let failure: unknown
  async function load() {
    if (state.value === 'failed') state.value = 'loading'
    failure = undefined
    try {
      await refresh()
    } catch (reason) {
      // The request has told why.
      failure = reason
      if (state.value === 'loading') state.value = 'failed'
    }
  }
  useRetry((isTapped) => {
    if (failure !== undefined && (isTapped || isLost(failure))) return load()
  })

  /** A message puts its conversation on top. Two from the same new sender make one conversation. */
  async function takeMessage(frame: Readonly<ChatMessage>) {
    const message = { ...frame, createTime: formatDate(new Date(), 1) }
    const { sender, senderType } = message
    if (sender === undefined || side.isHeard?.(message) === false) return
    const find = () => list.value.find((row) => isEnd(row, sender, senderType))
    let row = find()
    if (!row) {
      const profile = await side.findSender(message)
      row = find() ?? (profile && { id: sender, type: senderType, unreadNum: 0, ...profile })
    }
    unreadCount.value += 1
    if (!row) return
    Object.assign(row, { msg: message, unreadNum: row.unreadNum + 1 })
    list.value = [row, ...list.value.filter((other) => other !== row)]
  }

  function markOpened(row: InboxRow) {
    unreadCount.value = Math.max(0, unreadCount.value - row.unreadNum)
    row.unreadNum = 0
    triggerRef(list)
  }

  onPageShow(() => void load())
  // Whoever has another page open, such as the chat itself, finds everything counted anew on coming back.
  useFrames<ChatMessage>([1], (message) => {
    if (isTop.value) takeMessage(message).catch(() => {}) // The sender cannot be looked up: the next count has the message.
  })

  return { list, state, unreadCount, load, refresh, recount, markOpened }
}

export type ConversationList = ReturnType<typeof useConversationList>
