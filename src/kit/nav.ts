/**
 * The page stack. Pages below the top stay alive with their state and scroll; the five tab pages
 * stay alive once opened. The browser's address and history follow the stack.
 */
import { ref, shallowReactive, shallowRef, type ShallowRef } from 'vue'
import { attempt } from './attempt'
import { closeTopOverlay } from './feedback/overlays'
import { buildUrl, pathOf, readQuery, type QueryValues } from './pages/address'
import { mirrorHistory, type HistoryMirror, type SavedPage } from './pages/historyMirror'
import type { NavigationGuard, NavigationKind, PageHooks, PageRecord, PageRoute, PageSystemOptions, Reply } from './pages/types'

export { buildUrl, pathOf, readQuery } from './pages/address'
export type { NavigationGuard, NavigationTarget, PageQuery, PageRoute } from './pages/types'

/** Chromium keeps 50 history entries. */
const DEEPEST_STACK = 40

/** The open pages, the shown one last. */
const stack: ShallowRef<PageRecord[]> = shallowRef([])
/** Tab pages that were opened, by path. They outlive their turn on the stack. */
const openedTabs = shallowReactive(new Map<string, PageRecord>())

let options: PageSystemOptions
let mirror: HistoryMirror | null = null
let guards: NavigationGuard[] = []
let lastId = 0
let isStill = false

interface Opening {
  handed?: unknown
  reply?: Reply
  id?: number
}

/** For a page whose asker is gone: the answer waits for the one that is built in its place. */
const tellNobody: Reply = () => {}

function createPage(url: string, route: PageRoute, { handed, reply, id = ++lastId }: Opening = {}): PageRecord {
  lastId = Math.max(lastId, id)
  return {
    id,
    url,
    route,
    query: readQuery(url),
    handed,
    isStill,
    reply,
    isShown: ref(false),
    hooks: { show: new Set(), hide: new Set(), backPress: new Set(), reachBottom: new Set(), scroll: new Set(), retry: new Set() },
    scroller: shallowRef(null),
  }
}

/** Asks the guards: true lets the navigation pass, a text names what opens in its place. */
function ask(kind: NavigationKind, url: string): true | string {
  const target = { kind, url, path: pathOf(url) }
  for (const guard of guards) {
    const answer = guard(target)
    if (answer !== true) return answer
  }
  return true
}

function hide(page: PageRecord) {
  page.isShown.value = false
  for (const hook of [...page.hooks.hide]) attempt(hook)
}

function setStack(pages: PageRecord[]) {
  const before = stack.value
  const top = before.at(-1)
  if (pages[0]?.route.tab) openedTabs.set(pages[0].route.path, pages[0])
  stack.value = pages
  if (top && top !== pages.at(-1)) hide(top)
  // Who leaves a page without an answer gives none.
  for (const page of before) if (!pages.includes(page)) page.reply?.(undefined)
  mirror?.follow()
}

/** Puts a page on top. On the deepest stack it takes the place of the top page. */
const cover = (pages: PageRecord[], page: PageRecord) => [...pages.slice(0, DEEPEST_STACK - 1), page]

/** Puts the page that a guard names on top, unless it is there already. */
function coverWithNamed(pages: PageRecord[], url: string): PageRecord[] {
  const route = options.findRoute(url)
  return !route || pages.at(-1)?.url === url ? pages : cover(pages, createPage(url, route))
}

function tabPage(route: PageRoute, url: string): PageRecord {
  const opened = openedTabs.get(route.path)
  return opened ?? createPage(url, route)
}

/** The page that lies below everything when nothing else does. */
function entryPage(): PageRecord {
  const route = options.findRoute(options.entryUrl)!
  return tabPage(route, options.entryUrl)
}

