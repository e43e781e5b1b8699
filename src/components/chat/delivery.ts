/**
 * Brings own messages to the server. It acknowledges none, so its history is asked: what stands there has arrived, what
 * is missing goes out again. This works for open conversations and for those that were left.
 */
import { bus } from '@/kit/bus'
import type { ChatMessage } from '@/api/messages'
import { closeSocket, getSocketRole, lineState, makeClientId, sendFrame } from '@/core/messageSocket'
import { isLost, isSameId, needReply, type Id } from '@/core/reply'
import { isMe } from '@/core/session'
import {
  changeBox,
  placeKey,
  readBox,
  readBoxes,
  readEnd,
  saveEnd,
  type ChatPlace,
  type UnsentBox,
  type UnsentMessage,
} from '@/core/unsentMessages'
import { toText } from './chatContent'
import { chatSide, isFrom, type ChatSide } from './chatSides'
import { toTime } from './chatTexts'

/** So long a frame may be under way, even when its line has broken meanwhile. */
const UNDER_WAY = 3000
/** What the server has not stored by then went into a line that is dead, though it still seems to stand. */
const OVERDUE = 8000
/** What has left by so many lines in vain, the server does not take. It may even be what breaks them. */
const MOST_TRIES = 3
/** Nobody wants an old question to go out by itself. */
const STALE_AFTER = 24 * 3600_000
export const PAGE_SIZE = 50

/** The present connection. */
let line = { name: makeClientId(), since: performance.now() }
bus.on('wsLinkSuccess', () => (line = { name: makeClientId(), since: performance.now() }))

/** What came before the server knew who is there has passed by: only the history has it. */
export const heardSince = () => line.since + UNDER_WAY

export const troubleOf = ({ isRefused, tries, leftAt, line: by }: UnsentMessage) => {
  if (isRefused) return 'refused'
  return tries > 1 || by !== line.name || Date.now() > leftAt + OVERDUE ? 'waiting' : undefined
}

const isWaiting = ({ isRefused }: UnsentMessage) => !isRefused
export const hasWaiting = (place: ChatPlace) => readBox(place).messages.some(isWaiting)

/** The connections by which the server has answered without a history: what is new does not wait for it. */
const refusals = new Map<string, string>()
export const isHistoryRefused = (place: ChatPlace) => refusals.get(placeKey(place)) === line.name

/** Nobody speaks for who was there before. */
export const canSpeak = ({ role, userId }: ChatPlace) => lineState() === 'up' && getSocketRole() === role && isMe(userId)

/**
 * Puts on the line what waits for it, in its order. What has left before may have arrived: it and all that follows stay,
 * until the history has been asked. `missingAt` is when that was, after which the box holds only what it lacked.
 */
export function sendWaiting(place: ChatPlace, missingAt = 0) {
  if (!canSpeak(place)) return
  const now = Date.now()
  const leaving: object[] = []
  // First on the device, so that nothing can come between.
  changeBox(place, (box) => {
    const messages = box.messages.filter(isWaiting)
    if (!messages.some(({ tries }) => tries)) box.after = readEnd(place) ?? box.after
    for (const message of messages) {
      const { frame, tries } = message
      // The phone's clock may have been set back.
      const leftAt = (message.leftAt = Math.min(message.leftAt, now))
      if (message.line === line.name) {
        if (missingAt > leftAt + OVERDUE) return closeSocket()
      } else if (tries && missingAt < leftAt + UNDER_WAY) {
        if (!isHistoryRefused(place)) return
      } else if (tries >= MOST_TRIES || now > leftAt + STALE_AFTER) message.isRefused = true
      else {
        Object.assign(message, { line: line.name, tries: tries + 1, leftAt: now })
        leaving.push(frame)
      }
    }
  })
  // What does not go out is missing at the next look.
  for (const frame of leaving) sendFrame(JSON.stringify(frame)).catch(() => {})
}

/**
 * The newest pages of the history, oldest message first: as many as it takes to reach all of `marks`. Without a mark it
 * is one page, or those since a day before `leftAt`: all that has left since then may stand there.
 */
async function readNews(side: ChatSide, marks: (Id | undefined)[], leftAt: number, isQuiet: boolean) {
  const missing = new Set(marks.filter((id) => id !== undefined).map(String))
  const hasMarks = missing.size > 0
  const news: ChatMessage[] = []
  for (let pageNum = 1; ; pageNum += 1) {
    const { rows, total } = await needReply(side.listMessages(pageNum, PAGE_SIZE, isQuiet))
    const isKnown = (message: ChatMessage) => news.some(({ id }) => isSameId(id, message.id))
    // What has been said since the first page stands above it, and comes with the next look.
    for (const message of rows?.slice(Math.max(rows.findIndex(isKnown), 0)) ?? []) {
      missing.delete(String(message.id))
      if (!isKnown(message)) news.push(message)
    }
    const hasOlder = !!rows?.length && pageNum * PAGE_SIZE < total
    const isEnough = hasMarks ? !missing.size : !(toTime(rows?.at(-1)?.createTime ?? '') > leftAt - STALE_AFTER)
    if (isEnough || !hasOlder) return { news: news.reverse(), hasOlder }
  }
}

