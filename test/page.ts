/**
 * Opens a page of the real app, with the local platform behind it, and plays the person before it.
 *
 *   const screen = await openPage('/pages/commodity/index?ids=5')
 *   await screen.tap('立即购买')
 *   await screen.see('确认订单')
 */
import { afterEach, vi } from 'vitest'
import { nextTick, type App } from 'vue'
import { saveLifeServicesStaffToken } from '@/core/tokens'
import { createOrvane } from '@/app/createOrvane'
import { loadPage } from '@/app/pageFiles'
import { findRoute } from '@/app/routes'
import { endThrottleWindow } from '@/core/timing'
import { clearFeedback, notices } from '@/kit/feedback'
import { nav, resetGuards, stopPages } from '@/kit/nav'
import { createPlatform, type Platform } from '~platform/index'
import { signInTokens, type Account } from './accounts'
import { createNetwork } from './network'
import { findField, findMeant, isVisible, visibleText } from './visibleText'

const realSetImmediate = setImmediate
const realNow = performance.now.bind(performance)
// Pages that close go at once: sliding away, they would still count as shown.
Object.defineProperty(Element.prototype, 'animate', { value: undefined, configurable: true })
// As on the pages that the local platform serves.
document.documentElement.dataset.platform = 'local'

// Vue would keep each component ever mounted for the devtools.
Object.assign(window, { __VUE_DEVTOOLS_GLOBAL_HOOK__: { emit() {} } })

const turn = () => new Promise<void>((resolve) => realSetImmediate(resolve))

/** Vue drops a tap that comes in the same millisecond as its button. A clock that the test has stopped goes on as far. */
async function rest() {
  if (vi.isFakeTimers()) await vi.advanceTimersByTimeAsync(2)
  for (const end = realNow() + 2; realNow() < end;) await turn()
}

/** Timers that the app has set; they end with the test. */
const timers = new Set<ReturnType<typeof setTimeout>>()
for (const name of ['setTimeout', 'setInterval'] as const) {
  const set = globalThis[name] as (...args: unknown[]) => ReturnType<typeof setTimeout>
  globalThis[name] = ((...args: unknown[]) => {
    const timer = set(...args)
    timers.add(timer)
    return timer
  }) as never
}

/** Faults that no one has caught. They fail the test. */
const faults: unknown[] = []
const noteFault = (fault: unknown) => void faults.push(fault)
const noteWindowError = (event: ErrorEvent) => noteFault(event.error ?? event.message)
process.on('unhandledRejection', noteFault)
process.on('uncaughtException', noteFault)

let close: (() => void) | null = null

/** Puts the tokens on the device that a login leaves there. */
async function signIn(platform: Platform, account: Account) {
  const send = (path: string, init: RequestInit) => platform.fetch(new Request(location.origin + path, init))
  const tokens = await signInTokens(send, account)
  Object.assign(localStorage, tokens)
  // The seller employs the staff, and sees their pages too.
  const seller = tokens.lifeServicesSellerToken && platform.tokens.find(JSON.parse(tokens.lifeServicesSellerToken))
  if (seller) saveLifeServicesStaffToken(platform.tokens.issue('lifeStaff', seller.userId, seller.shopId))
}

export interface OpenOptions {
  /** Who is signed in; null for no one. */
  as?: Account | null
  /** A platform with records of the test's own. */
  platform?: Platform
  /** Sets replies up before the page asks for them. */
  before?: (network: Pick<Screen, 'platform'> & Pick<ReturnType<typeof createNetwork>, 'reply' | 'hold' | 'fail' | 'cut'>) => void
}

export type Screen = Awaited<ReturnType<typeof openPage>>