function open(kind: 'push' | 'redirect' | 'relaunch' | 'switchTab', url: string, opening?: Opening): boolean {
  const answer = ask(kind, url)
  if (answer !== true) {
    setStack(coverWithNamed(stack.value, answer))
    return false
  }
  const route = options.findRoute(url)
  if (!route) {
    console.warn(`No such page: ${url}`)
    return false
  }
  if (kind === 'relaunch') {
    openedTabs.clear()
    setStack([createPage(url, route, opening)])
  } else if (route.tab) {
    setStack([tabPage(route, url)])
  } else if (kind === 'redirect') {
    setStack([...stack.value.slice(0, -1), createPage(url, route, opening)])
  } else {
    setStack(cover(stack.value, createPage(url, route, opening)))
  }
  return true
}

/** Brings back the pages of a history entry: the living ones as they are, the others anew. */
function restore(kind: 'back' | 'forward' | 'open', saved: SavedPage[]) {
  const living = new Map([...openedTabs.values(), ...stack.value].map((page) => [page.id, page]))
  const pages = saved.flatMap(({ id, url, isAsked }) => {
    const route = options.findRoute(url)
    return living.get(id) ?? (route ? createPage(url, route, { id, reply: isAsked ? tellNobody : undefined }) : [])
  })
  const top = pages.at(-1)
  if (!top) return setStack([entryPage()])
  const answer = ask(kind, top.url)
  if (answer === true) return setStack(pages)
  // Someone who leaves the very page that the guard names goes on to the next page that may be shown.
  if (kind === 'back' && stack.value.at(-1)?.url === answer) return restore(kind, saved.slice(0, -1))
  // The refused page gives its place to the one that the guard names.
  const below = pages.slice(0, -1).filter((page) => page.url !== answer)
  setStack(coverWithNamed(below.length ? below : [entryPage()], answer))
}

const toSaved = ({ id, url, reply }: PageRecord): SavedPage => ({ id, url, isAsked: !!reply })

/** Closes pages, the shown one first, until `left` are open. With nothing below, the entry page opens. */
function backTo(left: number) {
  if (stack.value.length > 1) restore('back', stack.value.slice(0, Math.max(left, 1)).map(toSaved))
  else if (!stack.value[0]?.route.tab) setStack([entryPage()])
}

/** The page, or one that it lies on, was asked for something: both close, and the answer reaches who asked. */
function answer(from: PageRecord, value: unknown) {
  const place = stack.value.indexOf(from)
  // The person has gone back in the meantime.
  if (place < 0) return
  const asked = stack.value.findLastIndex(({ reply }, at) => at <= place && reply)
  const page = stack.value[asked]
  const asker = stack.value[asked - 1]
  if (asker && page?.reply === tellNobody) asker.lateAnswer = { path: pathOf(page.url), value }
  page?.reply?.(value)
  backTo(asked < 0 ? place : asked)
}

/** Whether the back key has closed a dialog, or the shown page handles it itself. */
const isHeld = () => closeTopOverlay() || [...(stack.value.at(-1)?.hooks.backPress ?? [])].reverse().some((hook) => attempt(hook) === true)

function handleBrowserMove(saved: SavedPage[]) {
  const goesBack = saved.length < stack.value.length
  if (goesBack && isHeld()) return mirror?.follow()
  // Nothing of the app is left to go back to: on to what was there before it.
  if (!saved.length) return history.back()
  restore(goesBack ? 'back' : 'forward', saved)
}

const retriesEverywhere = new Set<PageHooks['retry']>()

/** One try for all that a page could not load, and for what every page needs. */
function retry(page: PageRecord | undefined, isTapped: boolean) {
  for (const again of [...retriesEverywhere, ...(page?.hooks.retry ?? [])]) attempt(() => again(isTapped))
}

