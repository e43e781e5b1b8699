import { computed, ref, toRaw, type Ref } from 'vue'
import { useIsCovered, useRetry } from '@/kit/page'
import { latestOnly } from './latest'
import { gotNoReply, isOk, type Id } from './reply'

export interface ListPage<Row> {
  /** Present if `load` returns the server's reply as it is. Any code but 200 is a failure. */
  code?: number
  rows: Row[]
  /** Number of rows on all pages, if the server sends it. */
  total?: number
}

/** How many pages of a long list are requested at the same time, so that they don't hold up other requests. */
const MAX_PARALLEL_PAGES = 3

/** Keeps the objects of unchanged rows, so that their cards are not rendered again. */
function reuseUnchangedRows<Row>(before: Row[], now: Row[], id: (row: Row) => Id): Row[] {
  const known = new Map(before.map((row) => [id(row), row]))
  return now.map((row) => {
    const earlier = known.get(id(row))
    return earlier !== undefined && JSON.stringify(earlier) === JSON.stringify(row) ? earlier : row
  })
}

interface PagedListOptions<Row> {
  size?: number
  /** Identifies a row. If newer rows push it onto the next page, it is still listed only once. */
  id?: (row: Row) => Id
  /** For servers that leave rows out of their pages: only an empty page ends the list, not a short one or `total`. */
  untilEmpty?: boolean
  /**
   * A page with fewer rows than this ends the list, for servers whose pages are not always full. With 0 the list never ends for
   * good: scrolling to its end again requests the next page.
   */
  endsBelow?: number
  /** For a feed that starts over after its last page, where repeated pages are normal. */
  isLooping?: boolean
}

/**
 * A list that loads page by page. `PagedList` starts it; without that component, call `refresh`. Call `refresh` again when the
 * filter changes: the reply to the earlier filter is then dropped.
 */
