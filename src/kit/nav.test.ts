import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { createApp, defineAsyncComponent, defineComponent, h, nextTick, ref, shallowRef, type Component } from 'vue'
import { clearFeedback } from './feedback'
import { buildUrl, nav, readQuery, resetGuards, startPages, stopPages } from './nav'
import { onBackPress, onPageHide, onPageShow, useAsk, usePage } from './page'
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
let holdsBack = false
let backFault: Error | null = null
let loadFault: Error | null = null
let otherPage: Component | null = null
const isBroken = ref(false)
const isExtended = shallowRef<Component | null>(null)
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
      if (backFault) throw backFault
      return holdsBack
    })
    return () => {
      if (isBroken.value) throw new Error('This page cannot be drawn')
      return h('p', [name, isExtended.value && h(isExtended.value)])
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
    loadPage: async () => (loadFault ? Promise.reject(loadFault) : (otherPage ?? Page)),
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
  isExtended.value = null
  holdsBack = false
  backFault = loadFault = otherPage = null
  app = await openAt('/home')
})
afterEach(() => {
  app.unmount()
  stopPages()
  resetGuards()
})

test('query values survive the way through an address', () => {
  const values = { a: '50% & more?', 中: '文=字', empty: '', missing: undefined, n: 0 }
  expect(readQuery(buildUrl('/x?first=1', values))).toEqual({ first: '1', a: '50% & more?', 中: '文=字', empty: '', n: '0' })
  expect(readQuery('/x?bad=%E4%A')).toEqual({ bad: '%E4%A' })
  // A name that was cut in the middle of its last sign.
  expect(readQuery(buildUrl('/x', { name: '茶🍵'.slice(0, 2) }))).toEqual({ name: '茶\ufffd' })
})

test.each([
  ['is gone', 404, true],
  ['a server in trouble does not give', 500, false],
  ['is lost', undefined, false],
])('a file that %s: only the first is told as an update of the app', async (_, status, isTold) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('fetch', async () => new Response())
  onTestFinished(() => void vi.restoreAllMocks().unstubAllGlobals())
  loadFault = Object.assign(new Error('No file'), { status })
  nav.switchTab('/mine')
  await settle()
  const bar = () => document.querySelector<HTMLElement>('.is-top .tab-bar')!
  // The page can't lay its own bar over it.
  expect(bar().inert).toBe(false)
  const retry = () => document.querySelector<HTMLElement>('.is-top .page-failed button')!.click()
  retry()
  for (let turns = 0; turns < 5; turns++) await settle()
  expect(document.body.textContent.includes('应用已更新')).toBe(isTold)
  clearFeedback()

  loadFault = null
  retry()
  await settle()
  expect(bar().inert).toBe(true)
})

