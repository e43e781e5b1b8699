import { beforeEach, expect, test, vi } from 'vitest'
import { setSearchQuery } from '@/core/searchQuery'
import { appSettings } from '@/core/settings'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { messages } from '~platform/domains/messages/records'
import { openPage, type OpenOptions, type Screen } from '~test/page'

const HOME = '/pagesA/lifeServices/index'
const LIST = '/city/products/*'
const USABLE = '/city/business/available'
const GEOCODER = new URL(`${appSettings.mapApiUrl}/geocoder`, location.origin)
const device = { longitude: 120.1551, latitude: 30.2741 }
const chosen = { longitude: 120.13, latitude: 30.26, address: '文苑路88号' }
const plain = { dis: '5km', avg: [], trans1: 0, trans2: 0, trans3: 0 }

beforeEach(() => {
  const getCurrentPosition: Geolocation['getCurrentPosition'] = (found) => found({ coords: device } as GeolocationPosition)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
  vi.stubGlobal('isSecureContext', true)
})

const requestBodies = (screen: Screen, address = LIST) => screen.sent.to(address).map(({ body }) => body)

test('filters nearby services by category and sorts them; a new location resets the order but keeps the category', async () => {
  const screen = await openPage(HOME)
  await screen.see('折扣价')
  expect(requestBodies(screen)).toEqual([{ ...plain, ...device, address: '锦绣生活广场', categoryId: 1 }])
  await screen.tap('宠物服务')
  await screen.gone('安心修')
  await screen.tap('价格')
  await screen.tap('价格')
  await screen.tap('销量')
  expect(requestBodies(screen).slice(-3)).toMatchObject([{ priceSort: 'asc', categoryId: 8 }, { priceSort: 'desc' }, { soldNum: 'desc' }])
  expect(requestBodies(screen).at(-1)).not.toHaveProperty('priceSort')

  globalStore.lifeServices.setAddressInfo(chosen)
  await screen.settle()
  expect(requestBodies(screen).at(-1)).toEqual({ ...plain, ...chosen, categoryId: 8 })
  await screen.tap('猫和狗的家')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/store/index', query: { shopId: '22' } })
})

test('lists shops for the device position when the map service fails, and retries failed loads', async () => {
  const refused = { code: 500, msg: '服务繁忙' }
  const screen = await openPage(HOME, {
    before({ fail, reply }) {
      fail(GEOCODER.origin === location.origin ? GEOCODER.pathname : GEOCODER.href)
      reply('/city/product/category/0', refused, { once: true })
      reply(LIST, refused, { once: true })
    },
  })
  expect(requestBodies(screen)).toEqual([{ ...plain, ...device, categoryId: 1 }])
  await screen.tap('分类加载失败，点击重试')
  await screen.see('宠物服务')
  await screen.see('折扣价')
  expect(screen.text()).toContain('当前位置')
})

test('lists shops without a location once any category is tapped, even the preselected one', async () => {
  vi.stubGlobal('isSecureContext', false)
  const screen = await openPage(HOME)
  await screen.see('无法获取当前位置')
  await screen.tap('全部服务')
  expect(requestBodies(screen)).toEqual([{ ...plain, longitude: '110.3071', latitude: '25.35478', categoryId: 1 }])
})

test('finds services by keywords, combines sort orders, and keeps them for the next keywords', async () => {
  const screen = await openPage('/pages/searchPage/index?target=lifeServicesIndex')
  await screen.type('输入关键字', '清洗', { enter: true })
  expect(screen.route().path).toBe('/pagesA/lifeServices/searchPage/index')
  expect(requestBodies(screen)).toEqual([{ ...plain, ...device, address: '锦绣生活广场', keywords: '清洗' }])
  for (const order of ['综合排序', '价格', '距离']) await screen.tap(order)
  expect(requestBodies(screen).slice(1)).toMatchObject([{ priceSort: 'desc' }, { priceSort: 'desc', disSort: 'asc' }])

  nav.push('/pages/searchPage/sonIndex', { target: 'lifeServicesIndex' })
  await screen.settle()
  setSearchQuery('lifeServicesIndex', '潜水艇')
  await screen.back()
  await screen.see('搜素无结果')
  expect(requestBodies(screen).at(-1)).toMatchObject({ keywords: '潜水艇', priceSort: 'desc', disSort: 'asc' })
})

const shop = {
  id: 7,
  businessName: '毛孩子',
  businessPic: '',
  areaName: '西湖区',
  street: '文三路',
  address: '8号',
  dis: '0',
  phone: '',
  score: 4.6,
}
const openUsableShops = (before?: OpenOptions['before']) => openPage('/pagesA/lifeServices/order/canUseStore?orderId=80', { before })

test("lists the shops for an order's tickets in the current city, or in a chosen one", async () => {
  const screen = await openUsableShops(({ reply }) => reply(USABLE, { code: 200, data: [shop, { ...shop, id: 8, score: 0 }] }))
  await screen.see('西湖区 文三路 8号')
  expect(requestBodies(screen, USABLE).at(-1)).toEqual({ orderId: '80', businessName: '', cityName: '杭州市' })
  expect([screen.text().includes('商家电话'), screen.queryAll('.lit').length]).toEqual([false, 4])
  expect(screen.queryAll('.score').map(({ textContent }) => textContent!.trim())).toEqual(['4.6 分', '0 分'])

  async function chooseFirstRegion(present: string) {
    await screen.tap(present)
    for (let region; (region = screen.query('.regions button'));) await screen.tap(region)
  }
  screen.reply('/city/order/getLon', { code: 500, msg: '没有找到该地区' }, { once: true })
  await chooseFirstRegion('杭州市')
  expect(screen.toasts()).toContain('没有找到该地区')
  await chooseFirstRegion('杭州市')
  await screen.see('安庆市')

  screen.reply(USABLE, { code: 200, data: [] })
  await screen.type('门店搜索', '猫')
  await screen.see('搜索无结果')
  expect(requestBodies(screen, USABLE).at(-1)).toMatchObject({ businessName: '猫', cityName: '安庆市' })
})

test('opens a chat with the life-services shop, not with the restaurant with the same id', async () => {
  const screen = await openUsableShops(({ reply }) => reply(USABLE, { code: 200, data: [{ ...shop, id: 1 }] }))
  await screen.tap('联系商家')
  await screen.see('毛孩子')
  await screen.type('请输入内容', '猫能洗吗？')
  await screen.tap('发送')
  await vi.waitFor(
    () => expect(screen.platform.db(messages).list({ content: '猫能洗吗？' })).toMatchObject([{ receiver: 1, receiverType: 6 }]),
    5000,
  )
  const hasReceivedMessage = async (console: string) =>
    (await openPage(`/pagesA/${console}/message/index`, { as: 'seller', platform: screen.platform })).text().includes('猫能洗吗？')
  expect([await hasReceivedMessage('lifeServicesSeller'), await hasReceivedMessage('takeoutSeller')]).toEqual([true, false])
})

test('starts the route to a shop at the device position, not at the chosen location', async () => {
  const screen = await openUsableShops(({ reply }) => {
    globalStore.lifeServices.setAddressInfo(chosen)
    reply(USABLE, { code: 200, data: [shop] })
  })
  await screen.tap('西湖区 文三路 8号')
  await screen.see('驾车')
  expect(requestBodies(screen, '/city/business').at(-1)).toEqual({ id: '7', ...device })
})