/** The keys of what has arrived, by the server's ids. The same conversation can be open on several pages. */
const arrived = new Map<string, string>()

/**
 * Some servers put stars in place of words, leave some out, or write a card's fields in another order. What is much shorter,
 * or has signs of its own, was said on another device.
 */
function isChanged(said: string, stored: string) {
  let rest = said
  const isFromThere = (sign: string) => {
    const isKnown = /[*?\s]/.test(sign) || rest.includes(sign)
    rest = rest.replace(sign, '')
    return isKnown
  }
  return (stored.includes('*') || stored.length * 2 >= said.length) && [...stored].every(isFromThere)
}

/** Takes what has arrived out of the box. */
function settle(place: ChatPlace, news: ChatMessage[]) {
  changeBox(place, (box) => {
    const take = ({ id, contentType }: ChatMessage, isIt: (message: UnsentMessage) => boolean) => {
      const index = box.messages.findIndex(
        (message) => message.tries && !message.isRefused && message.frame.contentType === Number(contentType) && isIt(message),
      )
      if (index >= 0) arrived.set(String(id), box.messages.splice(index, 1)[0]!.key)
      return index >= 0
    }
    const own = news.slice(news.findIndex(({ id }) => isSameId(id, box.after)) + 1).filter((message) => !isFrom(place.other, message))
    const strange = own.filter((message) => !take(message, ({ frame }) => frame.content.trim() === toText(message.content).trim()))
    for (const message of strange) take(message, ({ frame }) => isChanged(frame.content, toText(message.content)))
    // Whatever stays in the box can only come after these.
    box.after = news.at(-1)?.id ?? box.after
  })
  if (news.length) saveEnd(place, news.at(-1)!.id)
}

const turns = new Map<string, Promise<unknown>>()
/** One after another: of two that compare the same messages with the history, the later one must know more. */
export function inTurn<Result>(place: ChatPlace, action: () => Promise<Result>): Promise<Result> {
  const key = placeKey(place)
  const own = (turns.get(key) ?? Promise.resolve()).then(action)
  turns.set(
    key,
    own.catch(() => {}),
  )
  return own
}

interface Question {
  /** The newest message that is known already. */
  known?: Id
  isQuiet: boolean
}

/** Compares a conversation with the server's history, and sends what is missing there. */
export async function compare(place: ChatPlace, side: ChatSide, { known, isQuiet }: Question) {
  const askedAt = Date.now()
  const own = makeClientId()
  const { after, messages } = changeBox(place, (box) => (box.look = own))
  const inDoubt = messages.filter((message) => message.tries && isWaiting(message))
  const leftAt = Math.min(...inDoubt.map((message) => message.leftAt))
  const found = await readNews(side, [known, inDoubt.length ? after : undefined], leftAt, isQuiet).catch((reason: unknown) => {
    // An error with a status comes from a server, too.
    if (!isLost(reason) || 'status' in reason) {
      refusals.set(placeKey(place), line.name)
      sendWaiting(place)
    }
    throw reason
  })
  refusals.delete(placeKey(place))
  if (!isMe(place.userId)) throw new Error('Someone else has signed in')
  settle(place, found.news)
  const { look = own } = readBox(place)
  if (look === own) sendWaiting(place, askedAt)
  return { ...found, arrived }
}
export type Comparison = Awaited<ReturnType<typeof compare>>

/** The conversation in sight looks after its messages itself. */
let inSight: ChatSide | undefined
export function markInSight(side: ChatSide) {
  inSight = side
  return () => {
    if (inSight === side) inSight = undefined
  }
}
const isInSight = ({ role, other }: ChatPlace) =>
  role === inSight?.role && other.type === inSight.other.type && other.id === inSight.other.id

/** Looks after all others. Those of other sides wait for a line of their own. */
export async function deliverUnsent() {
  const isDue = (box: UnsentBox) => canSpeak(box) && !isInSight(box) && box.messages.some(isWaiting)
  const deliver = (place: ChatPlace) =>
    inTurn(place, async () => isDue(readBox(place)) && compare(place, chatSide(place.role, place.other), { isQuiet: true }))
  const places = readBoxes().filter(isDue)
  await Promise.all(places.map(({ userId, role, other }) => deliver({ userId, role, other })))
}