test('a page whose only part is gone leads to the update, too', async () => {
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

test('pages below the top stay alive and hear of being covered and shown', async () => {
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

test('a component that a page shows later hears that the page is shown, and not while it is covered', async () => {
  const show = vi.fn()
  const Late = defineComponent(() => (onPageShow(show), () => 'late'))
  isExtended.value = Late
  await settle()
  expect(show).toHaveBeenCalledTimes(1)
  isExtended.value = null
  await settle()

  nav.push('/goods')
  isExtended.value = Late
  await settle()
  // The goods page has opened with it; the home tab below is covered.
  expect(show).toHaveBeenCalledTimes(2)
  nav.back()
  await settle()
  expect(show).toHaveBeenCalledTimes(3)
})

describe('a page that is asked for something', () => {
  const ask = () => nav.ask<number>('/goods')

  test('answers from the page on top of it, and both close', async () => {
    const answer = ask()
    await settle()
    nav.push('/orders')
    await settle()
    answers.at(-1)!(5)
    expect(shown()).toEqual(['/home'])
    expect(await answer).toBe(5)
    // Its second tap comes too late.
    answers.at(-1)!(6)
    expect(shown()).toEqual(['/home'])
  })

  test.each<[string, () => unknown]>([
    ['the back key', () => nav.pressBack()],
    ["the browser's key", () => history.back()],
    ['a relaunch', () => nav.relaunch('/login')],
    ['a tab', () => nav.switchTab('/mine')],
  ])('gives no answer when it is left by %s', async (_, leave) => {
    const answer = ask()
    await settle()
    leave()
    expect(await answer).toBeUndefined()
  })

  test('gives none where it may not open', async () => {
    nav.guard(({ path }) => (path === '/goods' ? '/login' : true))
    expect(await ask()).toBeUndefined()
    expect(shown()).toEqual(['/home', '/login'])
  })

  test('goes back to who asked, though a reload has made them forget it', async () => {
    void ask()
    nav.push('/orders')
    await settle()
    app.unmount()
    app = await openAt('/orders', history.state)
    expect(shown()).toEqual(['/home', '/goods', '/orders'])
    answers.at(-1)!(5)
    expect(shown()).toEqual(['/home'])
    const take = vi.fn()
    isExtended.value = defineComponent(() => (useAsk('/goods', take), () => null))
    await settle()
    expect(take.mock.calls).toEqual([[5]])
  })
})

test('on an iPhone the history gets its entries in the first tap: its back key passes over earlier ones', async () => {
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

  // Whoever is held on the only page keeps its entry: a new one would come without a tap.
  nav.back()
  await vi.waitFor(() => expect(history.state.pages).toHaveLength(1))
  await settle()
  const go = vi.spyOn(history, 'go')
  holdsBack = true
  history.back()
  await vi.waitFor(() => expect(go).toHaveBeenCalledWith(1))
})

test('on an iPhone a tab whose back key leads to the first one keeps its entry, too', async () => {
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

test('a page slides in, unless a bar of tabs opens it', async () => {
  const moved: unknown[] = []
  const animate = vi.fn(function (this: HTMLElement) {
    moved.push(this.dataset.route)
    return {} as Animation
  })
  Object.defineProperty(Element.prototype, 'animate', { value: animate, configurable: true })
  nav.still(() => nav.push('/orders'))
  await settle()
  nav.push('/goods')
  await settle()
  Object.defineProperty(Element.prototype, 'animate', { value: undefined, configurable: true })
  expect(moved).toEqual(['goods'])
})

test('tab pages outlive a switch, a relaunch starts anew', async () => {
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

  test.each(['push', 'redirect', 'relaunch'] as const)('refuses a %s and opens its own page once', (way) => {
    expect(nav[way]('/orders')).toBe(false)
    nav.push('/orders')
    expect(shown()).toEqual(['/home', '/login'])
  })

  test('lets nobody back to a page that has become forbidden, and no one is stuck on its own page', async () => {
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

  test('is asked for a typed address, with the entry page below', async () => {
    app.unmount()
    app = await openAt('/orders?type=1')
    expect(shown()).toEqual(['/home', '/login'])
  })
})

test('the address follows every change, also two at once of which the first opens no page', async () => {
  nav.forgetCovered()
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

test('a page can hold the back key', async () => {
  nav.push('/goods')
  await settle()
  holdsBack = true
  nav.pressBack()
  expect(shown()).toHaveLength(2)
  holdsBack = false
  nav.pressBack()
  expect(shown()).toEqual(['/home'])
})

test('the stack is capped: a deeper push replaces the top page', () => {
  for (let id = 1; id <= 60; id += 1) nav.push('/goods', { id })
  expect(shown()).toHaveLength(40)
  expect(shown().at(-1)).toBe('/goods?id=60')
})

test('a page that breaks is not left blank, and opens anew at the second try', async () => {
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

test('a fault in a hook keeps nobody on the page', async () => {
  const report = vi.spyOn(globalThis, 'queueMicrotask').mockImplementation(() => {})
  nav.push('/goods')
  await settle()
  backFault = new Error('The popup is gone')
  nav.pressBack()
  expect(shown()).toEqual(['/home'])
  expect(report).toHaveBeenCalledTimes(1)
  report.mockRestore()
})
