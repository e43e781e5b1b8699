/** The conversations of one side, with their latest messages and unread counts. */
import { computed, ref, shallowRef, triggerRef } from 'vue'
import type { ChatMessage, SenderType } from '@/api/messages'
import { formatDate } from '@/app/core/dates'
import type { Id } from '@/app/core/reply'
import { ContentType } from './chatContent'

export interface Conversation {
  /** The other end. */
  id: Id
  type: SenderType
  name: string
  avartar: string
  msg?: ChatMessage
  unreadNum: number
}

interface Unread {
  sender: Id
  senderType?: SenderType
  num: number
}

/** What differs between the users' list and those of the shops. */
export interface ListSide {
  listContacts: () => Promise<Omit<Conversation, 'msg' | 'unreadNum'>[]>
  readLatest: (contact: Pick<Conversation, 'id' | 'type'>) => Promise<ChatMessage | undefined>
  countUnread: () => Promise<Unread[]>
  findSender: (sender: Pick<ChatMessage, 'sender' | 'senderType'>) => Promise<Pick<Conversation, 'name' | 'avartar'> | undefined>
}

/** Ends are told apart by their kind too: store 12 and user 12 are two. Some servers leave the kind out. */
const isEnd = (end: Pick<Conversation, 'id' | 'type'>, id: Id, type?: SenderType) =>
  String(end.id) === String(id) && (type === undefined || Number(end.type) === Number(type))

export function useConversationList(side: ListSide) {
  const list = shallowRef<Conversation[]>([])
  const state = ref<'loading' | 'shown' | 'failed'>('loading')
  const unreadCount = computed(() => list.value.reduce((sum, { unreadNum }) => sum + unreadNum, 0))

  async function recount() {
    const counts = await side.countUnread()
    for (const row of list.value) row.unreadNum = counts.find(({ sender, senderType }) => isEnd(row, sender, senderType))?.num ?? 0
    triggerRef(list)
  }

  async function readLatest() {
    const rows = list.value
    const latest = await Promise.all(rows.map((row) => side.readLatest(row)))
    rows.forEach((row, index) => (row.msg = latest[index]))
    triggerRef(list)
  }

  async function load() {
    try {
      const contacts = await side.listContacts()
      const known = list.value
      list.value = contacts.map((contact) => ({
        unreadNum: 0,
        ...known.find((row) => isEnd(row, contact.id, contact.type)),
        ...contact,
      }))
      state.value = 'shown'
      await readLatest()
      await recount()
    } catch {
      // The request has told why.
      if (state.value === 'loading') state.value = 'failed'
    }
  }

  /** A text puts its conversation on top. Two from the same new sender make one conversation. */
  async function takeFrame(text: string) {
    let message: ChatMessage
    try {
      message = { ...JSON.parse(text), createTime: formatDate(new Date(), 1) }
    } catch {
      return
    }
    if (Number(message.msgType) !== 1 || Number(message.contentType) !== ContentType.text) return
    const { sender, senderType } = message
    const find = () => list.value.find((row) => isEnd(row, sender, senderType))
    let row = find()
    if (!row) {
      const profile = await side.findSender(message).catch(() => undefined)
      row = find() ?? (profile && { id: sender, type: senderType, unreadNum: 0, ...profile })
    }
    if (!row) return
    Object.assign(row, { msg: message, unreadNum: row.unreadNum + 1 })
    list.value = [row, ...list.value.filter((other) => other !== row)]
  }

  function markOpened(row: Conversation) {
    row.unreadNum = 0
    triggerRef(list)
  }

  return { list, state, unreadCount, load, readLatest, recount, takeFrame, markOpened }
}
