import { expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import PriceText from '@/components/page/PriceText.vue'
import { usePagedList } from '@/core/pagedList'
import { logoImage } from '@/core/pictures'
import { nav } from '@/kit/nav'
import PagedList from '@/components/list/PagedList.vue'
import ProductListRow from '@/components/goods/ProductListRow.vue'
import { mount, touch } from '../../../test/mountComponent'

const settle = () => new Promise((resolve) => setTimeout(resolve))

test('shows each state of a list, and reloads the list when it is pulled', async () => {
  let answer: number | 'failure' = 'failure'
  const load = vi.fn(async (page: number) => {
    if (answer === 'failure') throw new Error('Network Error')
    return { rows: Array.from({ length: answer }, (_, index) => ({ id: `${page}-${index}` })) }
  })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const list = usePagedList(load, { size: 2 })
  const screen = mount(
    PagedList,
    { list, rowKey: 'id', pull: true, emptyText: '暂无订单' },
    { default: ({ row }: { row: { id: string } }) => h('b', row.id) },
  )
  const text = () => screen.element.textContent!.trim()
  screen.find('[aria-label=加载中]')
  await settle()
  expect(text()).toBe('加载失败，点击重试')

  answer = 2
  await screen.tap('加载失败，点击重试')
  await settle()
  expect(text()).toBe('1-01-1 加载中...')

  answer = 'failure'
  await list.loadMore()
  await nextTick()
  expect(text()).toBe('1-01-1加载失败，点击重试')
  answer = 1
  await list.retry()
  await settle()
  expect(text()).toBe('1-01-12-0没有更多了')

  answer = 0
  touch(screen.find('b'), 'touchstart', [0, 0])
  touch(screen.find('b'), 'touchmove', [0, 200])
  touch(screen.find('b'), 'touchend')
  await settle()
  expect(text()).toBe('刷新完成暂无订单')
  expect(load.mock.calls.map(([page]) => page)).toEqual([1, 1, 2, 2, 1])
})

test('loads the next page while the end of the list is near', async () => {
  let report: (entries: { isIntersecting: boolean }[]) => void = () => {}
  let isNear = true
  class Observer {
    constructor(callback: typeof report) {
      report = callback
    }
    observe = () => report([{ isIntersecting: isNear }])
    disconnect = () => {}
  }
  vi.stubGlobal('IntersectionObserver', Observer)
  const load = vi.fn(async (page: number) => {
    // Three pages fill the screen.
    isNear = page < 3
    return { rows: [page, page] }
  })
  mount(PagedList, { list: usePagedList(load, { size: 2 }) }, { default: () => 'row' })
  for (let turn = 0; turn < 9; turn++) await settle()
  expect(load).toHaveBeenCalledTimes(3)
  report([{ isIntersecting: false }, { isIntersecting: true }])
  await settle()
  expect(load).toHaveBeenCalledTimes(4)
  vi.unstubAllGlobals()
})

test('loads another list that is shown in the same place, while the first one keeps its rows', async () => {
  const [left, right] = ['left', 'right'].map((name) => usePagedList(async () => ({ rows: [{ id: name }] })))
  const screen = mount(PagedList, { list: left }, { default: ({ row }: { row: { id: string } }) => row.id })
  await settle()
  for (const [list, text] of [
    [right, 'right'],
    [left, 'left'],
  ] as const) {
    await screen.set({ list })
    await settle()
    expect(screen.element.textContent).toContain(text)
  }
})

test.each([
  [12.5, '￥12.50', '￥12.5', '￥12.5'],
  ['12.50', '￥12.50', '￥12.50', '￥12.50'],
  [12, '￥12.00', '￥12.00', '￥12'],
  ['12.', '￥12.00', '￥12.', '￥12'],
  ['1999.999', '￥2000.00', '￥1999.999', '￥1999.999'],
  [undefined, '￥0.00', '￥0.00', '￥'],
  [null, '￥0.00', '￥0.00', '￥'],
  ['', '￥0.00', '￥0.00', '￥'],
  [0, '￥0.00', '￥0.00', '￥0'],
  ['0.00', '￥0.00', '￥0.00', '￥0'],
])('formats the price %j', (price, rounded, asWritten, short) => {
  expect(mount(PriceText, { price }).element.textContent).toBe(rounded)
  expect(mount(PriceText, { price, asWritten: true }).element.textContent).toBe(asWritten)
  expect(mount(PriceText, { price, short: true }).element.textContent).toBe(short)
})

test('distributes goods over two even columns, where they stay when more arrive', async () => {
  const push = vi.spyOn(nav, 'push').mockReturnValue(true)
  const goods = Array.from({ length: 9 }, (_, id) => ({
    id,
    prodName: `goods ${id}`,
    pic: `/${id}.png`,
    price: 9.9,
    refPoints: id === 0 ? 5 : -1,
  }))
  const grid = mount(ProductListRow, { productList: [] })
  expect(grid.element.textContent).toBe('')
  const columns = () =>
    [...grid.element.querySelectorAll('.column')].map((column) =>
      [...column.querySelectorAll('.name')].map((name) => Number(name.textContent!.slice(6))),
    )

  await grid.set({ productList: goods.slice(0, 6) })
  const [left, right] = columns()
  expect(Math.abs(left!.length - right!.length)).toBeLessThan(2)
  await grid.set({ productList: goods })
  expect(columns().map((column, side) => column.slice(0, [left, right][side]!.length))).toEqual([left, right])
  expect(columns().flat().sort()).toEqual(goods.map(({ id }) => id))
  expect(grid.element.textContent!.match(/购买赠送.*?积分/g)).toEqual(['购买赠送5积分'])

  await grid.tap('.card')
  expect(push).toHaveBeenCalledWith('/pages/commodity/index', { ids: 0 }, { payload: goods[0] })
  grid.find('.card img').dispatchEvent(new Event('error'))
  expect(goods[0]!.pic).toBe(logoImage)
  push.mockRestore()
})
