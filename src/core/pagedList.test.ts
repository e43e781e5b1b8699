import { expect, test, vi } from 'vitest'
import { usePagedList, type ListPage } from './pagedList'

const numbers = (first: number, count: number) => Array.from({ length: count }, (_, index) => first + index)

test('pages follow each other until a short one', async () => {
  const load = vi.fn(async (pageNum: number) => ({ rows: numbers(pageNum * 10, pageNum < 3 ? 3 : 1) }))
  const list = usePagedList(load, { size: 3 })
  await list.refresh()
  await Promise.all([list.loadMore(), list.loadMore()])
  expect(list.finished.value).toBe(false)
  await list.loadMore()
  await list.loadMore()
  expect(load.mock.calls).toEqual([[1, 3], [2, 3], [3, 3]])
  expect(list.rows.value).toEqual([10, 11, 12, 20, 21, 22, 30])
  expect(list.finished.value).toBe(true)
})

test('the total ends a list whose last page is full', async () => {
  const list = usePagedList(async () => ({ rows: [1, 2], total: 2 }), { size: 2 })
  await list.refresh()
  expect(list.finished.value).toBe(true)
})

test('a reply to an earlier filter is dropped, whenever it comes', async () => {
  const replies: ((page: ListPage<string>) => void)[] = []
  const list = usePagedList<string>(() => new Promise((resolve) => replies.push(resolve)))
  const [old, current] = [list.refresh(), list.refresh()]
  replies[0]!({ rows: ['old'] })
  await old
  expect([list.rows.value, list.loading.value]).toEqual([[], true])
  replies[1]!({ rows: ['new'] })
  await current
  expect(list.rows.value).toEqual(['new'])
})

test('a failed page is asked for again', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const load = vi.fn(async (pageNum: number) => ({ rows: [{ id: pageNum }, { id: pageNum + 1 }] }))
  const list = usePagedList(load, { size: 2, id: (row) => row.id })
  await list.refresh()
  load.mockRejectedValueOnce(500)
  await list.loadMore()
  await list.loadMore()
  expect([list.failed.value, load.mock.calls.length]).toEqual([true, 2])
  await list.retry()
  expect(load).toHaveBeenLastCalledWith(2, 2)
  expect(list.rows.value.map(({ id }) => id)).toEqual([1, 2, 3])
})

test('all pages that were there are renewed, and show together', async () => {
  let stock = numbers(1, 7)
  const list = usePagedList(async (pageNum, size) => ({ rows: stock.slice((pageNum - 1) * size, pageNum * size) }), { size: 2 })
  await list.refresh()
  await list.loadMore()
  await list.loadMore()
  stock = numbers(0, 7)
  const renewal = list.renew()
  expect(list.rows.value).toEqual(numbers(1, 6))
  await renewal
  expect(list.rows.value).toEqual(numbers(0, 6))
  await list.loadMore()
  expect([list.rows.value.at(-1), list.finished.value]).toEqual([6, true])

  // What stands below a whole list keeps its place.
  stock = numbers(0, 9)
  const next = list.renew()
  expect([list.loading.value, list.finished.value]).toEqual([true, true])
  await next
  expect(list.finished.value).toBe(false)
})
