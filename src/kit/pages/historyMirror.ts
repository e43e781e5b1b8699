import { systemInfo } from '../device/system'

/**
 * Mirrors the page stack in the browser's history: one entry per page, and one without a page below them. Going back to that one
 * means leaving the app, or closing what lies over its only page. The stack changes at once; the history follows, because it
 * moves asynchronously.
 */
export interface SavedPage {
  id: number
  url: string
  /** Whether another page opened this one with `nav.ask`. */
  isAsked: boolean
}

interface EntryState {
  pages: SavedPage[]
  /** The pages below the top have no entries yet. */
  isOnly?: boolean
}

const isEntryState = (state: unknown): state is EntryState => Array.isArray((state as EntryState | null)?.pages)

export interface HistoryMirror {
  /** The stack saved in the current entry, for use after a reload. */
  saved: () => SavedPage[] | null
  sync: () => void
  stop: () => void
}

/**
 * `onMove` receives the stack of the entry that the user reached with the browser's own keys; it is empty for the lowest entry.
 */
export function mirrorHistory(wantedPages: () => SavedPage[], onMove: (pages: SavedPage[]) => void): HistoryMirror {
  let entries: SavedPage[] = []
  let position = -1
  let onArrival: (() => void) | null = null
  let isSyncing = false
  /** Whether the stack may have changed since the last step. */
  let isDirty = false
  let stopped = false
  /**
   * Safari on iOS skips history entries that were pushed without a recent tap, so going back would leave the app. There, entries
   * are pushed after the first tap, and kept from then on.
   */
  const needsTap = systemInfo().platform === 'ios' && history.length > 1
  let isTapped = !needsTap

  const isSame = (a?: SavedPage, b?: SavedPage) => a !== undefined && b !== undefined && a.id === b.id && a.url === b.url

  function travel(steps: number): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => onArrival?.(), 500)
      onArrival = () => {
        clearTimeout(timer)
        onArrival = null
        resolve()
      }
      position += steps
      history.go(steps)
    })
  }

  function write(method: 'pushState' | 'replaceState', pages: SavedPage[]) {
    history[method]({ pages } satisfies EntryState, '', pages.at(-1)!.url)
    entries = pages
    position = pages.length - 1
  }

  /** Takes one step towards the wanted stack; false when nothing is left to do. */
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

  async function sync() {
    isDirty = true
    if (isSyncing) return
    isSyncing = true
    try {
      do isDirty = false
      while (!stopped && ((await step()) || isDirty))
    } finally {
      isSyncing = false
    }
  }

  function handlePopState(event: PopStateEvent) {
    if (onArrival) return onArrival()
    if (!isEntryState(event.state)) return
    const pages = event.state.isOnly ? [] : event.state.pages
    position = pages.length - 1
    if (!isSame(entries[position], pages[position]) && (pages.length || !needsTap)) entries = pages
    onMove(pages)
  }

  function handleTap() {
    isTapped = true
    void sync()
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
    sync: () => void sync(),
    stop() {
      stopped = true
      window.removeEventListener('popstate', handlePopState)
      window.removeEventListener('click', handleTap, true)
    },
  }
}
