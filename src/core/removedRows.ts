import type { ListPage } from './pagedList'

/**
 * For lists whose rows stay visible after they have left the server's list. There, the rows behind them move up into pages that
 * were already loaded, so these are loaded again together with the next page.
 */
export function withRemovedRows<Page extends ListPage<unknown>>(load: (pageNum: number, pageSize: number) => Promise<Page>) {
  let removedCount = 0
  return {
    /** 1 if a row was removed, -1 if it was added again. */
    countRemoved: (change: 1 | -1) => (removedCount = Math.max(0, removedCount + change)),
    async load(pageNum: number, pageSize: number): Promise<Page> {
      const counted = removedCount
      const first = Math.max(1, pageNum - Math.ceil(counted / pageSize))
      const pages = await Promise.all(Array.from({ length: pageNum - first + 1 }, (_, at) => load(first + at, pageSize)))
      // The list has started again, without these rows.
      if (pageNum === 1) removedCount = Math.max(0, removedCount - counted)
      return { ...pages.at(-1)!, rows: pages.flatMap(({ rows }) => rows ?? []) }
    },
  }
}
