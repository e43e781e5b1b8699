/** The conversations of a user or shop, with their latest messages and unread counts. */
import { computed, ref, shallowRef, triggerRef } from 'vue'
import { usePageVisible, whileVisible } from '@/kit/visibility'
import { usePage, useRetry } from '@/kit/page'
import type { ChatMessage, ConversationRow, SenderType } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { latestOnly } from '@/core/latest'
import type { Loading } from '@/core/loaded'
import { useFrames, useReconnect } from '@/core/messageSocket'
import { gotNoReply, isSameId, type Id } from '@/core/reply'

export interface InboxRow extends ConversationRow {
  msg?: ChatMessage
  unreadNum: number
}

/** The parts that differ between the inboxes of users and shops. */
export interface InboxSide {
  listContacts: () => Promise<ConversationRow[]>
  readLatest: (contact: Pick<ConversationRow, 'id' | 'type'>) => Promise<ChatMessage | undefined>
  /** Resolves with the total for the title. Also sets `unreadNum` of each row, unless `readUnread` does. */
  countUnread: (rows: InboxRow[]) => Promise<number>
  /** For servers that send a conversation's unread count with its latest message. */
  readUnread?: (latest: ChatMessage | undefined) => number
  findSender: (sender: Pick<ChatMessage, 'sender' | 'senderType'>) => Promise<Pick<ConversationRow, 'name' | 'avartar'> | undefined>
  /** Which incoming messages update the list while it is shown; all by default. */
  isRelevant?: (message: ChatMessage) => boolean
}

/** Ids are unique only per type: store 12 and user 12 are different. Some servers omit the type. */
export const isSameContact = (contact: Pick<ConversationRow, 'id' | 'type'>, id: Id, type?: SenderType) =>
  isSameId(contact.id, id) && (type === undefined || Number(contact.type) === Number(type))

/** How many latest messages are requested at once. More would delay the requests of the user's next step. */
const MAX_PARALLEL_REQUESTS = 10

export function useConversationList(side: InboxSide) {
  const list = shallowRef<InboxRow[]>([])
  /** Undefined until it is known. */
  const unreadCount = ref<number>()
  const { isTop } = usePage()

  /** Loading state of everything: the conversations, their latest messages, and the count. */
  const progress = ref<Loading['state']['value']>('loading')
  const isListed = ref(false)
  const state = computed(() => (isListed.value ? 'shown' : progress.value))

  let isFresh = false
  let isCounted = false
  /** Rows whose latest message has not been loaded yet. */
  let pendingRows = new Set<InboxRow>()

  /**
   * Number of messages received while the list is shown. If one arrives during a request, the reply may be outdated, and is
   * requested again.
   */
  let receivedCount = 0
  async function repeatUntilCurrent<Answer>(request: () => Promise<Answer>): Promise<Answer> {
    const before = receivedCount
    const answer = await request()
    return before === receivedCount ? answer : repeatUntilCurrent(request)
  }

  async function listRows(isLatest: () => boolean) {
    const contacts = await repeatUntilCurrent(side.listContacts)
    if (!isLatest()) return
    const known = list.value
    list.value = contacts.map((contact) => ({
      unreadNum: 0,
      ...known.find((row) => isSameContact(row, contact.id, contact.type)),
      ...contact,
    }))
    pendingRows = new Set(list.value)
    isListed.value = isFresh = true
    isCounted = false
  }

  async function count() {
    unreadCount.value = await repeatUntilCurrent(() => side.countUnread(list.value))
    isCounted = true
    triggerRef(list)
  }

  async function updateRow(row: InboxRow) {
    const before = row.msg
    const latest = await side.readLatest(row)
    pendingRows.delete(row)
    // A newer message may have arrived meanwhile.
    if (row.msg !== before) return
    row.msg = latest
    if (side.readUnread) row.unreadNum = side.readUnread(latest)
  }

  /** Loads the latest messages from the top down. Stops when the user leaves the page, because coming back reloads everything. */
  async function loadLatestMessages(isLatest: () => boolean) {
    const rows = [...pendingRows]
    for (let at = 0; at < rows.length && isTop.value && isLatest(); at += MAX_PARALLEL_REQUESTS) {
      const answers = await Promise.allSettled(rows.slice(at, at + MAX_PARALLEL_REQUESTS).map(updateRow))
      triggerRef(list)
      // Without a connection, the remaining requests would fail too.
      if (answers.every((answer) => answer.status === 'rejected' && gotNoReply(answer.reason))) return
    }
  }

  const startRequest = latestOnly()

  /** Loads what is missing; requests show their own errors. Resolves with true when everything has loaded. */
  async function loadMissing(): Promise<boolean> {
    const isLatest = startRequest()
    progress.value = 'loading'
    // An empty list may no longer be empty, so a failure is shown in its place.
    if (!isFresh) await listRows(isLatest).catch(() => (isListed.value &&= list.value.length > 0))
    if (isFresh && isLatest()) await Promise.all([isCounted || count().catch(() => {}), loadLatestMessages(isLatest)])
    const isComplete = isFresh && isCounted && !pendingRows.size
    if (isLatest()) progress.value = isComplete ? 'shown' : 'failed'
    return isComplete
  }
  /** Reloads everything. */
  function load() {
    isFresh = false
    return loadMissing()
  }
  function recount() {
    isCounted = false
    return loadMissing()
  }
  useRetry((isTapped) => {
    if (progress.value === 'loading') return
    // Messages may have been missed while there was no connection.
    if (!isTapped) return load()
    if (progress.value === 'failed') return loadMissing()
  })

  /** Moves the sender's conversation to the top. Two messages from the same new sender create one conversation. */
  async function receiveMessage(frame: Readonly<ChatMessage>) {
    const message = { ...frame, createTime: formatDate(new Date(), 1) }
    const { sender, senderType } = message
    if (sender === undefined || side.isRelevant?.(message) === false) return
    const find = () => list.value.find((row) => isSameContact(row, sender, senderType))
    let row = find()
    if (!row) {
      const profile = await side.findSender(message)
      row = find() ?? (profile && { id: sender, type: senderType, unreadNum: 0, ...profile })
    }
    receivedCount += 1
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

  let latestLoad: Promise<unknown> | undefined
  whileVisible(() => void (latestLoad = load()))
  const isPageVisible = usePageVisible()
  // Messages sent while there was no connection have been missed. On a slow connection, the first load may still be running.
  useReconnect(async () => {
    await latestLoad
    if (isPageVisible.value) void load()
  })
  // While another page is on top, such as the chat itself, messages are not counted here: coming back reloads everything.
  useFrames<ChatMessage>([1], (message) => {
    if (isTop.value) receiveMessage(message).catch(() => {}) // Sender lookup failed: the next reload includes the message.
  })

  return { list, state, missing: { state: progress, load: loadMissing }, unreadCount, load, recount, markOpened }
}

export type ConversationList = ReturnType<typeof useConversationList>
