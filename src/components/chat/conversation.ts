/**
 * One conversation, whoever the two ends are: its history, what arrives and what is sent. It shows what the server's
 * history holds, and what the device keeps until the history has it.
 */
import { onBeforeUnmount, ref } from 'vue'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { whileSeen } from '@/kit/inSight'
import { useRetry } from '@/kit/page'
import type { ChatContentType, ChatMessage } from '@/api/messages'
import { getSocketRole, LINE_DOWN, lineState, useFrames } from '@/core/messageSocket'
import type { Id } from '@/core/reply'
import { isMe, myId, needMyId } from '@/core/session'
import { keepTrying } from '@/core/timing'
import { changeBox, type ChatPlace } from '@/core/unsentMessages'
import { ContentType } from './chatContent'
import { useChatHistory } from './chatHistory'
import type { ChatRow } from './chatRows'
import type { ChatSide } from './chatSides'
import { canSpeak, compare, hasWaiting, heardSince, inTurn, isHistoryRefused, markInSight, sendWaiting } from './delivery'
import { keepMessage } from './keepMessage'

export function useConversation(side: ChatSide) {
  const history = useChatHistory(side)
  const { rows, hasOlder, openedAfter, arrivals } = history
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const hasBegun = () => openedAfter.value !== undefined
  let place: ChatPlace | undefined
  let isGone = false
  /** The newest message that the history has shown, and when it was asked. */
  let newest: Id | undefined
  let lookedAt = -Infinity

  /** Whose conversation it is. What the device keeps of it is shown at once. */
  async function needPlace(): Promise<ChatPlace> {
    if (place) return place
    const userId = String(await needMyId())
    // What was typed still stands in its field when the chat opens again.
    if (isGone) throw new Error('The page has closed')
    if (place) return place
    place = { userId, role: side.role, other: side.other }
    history.update(place)
    return place
  }

  /** Shows what has passed by, and sends what has not arrived. */
  async function look(isQuiet: boolean) {
    const askedAt = performance.now()
    const found = await compare(place!, side, { known: newest, isQuiet })
    if (isGone) return
    if (!hasBegun()) hasFailed.value = false
    newest = found.news.at(-1)?.id ?? newest
    lookedAt = askedAt
    history.update(place!, found)
  }

  async function loadOlder(isQuiet = false) {
    if (isLoading.value || !hasOlder.value) return
    isLoading.value = true
    hasFailed.value = false
    const loaded = hasBegun() ? history.readOlder(isQuiet) : needPlace().then((own) => inTurn(own, () => look(isQuiet)))
    await loaded.catch(() => (hasFailed.value = true))
    isLoading.value = false
  }
  const retry = useRetry((isTapped) => hasFailed.value && loadOlder(!isTapped))

  async function keepUp() {
    if (isLoading.value || !myId()) return
    const own = await needPlace()
    if (hasWaiting(own)) history.update(own)
    await inTurn(own, async () => {
      const isOpen = hasWaiting(own) || rows.value.some(({ unsent, trouble }) => unsent !== undefined && trouble !== 'refused')
      if (canSpeak(own) && (isOpen || lookedAt < heardSince())) await look(true)
    })
  }
  whileSeen((isReturn) => {
    const leave = markInSight(side)
    const stop = keepTrying(keepUp)
    // The talk may have gone on in a chat opened from this one, or on another device.
    lookedAt = -Infinity
    if (isReturn) keepUp().catch(() => {})
    return () => {
      stop()
      leave()
    }
  })
  onBeforeUnmount(() => (isGone = true))

  useFrames([1], (message: Readonly<ChatMessage>) => {
    // The same person may write to the user, and to one of the user's shops.
    if (getSocketRole() !== side.role || history.isMine(message) || history.isKnown(message)) return
    history.append(message)
    vibrate(400)
  })

  /** True when the message is kept: from then on it is shown, and it goes out as soon as the line allows. */
  async function send(contentType: ChatContentType, content: string): Promise<boolean> {
    const own = await needPlace().catch(() => null) // The request has shown why.
    // An upload can end when someone else has signed in.
    if (!own || !isMe(own.userId)) return false
    // A text stays in its field; what has just been uploaded would be gone.
    const isFile = contentType >= ContentType.picture && contentType <= ContentType.voice
    if (!isFile && (lineState() === 'down' || getSocketRole() !== side.role)) {
      toast(LINE_DOWN)
      return false
    }
    keepMessage(own, side.toFrame(contentType, content))
    // What the server has by now is needed to know the message by.
    if (hasBegun() || isHistoryRefused(own)) sendWaiting(own)
    history.update(own)
    return true
  }

  /** For a message that the server has not taken. */
  async function sendAgain(row: ChatRow) {
    if (await send(row.contentType, row.content)) remove(row)
  }
  function remove({ unsent }: ChatRow) {
    changeBox(place!, (box) => (box.messages = box.messages.filter(({ key }) => key !== unsent)))
    history.update(place!)
  }

  return { rows, isLoading, hasFailed, hasOlder, openedAfter, arrivals, loadOlder, retry, send, sendAgain, remove }
}

export type Conversation = ReturnType<typeof useConversation>
