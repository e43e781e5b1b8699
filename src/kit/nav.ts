/**
 * The page stack. Pages below the top keep their state and scroll position, and the five tab pages stay alive once opened. The
 * browser's address and history follow the stack.
 */
import { ref, shallowReactive, shallowRef, type ShallowRef } from 'vue'
import { attempt } from './attempt'
import { closeTopOverlay } from './feedback/overlays'
import { buildUrl, pathOf, readQuery, type QueryValues } from './pages/address'
import { mirrorHistory, type HistoryMirror, type SavedPage } from './pages/historyMirror'
import type { NavigationGuard, NavigationKind, PageHooks, PageRecord, PageRoute, PageSystemOptions, Reply } from './pages/types'

export { buildUrl, pathOf, readQuery } from './pages/address'
export type { NavigationGuard, NavigationTarget, PageQuery, PageRoute } from './pages/types'

/** Chromium keeps at most 50 history entries. */
const DEEPEST_STACK = 40

/** The open pages, the shown one last. */
const stack: ShallowRef<PageRecord[]> = shallowRef([])
/** Tab pages that have been opened, by path. They stay alive when they leave the stack. */
const openedTabs = shallowReactive(new Map<string, PageRecord>())

let options: PageSystemOptions
let mirror: HistoryMirror | null = null
let guards: NavigationGuard[] = []
let lastId = 0
let skipsAnimation = false

interface Opening {
  payload?: unknown
  reply?: Reply
  id?: number
}

/**
 * For a page whose asking page was rebuilt, so that nobody waits for the promise any more. The answer goes into `lateAnswer`
 * instead.
 */
const detachedReply: Reply = () => {}

function createPage(url: string, route: PageRoute, { payload, reply, id = ++lastId }: Opening = {}): PageRecord {
  lastId = Math.max(lastId, id)
  return {
    id,
    url,
    route,
    query: readQuery(url),
    payload,
    skipsAnimation,
    reply,
    isShown: ref(false),
    hooks: { show: new Set(), hide: new Set(), backPress: new Set(), reachBottom: new Set(), scroll: new Set(), retry: new Set() },
    scroller: shallowRef(null),
  }
}

/** Asks the guards. True allows the navigation; a string is the address to open instead. */
function checkGuards(kind: NavigationKind, url: string): true | string {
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
  // Leaving the page without answering resolves with undefined.
  for (const page of before) if (!pages.includes(page)) page.reply?.(undefined)
  mirror?.sync()
}

/** Puts a page on top. At the maximum depth, it replaces the top page. */
const cover = (pages: PageRecord[], page: PageRecord) => [...pages.slice(0, DEEPEST_STACK - 1), page]

/** Puts the page that a guard names on top, unless it is there already. */
function coverWithRedirect(pages: PageRecord[], url: string): PageRecord[] {
  const route = options.findRoute(url)
  return !route || pages.at(-1)?.url === url ? pages : cover(pages, createPage(url, route))
}

function tabPage(route: PageRoute, url: string): PageRecord {
  const opened = openedTabs.get(route.path)
  return opened ?? createPage(url, route)
}

/** The page at the bottom of the stack if there is no other. */
function entryPage(): PageRecord {
  const route = options.findRoute(options.entryUrl)!
  return tabPage(route, options.entryUrl)
}

