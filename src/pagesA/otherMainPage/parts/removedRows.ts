import type { ListPage } from '@/core/pagedList'

type Load<Row> = (pageNum: number, pageSize: number) => Promise<ListPage<Row>>

/**
 * For lists whose rows stay visible after they were removed on the server. There, the rows behind them move up into pages that
 * were already loaded, so these are loaded again together with the next page.
 */
export function withRemovedRows<Row>(load: Load<Row>) {
  let removedCount = 0
  return {
    /** 1 if a row was removed, -1 if it was added again. */
    countRemoved: (change: 1 | -1) => (removedCount = Math.max(0, removedCount + change)),
    async load(pageNum: number, pageSize: number): Promise<ListPage<Row>> {
      const first = Math.max(1, pageNum - Math.ceil(removedCount / pageSize))
      const pages = await Promise.all(Array.from({ length: pageNum - first + 1 }, (_, at) => load(first + at, pageSize)))
      return { ...pages.at(-1)!, rows: pages.flatMap(({ rows }) => rows ?? []) }
    },
  }
}
