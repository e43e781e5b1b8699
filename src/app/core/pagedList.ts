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
  const state = ref<'idle' | 'loading' | 'failed' | 'finished'>('idle')
  let nextPage = 1
  let latest = 0

  function withoutRepeats(known: Row[], added: Row[]): Row[] {
    if (!id) return [...known, ...added]
    const seen = new Set(known.map(id))
    return [...known, ...added.filter((row) => !seen.has(id(row)) && seen.add(id(row)))]
  }

  async function loadPage(pageNum: number) {
    const own = ++latest
    state.value = 'loading'
    try {
      const page = await load(pageNum, size)
      if (own !== latest) return
      const added = page.rows ?? []
      rows.value = withoutRepeats(pageNum === 1 ? [] : rows.value, added)
      nextPage = pageNum + 1
      const isLast = added.length < size || (page.total !== undefined && pageNum * size >= page.total)
      state.value = isLast ? 'finished' : 'idle'
    } catch (reason) {
      // The person has been told by the request already; `retry` asks for the same page.
      console.warn(`Page ${pageNum} of a list did not load:`, reason)
      if (own === latest) state.value = 'failed'
    }
  }

  /** Starts again at the first page. The present rows stay until the new ones are there. */
  async function refresh() {
    nextPage = 1
    await loadPage(1)
  }

  /** Loads the next page, unless one is on its way, has failed, or was the last. */
  const loadMore = async () => {
    if (state.value === 'idle') await loadPage(nextPage)
  }

  const retry = async () => {
    if (state.value === 'failed') await loadPage(nextPage)
  }

  return {
    rows,
    loading: computed(() => state.value === 'loading'),
    failed: computed(() => state.value === 'failed'),
    finished: computed(() => state.value === 'finished'),
    refresh,
    loadMore,
    retry,
  }
}
