import { expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { draftKeys } from '@/core/drafts'
import { startSession } from '@/core/session'
import { getToken } from '@/core/tokens'
import { createPlatform, type Platform } from '~platform/index'
import { demoUser } from '~platform/domains/people/records'
import { deliver } from '~platform/domains/messages/chat'
import { messages } from '~platform/domains/messages/records'
import { sleepAndWake } from '~test/device'
import { openPage } from '~test/page'

const CHAT = '/pagesA/message/chatPage?msgType=1&senderType=1&receiver=1&receiverType=2'

/** Always the same numbers below 1 for a seed. */
function makeRandom(seed: number) {
  let state = seed * 7919
  return () => (state = (state * 16807) % 2147483647) / 2147483647
}

/** Connections on which frames take their time, and arrive even when the phone has hung up meanwhile. */
function makeLines(platform: Platform, random: () => number) {
  const lines = { isWeak: false, latest: undefined as Line | undefined }
  class Line extends EventTarget {
    static readonly OPEN = 1
    readyState = 0
    /** What is sent gets lost, and nobody notices. */
    isDead = false
    private readonly delay = random() * 2500
    private readonly end = platform.connect({
      send: (data) => this.pass(() => this.readyState === Line.OPEN && this.dispatchEvent(new MessageEvent('message', { data }))),
      close: () => this.close(),
    })

    constructor() {
      super()
      lines.latest = this
      const { isWeak } = lines
      setTimeout(() => (isWeak ? this.close() : this.open()), isWeak ? 9000 : this.delay)
    }
    private pass(frame: () => unknown) {
      if (!this.isDead) setTimeout(frame, this.delay)
    }
    private open() {
      if (this.readyState) return
      this.readyState = Line.OPEN
      this.dispatchEvent(new Event('open'))
    }
    send(text: string) {
      this.pass(() => this.end.receive(text))
    }
    close() {
      if (this.readyState === 3) return
      this.readyState = 3
      setTimeout(() => this.end.closed(), this.delay)
      queueMicrotask(() => this.dispatchEvent(new Event('close')))
    }
  }
  return Object.assign(lines, { Line })
}

/** COURSES=300 plays more of them. */
const courses = Array.from({ length: Number(process.env.COURSES ?? 20) }, (_, at) => at + 1)

test.each(courses)('whatever the line does, each message arrives once, in order, and stays in sight: course %i', async (seed) => {
  vi.useFakeTimers()
  const random = makeRandom(seed)
  const pick = <Value>(values: readonly Value[]) => values[Math.floor(random() * values.length)]!
  const platform = createPlatform()
  const answer = (text: string) => deliver(platform, { type: 2, id: 1 }, { type: 1, id: demoUser.buyer }, 1, text)
  platform.db(messages).removeAll(() => true)
  // The talk goes on from one page of the history to the next.
  for (let number = 1; number <= 45; number += 1) answer(`早${number}`)

  const lines = makeLines(platform, random)
  let isOffline = false
  let isFailing = false
  let deadLines = 0
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => !isOffline)
  const screen = await openPage('/pagesA/message/index', {
    platform,
    before({ reply }) {
      vi.stubGlobal('WebSocket', lines.Line)
      reply('/message/list/*/50', (_, askPlatform) => {
        if (isFailing || isOffline) throw new TypeError('Failed to fetch')
        return askPlatform()
      })
    },
  })
  async function wait(ms: number) {
    for (let left = ms; left > 0; left -= 1000) {
      await vi.advanceTimersByTimeAsync(Math.min(left, 1000))
      await screen.settle()
    }
  }

  const field = () => document.querySelector<HTMLTextAreaElement>('.is-top textarea')
  const shown = () => [...document.querySelectorAll('.is-top .chat-row')].map((row) => row.textContent!.trim())
  const stored = () => platform.db(messages).list().map(({ content }) => content) // prettier-ignore
  /** What the person wants to say; the last one may still be in the field. */
  const said: string[] = []
  const steps = {
    async open() {
      if (field()) return
      nav.push(CHAT)
      await wait(300)
    },
    async say() {
      await steps.open()
      // The same word can be said again.
      if (!field()!.value) await screen.type('请输入内容', said[said.push(pick(['说嗯', `说${said.length + 1}`])) - 1]!)
      await screen.tap('发送')
    },
    leave: () => field() && screen.back(),
    answer: () => answer(`答${stored().length}`),
    // What a third line has lost is left to the person.
    loseFrames: () => lines.latest && (deadLines += 1) <= 2 && (lines.latest.isDead = true),
    dropLine: () => lines.latest?.close(),
    weaken: () => (lines.isWeak = !lines.isWeak),
    failHistory: () => (isFailing = !isFailing),
    changeNetwork() {
      isOffline = !isOffline
      bus.emit('netWorkStatusChange', !isOffline)
    },
    async sleep() {
      await wait(2500) // What is under way arrives meanwhile.
      await sleepAndWake(70_000)
    },
    setClockBack: () => vi.setSystemTime(Date.now() - random() * 600_000),
    // What is in a field goes with the login.
    signInAgain: () => localStorage.getItem(draftKeys.chats) || startSession(getToken()),
  }
  const likely = ['say', 'say', 'say', 'say', 'say', 'say', 'answer', 'answer', 'loseFrames', 'dropLine', 'sleep'] as const
  const names = [...(Object.keys(steps) as (keyof typeof steps)[]), ...likely]
  const course: string[] = []

  const count = (texts: string[], text: string) => texts.filter((other) => other === text).length
  function check() {
    if (!field()) return
    const texts = shown()
    // While the history cannot be read, only what the server does not have yet must be there.
    const unread = texts.includes('早45') ? [] : stored()
    for (const text of new Set(said)) {
      const taken = count(said, text) - Number(field()!.value === text)
      expect(count(texts, text), `${text} is doubled: ${course}`).toBeLessThanOrEqual(taken)
      expect(count(texts, text), `${text} is out of sight: ${course}`).toBeGreaterThanOrEqual(taken - count(unread, text))
    }
  }
  for (let step = 0; step < 25; step += 1) {
    const name = pick(names)
    course.push(name)
    await steps[name]()
    await wait(pick([50, 50, 300, 1000, 2500, 6000]))
    check()
  }

  lines.latest?.close()
  answer('还在吗？')
  lines.isWeak = isFailing = isOffline = false
  bus.emit('netWorkStatusChange', true)
  await steps.open()
  await wait(10_000)
  if (field()!.value) await steps.say()
  for (let seconds = 0; seconds < 60 && localStorage.getItem('unsentMessages'); seconds += 2) await wait(2000)
  check()
  expect(
    stored().filter((text) => text.startsWith('说')),
    `${course}`,
  ).toEqual(said)
  expect(shown(), `${course}`).toEqual(stored().slice(-shown().length))
  expect(screen.text()).not.toContain('点击重试')
})