export const nav = {
  /** Opens a page on top of the stack; a tab page is switched to. */
  push: (url: string, query?: QueryValues, { handed }: { handed?: unknown } = {}) => open('push', buildUrl(url, query), { handed }),
  /**
   * Opens a page that returns something, such as a place or a category, by `answer` of `usePage`. Undefined when the
   * person leaves it without, in whatever way.
   */
  ask: <Answer>(url: string, query?: QueryValues, { handed }: { handed?: unknown } = {}) =>
    new Promise<Answer | undefined>((resolve) => {
      const reply = resolve as Reply
      open('push', buildUrl(url, query), { handed, reply })
      // A guard may have opened another one.
      if (stack.value.at(-1)?.reply !== reply) reply(undefined)
    }),
  /** Opens a page in place of the shown one. */
  redirect: (url: string, query?: QueryValues, { handed }: { handed?: unknown } = {}) => open('redirect', buildUrl(url, query), { handed }),
  /** What `go` opens is there at once, without sliding in: for the tabs of a bar, which lie side by side. */
  still(go: () => void) {
    isStill = true
    try {
      go()
    } finally {
      isStill = false
    }
  },
  /** Closes every page and opens one. */
  relaunch: (url: string, query?: QueryValues) => open('relaunch', buildUrl(url, query)),
  /** Shows a tab page and closes the pages above the tabs. */
  switchTab: (url: string) => open('switchTab', url),
  /** Closes the shown page, or several. With nothing below, the entry page opens. */
  back: (pages = 1) => backTo(stack.value.length - pages),
  /** What a back key does: the shown page may hold it, for instance to close a popup first. */
  pressBack() {
    if (!isHeld()) nav.back()
  },
  /** Lets go of every page but the shown one: when its turn comes, it is built anew, as after a reload. */
  forgetCovered() {
    openedTabs.clear()
    const renew = ({ url, route, reply }: PageRecord) => createPage(url, route, { reply: reply && tellNobody })
    setStack(stack.value.map((page, at, { length }) => (at < length - 1 ? renew(page) : page)))
    const top = stack.value.at(-1)
    if (top?.reply) top.reply = tellNobody
  },
  /** Something outside the app has changed what the shown page tells: the page hears that it is shown again. */
  showAgain() {
    const top = stack.value.at(-1)
    if (top) hide(top)
  },
  /** Adds a guard that every navigation must pass, typed addresses and browser keys too. */
  guard(guard: NavigationGuard) {
    guards.push(guard)
    return () => {
      guards = guards.filter((other) => other !== guard)
    }
  },
  /** The line is back: the shown page asks again for what it misses. The others do when their turn comes. */
  retry: () => retry(stack.value.at(-1), false),
  /** Adds what every page needs and may miss, such as the user's record. The result takes it out. */
  retryEverywhere(again: PageHooks['retry']) {
    retriesEverywhere.add(again)
    return () => void retriesEverywhere.delete(again)
  },
  /** The open pages, the shown one last. */
  pages: () => stack.value.map(({ url, route, query }) => ({ url, path: `/${route.path}`, query })),
  current: () => nav.pages().at(-1),
  /** For what leads on after a wait: `const isStillHere = nav.here()` tells whether the page that is shown now still is. */
  here() {
    const top = stack.value.at(-1)
    return () => stack.value.at(-1) === top
  },
}

/** Opens the page system at the browser's present address. */
export function startPages(given: PageSystemOptions) {
  stopPages()
  options = given
  mirror = mirrorHistory(() => stack.value.map(toSaved), handleBrowserMove)
  const saved = mirror.saved()
  const typed = location.pathname + location.search
  if (saved?.at(-1)?.url === typed) return restore('open', saved)
  const route = options.findRoute(typed)
  restore('open', [{ id: ++lastId, url: route ? typed : options.entryUrl, isAsked: false }])
}

export function stopPages() {
  mirror?.stop()
  mirror = null
  stack.value = []
  openedTabs.clear()
}

export const resetGuards = () => {
  guards = []
}

/** For the component that shows the pages. */
export const pageSystem = {
  stack,
  openedTabs,
  options: () => options,
  answer,
  retry,
}