function open(kind: 'push' | 'redirect' | 'relaunch' | 'switchTab', url: string, opening?: Opening): boolean {
  const answer = checkGuards(kind, url)
  if (answer !== true) {
    setStack(coverWithRedirect(stack.value, answer))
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

/** Restores the pages of a history entry: reuses those that are still alive and rebuilds the others. */
function restore(kind: 'back' | 'forward' | 'open', saved: SavedPage[]) {
  const living = new Map([...openedTabs.values(), ...stack.value].map((page) => [page.id, page]))
  const pages = saved.flatMap(({ id, url, isAsked }) => {
    const route = options.findRoute(url)
    return living.get(id) ?? (route ? createPage(url, route, { id, reply: isAsked ? detachedReply : undefined }) : [])
  })
  const top = pages.at(-1)
  if (!top) return setStack([entryPage()])
  const answer = checkGuards(kind, top.url)
  if (answer === true) return setStack(pages)
  // Going back from the page that the guard names skips the refused page, and leads to the next one that may be shown.
  if (kind === 'back' && stack.value.at(-1)?.url === answer) return restore(kind, saved.slice(0, -1))
  // The page that the guard names replaces the refused one.
  const below = pages.slice(0, -1).filter((page) => page.url !== answer)
  setStack(coverWithRedirect(below.length ? below : [entryPage()], answer))
}

const toSaved = ({ id, url, reply }: PageRecord): SavedPage => ({ id, url, isAsked: !!reply })

/** Closes pages from the top until `remaining` are left. With nothing below, opens the entry page. */
function backTo(remaining: number) {
  if (stack.value.length > 1) restore('back', stack.value.slice(0, Math.max(remaining, 1)).map(toSaved))
  else if (!stack.value[0]?.route.tab) setStack([entryPage()])
}

/** Answers the `nav.ask` that opened this page or one below it, and goes back to the page that asked. */
function answer(from: PageRecord, value: unknown) {
  const fromIndex = stack.value.indexOf(from)
  // The user has already gone back.
  if (fromIndex < 0) return
  const askedIndex = stack.value.findLastIndex(({ reply }, at) => at <= fromIndex && reply)
  const page = stack.value[askedIndex]
  const asker = stack.value[askedIndex - 1]
  if (asker && page?.reply === detachedReply) asker.lateAnswer = { path: pathOf(page.url), value }
  page?.reply?.(value)
  backTo(askedIndex < 0 ? fromIndex : askedIndex)
}

/** Whether the back key has closed a dialog, or the shown page handles it itself. */
const interceptBack = () =>
  closeTopOverlay() || [...(stack.value.at(-1)?.hooks.backPress ?? [])].reverse().some((hook) => attempt(hook) === true)

function handleBrowserMove(saved: SavedPage[]) {
  const goesBack = saved.length < stack.value.length
  if (goesBack && interceptBack()) return mirror?.sync()
  // No page of the app is left, so go on to what the tab showed before the app.
  if (!saved.length) return history.back()
  restore(goesBack ? 'back' : 'forward', saved)
}

const globalRetries = new Set<PageHooks['retry']>()

/** Retries everything that a page failed to load, and what every page needs. */
function retry(page: PageRecord | undefined, isTapped: boolean) {
  for (const reload of [...globalRetries, ...(page?.hooks.retry ?? [])]) attempt(() => reload(isTapped))
}

export const nav = {
  /** Opens a page on top of the stack, or switches to it if it is a tab page. */
  push: (url: string, query?: QueryValues, { payload }: { payload?: unknown } = {}) => open('push', buildUrl(url, query), { payload }),
  /**
   * Opens a page that returns something, such as a place or a category, with `answer` of `usePage`. Resolves with undefined when
   * the user leaves it without answering.
   */
  ask: <Answer>(url: string, query?: QueryValues, { payload }: { payload?: unknown } = {}) =>
    new Promise<Answer | undefined>((resolve) => {
      const reply = resolve as Reply
      open('push', buildUrl(url, query), { payload, reply })
      // A guard may have opened another page instead.
      if (stack.value.at(-1)?.reply !== reply) reply(undefined)
    }),
  /** Replaces the shown page with another one. */
  redirect: (url: string, query?: QueryValues, { payload }: { payload?: unknown } = {}) =>
    open('redirect', buildUrl(url, query), { payload }),
  /** Pages opened by `go` appear at once instead of sliding in, as for tabs that lie side by side. */
  withoutAnimation(go: () => void) {
    skipsAnimation = true
    try {
      go()
    } finally {
      skipsAnimation = false
    }
  },
  /** Closes every page and opens a new one. */
  relaunch: (url: string, query?: QueryValues) => open('relaunch', buildUrl(url, query)),
  /** Shows a tab page and closes the pages above the tabs. */
  switchTab: (url: string) => open('switchTab', url),
  /** Closes the shown page, or several. With nothing below, opens the entry page. */
  back: (pages = 1) => backTo(stack.value.length - pages),
  /** Does what the back key does. The shown page may intercept it, for instance to close a popup first. */
  pressBack() {
    if (!interceptBack()) nav.back()
  },
  /** Drops the state of every page but the shown one. The others are rebuilt when they come to the top, as after a reload. */
  resetCoveredPages() {
    openedTabs.clear()
    const renew = ({ url, route, reply }: PageRecord) => createPage(url, route, { reply: reply && detachedReply })
    setStack(stack.value.map((page, at, { length }) => (at < length - 1 ? renew(page) : page)))
    const top = stack.value.at(-1)
    if (top?.reply) top.reply = detachedReply
  },
  /** Makes the shown page run its `show` hooks again, because something outside the app has changed what it shows. */
  refresh() {
    const top = stack.value.at(-1)
    if (top) hide(top)
  },
  /** Adds a guard that every navigation must pass, including typed addresses and the browser's own keys. */
  guard(guard: NavigationGuard) {
    guards.push(guard)
    return () => {
      guards = guards.filter((other) => other !== guard)
    }
  },
  /** For when the connection returns: the shown page loads again what failed. The other pages do so when they come to the top. */
  retry: () => retry(stack.value.at(-1), false),
  /** Adds a retry for something that every page needs, such as the user's record. Call the returned function to remove it. */
  addGlobalRetry(reload: PageHooks['retry']) {
    globalRetries.add(reload)
    return () => void globalRetries.delete(reload)
  },
  /** The open pages, the shown one last. */
  pages: () => stack.value.map(({ url, route, query }) => ({ url, path: `/${route.path}`, query })),
  current: () => nav.pages().at(-1),
  /**
   * For use after waiting: `const isStillHere = nav.rememberPage()` gives a function that tells whether the same page is still
   * shown.
   */
  rememberPage() {
    const top = stack.value.at(-1)
    return () => stack.value.at(-1) === top
  },
}

/** Starts the page system at the browser's current address. */
export function startPages(newOptions: PageSystemOptions) {
  stopPages()
  options = newOptions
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

/** Internals of the page stack, for the code that shows and loads pages. */
export const pageSystem = {
  stack,
  openedTabs,
  options: () => options,
  answer,
  retry,
}
