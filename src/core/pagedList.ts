import { computed, ref, type Ref } from 'vue'
import type { Id } from './reply'

export interface ListPage<Row> {
  rows: Row[]
  /** The rows of all pages, where the server tells. */
  total?: number
}

interface PagedListOptions<Row> {
  size?: number
  /** Rows that a page repeats, because newer ones moved them down, are kept once. */
  id?: (row: Row) => Id
}

/**
 * A list that grows page by page. Call `refresh` to start, and again when the filter changes:
 * a reply to the earlier filter is dropped.
 */
export function usePagedList<Row>(
  load: (pageNum: number, pageSize: number) => Promise<ListPage<Row>>,
  { size = 10, id }: PagedListOptions<Row> = {},
) {
  const rows = ref([]) as Ref<Row[]>
  const state = ref<'idle' | 'loading' | 'failed'>('idle')
  /** Whether the present rows were all there are. */
  const isWhole = ref(false)
  let nextPage = 1
  let latest = 0

  function withoutRepeats(known: Row[], added: Row[]): Row[] {
    if (!id) return [...known, ...added]
    const seen = new Set(known.map(id))
    return [...known, ...added.filter((row) => !seen.has(id(row)) && seen.add(id(row)))]
  }

  /** Loads a page, or several that then show at once. */
  async function loadPage(pageNum: number, lastNum = pageNum) {
    const own = ++latest
    state.value = 'loading'
    const nums = Array.from({ length: lastNum - pageNum + 1 }, (_, at) => pageNum + at)
    try {
      const pages = await Promise.all(nums.map((num) => load(num, size)))
      if (own !== latest) return
      const added = pages.flatMap((page) => page.rows ?? [])
      const isLast = pages.some(
        (page, at) => (page.rows ?? []).length < size || (page.total !== undefined && nums[at]! * size >= page.total),
      )
      rows.value = withoutRepeats(pageNum === 1 ? [] : rows.value, added)
      nextPage = lastNum + 1
      isWhole.value = isLast
      state.value = 'idle'
    } catch (reason) {
      // The person has been told by the request already; `retry` asks for the same page.
      console.warn(`Page ${pageNum} of a list did not load:`, reason)
      if (own === latest) state.value = 'failed'
    }
  }

  /** Starts again at the first page. The present rows stay until the new ones are there. */
  async function refresh() {
    isWhole.value = false
    nextPage = 1
    await loadPage(1)
  }

  /** Loads the pages that are there anew, for a person who comes back and wants to find the place again. */
  async function renew() {
    nextPage = 1
    await loadPage(1, Math.max(1, Math.ceil(rows.value.length / size)))
  }

  /** The same as `refresh` for another filter, whose rows have nothing to do with the present ones: these go at once. */
  const restart = () => {
    rows.value = []
    return refresh()
  }

  /** Loads the next page, unless one is on its way, has failed, or was the last. */
  const loadMore = async () => {
    if (state.value === 'idle' && !isWhole.value) await loadPage(nextPage)
  }

  const retry = async () => {
    if (state.value === 'failed') await loadPage(nextPage)
  }

  return {
    rows,
    loading: computed(() => state.value === 'loading'),
    failed: computed(() => state.value === 'failed'),
    /** Stays while a whole list is renewed: what follows it on the page keeps its place. */
    finished: computed(() => isWhole.value),
    refresh,
    renew,
    restart,
    loadMore,
    retry,
  }
}
