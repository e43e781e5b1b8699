/**
 * Opens a page of the real app on the local platform, and acts as the user.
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
import { findField, findTarget, isVisible, visibleText } from './visibleText'

const realSetImmediate = setImmediate
const realNow = performance.now.bind(performance)
// Without animations, pages close at once. While sliding away, they would still count as shown.
Object.defineProperty(Element.prototype, 'animate', { value: undefined, configurable: true })
// As on the pages that the local platform serves.
document.documentElement.dataset.platform = 'local'

// Otherwise Vue would keep every component ever mounted for its devtools.
Object.assign(window, { __VUE_DEVTOOLS_GLOBAL_HOOK__: { emit() {} } })

const nextTurn = () => new Promise<void>((resolve) => realSetImmediate(resolve))

/** Vue ignores a tap in the same millisecond in which its button was rendered. Fake timers move on as well. */
async function waitBriefly() {
  if (vi.isFakeTimers()) await vi.advanceTimersByTimeAsync(2)
  for (const end = realNow() + 2; realNow() < end;) await nextTurn()
}

/** The app's timers, which are cleared after each test. */
const timers = new Set<ReturnType<typeof setTimeout>>()
for (const name of ['setTimeout', 'setInterval'] as const) {
  const set = globalThis[name] as (...args: unknown[]) => ReturnType<typeof setTimeout>
  globalThis[name] = ((...args: unknown[]) => {
    const timer = set(...args)
    timers.add(timer)
    return timer
  }) as never
}

/** Uncaught errors, which make the test fail. */
const errors: unknown[] = []
const recordError = (error: unknown) => void errors.push(error)
const recordWindowError = (event: ErrorEvent) => recordError(event.error ?? event.message)
process.on('unhandledRejection', recordError)
process.on('uncaughtException', recordError)

let closeApp: (() => void) | null = null

/** Stores the tokens that a login leaves on the device. */
async function signIn(platform: Platform, account: Account) {
  const send = (path: string, init: RequestInit) => platform.fetch(new Request(location.origin + path, init))
  const tokens = await signInTokens(send, account)
  Object.assign(localStorage, tokens)
  // The seller can also see the pages of the staff.
  const seller = tokens.lifeServicesSellerToken && platform.tokens.find(JSON.parse(tokens.lifeServicesSellerToken))
  if (seller) saveLifeServicesStaffToken(platform.tokens.issue('lifeStaff', seller.userId, seller.shopId))
}

export interface OpenOptions {
  /** The signed-in account, or null for a guest. */
  as?: Account | null
  /** A platform with records for this test. */
  platform?: Platform
  /** Sets up replies before the page loads. */
  before?: (network: Pick<Screen, 'platform'> & Pick<ReturnType<typeof createNetwork>, 'reply' | 'hold' | 'fail' | 'cut'>) => void
}

export type Screen = Awaited<ReturnType<typeof openPage>>

