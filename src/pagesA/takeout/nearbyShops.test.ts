import { beforeEach, expect, test, vi } from 'vitest'
import { appSettings } from '@/core/settings'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { userAddresses } from '~platform/domains/places/addressBook'
import { openPage, type Screen } from '~test/page'

const LIST = '/takeout/product/listV2/*'
const geocoder = new URL(`${appSettings.mapApiUrl}/geocoder`, location.origin)
const GEOCODER = geocoder.origin === location.origin ? geocoder.pathname : geocoder.href
const device = { longitude: 120.1551, latitude: 30.2741 }
const PLACE = '锦绣生活广场'
const home = { longitude: 120.13, latitude: 30.26, address: '文苑路88号' }

let isLocated = true
beforeEach(() => {
  isLocated = true
  const getCurrentPosition: Geolocation['getCurrentPosition'] = (found, failed) =>
    isLocated ? found({ coords: device } as GeolocationPosition) : failed?.({ code: 1 } as GeolocationPositionError)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
  vi.stubGlobal('isSecureContext', true)
})

const requestBodies = (screen: Screen) => screen.sent.to(LIST).map(({ body }) => body)
async function tapThrice(screen: Screen, text: string) {
  const count = requestBodies(screen).length
  for (let taps = 0; taps < 3; taps += 1) await screen.tap(text)
  return requestBodies(screen).slice(count)
}

test('lists nearby shops page by page, sorts and filters them', async () => {
  const screen = await openPage('/pagesA/takeout/index')
  await screen.see('林夏的小厨房')
  const plain = { ...device, address: PLACE, dis: '5km', avg: [], trans1: 0, trans2: 0, trans3: 0, type: 2 }
  await screen.scrollToEnd()
  expect(
    screen.sent
      .to(LIST)
      .map(({ path, body }) => [path.slice(-5), body])
      .slice(0, 2),
  ).toEqual([
    ['/1/10', plain],
    ['/2/10', plain],
  ])

  expect((await tapThrice(screen, '价格')).map(({ priceSort }) => priceSort)).toEqual(['asc', 'desc', 'asc'])
  await screen.tap('销量')
  expect(requestBodies(screen).at(-1)).toEqual({ ...plain, soldNum: 'desc' })

  // Opening and closing the filters changes nothing.
  await screen.tap('筛选')
  await screen.back()
  await screen.tap('筛选')
  await screen.tap('外卖自取')
  await screen.tap('2km内')
  await screen.tap('确定')
  expect(requestBodies(screen).at(-1)).toEqual({ ...plain, soldNum: 'desc', dis: '2km', avg: [0, 100], trans3: 1 })

  // Going back closes the filters and discards unconfirmed changes.
  await screen.tap('筛选')
  await screen.tap('1km内')
  await screen.back()
  await screen.tap('筛选')
  expect(screen.queryAll('.chips [aria-pressed=true]').map(({ textContent }) => textContent)).toEqual(['外卖自取', '2km内'])
  await screen.tap('重置')
  await screen.tap('确定')
  expect(requestBodies(screen).at(-1)).toMatchObject({ dis: '5km', avg: [0, 100], trans3: 0 })

  // A new location resets the order and the filters.
  globalStore.takeout.setAddressInfo(home)
  await screen.settle()
  expect(requestBodies(screen).at(-1)).toEqual({ ...plain, ...home })
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
})

test('lists shops without a location once the user sorts them, and uses a location as soon as it is known', async () => {
  isLocated = false
  const screen = await openPage('/pagesA/takeout/index')
  await screen.see('无法获取当前位置')
  expect(screen.text()).toContain('定位中...')
  expect(requestBodies(screen)).toEqual([])
  await screen.tap('距离')
  expect(requestBodies(screen)).toMatchObject([{ longitude: '110.3071', latitude: '25.35478', disSort: 'asc' }])
  isLocated = true
  bus.emit('reLocate')
  await screen.settle()
  expect(requestBodies(screen).at(-1)).toMatchObject({ ...device, address: PLACE })

  // The address that was added last becomes the new location, whichever is the default.
  bus.emit('addNewAddress')
  await screen.settle()
  expect(requestBodies(screen).at(-1)).toMatchObject({ address: '清波街15号', dis: '5km' })
  expect(requestBodies(screen).at(-1)).not.toHaveProperty('disSort')
})

test.each([
  ['/pagesA/takeout/index', 2, ['无法获取地址信息']],
  ['/pagesA/takeout/KingKongPage/index?categoryId=1&name=小吃', 1, []],
])('finds no address for a position: %s asks the map service %i times', async (url, times, toasts) => {
  const screen = await openPage(url, { before: ({ reply }) => reply(GEOCODER, { status: '101' }) })
  await screen.see('无法获取当前位置')
  expect([screen.sent.to(GEOCODER).length, screen.toasts(), requestBodies(screen)]).toEqual([times, toasts, []])
})

