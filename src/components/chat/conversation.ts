/**
 * A conversation between any two parties: its history, incoming messages, and sending. Shows the server's history, followed by
 * messages stored on the device until the history contains them.
 */
import { onBeforeUnmount, ref } from 'vue'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { whileVisible } from '@/kit/visibility'
import { useRetry } from '@/kit/page'
import type { ChatContentType, ChatMessage } from '@/api/messages'
import { getSocketRole, CONNECTION_LOST, getConnectionState, useFrames } from '@/core/messageSocket'
import type { Id } from '@/core/reply'
import { isMe, myId, needMyId } from '@/core/session'
import { poll } from '@/core/timing'
import { updateBox, type ConversationId } from '@/core/unsentMessages'
import { ContentType } from './chatContent'
import { useChatHistory } from './chatHistory'
import type { ChatRow } from './chatRows'
import type { ChatSide } from './chatSides'
import {
  isConnectedFor,
  compareWithHistory,
  hasWaiting,
  receivingSince,
  enqueue,
  isHistoryRefused,
  markVisible,
  sendWaiting,
} from './delivery'
import { queueMessage } from './queueMessage'

export function useConversation(side: ChatSide) {
  const history = useChatHistory(side)
  const { rows, hasOlder, newMessagesAfter, arrivals } = history
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const isHistoryLoaded = () => newMessagesAfter.value !== undefined
  let conversationId: ConversationId | undefined
  let isClosed = false
  /** The newest message seen in the history, and when the history was last requested. */
  let newestSeenId: Id | undefined
  let checkedAt = -Infinity

  /** Identifies the conversation once the user is known, and shows the messages stored for it on the device. */
  async function identifyConversation(): Promise<ConversationId> {
    if (conversationId) return conversationId
    const userId = String(await needMyId())
    // Nothing is lost: the text is still in the field when the chat opens again.
    if (isClosed) throw new Error('The page was closed')
    if (conversationId) return conversationId
    conversationId = { userId, role: side.role, other: side.other }
    history.update(conversationId)
    return conversationId
  }

  /** Shows new messages from the history, and sends own ones that are missing there. */
  async function checkHistory(isQuiet: boolean) {
    const askedAt = performance.now()
    const found = await compareWithHistory(conversationId!, side, { newestKnownId: newestSeenId, isQuiet })
    if (isClosed) return
    if (!isHistoryLoaded()) hasFailed.value = false
    newestSeenId = found.recentMessages.at(-1)?.id ?? newestSeenId
    checkedAt = askedAt
    history.update(conversationId!, found)
  }

  async function loadOlder(isQuiet = false) {
    if (isLoading.value || !hasOlder.value) return
    isLoading.value = true
    hasFailed.value = false
    const loaded = isHistoryLoaded()
      ? history.loadOlder(isQuiet)
      : identifyConversation().then((id) => enqueue(id, () => checkHistory(isQuiet)))
    await loaded.catch(() => (hasFailed.value = true))
    isLoading.value = false
  }
  const retry = useRetry((isTapped) => hasFailed.value && loadOlder(!isTapped))

  async function refresh() {
    if (isLoading.value || !myId()) return
    const id = await identifyConversation()
    if (hasWaiting(id)) history.update(id)
    await enqueue(id, async () => {
      const hasUnsent =
        hasWaiting(id) || rows.value.some(({ unsent, deliveryIssue }) => unsent !== undefined && deliveryIssue !== 'refused')
      if (isConnectedFor(id) && (hasUnsent || checkedAt < receivingSince())) await checkHistory(true)
    })
  }
  whileVisible((isReturn) => {
    const unmarkVisible = markVisible(side)
    const stop = poll(refresh)
    // Messages may have been exchanged in a chat opened from this one, or on another device.
    checkedAt = -Infinity
    if (isReturn) refresh().catch(() => {})
    return () => {
      stop()
      unmarkVisible()
    }
  })
  onBeforeUnmount(() => (isClosed = true))

  useFrames([1], (message: Readonly<ChatMessage>) => {
    // The same person may write to the user and to one of the user's shops.
    if (getSocketRole() !== side.role || history.isMine(message) || history.isKnown(message)) return
    history.append(message)
    vibrate(400)
  })

  /** Resolves with true once the message is stored. It is then shown, and sent as soon as there is a connection. */
  async function send(contentType: ChatContentType, content: string): Promise<boolean> {
    const id = await identifyConversation().catch(() => null) // The request has already shown the error.
    // Someone else may have signed in during a long upload.
    if (!id || !isMe(id.userId)) return false
    // Without a connection, a text stays in its field, but an uploaded file would be lost. So files are stored anyway.
    const isFile = contentType >= ContentType.picture && contentType <= ContentType.voice
    if (!isFile && (getConnectionState() === 'down' || getSocketRole() !== side.role)) {
      toast(CONNECTION_LOST)
      return false
    }
    queueMessage(id, side.toFrame(contentType, content))
    // The history has to be read first. Otherwise this message could later be confused with an earlier one of the same text.
    if (isHistoryLoaded() || isHistoryRefused(id)) sendWaiting(id)
    history.update(id)
    return true
  }

  /** Sends a refused message again, as a new one. */
  async function sendAgain(row: ChatRow) {
    if (await send(row.contentType, row.content)) remove(row)
  }
  function remove({ unsent }: ChatRow) {
    updateBox(conversationId!, (box) => (box.messages = box.messages.filter(({ key }) => key !== unsent)))
    history.update(conversationId!)
  }

  return { rows, isLoading, hasFailed, hasOlder, newMessagesAfter, arrivals, loadOlder, retry, send, sendAgain, remove }
}

export type Conversation = ReturnType<typeof useConversation>
