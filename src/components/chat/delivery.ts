/**
 * Delivers own messages to the server. The server does not acknowledge them, so they are compared with its history: messages
 * found there have arrived, missing ones are sent again. This works for open conversations and for closed ones.
 */
import { bus } from '@/kit/bus'
import type { ChatMessage } from '@/api/messages'
import { closeSocket, getSocketRole, getConnectionState, makeClientId, sendFrame } from '@/core/messageSocket'
import { gotNoReply, isSameId, needReply, type Id } from '@/core/reply'
import { isMe } from '@/core/session'
import {
  updateBox,
  conversationKey,
  readBox,
  readBoxes,
  readLastSeenId,
  saveLastSeenId,
  type ConversationId,
  type UnsentBox,
  type UnsentMessage,
} from '@/core/unsentMessages'
import { toText } from './chatContent'
import { chatSide, isFrom, type ChatSide } from './chatSides'
import { toTime } from './chatTexts'

/** How long a sent frame may take to reach the server, even if its connection has broken since. */
const MAX_TRANSIT = 3000
/** A message that is still missing from the history after this time was sent over a dead connection that only seems open. */
const OVERDUE_AFTER = 8000
/** A message that was sent over this many connections in vain is given up. It may even be what breaks them. */
const MAX_TRIES = 3
/** Older messages are only sent if the user asks for it. */
const STALE_AFTER = 24 * 3600_000
export const PAGE_SIZE = 50

/** The current connection. */
let connection = { name: makeClientId(), since: performance.now() }
bus.on('wsLinkSuccess', () => (connection = { name: makeClientId(), since: performance.now() }))

/**
 * Time from which incoming messages are received. Until then, the server had not identified the new connection, so earlier
 * messages are only in the history.
 */
export const receivingSince = () => connection.since + MAX_TRANSIT

export const deliveryIssueOf = ({ isRefused, tries, leftAt, line: sentOver }: UnsentMessage) => {
  if (isRefused) return 'refused'
  return tries > 1 || sentOver !== connection.name || Date.now() > leftAt + OVERDUE_AFTER ? 'waiting' : undefined
}

const isWaiting = ({ isRefused }: UnsentMessage) => !isRefused
export const hasWaiting = (conversation: ConversationId) => readBox(conversation).messages.some(isWaiting)

/**
 * For each conversation, the connection on which the server refused its history. New messages are then sent without waiting for
 * it.
 */
const historyRefusals = new Map<string, string>()
export const isHistoryRefused = (conversation: ConversationId) => historyRefusals.get(conversationKey(conversation)) === connection.name

/** Whether there is a connection for the user and role of this conversation. Someone else may have signed in since. */
export const isConnectedFor = ({ role, userId }: ConversationId) =>
  getConnectionState() === 'up' && getSocketRole() === role && isMe(userId)

/**
 * Sends the waiting messages of a conversation in order. A message sent over an earlier connection may have arrived, so it and
 * all that follow are held back until the history has been checked. `checkedAt` is the time of that check: the messages still in
 * the box were missing from the history then.
 */
export function sendWaiting(conversation: ConversationId, checkedAt = 0) {
  if (!isConnectedFor(conversation)) return
  const now = Date.now()
  const framesToSend: object[] = []
  // Recorded on the device before sending, so that no other page or tab sends the same messages.
  updateBox(conversation, (box) => {
    const messages = box.messages.filter(isWaiting)
    if (!messages.some(({ tries }) => tries)) box.after = readLastSeenId(conversation) ?? box.after
    for (const message of messages) {
      const { frame, tries } = message
      // The phone's clock may have been set back.
      const leftAt = (message.leftAt = Math.min(message.leftAt, now))
      if (message.line === connection.name) {
        if (checkedAt > leftAt + OVERDUE_AFTER) return closeSocket()
      } else if (tries && checkedAt < leftAt + MAX_TRANSIT) {
        if (!isHistoryRefused(conversation)) return
      } else if (tries >= MAX_TRIES || now > leftAt + STALE_AFTER) message.isRefused = true
      else {
        Object.assign(message, { line: connection.name, tries: tries + 1, leftAt: now })
        framesToSend.push(frame)
      }
    }
  })
  // A frame that fails to go out is missing at the next check, and is sent again.
  for (const frame of framesToSend) sendFrame(JSON.stringify(frame)).catch(() => {})
}

/**
 * The newest pages of the history, oldest message first: as many as it takes to reach all messages in `anchorIds`. Without any,
 * it reads at least one page, and back to a day before `leftAt`, because anything sent since may be there.
 */
async function loadRecent(side: ChatSide, anchorIds: (Id | undefined)[], leftAt: number, isQuiet: boolean) {
  const missing = new Set(anchorIds.filter((id) => id !== undefined).map(String))
  const hasAnchors = missing.size > 0
  const recentMessages: ChatMessage[] = []
  for (let pageNum = 1; ; pageNum += 1) {
    const { rows, total } = await needReply(side.listMessages(pageNum, PAGE_SIZE, isQuiet))
    const isKnown = (message: ChatMessage) => recentMessages.some(({ id }) => isSameId(id, message.id))
    // Messages newer than the first page are left to the next check.
    for (const message of rows?.slice(Math.max(rows.findIndex(isKnown), 0)) ?? []) {
      missing.delete(String(message.id))
      if (!isKnown(message)) recentMessages.push(message)
    }
    const hasOlder = !!rows?.length && pageNum * PAGE_SIZE < total
    const isEnough = hasAnchors ? !missing.size : !(toTime(rows?.at(-1)?.createTime ?? '') > leftAt - STALE_AFTER)
    if (isEnough || !hasOlder) return { recentMessages: recentMessages.reverse(), hasOlder }
  }
}

