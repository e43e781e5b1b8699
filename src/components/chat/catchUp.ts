/**
 * Keeps the end of an open conversation in step with the server. After each reconnect, and after what was sent, it asks
 * what the server holds, adds what was missed and sends again what never arrived.
 */
import { onBeforeUnmount, triggerRef } from 'vue'
import { useBus } from '@/kit/bus'
import { untilSignedIn } from '@/core/messageSocket'
import { isSameId } from '@/core/reply'
import { needMyId } from '@/core/session'
import { pause } from '@/core/timing'
import { readBox, type ChatPlace } from '@/core/unsentMessages'
import type { ChatHistory } from './chatHistory'
import { arrangeEnd, labelTimes } from './chatRows'
import type { ChatSide } from './chatSides'
import { currentLine, deliverUnsent, drop, inTurn, isLost, markShown, readNews, sendLost, settle, SIGN_IN, troubleOf } from './delivery'

/** When the history is first asked for what has just been sent, and the longest pause between two questions. */
const FIRST_CHECK = 2000
const LONGEST_WAIT = 15_000

/** Looks again and again, with longer and longer pauses, for as long as `look` finds something open. */
function useChecks(look: () => Promise<boolean>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let due = Infinity
  let nextWait = FIRST_CHECK
  let isGone = false
  onBeforeUnmount(() => {
    isGone = true
    clearTimeout(timer)
  })

  /** Of several wishes the earliest counts. */
  function checkIn(ms: number) {
    const time = performance.now() + ms
    if (isGone || time >= due) return
    due = time
    clearTimeout(timer)
    timer = setTimeout(check, ms)
  }
  async function check() {
    due = Infinity
    if (!(await look())) return
    checkIn(nextWait)
    nextWait = Math.min(nextWait * 2, LONGEST_WAIT)
  }

  return {
    checkIn,
    /** The same for something new: the pauses begin anew. */
    checkAnewIn(ms: number) {
      nextWait = FIRST_CHECK
      checkIn(ms)
    },
  }
}

export function useCatchUp(side: ChatSide, history: ChatHistory) {
  const { rows, isLoading, arrivals, doubtful, isMine, newestId } = history
  let place: ChatPlace | undefined
  let isGone = false

  /** Whose unsent messages these are. */
  async function needPlace(): Promise<ChatPlace> {
    if (place) return place
    const userId = String(await needMyId())
    place ??= { userId, role: side.role, other: side.other }
    if (!isGone) markShown(place, true)
    return place
  }
  onBeforeUnmount(() => {
    isGone = true
    if (!place) return
    markShown(place, false)
    if (readBox(place).messages.length) void deliverUnsent().catch(() => {})
  })

  /** Says below each own message what has become of it. */
  function showTroubles(own: ChatPlace) {
    const { messages } = readBox(own)
    for (const row of rows.value) {
      const message = row.unsent === undefined ? undefined : messages.find(({ key }) => key === row.unsent)
      row.trouble = message && troubleOf(message)
    }
    triggerRef(rows)
  }

  /** Compares the end of the conversation with the server's history, and sends what is missing there. */
  async function catchUp() {
    const own = await needPlace()
    const line = currentLine()
    const before = rows.value
    const box = readBox(own)
    const after = box.messages.length ? box.after : newestId()
    const afterIndex = before.findIndex(({ id }) => isSameId(id, after))
    const sureEnd = doubtful.value ? before.indexOf(doubtful.value.after!) + 1 : before.length
    const settledRows = before.slice(0, Math.min(afterIndex + 1, sureEnd)).filter(({ id }) => id !== undefined)
    const settled = new Set(settledRows.map(({ id }) => String(id)))
    // It can be older than what is shown.
    if (afterIndex < 0 && after !== undefined) settled.add(String(after))
    const news = await readNews(side, ({ id }) => settled.has(String(id)))
    if (isGone || line !== currentLine()) return
    doubtful.value = null

    const arrived = settle(own, news, after)
    const sure = rows.value.slice(0, rows.value.lastIndexOf(settledRows.at(-1)!) + 1)
    const { end, missed, restored } = arrangeEnd(rows.value.slice(sure.length), { news, isMine, arrived, unsent: readBox(own).messages })
    rows.value = [...sure, ...labelTimes(end, sure.at(-1))]
    if (missed || restored) arrivals.value += 1
    if (missed) void side.markRead().catch(() => {})
    await sendLost(own).finally(() => showTroubles(own))
  }

  /** Whether something is still in doubt. The line can be up again before the server answers. */
  async function lookOnce(): Promise<boolean> {
    if (isLoading.value) {
      checkIn(100)
      return false
    }
    // Before the first page there is nothing to compare.
    if (history.hasBegun()) await inTurn(catchUp).catch(() => {})
    return !!doubtful.value || !!(place && readBox(place).messages.some(({ isRefused }) => !isRefused))
  }
  const { checkIn, checkAnewIn } = useChecks(lookOnce)

  let signedIn: Promise<void> = Promise.resolve()
  useBus('wsLinkSuccess', () => {
    doubtful.value ??= { after: rows.value.at(-1) }
    if (place) showTroubles(place)
    signedIn = pause(SIGN_IN)
    checkAnewIn(SIGN_IN)
  })

  return {
    needPlace,
    /** Takes up what was left unsent when the conversation was open before. */
    async resume() {
      if (readBox(await needPlace()).messages.length) checkIn(0)
    },
    /** Before anything new, those that got lost go out. */
    async sendLostFirst(own: ChatPlace) {
      // Only then it shows which did.
      await untilSignedIn()
      if (!readBox(own).messages.some(isLost)) return
      await signedIn
      await inTurn(catchUp).catch(() => {})
    },
    /** Asks before long whether what has just been sent has arrived. */
    checkSent: () => checkAnewIn(FIRST_CHECK),
    /** Keeps an own message, named by its key, from going out again. */
    forget: (key: string) => place && drop(place, key),
  }
}
