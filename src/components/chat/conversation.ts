/**
 * One conversation, whoever the two ends are: its history, what arrives and what is sent. Nothing is lost or doubled
 * when the line breaks.
 */
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import type { ChatContentType, ChatMessage } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { useFrames } from '@/core/messageSocket'
import { pause } from '@/core/timing'
import { useCatchUp } from './catchUp'
import { useChatHistory } from './chatHistory'
import { toRow, toUnsentRow, type ChatRow } from './chatRows'
import type { ChatSide } from './chatSides'
import { sendNew } from './delivery'

export function useConversation(side: ChatSide) {
  const history = useChatHistory(side)
  const { rows, isLoading, hasFailed, hasOlder, openedAfter, arrivals } = history
  const { needPlace, resume, sendLostFirst, checkSent, forget } = useCatchUp(side, history)

  async function loadOlder() {
    const isFirst = !history.hasBegun()
    await history.loadOlder()
    if (isFirst && history.hasBegun() && !hasFailed.value) await resume().catch(() => {}) // The request has shown why.
  }

  function takeMessage(message: Readonly<ChatMessage>) {
    if (history.isMine(message) || history.isKnown(message)) return
    history.append(toRow({ ...message, createTime: formatDate(new Date(), 1) }, false))
    vibrate(400)
    void side.markRead().catch(() => {})
  }
  useFrames([1], takeMessage)

  /** True when the message is on its way. */
  async function send(contentType: ChatContentType, content: string): Promise<boolean> {
    const place = await needPlace().catch(() => null) // The request has shown why.
    if (!place) return false
    // What the server has by now is needed to know the message by.
    while (!history.hasBegun() && isLoading.value) await pause(50)
    await sendLostFirst(place)
    try {
      history.append(toUnsentRow(await sendNew(place, side, contentType, content, history.newestId())))
    } catch (error) {
      toast((error as Error).message)
      return false
    }
    checkSent()
    return true
  }

  /** For a message that the server has not taken. */
  async function sendAgain(row: ChatRow) {
    if (await send(row.contentType, row.content)) remove(row)
  }
  function remove(row: ChatRow) {
    if (row.unsent) forget(row.unsent)
    rows.value = rows.value.filter((other) => other !== row)
  }

  return { rows, isLoading, hasFailed, hasOlder, openedAfter, arrivals, loadOlder, send, sendAgain, remove }
}

export type Conversation = ReturnType<typeof useConversation>
