import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setSearchQuery } from '@/core/searchQuery'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { listingsOf } from '~platform/domains/housing/records/listings'
import { setDevicePosition } from '~test/device'
import { openPage, type Screen } from '~test/page'

const device = { longitude: 120.1551, latitude: 30.2741 }
const chosen = { longitude: 120.13, latitude: 30.26, address: '文苑路88号' }
const homes = [1, 2, 3, 4, 5]

beforeEach(() => setDevicePosition())
afterEach(() => delete window.orvaneShell)

/** Page number and filter of each request for a list. */
const listRequests = (screen: Screen, list: string) =>
  screen.sent.to(`/house/${list}/*`).map(({ path, body }) => [path.split('/').at(-2), body])
const cards = (screen: Screen) => screen.queryAll('.columns button').map(({ textContent }) => textContent!)

test('the home page shows nearby listings and opens the list of each property type', async () => {
  const screen = await openPage('/pagesA/house/index')
  await screen.see('锦绣生活广场')
  expect(listRequests(screen, 'homeProperties')).toEqual([['1', { ...device, address: '锦绣生活广场' }]])
  expect(globalStore.house.userInfo?.username).toBeTruthy()

  await screen.tap('仓库')
  expect(screen.route()).toMatchObject({ path: '/pagesA/house/categoryPage/office/index', query: { title: '仓库' } })
  expect(listRequests(screen, 'typeProperties')).toMatchObject([['1', { propertyTypes: [9], dis: '50000', ...device }]])
  expect(cards(screen).every((card) => card.includes('仓库') && card.includes('㎡'))).toBe(true)

  await screen.back()
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
})

test('each card of a list opens its own listing', async () => {
  const screen = await openPage('/pagesA/house/categoryPage/rent/index')
  await screen.see('元/月')
  const titles = screen.queryAll('.columns b').map((title) => title.lastChild!.textContent!.trim())
  for (const at of [0, 1, titles.length - 1]) {
    await screen.tap(screen.queryAll('.columns button')[at]!)
    expect(screen.query('h1')!.textContent!.trim()).toBe(titles[at])
    await screen.back()
  }
})

test('shows homes for sale with their price and all tags even if the server leaves out `ilk`', async () => {
  const platform = createPlatform()
  for (const { release } of platform.db(listingsOf.sale).list())
    release.properties.houseTipList = ['满五唯一', '学区房', '地铁房', '精装修', '急售']
  const screen = await openPage('/pagesA/house/categoryPage/used/index', {
    platform,
    before: ({ reply }) =>
      reply('/house/*ropert*', async (_, ask) => JSON.parse((await (await ask()).text()).replace(/"ilk":"sale",?/g, ''))),
  })
  await screen.see('万元')
  for (const list of ['.columns', '.houses']) {
    await screen.tap(screen.query(`${list} button`)!)
    expect(screen.route()).toMatchObject({ path: '/pagesA/house/categoryPage/used/detail', query: { type: 'sale' } })
    expect(screen.query('.sale')!.textContent).toContain('万元')
    expect(screen.query('.houses')!.textContent).toMatch(/急售[\d.]+万元/)
  }
})

test.each([
  ['was taken down', undefined, /该房源已下架/],
  ['the server is too busy to load', { code: 500, msg: '系统繁忙' }, /系统繁忙/],
  ['is missing from the reply', { code: 200, msg: '操作成功', data: null }, /房源不存在/],
])('a home that %s shows the reason, and opens on a retry', async (_, reply, words) => {
  const platform = createPlatform()
  const house = platform.db(listingsOf.rent).find(({ status, isTemplate }) => status === 2 && !!isTemplate)!
  if (!reply) house.status = 5
  let isBusy = !!reply
  const screen = await openPage(`/pagesA/house/categoryPage/rent/detail?id=${house.id}`, {
    platform,
    before: (network) => network.reply('/house/properties/detailInfo', (_, ask) => (isBusy ? reply : ask())),
  })
  await screen.see(words)
  expect(screen.text()).not.toContain('操作成功')
  house.status = 2
  isBusy = false
  await screen.tap(screen.queryAll('button').find(({ textContent }) => textContent!.includes('点击重试'))!)
  await screen.see(house.release.properties.title!)
})

test('loads further pages of a list, and reloads it with a new filter after another place is chosen', async () => {
  const screen = await openPage('/pagesA/house/index')
  await screen.tap('租房')
  await screen.see('元/月')
  await screen.scrollToEnd()
  globalStore.house.setAddressInfo(chosen)
  bus.emit('takeoutIndexLocation')
  await screen.settle()
  const [first, second, ...others] = listRequests(screen, 'rentProperties')
  const place = { ...device, address: '锦绣生活广场' }
  expect([first, second]).toEqual([
    ['1', { dis: '50000', propertyTypes: homes, ...place }],
    ['2', { dis: '50000', propertyTypes: homes, ...place }],
  ])
  expect(others.at(-1)).toEqual(['1', { dis: '5km', avg: [], trans1: 0, trans2: 0, trans3: 0, propertyTypes: homes, ...chosen }])
})

