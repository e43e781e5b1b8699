import type { ListPage } from '@/core/pagedList'

type Load<Row> = (pageNum: number, pageSize: number) => Promise<ListPage<Row>>

/**
 * For a list whose rows stay on the screen after they have left it on the server: those behind them have moved up there,
 * into pages that were loaded already. Before the next page these are asked for again.
 */
export function withLeavers<Row>(load: Load<Row>) {
  let gone = 0
  return {
    /** 1 when a row has left, -1 when it has come back. */
    count: (change: 1 | -1) => (gone = Math.max(0, gone + change)),
    async load(pageNum: number, pageSize: number): Promise<ListPage<Row>> {
      const first = Math.max(1, pageNum - Math.ceil(gone / pageSize))
      const pages = await Promise.all(Array.from({ length: pageNum - first + 1 }, (_, at) => load(first + at, pageSize)))
      return { ...pages.at(-1)!, rows: pages.flatMap(({ rows }) => rows ?? []) }
    },
  }
}
