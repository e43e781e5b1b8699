import { expect, test, vi } from 'vitest'
import { usePagedList, type ListPage } from './pagedList'

const numbers = (first: number, count: number) => Array.from({ length: count }, (_, index) => first + index)

test('loads page after page until a short one', async () => {
  const load = vi.fn(async (pageNum: number) => ({ rows: numbers(pageNum * 10, pageNum < 3 ? 3 : 1) }))
  const list = usePagedList(load, { size: 3 })
  await list.refresh()
  await Promise.all([list.loadMore(), list.loadMore()])
  expect(list.finished.value).toBe(false)
  await list.loadMore()
  await list.loadMore()
  expect(load.mock.calls).toEqual([
    [1, 3],
    [2, 3],
    [3, 3],
  ])
  expect(list.rows.value).toEqual([10, 11, 12, 20, 21, 22, 30])
  expect(list.finished.value).toBe(true)
})

test.each([
  ['ends a list whose last page is full', [[1, 2], [3, 4], []], 4, 2],
  ['continues a list after an incomplete page', [[1], [2, 3], [4]], 6, 3],
  ['may be a string', [[1], [2, 3], [4]], '6', 3],
  ['does not continue a list after an empty page', [[1, 2], []], 99, 2],
  ['may be null', [[1, 2], [3, 4], [5]], null, 3],
  ['is ignored if it is 0', [[1, 2], [3, 4], [5]], 0, 3],
  ['is ignored if it only counts the rows of a page', [[1, 2], [3, 4], [5]], 2, 3],
])('the total %s', async (_, pages, total, count) => {
  const load = vi.fn(async (pageNum: number) => ({ rows: pages[pageNum - 1] ?? [], total: total as number }))
  const list = usePagedList(load, { size: 2 })
  for (let turn = 0; turn < 5; turn++) await list.loadMore()
  expect([list.rows.value, list.finished.value, load.mock.calls.length]).toEqual([pages.flat(), true, count])
})

test('stops when the server keeps sending its last page', async () => {
  const load = vi.fn(async (pageNum: number) => ({ rows: pageNum === 1 ? [1, 2] : [3, 4] }))
  const list = usePagedList(load, { size: 2, untilEmpty: true, id: (row) => row })
  for (let turn = 0; turn < 5; turn++) await list.loadMore()
  expect([list.rows.value, list.finished.value, load.mock.calls.length]).toEqual([[1, 2, 3, 4], true, 4])
})

test('stops on a repeated last page even if its rows have no ids', async () => {
  const load = vi.fn(async () => ({ rows: ['a', 'a'], total: 2 }))
  const list = usePagedList(load, { size: 2 })
  for (let turn = 0; turn < 5; turn++) await list.loadMore()
  expect([list.rows.value, list.finished.value, load.mock.calls.length]).toEqual([['a', 'a'], true, 3])
  await list.reloadPages()
  expect(list.rows.value).toEqual(['a', 'a'])
})

test('keeps all rows if the server leaves out their ids', async () => {
  const load = async (pageNum: number) => ({ rows: numbers(pageNum * 2, pageNum < 4 ? 2 : 1).map((price) => ({ price })) })
  const list = usePagedList<{ id?: number; price: number }>(load, { size: 2, id: ({ id }) => id! })
  for (let turn = 0; turn < 5; turn++) await list.loadMore()
  expect(list.rows.value.map(({ price }) => price)).toEqual(numbers(2, 7))
})

test('keeps loading when newer rows push known ones onto the next page', async () => {
  let all = [1, 2, 3, 4]
  const load = async (pageNum: number) => ({ rows: all.slice(pageNum * 2 - 2, pageNum * 2) })
  const list = usePagedList(load, { size: 2, id: (row) => row })
  await list.loadMore()
  all = [8, 9, ...all]
  for (let turn = 0; turn < 3; turn++) await list.loadMore()
  expect(list.rows.value).toEqual([1, 2, 3, 4])
})

