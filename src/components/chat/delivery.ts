/**
 * Own messages until the server has them. It acknowledges none, so its history is asked: what is missing there after
 * the line has broken goes out again. This works for open conversations and for those that were left.
 */
import { bus } from '@/kit/bus'
import type { ChatContentType, ChatMessage } from '@/api/messages'
import { formatDate } from '@/core/dates'
import { latestOnly } from '@/core/latest'
import { closeSocket, getSocketRole, makeClientId, sendFrame, untilSignedIn } from '@/core/messageSocket'
import { isSameId, type Id } from '@/core/reply'
import { needMyId } from '@/core/session'
import { pause } from '@/core/timing'
import { getToken } from '@/core/tokens'
import { changeBox, placeKey, readBox, readBoxes, type ChatPlace, type UnsentBox, type UnsentMessage } from '@/core/unsentMessages'
import { chatSide, isFrom, type ChatSide } from './chatSides'

/** So long after a reconnect the server surely knows who is there. What it got before that, only the history has. */
export const SIGN_IN = 400
/** What the server has not stored by then went into a line that is dead, though it still seems to stand. */
const OVERDUE = 8000
/** What has left by so many lines in vain, the server does not take. It may even be what breaks them. */
const MOST_TRIES = 3
/** Nobody wants an old question to go out by itself. */
const STALE_AFTER = 24 * 3600_000
const PAGE_SIZE = 50

/** Names the present connection. */
let line = makeClientId()
bus.on('wsLinkSuccess', () => (line = makeClientId()))
export const currentLine = () => line

/** The conversations on the screen look after their messages themselves. */
const shown = new Map<string, number>()
export function markShown(place: ChatPlace, isShown: boolean) {
  const key = placeKey(place)
  shown.set(key, Math.max(0, (shown.get(key) ?? 0) + (isShown ? 1 : -1)))
}

let last: Promise<unknown> = Promise.resolve()
/** One after another: two that compare the same messages with the history would both send what is missing. */
export function inTurn<Result>(action: () => Promise<Result>): Promise<Result> {
  const own = last.then(action, action)
  last = own.catch(() => {})
  return own
}

/** The messages that the server holds since the last one of which the app is sure, oldest first. */
export async function readNews(side: ChatSide, isSettled: (message: ChatMessage) => boolean): Promise<ChatMessage[]> {
  const news: ChatMessage[] = []
  for (let pageNum = 1; ; pageNum += 1) {
    const { rows = [], total } = await side.listMessages(pageNum, PAGE_SIZE)
    for (const message of rows) {
      if (isSettled(message)) return news.reverse()
      if (!news.some(({ id }) => isSameId(id, message.id))) news.push(message)
    }
    if (!rows.length || pageNum * PAGE_SIZE >= total) return news.reverse()
  }
}

/**
 * Takes out of the box what is among the news after the message `after`. The result names it by the server's ids.
 * Whatever stays in the box can only come after these news.
 */
export function settle(place: ChatPlace, news: ChatMessage[], after: Id | undefined): Map<string, string> {
  const arrived = new Map<string, string>()
  changeBox(place, (box) => {
    for (const message of news.slice(news.findIndex(({ id }) => isSameId(id, after)) + 1)) {
      if (isFrom(place.other, message)) continue
      const { contentType, content } = message
      const index = box.messages.findIndex(
        ({ frame }) => frame.contentType === Number(contentType) && frame.content.trim() === content.trim(),
      )
      if (index >= 0) arrived.set(String(message.id), box.messages.splice(index, 1)[0]!.key)
    }
    box.after = news.at(-1)?.id ?? after
  })
  return arrived
}

const changeMessage = (place: ChatPlace, key: string, change: Partial<UnsentMessage>) =>
  changeBox(place, ({ messages }) => Object.assign(messages.find((message) => message.key === key) ?? {}, change))

/** Puts a message on the line. It is on the device before, so that nothing can come between. */
async function putOnLine(place: ChatPlace, { key, tries, line: before }: UnsentMessage, frame: object) {
  if (getSocketRole() !== place.role) throw new Error('连接已断开，请稍后重试')
  changeMessage(place, key, { line, tries: tries + 1, leftAt: Date.now() })
  try {
    await sendFrame(JSON.stringify(frame))
  } catch (error) {
    changeMessage(place, key, { line: before, tries })
    throw error
  }
}

/** Rejects while the line is down; then nothing is kept. `after` is the newest message of the server on the screen. */
export async function sendNew(place: ChatPlace, side: ChatSide, contentType: ChatContentType, content: string, after?: Id) {
  await untilSignedIn()
  const frame = side.toFrame(contentType, content)
  const message: UnsentMessage = { key: makeClientId(), frame, createTime: formatDate(new Date(), 1), line, leftAt: Date.now(), tries: 0 }
  changeBox(place, (box) => {
    if (!box.messages.length) box.after = after
    box.messages.push(message)
  })
  try {
    await putOnLine(place, message, frame)
  } catch (error) {
    drop(place, message.key)
    throw error
  }
  return message
}

export const drop = (place: ChatPlace, key: string) =>
  changeBox(place, (box) => (box.messages = box.messages.filter((message) => message.key !== key)))

/** Left by a line that broke, and the server may not have it. */
export const isLost = (message: UnsentMessage) => !message.isRefused && message.line !== line

const isOverdue = ({ leftAt }: UnsentMessage) => Date.now() - leftAt > OVERDUE

export const troubleOf = (message: UnsentMessage) => {
  if (message.isRefused) return 'refused'
  return isLost(message) || isOverdue(message) ? 'waiting' : undefined
}

/** Sends again what the history has just shown to be missing, once the line that lost it has been replaced. */
export async function sendLost(place: ChatPlace) {
  for (const message of readBox(place).messages) {
    const { key, frame, tries, leftAt } = message
    if (message.isRefused || !(isLost(message) || isOverdue(message))) continue
    if (tries >= MOST_TRIES || Date.now() - leftAt > STALE_AFTER) changeMessage(place, key, { isRefused: true })
    else if (isLost(message)) await putOnLine(place, message, frame)
    else return closeSocket()
  }
}

async function deliverBox({ after, ...place }: UnsentBox) {
  const isShown = () => !!shown.get(placeKey(place))
  if (isShown()) return
  const own = line
  const news = await readNews(chatSide(place.role, place.other), ({ id }) => isSameId(id, after))
  if (isShown() || own !== line) return
  settle(place, news, after)
  await sendLost(place)
}

const beginRound = latestOnly()

/** Looks after conversations that are no longer open. Those of other sides wait for a line of their own. */
export async function deliverUnsent(wait = SIGN_IN) {
  const isLatest = beginRound()
  const isDue = (box: UnsentBox) =>
    box.role === getSocketRole() && !shown.get(placeKey(box)) && box.messages.some(({ isRefused }) => !isRefused)
  for (let next = wait; ; next = OVERDUE + 500) {
    await pause(next)
    if (!isLatest() || !getToken()) return
    const userId = String(await needMyId())
    const due = readBoxes().filter((box) => box.userId === userId && isDue(box))
    if (!due.length) return
    // Each as it is when its turn comes. What fails stays for the next connection.
    for (const { role, other } of due) await inTurn(() => deliverBox(readBox({ userId, role, other })))
  }
}
