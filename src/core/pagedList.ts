import { computed, ref, toRaw, type Ref } from 'vue'
import { useIsCovered, useRetry } from '@/kit/page'
import { latestOnly } from './latest'
import { isLost, isOk, type Id } from './reply'

export interface ListPage<Row> {
  /** Of a reply that is handed on as it came: any but 200 is a failure. */
  code?: number
  rows: Row[]
  /** The rows of all pages, where the server tells. */
  total?: number
}

/** How many pages of a long list are asked for at a time: what else the person wants waits behind them. */
const AT_ONCE = 3

/** Rows that have come again unchanged stay the records that they were, so that their cards are not drawn anew. */
function keepRecords<Row>(before: Row[], now: Row[], id: (row: Row) => Id): Row[] {
  const known = new Map(before.map((row) => [id(row), row]))
  return now.map((row) => {
    const earlier = known.get(id(row))
    return earlier !== undefined && JSON.stringify(earlier) === JSON.stringify(row) ? earlier : row
  })
}

interface PagedListOptions<Row> {
  size?: number
  /** Rows that a page repeats, because newer ones moved them down, are kept once. */
  id?: (row: Row) => Id
  /** For a server that leaves rows out of its pages: only an empty page ends the list, not a short one or `total`. */
  untilEmpty?: boolean
  /**
   * A page with fewer rows than this ends the list, for servers whose pages are not always full. With 0 nothing ends it
   * for good: whoever comes to its end once more asks for the next page.
   */
  endsBelow?: number
  /** For a feed that begins anew once it has shown all: there a page may well come again. */
  goesRound?: boolean
}

/**
 * A list that grows page by page. `PagedList` starts it, elsewhere `refresh` does. Call that again when the filter
 * changes: a reply to the earlier filter is dropped.
 */
