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

const asked = (screen: Screen, address = LIST) => screen.sent.to(address).map(({ body }) => body)

test('services near by are narrowed by category and sorted; another place keeps the category only', async () => {
  const screen = await openPage(HOME)
  await screen.see('折扣价')
  expect(asked(screen)).toEqual([{ ...plain, ...device, address: '锦绣生活广场', categoryId: 1 }])
  await screen.tap('宠物服务')
  await screen.gone('安心修')
  await screen.tap('价格')
  await screen.tap('价格')
  await screen.tap('销量')
  expect(asked(screen).slice(-3)).toMatchObject([{ priceSort: 'asc', categoryId: 8 }, { priceSort: 'desc' }, { soldNum: 'desc' }])
  expect(asked(screen).at(-1)).not.toHaveProperty('priceSort')

  globalStore.lifeServices.setAddressInfo(chosen)
  await screen.settle()
  expect(asked(screen).at(-1)).toEqual({ ...plain, ...chosen, categoryId: 8 })
  await screen.tap('猫和狗的家')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/store/index', query: { shopId: '22' } })
})

test('without the map service the shops load by the position, and what has failed can be tried again', async () => {
  const refused = { code: 500, msg: '服务繁忙' }
  const screen = await openPage(HOME, {
    before({ fail, reply }) {
      fail(GEOCODER.origin === location.origin ? GEOCODER.pathname : GEOCODER.href)
      reply('/city/product/category/0', refused, { once: true })
      reply(LIST, refused, { once: true })
    },
  })
  expect(asked(screen)).toEqual([{ ...plain, ...device, categoryId: 1 }])
  await screen.tap('分类加载失败，点击重试')
  await screen.see('宠物服务')
  await screen.see('折扣价')
  expect(screen.text()).toContain('当前位置')
})

test('who has no place sees shops by any category, also by the one that is chosen at first', async () => {
  vi.stubGlobal('isSecureContext', false)
  const screen = await openPage(HOME)
  await screen.see('无法获取当前位置')
  await screen.tap('全部服务')
  expect(asked(screen)).toEqual([{ ...plain, longitude: '110.3071', latitude: '25.35478', categoryId: 1 }])
})

test('searched words find services; orders go together there and stay for other words', async () => {
  const screen = await openPage('/pages/searchPage/index?target=lifeServicesIndex')
  await screen.type('输入关键字', '清洗', { enter: true })
  expect(screen.route().path).toBe('/pagesA/lifeServices/searchPage/index')
  expect(asked(screen)).toEqual([{ ...plain, ...device, address: '锦绣生活广场', keywords: '清洗' }])
  for (const order of ['综合排序', '价格', '距离']) await screen.tap(order)
  expect(asked(screen).slice(1)).toMatchObject([{ priceSort: 'desc' }, { priceSort: 'desc', disSort: 'asc' }])

  nav.push('/pages/searchPage/sonIndex', { target: 'lifeServicesIndex' })
  await screen.settle()
  setSearchQuery('lifeServicesIndex', '潜水艇')
  await screen.back()
  await screen.see('搜素无结果')
  expect(asked(screen).at(-1)).toMatchObject({ keywords: '潜水艇', priceSort: 'desc', disSort: 'asc' })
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
const openUsable = (before?: OpenOptions['before']) => openPage('/pagesA/lifeServices/order/canUseStore?orderId=80', { before })

test('the shops of an order are those of the city, which the person can change', async () => {
  const screen = await openUsable(({ reply }) => reply(USABLE, { code: 200, data: [shop, { ...shop, id: 8, score: 0 }] }))
  await screen.see('西湖区 文三路 8号')
  expect(asked(screen, USABLE).at(-1)).toEqual({ orderId: '80', businessName: '', cityName: '杭州市' })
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
  expect(asked(screen, USABLE).at(-1)).toMatchObject({ businessName: '猫', cityName: '安庆市' })
})

test('the shop that is asked is the one of the life services, not the restaurant with its number', async () => {
  const screen = await openUsable(({ reply }) => reply(USABLE, { code: 200, data: [{ ...shop, id: 1 }] }))
  await screen.tap('联系商家')
  await screen.see('毛孩子')
  await screen.type('请输入内容', '猫能洗吗？')
  await screen.tap('发送')
  await vi.waitFor(
    () => expect(screen.platform.db(messages).list({ content: '猫能洗吗？' })).toMatchObject([{ receiver: 1, receiverType: 6 }]),
    5000,
  )
  const asked = async (console: string) =>
    (await openPage(`/pagesA/${console}/message/index`, { as: 'seller', platform: screen.platform })).text().includes('猫能洗吗？')
  expect([await asked('lifeServicesSeller'), await asked('takeoutSeller')]).toEqual([true, false])
})

test('the way to a shop begins where the person is, not at the chosen place', async () => {
  const screen = await openUsable(({ reply }) => {
    globalStore.lifeServices.setAddressInfo(chosen)
    reply(USABLE, { code: 200, data: [shop] })
  })
  await screen.tap('西湖区 文三路 8号')
  await screen.see('驾车')
  expect(asked(screen, '/city/business').at(-1)).toEqual({ id: '7', ...device })
})
