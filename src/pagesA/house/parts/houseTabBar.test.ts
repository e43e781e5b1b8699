import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { mount } from '~test/mountComponent'
import HouseTabBar from './HouseTabBar.vue'

const home = '/pagesA/house/index'
const mine = '/pagesA/house/mine/index'
const messages = '/pagesA/message/index'

test.each([
  ['the home page', [home], 0, '我的', [['push', mine]]],
  ['the home page', [home], 0, '商城', [['switchTab', '/pages/index/index']]],
  ['a page opened from the home page', [home, mine], 4, '首页', [['back']]],
  ['a page opened from the home page', [home, mine], 4, '消息', [['redirect', messages]]],
  ['a page opened directly', [mine], 4, '首页', [['redirect', home]]],
  [
    'a page opened directly',
    [mine],
    4,
    '消息',
    [
      ['redirect', home],
      ['push', messages],
    ],
  ],
] as const)('from %s (%j) a tab opens its page, and going back leads to the home page', async (_, paths, selectIndex, tab, expected) => {
  vi.spyOn(nav, 'pages').mockReturnValue(paths.map((path) => ({ path, url: path, query: {} })))
  const moves: unknown[] = []
  for (const way of ['push', 'redirect', 'switchTab', 'back'] as const)
    vi.spyOn(nav, way).mockImplementation((...where: unknown[]) => void moves.push([way, ...where]) as never)
  const bar = mount(HouseTabBar, { selectIndex })
  await bar.tap(tab)
  expect(moves).toEqual(expected)
})