export function usePagedList<Row>(
  load: (pageNum: number, pageSize: number) => Promise<ListPage<Row>>,
  { size = 10, id: givenId, untilEmpty = false, endsBelow = untilEmpty ? 1 : undefined, goesRound = false }: PagedListOptions<Row> = {},
) {
  /** Some servers leave the id out: then all that a row holds tells it apart. */
  const id = givenId && ((row: Row) => givenId(row) ?? JSON.stringify(row))
  const rows = ref([]) as Ref<Row[]>
  const state = ref<'idle' | 'loading' | 'failed'>('idle')
  /** Whether the present rows were all there are. */
  const isWhole = ref(false)
  /** How many pages the present rows come from. */
  let pageCount = 0
  /** Where the next load begins: before the end, when rows were dropped and others have moved up. */
  let nextPage = 1
  /**
   * How many pages in a row have ended where the list did. Once, newer rows may have moved it there; again and again, some
   * servers send their last page for those behind it.
   */
  let repeats = 0
  /** The pages last asked for: `retry` asks for the same. */
  let wanted: [first: number, last: number] = [1, 1]
  let failure: unknown
  const begin = latestOnly()
  const isCovered = useIsCovered()

  function withoutRepeats(known: Row[], added: Row[]): Row[] {
    if (!id) return [...known, ...added]
    const seen = new Set(known.map(id))
    return [...known, ...added.filter((row) => !seen.has(id(row)) && seen.add(id(row)))]
  }

  /** Tells a page that has come before: by its last row, or without ids by all of them. */
  const endOf = (page: Row[]) => (id ? id(page.at(-1)!) : JSON.stringify(page))

  function endsWith({ rows, total }: ListPage<Row>, pageNum: number): boolean {
    if (endsBelow !== undefined) return (rows?.length ?? 0) < Math.max(endsBelow, 1)
    if (!rows?.length) return true
    // Some servers count nothing, or only the rows of the page.
    const isCounted = Number(total) > 0 && Number(total) !== size
    return isCounted ? pageNum * size >= Number(total) : rows.length < size
  }

  let running = Promise.resolve()
  /** Loads a page, or several that then show at once. */
  const loadPages = (first: number, last = first) => (running = fetchPages(first, last))

  async function fetchPages(first: number, last: number) {
    const isLatest = begin()
    wanted = [first, last]
    state.value = 'loading'
    const pages: ListPage<Row>[] = []
    try {
      while (first + pages.length <= last) {
        const next = first + pages.length
        if (next > first && isCovered()) throw new Error('The person has gone on')
        const nums = Array.from({ length: Math.min(AT_ONCE, last - next + 1) }, (_, at) => next + at)
        pages.push(...(await Promise.all(nums.map((num) => load(num, size)))))
        if (!isLatest()) return
        const warning = pages.find((page) => !isOk(page))
        if (warning) throw warning
      }
      const added = pages.flatMap((page) => page.rows ?? [])
      const shown = first === 1 ? [] : rows.value
      const isNext = !goesRound && first > pageCount && !!added.length && !!shown.length
      const isRepeat = isNext && endOf(added) === endOf(shown.slice(-added.length))
      repeats = isRepeat ? repeats + 1 : 0
      if (id || !isRepeat) rows.value = withoutRepeats(shown, id ? keepRecords(toRaw(rows.value), added, id) : added)
      const isStuck = repeats > 1
      pageCount = isStuck ? last - repeats : last
      nextPage = pageCount + 1
      isWhole.value = isStuck || pages.some((page, at) => endsWith(page, first + at))
      if (isStuck) repeats = 0
      state.value = 'idle'
    } catch (reason) {
      // The person has been told by the request already.
      console.warn(`Page ${first} of a list did not load:`, reason)
      if (!isLatest()) return
      failure = reason
      state.value = 'failed'
    }
  }

  /** Starts again at the first page. The present rows stay until the new ones are there. */
  async function refresh() {
    isWhole.value = false
    pageCount = 0
    nextPage = 1
    await loadPages(1)
  }

  /**
   * The same for somebody who pulls the list down. When that fails, all stays as it was, and the list goes on from its
   * present end. Resolves with whether the new rows are there.
   */
  async function reload(): Promise<boolean> {
    const before = [isWhole.value, pageCount, nextPage] as const
    const missed = state.value === 'idle' ? undefined : wanted
    await refresh()
    if (state.value !== 'failed') return true
    if (rows.value.length) {
      ;[isWhole.value, pageCount, nextPage] = before
      // What had not come before is still missing.
      if (missed) wanted = missed
      else state.value = 'idle'
    }
    return false
  }

  /** Loads the pages that are there anew, for a person who comes back and wants to find the place again. */
  const renew = () => loadPages(1, Math.max(1, pageCount))

  const keyOf = (row: Row) => (id ? id(row) : toRaw(row))

  /**
   * Takes out rows that the server has removed from the list. Those behind them move up there, so the last page, or
   * as many as have gone, is loaded once more: the next one would pass over the rows that have moved into it.
   */
  async function remove(...gone: Row[]) {
    const keys = new Set(gone.map(keyOf))
    const count = rows.value.length
    rows.value = rows.value.filter((row) => !keys.has(keyOf(row)))
    if (isWhole.value && state.value === 'idle') return
    if (!rows.value.length) return refresh()
    const last = Math.max(1, pageCount)
    const moved = Math.min(nextPage, Math.max(1, last + 1 - Math.ceil((count - rows.value.length) / size)))
    // What is on its way may hold the rows still. Without ids a page's rows cannot be told from the present ones.
    const first = id ? Math.min(moved, state.value === 'idle' ? last : wanted[0], last) : 1
    await loadPages(first, last)
  }

  /** The same without a question to the server: the next load also brings what has moved up meanwhile. */
  async function drop(row: Row) {
    if (!id || state.value !== 'idle') return remove(row)
    rows.value = rows.value.filter((other) => id(other) !== id(row))
    nextPage = Math.min(nextPage, Math.floor(rows.value.length / size) + 1)
  }

  /**
   * A row as the server has it, for what sends or edits the whole record: while the list loads anew it still shows the one
   * of before the last change. Undefined where it has gone, or cannot be known.
   */
  async function newest(row: Row): Promise<Row | undefined> {
    // Further pages leave the rows before them as they are.
    if (wanted[0] === 1) {
      while (state.value === 'loading') await running
      if (state.value === 'failed') await loadPages(...wanted)
      if (state.value !== 'idle') return undefined
    }
    // `row` may be the record of before a reload that has ended since.
    return rows.value.find((other) => keyOf(other) === keyOf(row))
  }

  /** The same as `refresh` for another filter, whose rows have nothing to do with the present ones: these go at once. */
  const restart = () => {
    rows.value = []
    return refresh()
  }

  /** Loads the next page, unless one is on its way, has failed, or was the last. */
  const loadMore = async () => {
    if (state.value === 'idle' && (!isWhole.value || endsBelow === 0)) await loadPages(nextPage, pageCount + 1)
  }

  const retry = useRetry(async (isTapped) => {
    if (state.value === 'failed' && (isTapped || isLost(failure))) await loadPages(...wanted)
  })

  return {
    rows,
    loading: computed(() => state.value === 'loading'),
    failed: computed(() => state.value === 'failed'),
    /** Stays while a whole list is renewed: what follows it on the page keeps its place. */
    finished: computed(() => isWhole.value),
    refresh,
    reload,
    renew,
    remove,
    drop,
    newest,
    restart,
    loadMore,
    /** For a "点击重试": asks for all that the page misses. */
    retry,
  }
}