export function usePagedList<Row>(
  load: (pageNum: number, pageSize: number) => Promise<ListPage<Row>>,
  { size = 10, id: givenId, untilEmpty = false, endsBelow = untilEmpty ? 1 : undefined, isLooping = false }: PagedListOptions<Row> = {},
) {
  /** Some servers leave the id out. The whole content of a row then identifies it. */
  const id = givenId && ((row: Row) => givenId(row) ?? JSON.stringify(row))
  const rows = ref([]) as Ref<Row[]>
  const state = ref<'idle' | 'loading' | 'failed'>('idle')
  /** Whether the current rows are the complete list. */
  const isComplete = ref(false)
  /** How many pages the current rows come from. */
  let pageCount = 0
  /** The page to load next. It lies before the end of the list if rows were dropped and later ones have moved up. */
  let nextPage = 1
  /**
   * How many pages in a row have ended with the row that was already last in the list. One can be due to newer rows that push
   * others down. Two mean that the server repeats its last page.
   */
  let repeats = 0
  /** The pages requested last, which `retry` requests again. */
  let requestedPages: [first: number, last: number] = [1, 1]
  let failure: unknown
  const startRequest = latestOnly()
  const isCovered = useIsCovered()

  function withoutRepeats(known: Row[], added: Row[]): Row[] {
    if (!id) return [...known, ...added]
    const seen = new Set(known.map(id))
    return [...known, ...added.filter((row) => !seen.has(id(row)) && seen.add(id(row)))]
  }

  /** Identifies a page, to recognise a repeated one: by its last row, or by all of them if they have no ids. */
  const pageKey = (page: Row[]) => (id ? id(page.at(-1)!) : JSON.stringify(page))

  function isLastPage({ rows, total }: ListPage<Row>, pageNum: number): boolean {
    if (endsBelow !== undefined) return (rows?.length ?? 0) < Math.max(endsBelow, 1)
    if (!rows?.length) return true
    // Some servers send no total, or only the number of rows on the page.
    const isCounted = Number(total) > 0 && Number(total) !== size
    return isCounted ? pageNum * size >= Number(total) : rows.length < size
  }

  let running = Promise.resolve()
  /** Loads one page, or several that then appear together. */
  const loadPages = (first: number, last = first) => (running = fetchPages(first, last))

  async function fetchPages(first: number, last: number) {
    const isLatest = startRequest()
    requestedPages = [first, last]
    state.value = 'loading'
    const pages: ListPage<Row>[] = []
    try {
      while (first + pages.length <= last) {
        const next = first + pages.length
        if (next > first && isCovered()) throw new Error('The user has opened another page')
        const nums = Array.from({ length: Math.min(MAX_PARALLEL_PAGES, last - next + 1) }, (_, at) => next + at)
        pages.push(...(await Promise.all(nums.map((num) => load(num, size)))))
        if (!isLatest()) return
        const warning = pages.find((page) => !isOk(page))
        if (warning) throw warning
      }
      const added = pages.flatMap((page) => page.rows ?? [])
      const shown = first === 1 ? [] : rows.value
      const isNext = !isLooping && first > pageCount && !!added.length && !!shown.length
      const isRepeat = isNext && pageKey(added) === pageKey(shown.slice(-added.length))
      repeats = isRepeat ? repeats + 1 : 0
      if (id || !isRepeat) rows.value = withoutRepeats(shown, id ? reuseUnchangedRows(toRaw(rows.value), added, id) : added)
      const isStuck = repeats > 1
      pageCount = isStuck ? last - repeats : last
      nextPage = pageCount + 1
      isComplete.value = isStuck || pages.some((page, at) => isLastPage(page, first + at))
      if (isStuck) repeats = 0
      state.value = 'idle'
    } catch (reason) {
      // The request has already shown an error.
      console.warn(`Page ${first} of a list could not be loaded:`, reason)
      if (!isLatest()) return
      failure = reason
      state.value = 'failed'
    }
  }

  /** Starts again at the first page. The current rows stay until the new ones arrive. */
  async function refresh() {
    isComplete.value = false
    pageCount = 0
    nextPage = 1
    await loadPages(1)
  }

  /**
   * For a pull to refresh: same as `refresh`, but if it fails, the list stays as it was and continues from its current end.
   * Resolves with whether the new rows have arrived.
   */
  async function reload(): Promise<boolean> {
    const before = [isComplete.value, pageCount, nextPage] as const
    const missed = state.value === 'idle' ? undefined : requestedPages
    await refresh()
    if (state.value !== 'failed') return true
    if (rows.value.length) {
      ;[isComplete.value, pageCount, nextPage] = before
      // Pages that were missing before the pull still have to be retried.
      if (missed) requestedPages = missed
      else state.value = 'idle'
    }
    return false
  }

  /** Reloads all pages loaded so far, so that a returning user finds the same place in the list. */
  const reloadPages = () => loadPages(1, Math.max(1, pageCount))

  const keyOf = (row: Row) => (id ? id(row) : toRaw(row))

  /**
   * Removes rows that the server has removed from its list. Later rows move up there, so the last page is reloaded, or more pages
   * after many removals. Otherwise the next page would miss the rows that moved up.
   */
  async function remove(...removed: Row[]) {
    const keys = new Set(removed.map(keyOf))
    const count = rows.value.length
    rows.value = rows.value.filter((row) => !keys.has(keyOf(row)))
    if (isComplete.value && state.value === 'idle') return
    if (!rows.value.length) return refresh()
    const last = Math.max(1, pageCount)
    const moved = Math.min(nextPage, Math.max(1, last + 1 - Math.ceil((count - rows.value.length) / size)))
    // A load in progress may still return the removed rows. Without ids, repeated rows cannot be recognised, so all pages are
    // reloaded.
    const first = id ? Math.min(moved, state.value === 'idle' ? last : requestedPages[0], last) : 1
    await loadPages(first, last)
  }

  /** Same as `remove`, but without a request: the next load also brings the rows that have moved up. */
  async function removeLocally(row: Row) {
    if (!id || state.value !== 'idle') return remove(row)
    rows.value = rows.value.filter((other) => id(other) !== id(row))
    nextPage = Math.min(nextPage, Math.floor(rows.value.length / size) + 1)
  }

  /**
   * Resolves with the row as the server has it now, for code that sends or edits the whole record: during a reload, the list
   * still shows the row from before the last change. Resolves with undefined if the row is gone or cannot be loaded.
   */
  async function findLatest(row: Row): Promise<Row | undefined> {
    // Loading further pages leaves the existing rows as they are.
    if (requestedPages[0] === 1) {
      while (state.value === 'loading') await running
      if (state.value === 'failed') await loadPages(...requestedPages)
      if (state.value !== 'idle') return undefined
    }
    // `row` may be an object from before the last reload.
    return rows.value.find((other) => keyOf(other) === keyOf(row))
  }

  /** Same as `refresh`, but removes the current rows at once, because they don't match the new filter. */
  const restart = () => {
    rows.value = []
    return refresh()
  }

  /** Loads the next page, unless a page is loading or has failed, or the list is complete. */
  const loadMore = async () => {
    if (state.value === 'idle' && (!isComplete.value || endsBelow === 0)) await loadPages(nextPage, pageCount + 1)
  }

  const retry = useRetry(async (isTapped) => {
    if (state.value === 'failed' && (isTapped || gotNoReply(failure))) await loadPages(...requestedPages)
  })

  return {
    rows,
    loading: computed(() => state.value === 'loading'),
    failed: computed(() => state.value === 'failed'),
    /** Stays true while a complete list is reloaded, so that the content below it does not move. */
    finished: computed(() => isComplete.value),
    refresh,
    reload,
    reloadPages,
    remove,
    removeLocally,
    findLatest,
    restart,
    loadMore,
    /** For "点击重试" buttons: reloads everything on the page that failed. */
    retry,
  }
}