test('drops the reply to an earlier filter', async () => {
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

test('loads a failed page again on retry', async () => {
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

test('keeps its rows and its next page when a pull to refresh fails', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const load = vi.fn(async (pageNum: number) => ({ rows: [pageNum, pageNum] }))
  const list = usePagedList(load, { size: 2 })
  await list.refresh()
  await list.loadMore()
  load.mockRejectedValueOnce(500)
  expect(await list.reload()).toBe(false)
  await list.loadMore()
  expect(list.rows.value).toEqual([1, 1, 2, 2, 3, 3])
  expect(await list.reload()).toBe(true)
  expect(list.rows.value).toEqual([1, 1])
})

test('reloads all loaded pages and shows them together', async () => {
  let stock = numbers(1, 7)
  const list = usePagedList(async (pageNum, size) => ({ rows: stock.slice((pageNum - 1) * size, pageNum * size) }), { size: 2 })
  await list.refresh()
  await list.loadMore()
  await list.loadMore()
  stock = numbers(0, 7)
  const renewal = list.reloadPages()
  expect(list.rows.value).toEqual(numbers(1, 6))
  await renewal
  expect(list.rows.value).toEqual(numbers(0, 6))
  await list.loadMore()
  expect([list.rows.value.at(-1), list.finished.value]).toEqual([6, true])

  // Content below a complete list does not move during the reload.
  stock = numbers(0, 9)
  const next = list.reloadPages()
  expect([list.loading.value, list.finished.value]).toEqual([true, true])
  await next
  expect(list.finished.value).toBe(false)
})

test('ends only on an empty page if the server leaves rows out of its pages', async () => {
  const pages = [[1, 2], [3], [4, 5]]
  const list = usePagedList(async (pageNum) => ({ rows: pages[pageNum - 1] ?? [], total: 2 }), { size: 2, untilEmpty: true })
  await list.refresh()
  for (let turn = 0; turn < 5; turn++) await list.loadMore()
  expect([list.rows.value, list.finished.value]).toEqual([[1, 2, 3, 4, 5], true])
  await list.reloadPages()
  expect([list.rows.value, list.finished.value]).toEqual([[1, 2, 3, 4, 5], true])
})

test('retries a failed reload with all its pages, so that the scroll position stays', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const load = vi.fn(async (pageNum: number, size: number) => ({ rows: numbers(pageNum * size, size) }))
  const list = usePagedList(load, { size: 2 })
  await list.refresh()
  await list.loadMore()
  load.mockRejectedValueOnce(500)
  await list.reloadPages()
  await list.retry()
  expect([list.failed.value, list.rows.value]).toEqual([false, numbers(2, 4)])
})

test.each([
  ['with ids', { id: (row: { id: number }) => row.id }],
  ['without ids', {}],
])('loses, repeats or skips no row after removals (%s)', async (_, options) => {
  let stock = numbers(1, 9).map((id) => ({ id }))
  const list = usePagedList(async (pageNum, size) => ({ rows: stock.slice((pageNum - 1) * size, pageNum * size) }), { size: 3, ...options })
  const take = (id: number) => {
    stock = stock.filter((row) => row.id !== id)
    return list.remove(list.rows.value.find((row) => row.id === id)!)
  }
  await list.refresh()
  await list.loadMore()
  await take(2)
  expect(list.rows.value.map(({ id }) => id)).toEqual([1, 3, 4, 5, 6, 7])
  // Two removals at once, while the next page is loading.
  await Promise.all([list.loadMore(), take(1), take(7)])
  for (let turn = 0; turn < 3; turn++) await list.loadMore()
  expect([list.rows.value.map(({ id }) => id), list.finished.value]).toEqual([[3, 4, 5, 6, 8, 9], true])
})

test('gives the newest version of a row after a reload, even if the first attempt fails', async () => {
  let all = [
    { id: 1, price: 5 },
    { id: 2, price: 5 },
  ]
  const load = vi.fn(async () => ({ rows: all }))
  const list = usePagedList(load, { size: Infinity, id: ({ id }) => id })
  await list.refresh()
  const [one, two] = list.rows.value
  all = [{ id: 1, price: 7 }]
  load.mockRejectedValueOnce(new Error('Network Error'))
  void list.reloadPages()
  expect(await list.findLatest(one!)).toEqual({ id: 1, price: 7 })
  expect(await list.findLatest(two!)).toBeUndefined()
  expect(load).toHaveBeenCalledTimes(3)
})

test('gives the newest version of a row from before a reload, even after further pages or a failed pull', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  let price = 5
  const load = vi.fn(async (pageNum: number) => ({ rows: [{ id: pageNum, price }] }))
  const list = usePagedList(load, { size: 1, id: ({ id }) => id })
  await list.refresh()
  const [shown] = list.rows.value
  price = 6
  await list.reloadPages()
  await list.loadMore()
  expect(await list.findLatest(shown!)).toEqual({ id: 1, price: 6 })

  price = 7
  load.mockRejectedValueOnce(500)
  await list.reloadPages()
  load.mockRejectedValueOnce(500)
  await list.reload()
  expect(await list.findLatest(shown!)).toEqual({ id: 1, price: 7 })
  expect(list.rows.value).toHaveLength(2)
})

test('removes more rows at once than a page holds', async () => {
  let stock = numbers(1, 12).map((id) => ({ id }))
  const load = vi.fn(async (pageNum: number, size: number) => ({ rows: stock.slice((pageNum - 1) * size, pageNum * size) }))
  const list = usePagedList(load, { size: 2, id: ({ id }) => id })
  await list.refresh()
  for (let turn = 0; turn < 3; turn++) await list.loadMore()
  const removed = list.rows.value.filter(({ id }) => [1, 2, 4, 6, 7].includes(id))
  stock = stock.filter(({ id }) => !removed.some((row) => row.id === id))
  load.mockClear()
  await list.remove(...removed)
  expect(load.mock.calls.map(([page]) => page)).toEqual([2, 3, 4])
  for (let turn = 0; turn < 3; turn++) await list.loadMore()
  expect(list.rows.value.map(({ id }) => id)).toEqual([3, 5, 8, 9, 10, 11, 12])
})

test('reloads a long list three pages at a time and keeps the objects of unchanged rows', async () => {
  let price = 10
  let atOnce = 0
  let most = 0
  const list = usePagedList(
    async (pageNum, size) => {
      most = Math.max(most, ++atOnce)
      await new Promise((resolve) => setTimeout(resolve))
      atOnce -= 1
      return { rows: numbers(pageNum * size, size).map((id) => ({ id, price: id === 5 ? price : 1 })) }
    },
    { size: 2, id: ({ id }) => id },
  )
  await list.refresh()
  for (let turn = 0; turn < 7; turn++) await list.loadMore()
  const before = [...list.rows.value]
  price = 20
  await list.reloadPages()
  expect([most, list.rows.value.length]).toEqual([3, 16])
  expect(list.rows.value.filter((row, at) => row !== before[at])).toEqual([{ id: 5, price: 20 }])
})
