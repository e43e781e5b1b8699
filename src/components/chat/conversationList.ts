/** The conversations of one side, with their latest messages and unread counts. */
import { computed, ref, shallowRef, triggerRef } from 'vue'
import { usePageInSight, whileSeen } from '@/kit/inSight'
import { usePage, useRetry } from '@/kit/page'
import type { ChatMessage, ConversationRow, SenderType } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { latestOnly } from '@/core/latest'
import type { Loading } from '@/core/loaded'
import { useFrames, useReconnect } from '@/core/messageSocket'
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
  /** Undefined until it is known. */
  const unreadCount = ref<number>()
  const { isTop } = usePage()

  /** How far the whole is: the conversations, their latest messages, and the count. */
  const progress = ref<Loading['state']['value']>('loading')
  const isListed = ref(false)
  const state = computed(() => (isListed.value ? 'shown' : progress.value))

  let isFresh = false
  let isCounted = false
  /** Their latest messages are still to be read. */
  let toRead = new Set<InboxRow>()

  /** How many messages have come while the list was shown. An answer may be older than the latest of them. */
  let heard = 0
  async function askNewest<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
    const before = heard
    const answer = await ask()
    return before === heard ? answer : askNewest(ask)
  }

  async function listRows(isLatest: () => boolean) {
    const contacts = await askNewest(side.listContacts)
    if (!isLatest()) return
    const known = list.value
    list.value = contacts.map((contact) => ({
      unreadNum: 0,
      ...known.find((row) => isEnd(row, contact.id, contact.type)),
      ...contact,
    }))
    toRead = new Set(list.value)
    isListed.value = isFresh = true
    isCounted = false
  }

  async function count() {
    unreadCount.value = await askNewest(() => side.countUnread(list.value))
    isCounted = true
    triggerRef(list)
  }

  async function readRow(row: InboxRow) {
    const before = row.msg
    const latest = await side.readLatest(row)
    toRead.delete(row)
    // Another one may have arrived meanwhile.
    if (row.msg !== before) return
    row.msg = latest
    if (side.readUnread) row.unreadNum = side.readUnread(latest)
  }

  /** From the top on. Whoever leaves the page finds all of it asked for anew on coming back. */
  async function readLatest(isLatest: () => boolean) {
    const rows = [...toRead]
    for (let at = 0; at < rows.length && isTop.value && isLatest(); at += AT_ONCE) {
      const answers = await Promise.allSettled(rows.slice(at, at + AT_ONCE).map(readRow))
      triggerRef(list)
      // Without a line the others would get no answer, either.
      if (answers.every((answer) => answer.status === 'rejected' && isLost(answer.reason))) return
    }
  }

  const begin = latestOnly()

  /** Asks for what is missing; the requests tell of failures. Resolves with whether all of it is there. */
  async function complete(): Promise<boolean> {
    const isLatest = begin()
    progress.value = 'loading'
    // What was empty before may no longer be.
    if (!isFresh) await listRows(isLatest).catch(() => (isListed.value &&= list.value.length > 0))
    if (isFresh && isLatest()) await Promise.all([isCounted || count().catch(() => {}), readLatest(isLatest)])
    const isWhole = isFresh && isCounted && !toRead.size
    if (isLatest()) progress.value = isWhole ? 'shown' : 'failed'
    return isWhole
  }
  /** Everything anew. */
  function load() {
    isFresh = false
    return complete()
  }
  function recount() {
    isCounted = false
    return complete()
  }
  useRetry((isTapped) => {
    if (progress.value === 'loading') return
    // When the line is back, messages may have come without it.
    if (!isTapped) return load()
    if (progress.value === 'failed') return complete()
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
    heard += 1
    if (unreadCount.value !== undefined) unreadCount.value += 1
    if (!row) return
    Object.assign(row, { msg: message, unreadNum: row.unreadNum + 1 })
    list.value = [row, ...list.value.filter((other) => other !== row)]
  }

  function markOpened(row: InboxRow) {
    if (unreadCount.value !== undefined) unreadCount.value = Math.max(0, unreadCount.value - row.unreadNum)
    row.unreadNum = 0
    triggerRef(list)
  }

  let looking: Promise<unknown> | undefined
  whileSeen(() => void (looking = load()))
  const isInSight = usePageInSight()
  // What has come while there was no connection has reached nobody. On a slow line the first look comes to its end.
  useReconnect(async () => {
    await looking
    if (isInSight.value) void load()
  })
  // Whoever has another page open, such as the chat itself, finds everything counted anew on coming back.
  useFrames<ChatMessage>([1], (message) => {
    if (isTop.value) takeMessage(message).catch(() => {}) // The sender cannot be looked up: the next count has the message.
  })

  return { list, state, missing: { state: progress, load: complete }, unreadCount, load, recount, markOpened }
}

export type ConversationList = ReturnType<typeof useConversationList>
