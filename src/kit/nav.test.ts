import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { createApp, defineAsyncComponent, defineComponent, h, nextTick, ref, shallowRef, type Component } from 'vue'
import { clearFeedback } from './feedback'
import { buildUrl, nav, readQuery, resetGuards, startPages, stopPages } from './nav'
import { onBackPress, onPageHide, onPageShow, useAskPage, usePage } from './page'
import PageStack from './pages/PageStack.vue'
import type { PageRoute } from './pages/types'

const tab = (index: number) => ({ index, text: `tab ${index}`, icon: '', selectedIcon: '' })
const routes: PageRoute[] = [
  { path: 'home', title: 'home', tab: tab(0) },
  { path: 'mine', title: 'mine', tab: { ...tab(1), hasOwnBar: true } },
  { path: 'goods', title: 'goods' },
  { path: 'orders', title: 'orders' },
  { path: 'login', title: 'login' },
]

let events: string[] = []
let interceptsBack = false
let backError: Error | null = null
let loadError: Error | null = null
let otherPage: Component | null = null
const isBroken = ref(false)
const extraComponent = shallowRef<Component | null>(null)
let answers: ((value: unknown) => void)[] = []
const caught = vi.fn()
const Page = defineComponent({
  setup() {
    const { query, route, answer } = usePage()
    answers.push(answer)
    const name = route.path + (query.id ?? '')
    events.push(`load ${name}`)
    onPageShow(() => events.push(`show ${name}`))
    onPageHide(() => events.push(`hide ${name}`))
    onBackPress(() => {
      if (backError) throw backError
      return interceptsBack
    })
    return () => {
      if (isBroken.value) throw new Error('This page cannot be rendered')
      return h('p', [name, extraComponent.value && h(extraComponent.value)])
    }
  },
})

async function settle() {
  await new Promise((resolve) => setTimeout(resolve))
  await nextTick()
}

async function openAt(url: string, state: unknown = null) {
  history.replaceState(state, '', url)
  const app = createApp(PageStack)
  startPages({
    findRoute: (address) => routes.find((route) => `/${route.path}` === address.replace(/\?.*/, '')),
    loadPage: async () => (loadError ? Promise.reject(loadError) : (otherPage ?? Page)),
    entryUrl: '/home',
    tabs: routes.filter((route) => route.tab),
  })
  app.config.errorHandler = caught
  app.mount(document.body.appendChild(document.createElement('div')))
  await settle()
  return app
}

const shown = () => nav.pages().map((page) => page.url)
let app: Awaited<ReturnType<typeof openAt>>

beforeEach(async () => {
  events = []
  answers = []
  extraComponent.value = null
  interceptsBack = false
  backError = loadError = otherPage = null
  app = await openAt('/home')
})
afterEach(() => {
  app.unmount()
  stopPages()
  resetGuards()
})

test('query values survive being written to an address and read again', () => {
  const values = { a: '50% & more?', 中: '文=字', empty: '', missing: undefined, n: 0 }
  expect(readQuery(buildUrl('/x?first=1', values))).toEqual({ first: '1', a: '50% & more?', 中: '文=字', empty: '', n: '0' })
  expect(readQuery('/x?bad=%E4%A')).toEqual({ bad: '%E4%A' })
  // A name that was cut in the middle of an emoji.
  expect(readQuery(buildUrl('/x', { name: '茶🍵'.slice(0, 2) }))).toEqual({ name: '茶\ufffd' })
})

test.each([
  ['is missing', 404, true],
  ['the server fails to send', 500, false],
  ['gets no reply', undefined, false],
])('a page file that %s: reports an update of the app only if the file is gone', async (_, status, isOffered) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('fetch', async () => new Response())
  onTestFinished(() => void vi.restoreAllMocks().unstubAllGlobals())
  loadError = Object.assign(new Error('No file'), { status })
  nav.switchTab('/mine')
  await settle()
  const bar = () => document.querySelector<HTMLElement>('.is-top .tab-bar')!
  // The page hasn't loaded, so its own tab bar can't replace this one.
  expect(bar().inert).toBe(false)
  const retry = () => document.querySelector<HTMLElement>('.is-top .page-failed button')!.click()
  retry()
  for (let turns = 0; turns < 5; turns++) await settle()
  expect(document.body.textContent.includes('应用已更新')).toBe(isOffered)
  clearFeedback()

  loadError = null
  retry()
  await settle()
  expect(bar().inert).toBe(true)
})

