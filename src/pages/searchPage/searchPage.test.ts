import { expect, test, vi } from 'vitest'
import { setSearchQuery, takeSearchQuery } from '@/core/searchQuery'
import { routePaths } from '@/app/routes'
import { nav } from '@/kit/nav'
import { openPage } from '~test/page'
import { findSearchTarget } from './parts/searchTargets'

const names = [
  'product', 'shoppingCart', 'shopProduct', 'orderList', 'agentOrderList', 'warehouseOrderList', 'myFootprint', 'follow',
  'collection', 'warehouseIndex', 'warehouseClassify', 'living', 'warehouseMyStore', 'warehouseProdMyStore', 'myStoreOrder',
  'myStoreProd', 'shopwindowSelection', 'liveShopwindowSelection', 'information', 'takeoutIndex', 'takeoutSellerProd',
  'lifeServicesIndex', 'lifeServicesSellerProd', 'house',
] // prettier-ignore

test('every target has a results page', () => {
  const paths = routePaths.map((path) => `/${path}`)
  expect(names.filter((name) => !paths.includes(findSearchTarget(name).resultsPage ?? ''))).toEqual([])
})

test.each([
  ['signs', 'A&B 100%', 'shopProduct&shopId=7', { keyword: 'A&B 100%', shopId: '7' }],
  ['500 characters', '😀'.repeat(250), 'liveShopwindowSelection&liveId=3', { liveId: '3' }],
])('passes the typed text to the results unchanged: %s', async (_, keywords, target, query) => {
  const screen = await openPage(`/pages/searchPage/index?target=${target}`)
  await screen.type('输入关键字', keywords, { enter: true })
  const [name = ''] = target.split('&')
  expect(screen.route()).toEqual({ path: findSearchTarget(name).resultsPage, query })
  expect(takeSearchQuery(name)).toMatchObject({ target: name, keywords })

  await screen.back()
  await screen.back()
  expect(takeSearchQuery(name)).toBeUndefined()
})

test('lists earlier searches, which can be repeated and deleted', async () => {
  const screen = await openPage('/pages/searchPage/index?target=product')
  const history = async () => {
    await screen.settle()
    return screen
      .text()
      .match(/历史搜索\n([^]*)\n猜你想搜/)?.[1]
      ?.split('\n')
  }
  const [latest = '', ...older] = (await history())!
  await screen.tap(latest)
  expect(takeSearchQuery('product')?.keywords).toBe(latest)
  await screen.back()

  await screen.tap('删除历史')
  await screen.tap(`删除${latest}`)
  expect(await history()).toEqual(['删除全部', '完成', ...older])
  await screen.tap('删除全部')
  await screen.gone('历史搜索')
  expect(screen.sent.to('/product/search/history/del').map(({ body }) => body.all)).toEqual([false, true])
})

test('a guest gets suggestions and hints, but no history', async () => {
  const screen = await openPage('/pages/searchPage/index?target=product', { as: null })
  expect(screen.sent.to('*/history')).toEqual([])
  expect(screen.text()).toMatch(/猜你想搜\n./)
  await screen.type('输入关键字', '手机')
  await screen.see('5G智能手机')
  await screen.tap('5G智能手机')
  expect(screen.route().path).toBe('/pages/productList/index')
})

test('shows suggestions even if the history hangs', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pages/searchPage/index?target=product', {
    before: ({ hold }) => void hold('/product/search/history'),
  })
  await screen.wait(1000)
  expect(screen.text()).toMatch(/猜你想搜\n./)
})

test('drops late hints for an earlier text', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pages/searchPage/index?target=product')
  const arrive = screen.hold('/product/hints', { code: 200, data: [{ id: 1, keywords: '旧提示' }] })
  await screen.type('输入关键字', '茶')
  await screen.wait(500)
  screen.reply('/product/hints', { code: 200, data: [{ id: 1, keywords: '新提示' }] })
  await screen.type('输入关键字', '茶杯')
  await screen.wait(500)
  await screen.see('新提示')
  await arrive()
  expect(screen.text()).not.toContain('旧提示')
})

test.each(['house', 'lifeServicesIndex'])('suggests no mall goods when searching %s', async (target) => {
  vi.useFakeTimers()
  const screen = await openPage(`/pages/searchPage/index?target=${target}`)
  await screen.type('输入关键字', '剪')
  await screen.wait(500)
  expect([...screen.sent.to('/product/hints'), ...screen.sent.to('/product/search/guess')]).toEqual([])
})

test('saves a housing search once, and only if it was typed', async () => {
  const screen = await openPage('/pages/searchPage/index?target=house')
  await screen.type('输入关键字', '地铁口', { enter: true })
  expect(screen.route().path).toBe('/pagesA/house/searchPage/index')
  expect(screen.sent.to('/house/search/history/add').map(({ body }) => body)).toEqual([{ keywords: '地铁口' }])
  await screen.back()
  await screen.type('输入关键字', '')
  await screen.tap('地铁口')
  expect(screen.sent.to('/house/search/history/add')).toHaveLength(1)
})

test('searches again from the results, but not on the second half of a double tap', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/orderList/orderSearchPage')
  setSearchQuery('orderList', '茶')
  takeSearchQuery('orderList')
  nav.push('/pages/searchPage/sonIndex', { target: 'orderList', searchValue: '茶' })
  await screen.settle()
  await screen.tap('搜索')
  expect(screen.route().path).toBe('/pages/searchPage/sonIndex')

  await screen.wait(500)
  await screen.tap('搜索')
  expect(screen.route().path).toBe('/pagesA/orderList/orderSearchPage')
  expect(takeSearchQuery('orderList')).toMatchObject({ keywords: '茶' })
})