test('reports a failed location, and can try again', async () => {
  setDevicePosition(undefined)
  Object.defineProperty(navigator.geolocation, 'getCurrentPosition', {
    value: (_: unknown, fail: (reason: object) => void) => fail({ code: 2 }),
    configurable: true,
  })
  const screen = await openPage('/pagesA/house/categoryPage/used/index')
  await screen.see('无法获取当前位置')
  setDevicePosition()
  await screen.tap('重新定位')
  await screen.see('万元')
})

test('a new building shows the sizes and types of its layouts, and incomplete data does not break the list', async () => {
  const platform = createPlatform()
  const [building, damaged, ...others] = platform.db(listingsOf.sale).list(({ project }) => !!project)
  for (const { id } of others) platform.db(listingsOf.sale).remove(id)
  building!.release.properties.communityName = '晴川里'
  building!.project = {
    progress: '加推',
    propertyTypes: [1, 5],
    layouts: [
      { areaSize: '120', avgPrice: 31000 },
      { areaSize: '95', avgPrice: 30000 },
    ],
  }
  damaged!.project!.layouts = []
  const screen = await openPage('/pagesA/house/categoryPage/new/index?title=新房', { platform })
  await screen.see('晴川里')
  expect(cards(screen).find((card) => card.includes('晴川里'))).toContain('晴川里95 - 120㎡ | 普通住宅/商住楼加推31000 元/㎡')
  expect(cards(screen)).toHaveLength(2)
  await screen.tap('晴川里')
  expect(screen.toasts()).toContain('新房页面开发中...')
  expect(screen.route().path).toBe('/pagesA/house/categoryPage/new/index')
})

test.each([
  ['the user does not share', 'denied', 0],
  ['the phone cannot determine', 'granted', 2000],
] as const)('with a location that %s, the search still runs and asks for no permission', async (_, answer, wait) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let giveUp = () => {}
  const getCurrentPosition = (_: unknown, fail: (error: object) => void) => (giveUp = () => fail({ code: 3 }))
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as unknown as Geolocation)
  const requestPermission = vi.fn()
  window.orvaneShell = { permissionState: async () => answer, requestPermission }
  Object.defineProperty(navigator, 'userAgent', { value: 'Android', configurable: true })
  const screen = await openPage('/pagesA/house/searchPage/index')
  expect(listRequests(screen, 'homeProperties')).toHaveLength(wait ? 0 : 1)
  await vi.advanceTimersByTimeAsync(wait)
  await screen.settle()
  expect(listRequests(screen, 'homeProperties')).toEqual([['1', expect.objectContaining({ longitude: '110.3071', latitude: '25.35478' })]])
  expect([requestPermission.mock.calls, screen.query('[role=dialog]')]).toEqual([[], null])
  giveUp()
  delete (navigator as { userAgent?: string }).userAgent
})

test('a search finds listings of every kind, and a new one uses the place chosen in life services', async () => {
  window.orvaneShell = { permissionState: async () => 'granted' }
  setSearchQuery('house', 'A&type=2')
  const screen = await openPage('/pagesA/house/searchPage/index')
  await screen.see('搜素无结果')
  // After a reload, only the phone's own location is known.
  expect(listRequests(screen, 'homeProperties')).toEqual([['1', { type: 1, ...device, address: '锦绣生活广场', keywords: 'A&type=2' }]])

  globalStore.lifeServices.setAddressInfo(chosen)
  bus.emit('takeoutIndexLocation')
  await screen.settle()
  nav.push('/pages/searchPage/sonIndex', { target: 'house' })
  await screen.settle()
  setSearchQuery('house', '湖心屿')
  await screen.back()
  await screen.see('湖心屿')
  expect(listRequests(screen, 'homeProperties').at(-1)).toEqual(['1', { type: 1, ...chosen, keywords: '湖心屿' }])
  const found = cards(screen)
  expect(found.every((card) => card.includes('湖心屿'))).toBe(true)
  expect(found.some((card) => /\d{7} 元$/.test(card)) && found.some((card) => /\d{4} 元\/月$/.test(card))).toBe(true)
})

test('a search uses the place chosen on the home page, even if life services know another one', async () => {
  const screen = await openPage('/pagesA/house/index')
  globalStore.lifeServices.setAddressInfo(chosen)
  await screen.tap('锦绣生活广场')
  await screen.tap('湖畔水果店')
  const [, place] = listRequests(screen, 'homeProperties').at(-1)!
  expect(place).toMatchObject({ address: '湖畔水果店' })
  await screen.tap('小区/地铁/商圈/通勤地')
  await screen.type('输入关键字', '两居', { enter: true })
  expect(listRequests(screen, 'homeProperties').at(-1)).toEqual(['1', { type: 1, ...(place as object), keywords: '两居' }])
})