/**
 * Maps server ids to the keys of own messages that have arrived. Shared, because the same conversation can be open on several
 * pages.
 */
const arrived = new Map<string, string>()

/**
 * Whether `stored` may be what the server made of `sent`. Some servers mask words with asterisks, omit some, or reorder a card's
 * fields. A much shorter text, or one with other characters, was written on another device.
 */
function isAlteredCopy(sent: string, stored: string) {
  let rest = sent
  const isInSent = (character: string) => {
    const isKnown = /[*?\s]/.test(character) || rest.includes(character)
    rest = rest.replace(character, '')
    return isKnown
  }
  return (stored.includes('*') || stored.length * 2 >= sent.length) && [...stored].every(isInSent)
}

/** Removes messages that have arrived from the box. */
function removeArrived(conversation: ConversationId, recentMessages: ChatMessage[]) {
  updateBox(conversation, (box) => {
    const removeMatching = ({ id, contentType }: ChatMessage, matches: (message: UnsentMessage) => boolean) => {
      const index = box.messages.findIndex(
        (message) => message.tries && !message.isRefused && message.frame.contentType === Number(contentType) && matches(message),
      )
      if (index >= 0) arrived.set(String(id), box.messages.splice(index, 1)[0]!.key)
      return index >= 0
    }
    const ownMessages = recentMessages
      .slice(recentMessages.findIndex(({ id }) => isSameId(id, box.after)) + 1)
      .filter((message) => !isFrom(conversation.other, message))
    const unmatched = ownMessages.filter(
      (message) => !removeMatching(message, ({ frame }) => frame.content.trim() === toText(message.content).trim()),
    )
    for (const message of unmatched) removeMatching(message, ({ frame }) => isAlteredCopy(frame.content, toText(message.content)))
    // Messages that stay in the box can only appear after these.
    box.after = recentMessages.at(-1)?.id ?? box.after
  })
  if (recentMessages.length) saveLastSeenId(conversation, recentMessages.at(-1)!.id)
}

const queues = new Map<string, Promise<unknown>>()
/**
 * Runs the actions of one conversation one after another. If two compare the same messages with the history, the later one has to
 * see the newer history.
 */
export function enqueue<Result>(conversation: ConversationId, action: () => Promise<Result>): Promise<Result> {
  const key = conversationKey(conversation)
  const result = (queues.get(key) ?? Promise.resolve()).then(action)
  queues.set(
    key,
    result.catch(() => {}),
  )
  return result
}

interface CompareOptions {
  /** The newest message already known. */
  newestKnownId?: Id
  isQuiet: boolean
}

/** Compares a conversation with the server's history, and sends what is missing there. */
export async function compareWithHistory(conversation: ConversationId, side: ChatSide, { newestKnownId, isQuiet }: CompareOptions) {
  const askedAt = Date.now()
  const lookId = makeClientId()
  const { after, messages } = updateBox(conversation, (box) => (box.look = lookId))
  const unconfirmed = messages.filter((message) => message.tries && isWaiting(message))
  const leftAt = Math.min(...unconfirmed.map((message) => message.leftAt))
  const found = await loadRecent(side, [newestKnownId, unconfirmed.length ? after : undefined], leftAt, isQuiet).catch(
    (reason: unknown) => {
      // An error with a status is an answer from a server, too.
      if (!gotNoReply(reason) || 'status' in reason) {
        historyRefusals.set(conversationKey(conversation), connection.name)
        sendWaiting(conversation)
      }
      throw reason
    },
  )
  historyRefusals.delete(conversationKey(conversation))
  if (!isMe(conversation.userId)) throw new Error('Another user has signed in')
  removeArrived(conversation, found.recentMessages)
  const { look = lookId } = readBox(conversation)
  if (look === lookId) sendWaiting(conversation, askedAt)
  return { ...found, arrived }
}
export type HistoryComparison = Awaited<ReturnType<typeof compareWithHistory>>

/** The conversation on screen, which delivers its messages itself. */
let visibleSide: ChatSide | undefined
export function markVisible(side: ChatSide) {
  visibleSide = side
  return () => {
    if (visibleSide === side) visibleSide = undefined
  }
}
const isVisible = ({ role, other }: ConversationId) =>
  role === visibleSide?.role && other.type === visibleSide.other.type && other.id === visibleSide.other.id

/** Delivers the messages of all other conversations. Those of another role wait until the connection has that role. */
export async function deliverUnsent() {
  const isDue = (box: UnsentBox) => isConnectedFor(box) && !isVisible(box) && box.messages.some(isWaiting)
  const deliver = (conversation: ConversationId) =>
    enqueue(
      conversation,
      async () =>
        isDue(readBox(conversation)) &&
        compareWithHistory(conversation, chatSide(conversation.role, conversation.other), { isQuiet: true }),
    )
  const boxes = readBoxes().filter(isDue)
  await Promise.all(boxes.map(({ userId, role, other }) => deliver({ userId, role, other })))
}
