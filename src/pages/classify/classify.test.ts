import { expect, test } from 'vitest'
import { openPage } from '~test/page'

const node = (categoryId: number, categoryName: string, parentId: number, children: object[] = []) => ({
  categoryId,
  categoryName,
  parentId,
  children,
})
const category = [
  node(1, '服装', 0, [node(11, '无货', 1), node(12, '女装', 1, [node(121, '裙子', 12)])]),
  node(2, '食品', 0, [node(21, '零食', 2, [node(211, '饼干', 21)])]),
]
const open = (query = '') =>
  openPage(`/pages/classify/index${query}`, {
    before: ({ reply }) => reply('/product/cache', { code: 200, data: { category, brands: [] } }),
  })

const mall = '/pages/productList/index'
const window = '/pagesA/mine/shopwindow/productList/index'
const live = '/pagesA/live/shopwindow/productList/index'
test.each([
  ['', '女装', mall, { categoryId: '12' }],
  ['', '裙子', mall, { categoryId: '121' }],
  ['?type=shopwindow&shopwindowFrom=video', '女装', window, { secondCateIndex: '1', categoryId: '12', categoryIndex: '0' }],
  [
    '?type=shopwindow&shopwindowFrom=video',
    '裙子',
    window,
    { secondCateIndex: '1', categoryId: '121', parentId: '12', categoryIndex: '0', from: 'video' },
  ],
  ['?type=liveShopwindow&liveId=5', '女装', live, { secondCateIndex: '1', categoryId: '12', categoryIndex: '0', liveId: '5' }],
  [
    '?type=liveShopwindow&liveId=5',
    '裙子',
    live,
    { secondCateIndex: '1', categoryId: '121', parentId: '12', categoryIndex: '0', liveId: '5' },
  ],
])('%s: "%s" leads to %s %j', async (query, name, path, sent) => {
  const screen = await open(query)
  expect(screen.text()).not.toContain('无货')
  expect(!!screen.query('[aria-label=搜索]')).toBe(!query.includes('=shopwindow'))
  await screen.tap(name)
  expect(screen.route()).toEqual({ path, query: sent })
})

test('pulling past either end of the list opens the neighbouring category', async () => {
  const screen = await open()
  const pane = screen.query('.pane')!
  const pull = async (distance: number) => {
    const touch = (type: string, clientY: number) =>
      pane.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientY }], changedTouches: [{ clientY }] }))
    touch('touchstart', 300)
    touch('touchend', 300 + distance)
    await screen.settle()
    return screen.text().includes('饼干') ? '食品' : '服装'
  }
  Object.defineProperties(pane, { clientHeight: { value: 600 }, scrollHeight: { value: 900, configurable: true } })
  expect(await pull(-80)).toBe('服装') // There is more to scroll.
  pane.scrollTop = 300
  expect(await pull(-50)).toBe('服装')
  expect(await pull(-80)).toBe('食品')
  expect(screen.text()).not.toContain('向上拉继续浏览')
  expect(pane.scrollTop).toBe(0)

  pane.scrollTop = 300
  expect(await pull(-80)).toBe('食品')
  expect(await pull(80)).toBe('食品')
  pane.scrollTop = 0
  expect(await pull(80)).toBe('服装')
  expect(await pull(80)).toBe('服装')
})
