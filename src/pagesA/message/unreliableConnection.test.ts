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

/** Random numbers from 0 to 1, which are always the same for a seed. */
function makeRandom(seed: number) {
  let state = seed * 7919
  return () => (state = (state * 16807) % 2147483647) / 2147483647
}

/** Creates slow connections, whose frames still arrive after the phone has disconnected. */
function createUnreliableSockets(platform: Platform, random: () => number) {
  const sockets = { isWeak: false, latest: undefined as UnreliableSocket | undefined }
  class UnreliableSocket extends EventTarget {
    static readonly OPEN = 1
    readyState = 0
    /** Loses every frame without anybody noticing. */
    losesFrames = false
    private readonly delay = random() * 2500
    private readonly server = platform.connect({
      send: (data) =>
        this.deliverLate(() => this.readyState === UnreliableSocket.OPEN && this.dispatchEvent(new MessageEvent('message', { data }))),
      close: () => this.close(),
    })

    constructor() {
      super()
      sockets.latest = this
      const { isWeak } = sockets
      setTimeout(() => (isWeak ? this.close() : this.open()), isWeak ? 9000 : this.delay)
    }
    private deliverLate(frame: () => unknown) {
      if (!this.losesFrames) setTimeout(frame, this.delay)
    }
    private open() {
      if (this.readyState) return
      this.readyState = UnreliableSocket.OPEN
      this.dispatchEvent(new Event('open'))
    }
    send(text: string) {
      this.deliverLate(() => this.server.onMessage(text))
    }
    close() {
      if (this.readyState === 3) return
      this.readyState = 3
      setTimeout(() => this.server.onClose(), this.delay)
      queueMicrotask(() => this.dispatchEvent(new Event('close')))
    }
  }
  return Object.assign(sockets, { UnreliableSocket })
}

/** Each seed is a different random sequence of steps. SEEDS=300 runs more of them. */
const seeds = Array.from({ length: Number(process.env.SEEDS ?? 20) }, (_, at) => at + 1)

test.each(seeds)('on an unreliable connection, each message arrives once, in order, and stays visible: seed %i', async (seed) => {
  vi.useFakeTimers()
  const random = makeRandom(seed)
  const pick = <Value>(values: readonly Value[]) => values[Math.floor(random() * values.length)]!
  const platform = createPlatform()
  const answer = (text: string) => deliver(platform, { type: 2, id: 1 }, { type: 1, id: demoUser.buyer }, 1, text)
  platform.db(messages).removeAll(() => true)
  // Enough messages for the conversation to grow beyond one page of the history.
  for (let number = 1; number <= 45; number += 1) answer(`早${number}`)

  const sockets = createUnreliableSockets(platform, random)
  let isOffline = false
  let isFailing = false
  let deadConnections = 0
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => !isOffline)
  const screen = await openPage('/pagesA/message/index', {
    platform,
    before({ reply }) {
      vi.stubGlobal('WebSocket', sockets.UnreliableSocket)
      reply('/message/list/*/50', (_, askPlatform) => {
        if (isFailing || isOffline) throw new TypeError('Failed to fetch')
        return askPlatform()
      })
    },
  })
  async function wait(ms: number) {
    for (let remaining = ms; remaining > 0; remaining -= 1000) {
      await vi.advanceTimersByTimeAsync(Math.min(remaining, 1000))
      await screen.settle()
    }
  }

  const field = () => document.querySelector<HTMLTextAreaElement>('.is-top textarea')
  const shown = () => [...document.querySelectorAll('.is-top .chat-row')].map((row) => row.textContent!.trim())
  const stored = () => platform.db(messages).list().map(({ content }) => content) // prettier-ignore
  /** Everything the user has typed. The last text may still be in the field. */
  const typedTexts: string[] = []
  const steps = {
    async open() {
      if (field()) return
      nav.push(CHAT)
      await wait(300)
    },
    async send() {
      await steps.open()
      // The same text may be sent again.
      if (!field()!.value) await screen.type('请输入内容', typedTexts[typedTexts.push(pick(['说嗯', `说${typedTexts.length + 1}`])) - 1]!)
      await screen.tap('发送')
    },
    leave: () => field() && screen.back(),
    answer: () => answer(`答${stored().length}`),
    // After a third loss the user has to send the message again, so only two connections die.
    loseFrames: () => sockets.latest && (deadConnections += 1) <= 2 && (sockets.latest.losesFrames = true),
    disconnect: () => sockets.latest?.close(),
    toggleWeakSignal: () => (sockets.isWeak = !sockets.isWeak),
    toggleHistoryErrors: () => (isFailing = !isFailing),
    toggleNetwork() {
      isOffline = !isOffline
      bus.emit('netWorkStatusChange', !isOffline)
    },
    async sleep() {
      await wait(2500) // Lets frames on their way arrive.
      await sleepAndWake(70_000)
    },
    setClockBack: () => vi.setSystemTime(Date.now() - random() * 600_000),
    // Signing in clears the drafts, so this step is skipped if there are any.
    signInAgain: () => localStorage.getItem(draftKeys.chats) || startSession(getToken()),
  }
  const frequentSteps = ['send', 'send', 'send', 'send', 'send', 'send', 'answer', 'answer', 'loseFrames', 'disconnect', 'sleep'] as const
  const names = [...(Object.keys(steps) as (keyof typeof steps)[]), ...frequentSteps]
  const stepLog: string[] = []

  const count = (texts: string[], text: string) => texts.filter((other) => other === text).length
  function check() {
    if (!field()) return
    const texts = shown()
    // While the history can't be loaded, only messages that the server doesn't have yet need to be visible.
    const unread = texts.includes('早45') ? [] : stored()
    for (const text of new Set(typedTexts)) {
      const sentCount = count(typedTexts, text) - Number(field()!.value === text)
      expect(count(texts, text), `${text} is shown twice: ${stepLog}`).toBeLessThanOrEqual(sentCount)
      expect(count(texts, text), `${text} is not shown: ${stepLog}`).toBeGreaterThanOrEqual(sentCount - count(unread, text))
    }
  }
  for (let step = 0; step < 25; step += 1) {
    const name = pick(names)
    stepLog.push(name)
    await steps[name]()
    await wait(pick([50, 50, 300, 1000, 2500, 6000]))
    check()
  }

  sockets.latest?.close()
  answer('还在吗？')
  sockets.isWeak = isFailing = isOffline = false
  bus.emit('netWorkStatusChange', true)
  await steps.open()
  await wait(10_000)
  if (field()!.value) await steps.send()
  for (let seconds = 0; seconds < 60 && localStorage.getItem('unsentMessages'); seconds += 2) await wait(2000)
  check()
  expect(
    stored().filter((text) => text.startsWith('说')),
    `${stepLog}`,
  ).toEqual(typedTexts)
  expect(shown(), `${stepLog}`).toEqual(stored().slice(-shown().length))
  expect(screen.text()).not.toContain('点击重试')
})