test('a page whose only component is gone offers the update after a retry', async () => {
  vi.stubGlobal('fetch', async () => new Response())
  onTestFinished(() => void vi.unstubAllGlobals())
  const part = defineAsyncComponent(() => Promise.reject(Object.assign(new Error('No file'), { status: 404 })))
  otherPage = () => h(part)
  nav.push('/goods')
  for (let turns = 0; turns < 5; turns++) await settle()
  expect(document.body.textContent).not.toContain('应用已更新')
  document.querySelector<HTMLElement>('.is-top .page-failed button')!.click()
  for (let turns = 0; turns < 5; turns++) await settle()
  expect(document.body.textContent).toContain('应用已更新')
  clearFeedback()
})

test('pages below the top stay alive, and learn when they are covered and shown', async () => {
  nav.push('/goods', { id: 1 })
  await settle()
  nav.push('/goods', { id: 2 })
  await settle()
  nav.back()
  await settle()
  expect(events).toEqual([
    'load home',
    'show home',
    'hide home',
    'load goods1',
    'show goods1',
    'hide goods1',
    'load goods2',
    'show goods2',
    'hide goods2',
    'show goods1',
  ])
  expect(shown()).toEqual(['/home', '/goods?id=1'])
})

test('a component added later learns that its page is shown, but not while the page is covered', async () => {
  const show = vi.fn()
  const Late = defineComponent(() => (onPageShow(show), () => 'late'))
  extraComponent.value = Late
  await settle()
  expect(show).toHaveBeenCalledTimes(1)
  extraComponent.value = null
  await settle()

  nav.push('/goods')
  extraComponent.value = Late
  await settle()
  // Only the new goods page has called it; the home tab below is covered.
  expect(show).toHaveBeenCalledTimes(2)
  nav.back()
  await settle()
  expect(show).toHaveBeenCalledTimes(3)
})

describe('a page opened with nav.ask', () => {
  const ask = () => nav.ask<number>('/goods')

  test('can be answered from a page on top of it, and both close', async () => {
    const answer = ask()
    await settle()
    nav.push('/orders')
    await settle()
    answers.at(-1)!(5)
    expect(shown()).toEqual(['/home'])
    expect(await answer).toBe(5)
    // A second tap comes too late.
    answers.at(-1)!(6)
    expect(shown()).toEqual(['/home'])
  })

  test.each<[string, () => unknown]>([
    ['the back key', () => nav.pressBack()],
    ["the browser's back button", () => history.back()],
    ['a relaunch', () => nav.relaunch('/login')],
    ['a tab', () => nav.switchTab('/mine')],
  ])('resolves with undefined when it is left by %s', async (_, leave) => {
    const answer = ask()
    await settle()
    leave()
    expect(await answer).toBeUndefined()
  })

  test('resolves with undefined when a guard refuses it', async () => {
    nav.guard(({ path }) => (path === '/goods' ? '/login' : true))
    expect(await ask()).toBeUndefined()
    expect(shown()).toEqual(['/home', '/login'])
  })

  test('delivers the answer even if the asking page was rebuilt after a reload', async () => {
    void ask()
    nav.push('/orders')
    await settle()
    app.unmount()
    app = await openAt('/orders', history.state)
    expect(shown()).toEqual(['/home', '/goods', '/orders'])
    answers.at(-1)!(5)
    expect(shown()).toEqual(['/home'])
    const take = vi.fn()
    extraComponent.value = defineComponent(() => (useAskPage('/goods', take), () => null))
    await settle()
    expect(take.mock.calls).toEqual([[5]])
  })
})

test('on an iPhone, history entries are added after the first tap, because the back key skips earlier ones', async () => {
  onTestFinished(() => void vi.restoreAllMocks())
  app.unmount()
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  const push = vi.spyOn(history, 'pushState')
  app = await openAt('/home')
  nav.push('/goods')
  await settle()
  app.unmount()
  app = await openAt('/goods', history.state)
  expect(shown()).toEqual(['/home', '/goods'])
  expect(push).not.toHaveBeenCalled()

  document.body.click()
  nav.push('/orders')
  await settle()
  expect(push.mock.calls.map(([, , url]) => url)).toEqual(['/home', '/goods', '/orders'])
  history.back()
  await vi.waitFor(() => expect(shown()).toEqual(['/home', '/goods']))

  // A page that holds the back key returns to its old entry: a new one would be added without a tap.
  nav.back()
  await vi.waitFor(() => expect(history.state.pages).toHaveLength(1))
  await settle()
  const go = vi.spyOn(history, 'go')
  interceptsBack = true
  history.back()
  await vi.waitFor(() => expect(go).toHaveBeenCalledWith(1))
})