/** Opens a page in a new app and waits until it has loaded. A second call in the same test acts as another device. */
export async function openPage(url: string, { as = 'buyer', platform = createPlatform(), before }: OpenOptions = {}) {
  closeApp?.()
  const network = createNetwork(platform)
  vi.stubGlobal('fetch', network.fetch)
  vi.stubGlobal('WebSocket', network.Socket)
  // Uploads fall back to fetch.
  vi.stubGlobal('XMLHttpRequest', undefined)
  window.addEventListener('error', recordWindowError)
  before?.({ platform, ...network })
  if (as) await signIn(platform, as)

  const toasts: string[] = []
  const recordToasts = (records: MutationRecord[]) => {
    for (const { addedNodes } of records)
      for (const node of addedNodes) if ((node as Element).classList?.contains('kit-toast')) toasts.push(node.textContent ?? '')
  }
  const toastObserver = new MutationObserver(recordToasts)
  toastObserver.observe(notices, { childList: true })

  history.replaceState(null, '', url)
  const app: App = createOrvane()
  app.config.errorHandler = recordError
  app.mount(document.body.appendChild(document.createElement('div')))
  closeApp = () => {
    closeApp = null
    app.unmount()
    stopPages()
    resetGuards()
    clearFeedback()
    endThrottleWindow()
    toastObserver.disconnect()
    window.removeEventListener('error', recordWindowError)
    document.body.replaceChildren(notices)
    localStorage.clear()
    sessionStorage.clear()
    platform.close()
  }

  const topLayer = () => document.querySelector('.page-layer.is-top')
  const isSettled = () => network.isIdle() && !!topLayer() && !topLayer()!.querySelector('.page-loading')

  /** Waits until the page has loaded and every reply is shown. */
  async function settle() {
    const end = realNow() + 40_000
    for (let quietTurns = 0; quietTurns < 3 && realNow() < end;) {
      await nextTurn()
      await nextTick()
      quietTurns = isSettled() ? quietTurns + 1 : 0
    }
    await waitBriefly()
  }

  async function waitFor(isDone: () => boolean, message: () => string, ms: number) {
    if (isDone()) return
    const end = realNow() + ms
    while (!isDone()) {
      if (realNow() > end) throw new Error(`${message()}\nThe screen shows:\n${visibleText() || '(nothing)'}`)
      await waitBriefly()
    }
    await waitBriefly()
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
    /** Holds back the next reply of an address. Returns a function that lets it arrive. */
    hold(...held: Parameters<typeof network.hold>) {
      const release = network.hold(...held)
      return async () => {
        release()
        await settle()
      }
    },
    /** Requests to this address fail as if there were no connection. */
    fail: network.fail,
    loseReply: network.loseReply,
    cut: network.cut,
    /** The text of the top page and of everything on top of it. */
    text: () => visibleText(),
    toasts: () => {
      recordToasts(toastObserver.takeRecords())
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
        () => `${text} has not appeared.`,
        ms,
      ),
    /** Waits until a text has gone. */
    gone: (text: string | RegExp, { ms = 20_000 } = {}) =>
      waitFor(
        () => !shows(text),
        () => `${text} has not disappeared.`,
        ms,
      ),
    settle,
    /** Moves the clock on at once. Requires `vi.useFakeTimers()` before the page is opened. */
    async wait(ms: number) {
      await settle()
      await vi.advanceTimersByTimeAsync(ms)
      await settle()
    },
    /** Taps the element with this text or accessible name. With several rows, `near` is a text in the right one. */
    async tap(target: string | Element, { near }: { near?: string } = {}) {
      const element = typeof target === 'string' ? await need(() => findTarget(target, near), target) : target
      if (element.closest(':disabled, [aria-disabled=true]')) throw new Error(`"${target}" is disabled.`)
      const touch = { clientX: 0, clientY: 0, pageX: 0, pageY: 0, identifier: 0, target: element }
      for (const [type, touches] of [
        ['touchstart', [touch]],
        ['touchend', []],
      ] as const)
        element.dispatchEvent(
          Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches, changedTouches: [touch], targetTouches: touches }),
        )
      // happy-dom only submits a form if the button itself is clicked, not an element inside it.
      const clicked = element.closest('button[type=submit]') ?? element
      if (clicked instanceof HTMLElement) clicked.click()
      else element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
      await settle()
    },
    /**
     * Fills the field with this placeholder or label. `enter` also presses the key. `at` is the index among several such fields.
     */
    async type(label: string, text: string, { enter = false, at }: { enter?: boolean; at?: number } = {}) {
      const field = await need(
        () => (at === undefined ? findField(label) : screen.queryAll<HTMLInputElement>(`[aria-label="${label}"]`)[at]),
        label,
      )
      if (field.disabled || field.readOnly) throw new Error(`The field "${label}" is disabled or read-only.`)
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
    /** Chooses files in the picker that the last tap has opened. */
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
    if (errors.length) throw errors.shift()
    // The page's file failed to load. Loading it again throws the actual error.
    await loadPage(findRoute(screen.route().path)!)
    throw new Error(`${url} did not load.`)
  }
  return screen
}

function describeError(error: unknown): string {
  if (error instanceof Error) return error.stack?.split('\n').slice(0, 8).join('\n') ?? error.message
  return `Unhandled rejection: ${JSON.stringify(error)}`
}

afterEach(async () => {
  // A rejected promise is reported a turn later.
  await nextTurn()
  closeApp?.()
  vi.useRealTimers()
  vi.unstubAllGlobals()
  for (const timer of timers) clearTimeout(timer)
  timers.clear()
  const found = errors.splice(0)
  if (found.length) throw new Error(`The page had ${found.length} uncaught error(s).\n${found.map(describeError).join('\n')}`)
})