/** Opens a page in a new app and waits until it stands. A second call in a test stands for another device. */
export async function openPage(url: string, { as = 'buyer', platform = createPlatform(), before }: OpenOptions = {}) {
  close?.()
  const network = createNetwork(platform)
  vi.stubGlobal('fetch', network.fetch)
  vi.stubGlobal('WebSocket', network.Socket)
  // Uploads fall back to fetch.
  vi.stubGlobal('XMLHttpRequest', undefined)
  window.addEventListener('error', noteWindowError)
  before?.({ platform, ...network })
  if (as) await signIn(platform, as)

  const toasts: string[] = []
  const noteToasts = (records: MutationRecord[]) => {
    for (const { addedNodes } of records)
      for (const node of addedNodes) if ((node as Element).classList?.contains('kit-toast')) toasts.push(node.textContent ?? '')
  }
  const toastWatch = new MutationObserver(noteToasts)
  toastWatch.observe(notices, { childList: true })

  history.replaceState(null, '', url)
  const app: App = createOrvane()
  app.config.errorHandler = noteFault
  app.mount(document.body.appendChild(document.createElement('div')))
  close = () => {
    close = null
    app.unmount()
    stopPages()
    resetGuards()
    clearFeedback()
    endThrottleWindow()
    toastWatch.disconnect()
    window.removeEventListener('error', noteWindowError)
    document.body.replaceChildren(notices)
    localStorage.clear()
    sessionStorage.clear()
    platform.close()
  }

  const topLayer = () => document.querySelector('.page-layer.is-top')
  const isSettled = () => network.isQuiet() && !!topLayer() && !topLayer()!.querySelector('.page-loading')

  /** Waits until the page has loaded and every reply is shown. */
  async function settle() {
    const end = realNow() + 40_000
    for (let quietTurns = 0; quietTurns < 3 && realNow() < end;) {
      await turn()
      await nextTick()
      quietTurns = isSettled() ? quietTurns + 1 : 0
    }
    await rest()
  }

  async function waitFor(isDone: () => boolean, complaint: () => string, ms: number) {
    if (isDone()) return
    const end = realNow() + ms
    while (!isDone()) {
      if (realNow() > end) throw new Error(`${complaint()}\nThe screen shows:\n${visibleText() || '(nothing)'}`)
      await rest()
    }
    await rest()
  }
  const shows = (text: string | RegExp) => {
    const shown = visibleText()
    return typeof text === 'string' ? shown.includes(text.trim()) : text.test(shown)
  }

  async function need<T>(find: () => T | undefined, name: string): Promise<T> {
    await waitFor(
      () => find() !== undefined,
      () => `"${name}" is not on the screen.`,
      10_000,
    )
    return find()!
  }

  const screen = {
    platform,
    /** Every request so far. */
    sent: network.sent,
    /** Replaces the replies of an address, such as "/order/buy", "/product/*" or "DELETE /address/5". */
    reply: network.reply,
    /** Holds the next reply of an address back; the result lets it arrive. */
    hold(...held: Parameters<typeof network.hold>) {
      const release = network.hold(...held)
      return async () => {
        release()
        await settle()
      }
    },
    /** Requests to this address find no server. */
    fail: network.fail,
    loseReply: network.loseReply,
    cut: network.cut,
    /** The text of the top page and of what lies over it. */
    text: () => visibleText(),
    toasts: () => {
      noteToasts(toastWatch.takeRecords())
      return [...toasts]
    },
    /** Path and query of the top page. */
    route: () => {
      const { path = '', query = {} } = nav.current() ?? {}
      return { path, query }
    },
    /** The first visible element. */
    query: <E extends HTMLElement = HTMLElement>(selector: string): E | null => screen.queryAll<E>(selector)[0] ?? null,
    queryAll: <E extends HTMLElement = HTMLElement>(selector: string): E[] =>
      [...document.body.querySelectorAll<E>(selector)].filter(isVisible),
    /** The button with exactly this text. */
    button: (text: string) => screen.queryAll('button').find(({ textContent }) => textContent!.trim() === text),
    /** Waits for a text. */
    see: (text: string | RegExp, { ms = 20_000 } = {}) =>
      waitFor(
        () => shows(text),
        () => `Waited in vain for ${text}.`,
        ms,
      ),
    /** Waits until a text has gone. */
    gone: (text: string | RegExp, { ms = 20_000 } = {}) =>
      waitFor(
        () => !shows(text),
        () => `${text} is still there.`,
        ms,
      ),
    settle,
    /** Lets so much time pass at once. The test stops the clock before it opens the page: `vi.useFakeTimers()`. */
    async wait(ms: number) {
      await settle()
      await vi.advanceTimersByTimeAsync(ms)
      await settle()
    },
    /** Taps what shows this text, or is named so for a screen reader. Of several rows, the one with the text `near`. */
    async tap(target: string | Element, { near }: { near?: string } = {}) {
      const element = typeof target === 'string' ? await need(() => findMeant(target, near), target) : target
      if (element.closest(':disabled, [aria-disabled=true]')) throw new Error(`"${target}" is disabled.`)
      const touch = { clientX: 0, clientY: 0, pageX: 0, pageY: 0, identifier: 0, target: element }
      for (const [type, touches] of [
        ['touchstart', [touch]],
        ['touchend', []],
      ] as const)
        element.dispatchEvent(
          Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches, changedTouches: [touch], targetTouches: touches }),
        )
      // happy-dom submits a form only when the button itself is clicked, not what stands in it.
      const clicked = element.closest('button[type=submit]') ?? element
      if (clicked instanceof HTMLElement) clicked.click()
      else element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
      await settle()
    },
    /** Fills the field with this placeholder or label; `enter` also presses the key. Of several such fields, the one `at` this place. */
    async type(label: string, text: string, { enter = false, at }: { enter?: boolean; at?: number } = {}) {
      const field = await need(
        () => (at === undefined ? findField(label) : screen.queryAll<HTMLInputElement>(`[aria-label="${label}"]`)[at]),
        label,
      )
      if (field.disabled || field.readOnly) throw new Error(`The field "${label}" takes no text.`)
      field.dispatchEvent(new Event('focus'))
      if (field.isContentEditable) field.textContent = text
      else field.value = text
      field.dispatchEvent(new Event('input', { bubbles: true }))
      field.dispatchEvent(new Event('change', { bubbles: true }))
      if (enter) {
        for (const type of ['keydown', 'keypress', 'keyup'])
          field.dispatchEvent(
            Object.assign(new KeyboardEvent(type, { key: 'Enter', code: 'Enter', bubbles: true, cancelable: true }), { keyCode: 13 }),
          )
        field.form?.dispatchEvent(new Event('submit', { bubbles: true, cancelable: true }))
      }
      field.dispatchEvent(new Event('blur'))
      await settle()
    },
    /** Answers the file picker that the last tap has opened. */
    async pick(...files: File[]) {
      const input = await need(() => [...document.querySelectorAll<HTMLInputElement>('input[type=file]')].at(-1), 'file picker')
      Object.defineProperty(input, 'files', { value: files, configurable: true })
      input.dispatchEvent(new Event('change', { bubbles: true }))
      await settle()
    },
    /** Scrolls to the end of the top page, where lists load their next part. */
    async scrollToEnd() {
      topLayer()?.querySelector('.page-scroller')?.dispatchEvent(new Event('scroll'))
      await settle()
    },
    /** Presses the phone's back key. */
    async back() {
      nav.pressBack()
      await settle()
    },
  }
  await settle()
  if (screen.query('.page-failed')) {
    if (faults.length) throw faults.shift()
    // Its file could not be loaded: the second try tells why.
    await loadPage(findRoute(screen.route().path)!)
    throw new Error(`${url} did not load.`)
  }
  return screen
}

function describeFault(fault: unknown): string {
  if (fault instanceof Error) return fault.stack?.split('\n').slice(0, 8).join('\n') ?? fault.message
  return `A refusal that no one has caught: ${JSON.stringify(fault)}`
}

afterEach(async () => {
  // A refused promise is reported a turn later.
  await turn()
  close?.()
  vi.useRealTimers()
  vi.unstubAllGlobals()
  for (const timer of timers) clearTimeout(timer)
  timers.clear()
  const found = faults.splice(0)
  if (found.length) throw new Error(`The page had ${found.length} uncaught fault(s).\n${found.map(describeFault).join('\n')}`)
})