test('on an iPhone, a tab whose back key leads to the first tab keeps its entry, too', async () => {
  onTestFinished(() => void vi.restoreAllMocks())
  app.unmount()
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  app = await openAt('/home')
  otherPage = defineComponent(() => (onBackPress(() => nav.switchTab('/home')), () => 'mine'))
  document.body.click()
  nav.switchTab('/mine')
  await settle()
  const push = vi.spyOn(history, 'pushState')
  history.back()
  await vi.waitFor(() => expect(shown()).toEqual(['/home']))
  await vi.waitFor(() => expect([location.pathname, history.state.pages.length]).toEqual(['/home', 1]))
  expect(push).not.toHaveBeenCalled()
})

test('a page slides in, unless it is opened with nav.withoutAnimation', async () => {
  const moved: unknown[] = []
  const animate = vi.fn(function (this: HTMLElement) {
    moved.push(this.dataset.route)
    return {} as Animation
  })
  Object.defineProperty(Element.prototype, 'animate', { value: animate, configurable: true })
  nav.withoutAnimation(() => nav.push('/orders'))
  await settle()
  nav.push('/goods')
  await settle()
  Object.defineProperty(Element.prototype, 'animate', { value: undefined, configurable: true })
  expect(moved).toEqual(['goods'])
})

test('tab pages survive a switch, but not a relaunch', async () => {
  nav.push('/goods')
  nav.switchTab('/mine')
  await settle()
  nav.switchTab('/home')
  await settle()
  expect(events.filter((event) => event === 'load home')).toHaveLength(1)
  expect(shown()).toEqual(['/home'])
  nav.relaunch('/login')
  await settle()
  nav.back()
  await settle()
  expect(shown()).toEqual(['/home'])
  expect(events.filter((event) => event === 'load home')).toHaveLength(2)
})

describe('a guard', () => {
  beforeEach(() => {
    nav.guard(({ path }) => (path === '/orders' ? '/login' : true))
  })

  test.each(['push', 'redirect', 'relaunch'] as const)('refuses a %s and opens the page it names only once', (way) => {
    expect(nav[way]('/orders')).toBe(false)
    nav.push('/orders')
    expect(shown()).toEqual(['/home', '/login'])
  })

  test('blocks going back to a page that is now forbidden, and lets the user leave the page it names', async () => {
    let isSignedIn = true
    resetGuards()
    nav.guard(({ path }) => (path === '/orders' && !isSignedIn ? '/login' : true))
    nav.push('/orders')
    nav.push('/goods')
    isSignedIn = false
    nav.back()
    expect(shown()).toEqual(['/home', '/login'])
    nav.back()
    expect(shown()).toEqual(['/home'])

    isSignedIn = true
    nav.push('/orders')
    isSignedIn = false
    nav.push('/login')
    nav.back()
    expect(shown()).toEqual(['/home'])
  })

  test('also checks a typed address, and puts the entry page below', async () => {
    app.unmount()
    app = await openAt('/orders?type=1')
    expect(shown()).toEqual(['/home', '/login'])
  })
})

test('the address follows two changes at once, even if the first opens no page', async () => {
  nav.resetCoveredPages()
  nav.push('/login')
  await settle()
  expect(location.pathname).toBe('/login')
})

test('an unknown address opens the entry page; an unknown push opens nothing', async () => {
  app.unmount()
  app = await openAt('/nowhere')
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(nav.push('/nowhere')).toBe(false)
  expect(warn).toHaveBeenCalled()
  expect(shown()).toEqual(['/home'])
})

test('a page can intercept the back key', async () => {
  nav.push('/goods')
  await settle()
  interceptsBack = true
  nav.pressBack()
  expect(shown()).toHaveLength(2)
  interceptsBack = false
  nav.pressBack()
  expect(shown()).toEqual(['/home'])
})

test('the stack is capped: a deeper push replaces the top page', () => {
  for (let id = 1; id <= 60; id += 1) nav.push('/goods', { id })
  expect(shown()).toHaveLength(40)
  expect(shown().at(-1)).toBe('/goods?id=60')
})

test('a page that fails to render shows an error, and a retry opens it again', async () => {
  nav.push('/goods')
  await settle()
  isBroken.value = true
  await settle()
  const top = () => document.querySelector('.page-layer.is-top')!
  expect(top().textContent).toContain('页面加载失败')
  expect(caught).toHaveBeenCalled()

  isBroken.value = false
  events = []
  top().querySelector('button')!.click()
  await settle()
  expect(top().textContent).toBe('goods')
  expect(events).toEqual(['load goods', 'show goods'])
})

test('an error in a hook does not keep the user on the page', async () => {
  const report = vi.spyOn(globalThis, 'queueMicrotask').mockImplementation(() => {})
  nav.push('/goods')
  await settle()
  backError = new Error('The popup is gone')
  nav.pressBack()
  expect(shown()).toEqual(['/home'])
  expect(report).toHaveBeenCalledTimes(1)
  report.mockRestore()
})