test('a category opens its page, which offers its subcategories', async () => {
  const sub = { id: 31, categoryId: '2', categoryName: '零食', image: '' }
  const screen = await openPage('/pagesA/takeout/index')
  screen.reply('/takeout/product/category/2', { code: 200, data: [sub] })
  await screen.tap('甜点饮品')
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/KingKongPage/index', query: { categoryId: '2', name: '甜点饮品' } })
  expect(requestBodies(screen).at(-1)).toMatchObject({ ...device, categoryId: '2', type: 1, keywords: '' })
  expect((await tapThrice(screen, '价格')).map(({ priceSort }) => priceSort)).toEqual(['asc', 'desc', undefined])
  await screen.tap('销量')
  await screen.tap('距离')
  await screen.tap('零食')
  expect(requestBodies(screen).at(-1)).toMatchObject({ categoryId: 31, soldNum: 'desc', disSort: 'asc' })
})

test('opens medicine and other goods on their own pages', async () => {
  const shop = { id: 1, businessId: 7, businessName: '安心大药房', distance: '1km' }
  const prods = (medicineType?: string) => [{ id: 70, prodName: '创可贴', price: 5, medicineType }]
  const url = '/pagesA/takeout/KingKongPage/index3?categoryId=3&name=超市便利'
  const open = (medicineType?: string) =>
    openPage(url, { before: ({ reply }) => reply(LIST, { code: 200, data: [{ ...shop, prods: prods(medicineType) }] }) })

  let screen = await open('2')
  expect(requestBodies(screen)[0]).not.toHaveProperty('type')
  await screen.tap('创可贴')
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/medicine/index', query: { shopId: '7', prodId: '70' } })
  screen = await open()
  await screen.tap('创可贴')
  expect(screen.route().path).toBe('/pagesA/takeout/dish/index')
  await screen.back()
  await screen.tap('安心大药房')
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/store/index', query: { shopId: '7' } })
})

test.each([
  ['without goods', 1, '林间面馆4.7 分月销321约38分钟 1.2km起送价￥20 | 配送费￥3.5 | 人均￥42满30减6'],
  ['with goods', 2, '林间面馆4.7分月销321约38分钟 1.2km起送价20 | 配送费3.5 | 人均42满30减6牛肉面￥18.8￥25'],
])('shows the rating, sales, distance and fees of a shop that is listed %s', async (_, category, text) => {
  const shop = {
    ...{ id: 1, businessId: 7, businessName: '林间面馆', businessScore: 4.7, monthSalesCount: 321, distance: '1.2km', deliveryMinutes: 38 },
    ...{ moq: 20, deliveryFee: 3.5, avg: 42, coupons: [{ fullUsable: 30, value: 6 }] },
    prods: [{ id: 70, prodName: '牛肉面', price: 18.8, oriPrice: 25 }],
  }
  const screen = await openPage(`/pagesA/takeout/KingKongPage/index?categoryId=${category}&name=小吃`, {
    before: ({ reply }) => reply(LIST, { code: 200, data: [shop] }),
  })
  expect(screen.queryAll('button.shop').map(({ textContent }) => textContent!.trim())).toEqual([text])
})

test('search results switch between shops and goods, and keep the keywords for another location', async () => {
  const screen = await openPage('/pages/searchPage/index?target=takeoutIndex')
  await screen.type('输入关键字', '面', { enter: true })
  expect(screen.route().path).toBe('/pagesA/takeout/searchPage/index')
  expect(requestBodies(screen)).toMatchObject([{ ...device, keywords: '面', type: 1 }])
  expect((await tapThrice(screen, '价格')).map(({ priceSort }) => priceSort)).toEqual(['desc', 'asc', undefined])
  await screen.tap('切换商品')
  expect(screen.text()).toContain('月售')
  await screen.tap('切换店铺')
  expect(requestBodies(screen).slice(-2)).toMatchObject([{ type: '2' }, { type: '1' }])

  await screen.tap('销量')
  await screen.tap('切换地址')
  await screen.tap('江南大道1288号星河科技园B座9楼')
  const { info, longitude, latitude } = screen.platform.db(userAddresses).find(({ info }) => info.startsWith('江南大道1288号'))!
  expect(requestBodies(screen).at(-1)).toMatchObject({ address: info, longitude, latitude, keywords: '面', soldNum: 'desc' })
})

test('finds a location by name, and returns past the address page', async () => {
  const screen = await openPage('/pagesA/takeout/index')
  await screen.tap(PLACE)
  await screen.see('附近地址')
  await screen.tap('关键字搜索')
  await screen.type('关键字搜索', ' ')
  await screen.type('关键字搜索', '店')
  await screen.see('号')
  expect(screen.sent.to('/user/address/search/add').map(({ body }) => body)).toEqual([{ keywords: '店' }])
  const place = screen.query('.is-top .row b')!
  await screen.tap(place)
  expect(screen.route().path).toBe('/pagesA/takeout/index')
  const { longitude, address } = globalStore.takeout.addressInfo
  expect([typeof longitude, address]).toEqual(['string', place.textContent])
  expect(requestBodies(screen).at(-1)).toMatchObject({ longitude, address })
})

test('does not search for addresses around an unknown location', async () => {
  vi.useFakeTimers()
  isLocated = false
  const screen = await openPage('/pagesA/takeout/address/search')
  await screen.type('关键字搜索', '店')
  await screen.see('请先选择所在地区')
  await screen.wait(500)
  nav.push('/pagesA/takeout/address/index')
  await screen.see('当前定位')
  expect(screen.sent.filter(({ path }) => path.endsWith('/v2/search') || path.endsWith('/geocoder'))).toEqual([])
})
