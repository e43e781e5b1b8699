import { systemInfo } from '../device/system'

/**
 * Keeps the browser's history equal to the page stack: one entry a page, and below them one without a page. Whoever
 * goes back to that wants to leave the app, or to close what lies over its only page. The stack changes at once; the
 * history follows, since its own moves are asynchronous.
 */
export interface SavedPage {
  id: number
  url: string
  /** Another page has opened it with `nav.ask`. */
  isAsked: boolean
}

interface EntryState {
  pages: SavedPage[]
  /** Those below have no entries yet. */
  isOnly?: boolean
}

const isEntryState = (state: unknown): state is EntryState => Array.isArray((state as EntryState | null)?.pages)

export interface HistoryMirror {
  /** The stack that the present entry remembers, after a reload. */
  saved: () => SavedPage[] | null
  follow: () => void
  stop: () => void
}

/**
 * `onMove` is told the stack of the entry to which the person went with the browser's own keys; it is empty for the lowest.
 */
export function mirrorHistory(wantedPages: () => SavedPage[], onMove: (pages: SavedPage[]) => void): HistoryMirror {
  let entries: SavedPage[] = []
  let position = -1
  let arrived: (() => void) | null = null
  let working = false
  /** Whether the stack may have changed since the last step looked at it. */
  let isDue = false
  let stopped = false
  /**
   * An iPhone's back key passes over entries that were made without a recent tap, to what the tab showed before the app:
   * there, they wait for the first one, and are kept.
   */
  const needsTap = systemInfo().platform === 'ios' && history.length > 1
  let isTapped = !needsTap

  const isSame = (a?: SavedPage, b?: SavedPage) => a !== undefined && b !== undefined && a.id === b.id && a.url === b.url

  function travel(steps: number): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => arrived?.(), 500)
      arrived = () => {
        clearTimeout(timer)
        arrived = null
        resolve()
      }
      position += steps
      history.go(steps)
    })
  }

  function write(way: 'pushState' | 'replaceState', pages: SavedPage[]) {
    history[way]({ pages } satisfies EntryState, '', pages.at(-1)!.url)
    entries = pages
    position = pages.length - 1
  }

  /** One step towards the wanted stack; false when nothing is left to do. */
  async function step(): Promise<boolean> {
    const wanted = wantedPages()
    if (!entries.length && !isTapped) {
      history.replaceState({ pages: wanted, isOnly: true } satisfies EntryState, '', wanted.at(-1)!.url)
      return false
    }
    let shared = 0
    while (shared < wanted.length && isSame(entries[shared], wanted[shared])) shared += 1
    if (shared === wanted.length) {
      if (position === shared - 1) return false
      await travel(shared - 1 - position)
    } else if (position === shared) {
      write('replaceState', wanted.slice(0, shared + 1))
    } else if (position < 0 && needsTap && entries.length) {
      await travel(1)
    } else if (position === shared - 1) {
      if (position < 0) history.replaceState({ pages: [] } satisfies EntryState, '', wanted[0]!.url)
      write('pushState', wanted.slice(0, shared + 1))
    } else {
      await travel(Math.max(shared - 1, 0) - position)
    }
    return true
  }

  async function follow() {
    isDue = true
    if (working) return
    working = true
    try {
      do isDue = false
      while (!stopped && ((await step()) || isDue))
    } finally {
      working = false
    }
  }

  function handlePopState(event: PopStateEvent) {
    if (arrived) return arrived()
    if (!isEntryState(event.state)) return
    const pages = event.state.isOnly ? [] : event.state.pages
    position = pages.length - 1
    if (!isSame(entries[position], pages[position]) && (pages.length || !needsTap)) entries = pages
    onMove(pages)
  }

  function handleTap() {
    isTapped = true
    void follow()
  }

  window.addEventListener('popstate', handlePopState)
  if (!isTapped) window.addEventListener('click', handleTap, { capture: true, once: true })
  return {
    saved() {
      if (!isEntryState(history.state) || !history.state.pages.length) return null
      const { pages, isOnly } = history.state
      if (!isOnly) {
        entries = pages
        position = pages.length - 1
      }
      return pages
    },
    follow: () => void follow(),
    stop() {
      stopped = true
      window.removeEventListener('popstate', handlePopState)
      window.removeEventListener('click', handleTap, true)
    },
  }
}
