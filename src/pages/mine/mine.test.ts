import { beforeEach, expect, test, vi } from 'vitest'
import { getStoreInfo, getWarehouseStoreInfo } from '@/api/storeHome'
import { getTakeoutSellerStore } from '@/api/takeoutSeller'
import { listWarehouseStoreTokens } from '@/api/warehouse'
import { getSocketRole, setSocketRole } from '@/core/messageSocket'
import { dataOf } from '@/core/request'
import { readWarehouseStores } from '@/core/roles'
import { startSession } from '@/core/session'
import { globalStore } from '@/core/store'
import {
  getLifeServicesSellerToken,
  getTakeoutSellerToken,
  getWarehouseStoreToken,
  saveTakeoutSellerToken,
  saveWarehouseStoreToken,
} from '@/core/tokens'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { demoUser } from '~platform/domains/people/records'
import { openPage, type OpenOptions } from '~test/page'

type Before = Parameters<NonNullable<OpenOptions['before']>>[0]

const counts = { noPay: 2, pendingShipment: 120, pendingProd: 0, noEvaluate: 1, serveNum: 0 }
const quiet = ({ reply }: Before) => {
  reply('/order/get/orderStatusNum', { code: 200, data: counts })
  reply('/live/video/message/unreceived', { code: 200, data: 0 })
}
const open = (options: OpenOptions = {}) =>
  openPage('/pages/mine/index', {
    ...options,
    before(network) {
      quiet(network)
      options.before?.(network)
    },
  })

beforeEach(() => {
  globalStore.user.setUserInfo('')
  globalStore.shop.warehouseSetStoreToken('')
})

test('sends a guest to the login page, whichever entry is tapped', async () => {
  const screen = await open({ as: null })
  expect(screen.text()).toMatch(/登录\/注册.*\n签到\n0商品收藏\n0店铺收藏\n0我的足迹/)
  expect(screen.sent.filter(({ path }) => !path.startsWith('/product/list'))).toEqual([])
  for (const name of ['登录/注册', '商品收藏', '待付款', '我的店铺', '外卖店铺', '区域收益']) {
    await screen.tap(name)
    expect([name, screen.route().path]).toEqual([name, '/pages/login/index'])
    await screen.back()
  }
  expect(screen.sent.filter(({ path }) => !path.startsWith('/product/list'))).toEqual([])
})

test('shows the signed-in user with counters and badges', async () => {
  const screen = await open()
  expect(screen.text()).toMatch(/陈默ID号：OR100002\n签到\n5商品收藏\n2店铺收藏\n0我的足迹/)
  expect(screen.queryAll('.entry .count').map(({ textContent }) => textContent)).toEqual(['2', '99+', '1'])
  await screen.tap('待评价')
  expect(screen.route()).toEqual({ path: '/pagesA/orderList/index', query: { curOrderStatus: '8', orderStatusIndex: '5' } })
  await screen.back()
  await screen.tap('橱窗')
  expect(screen.route()).toEqual({ path: '/pagesA/mine/myInformation', query: { showParams: '2' } })
  await screen.back()
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
})

test('a logout opens the login page and removes the user’s data from the pages below', async () => {
  const screen = await open()
  await screen.tap('设置')
  await screen.tap('地址管理')
  expect(document.body.textContent).toContain('陈默')
  await screen.back()
  await screen.tap('退出登录')
  expect(screen.route().path).toBe('/pages/login/index')
  expect(document.body.textContent).not.toMatch(/陈默|99\+/)
  await screen.back()
  expect(screen.route().path).toBe('/pages/mine/index')
  expect(screen.text()).toMatch(/登录\/注册.*\n签到\n0商品收藏\n0店铺收藏\n0我的足迹/)
  expect(screen.queryAll('.entry .count')).toEqual([])
})

test('drops a warehouse token that arrives after the logout', async () => {
  let arrive = () => {}
  const screen = await open({ as: 'seller', before: ({ hold }) => void (arrive = hold('/warehouse/token')) })
  await screen.tap('设置')
  await screen.tap('退出登录')
  arrive()
  await screen.settle()
  expect([getWarehouseStoreToken(), globalStore.shop.warehouseStoreToken]).toEqual(['', ''])
})

test("keeps the warehouse that the user has opened when the tab's own request for a token is answered late", async () => {
  let arrive = () => {}
  const screen = await open({ as: 'seller', before: ({ hold }) => void (arrive = hold('/warehouse/token')) })
  await screen.tap('设置')
  await screen.back()
  await screen.tap('自云仓店铺')
  await screen.tap('滨江自云仓')
  const opened = getWarehouseStoreToken()
  arrive()
  await screen.settle()
  expect(getWarehouseStoreToken()).toBe(opened)
})

test.each([
  ['我的店铺', '/business/businessInfo'],
  ['外卖店铺', '/wmstore/takeout/login'],
  ['区域收益', '*'],
])('"%s" does not open once the user has gone to another page', async (entry, address) => {
  const screen = await open({ as: 'seller' })
  const arrive = screen.hold(address)
  await screen.tap(entry)
  nav.push('/pagesA/mine/editorAddress')
  await arrive()
  expect(screen.route().path).toBe('/pagesA/mine/editorAddress')
})

test("a store's console that was still opening when the user changed does not open for the next one", async () => {
  const screen = await open({ as: 'seller' })
  const arrive = screen.hold('/wmstore/takeout/login')
  await screen.tap('外卖店铺')
  await startSession(screen.platform.tokens.issue('user', demoUser.buyer))
  await arrive()
  expect([screen.route().path, getTakeoutSellerToken()]).toEqual(['/pages/mine/index', ''])
})

test('offers a new login if the token has expired', async () => {
  const screen = await open({ before: ({ reply }) => reply('*', { code: 401 }) })
  await screen.tap('取消')
  expect(screen.text()).toMatch(/登录\/注册/)
  expect(screen.text()).not.toContain('ID号')
})

test('updates the unread dot, and switches the socket back to the user’s role', async () => {
  setSocketRole('store')
  const screen = await open({
    before: ({ reply }) => {
      reply('/message/unreceived', { code: 200, data: [] })
      reply('/live/video/message/unreceived', { code: 200, data: 0 })
    },
  })
  await vi.waitFor(() => expect(getSocketRole()).toBe(''))
  const hasDot = () => !!screen.query('[aria-label=有未读消息]')
  expect(hasDot()).toBe(false)
  screen.reply('/live/video/message/unreceived', { code: 200, data: 3 })
  screen.fail('/message/unreceived')
  bus.emit('receiveMsg', '{}')
  await screen.settle()
  expect(hasDot()).toBe(true)
})

test('a pull refreshes the counters, but not again within three seconds', async () => {
  const screen = await open({ before: ({ reply }) => reply('/user/getData', { code: 200, data: { browseNumber: 7 } }) })
  const pull = async () => {
    const content = screen.query('.scroll-refresh')!
    const touch = (type: string, pageY: number) => {
      const touches = [{ pageX: 0, pageY }]
      content.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches, changedTouches: touches }))
    }
    for (const [type, y] of [
      ['touchstart', 0],
      ['touchmove', 5],
      ['touchmove', 300],
      ['touchmove', 305],
      ['touchend', 305],
    ] as const)
      touch(type, y)
    await screen.settle()
    return screen.text().match(/刷新(完成|失败)/)?.[1]
  }
  const asked = () => screen.sent.to('/user/getData').length
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const before = asked()
  screen.fail('/order/get/orderStatusNum', { once: true })
  expect(await pull()).toBe('失败')
  expect(asked()).toBe(before + 1)
  vi.advanceTimersByTime(2900)
  expect(await pull()).toBe('失败')
  expect(asked()).toBe(before + 1)
  vi.advanceTimersByTime(600)
  expect(await pull()).toBe('完成')
  expect(asked()).toBe(before + 2)
})

const rows = (...states: number[]) => ({ code: 200, rows: states.map((isAuditing, id) => ({ id, isAuditing })), total: states.length })
const mallStore = (status: number, isAuditing?: number) => ({ code: 200, status, data: isAuditing ? { isAuditing } : null })

test.each<[string, string, object, string | null]>([
  ['我的店铺', '/business/businessInfo', mallStore(0), '/pagesA/createStore/personApplyStore'],
  ['我的店铺', '/business/businessInfo', mallStore(1, 2), '/pagesA/myStore/index'],
  ['我的店铺', '/business/businessInfo', mallStore(1, 3), '/pagesA/createStore/applyStoreStatus'],
  ['我的店铺', '/business/businessInfo', { code: 900, msg: '' }, null],
  ['外卖店铺', '/wmstore/takeout/business/list', rows(), '/pagesA/takeoutSeller/createStore/personApplyStore'],
  ['外卖店铺', '/wmstore/takeout/business/list', rows(2, 1), '/pagesA/takeoutSeller/createStore/applyStoreStatus'],
  ['外卖店铺', '/wmstore/takeout/business/list', { code: 200, rows: null }, '/pagesA/takeoutSeller/createStore/personApplyStore'],
  ['同城店铺', '/city-store/business/list', rows(), '/pagesA/lifeServicesSeller/createStore/applyStore'],
  ['同城店铺', '/city-store/business/list', rows(3), '/pagesA/lifeServicesSeller/createStore/myApplyStatus'],
  // The platform refuses this login, because the user has no store.
  ['同城店铺', '/city-store/business/list', rows(2), null],
  ['自云仓店铺', '/warehouse/token', { code: 200, data: '[]' }, '/pagesA/warehouse/application'],
  ['自云仓店铺', '/warehouse/token', { code: 200, data: '[{"12":{"token":"a"},"7":{"token":"b"}}]' }, '/pagesA/warehouse/myStore/advance'],
  ['区域收益', '/qmRegion/user/info', { code: 200, data: null }, null],
])('"%s", when %s answers %j, leads to %s', async (name, address, reply, path) => {
  const screen = await open({ before: (network) => network.reply(address, reply) })
  await screen.tap(name)
  expect(screen.route().path).toBe(path ?? '/pages/mine/index')
  if (address === '/warehouse/token') expect(getWarehouseStoreToken()).toBe(path?.endsWith('advance') ? 'b' : '')
  if (name === '区域收益') expect(screen.toasts()).toEqual(['暂未获得区域代理资格'])
})

test('does not send the owner of a warehouse to the application if the token fails to load', async () => {
  const screen = await open({ as: 'seller', before: ({ fail }) => fail('/warehouse/token') })
  await screen.tap('自云仓店铺')
  expect(screen.route().path).toBe('/pages/mine/index')
  const again = await open({ as: 'seller', before: ({ fail }) => fail('/warehouse/token', { once: true }) })
  await again.tap('自云仓店铺')
  expect(again.route().path).toBe('/pagesA/warehouse/myStore/advance')
})

test('a seller enters every console with its own token', async () => {
  const screen = await open({ as: 'seller' })
  const enter = async (name: string) => {
    await screen.tap(name)
    const { path } = screen.route()
    nav.switchTab('/pages/mine/index') // Going back from some consoles leads to the home tab.
    await screen.settle()
    return path
  }
  localStorage.removeItem('takeoutSellerToken')
  localStorage.removeItem('lifeServicesSellerToken')
  expect(await enter('我的店铺')).toBe('/pagesA/myStore/index')
  expect(await enter('自云仓店铺')).toBe('/pagesA/warehouse/myStore/advance')
  expect(await enter('外卖店铺')).toBe('/pagesA/takeoutSeller/index')
  expect(await enter('同城店铺')).toBe('/pagesA/lifeServicesSeller/index')
  expect(await enter('区域收益')).toBe('/pagesA/areaIncome/index')
  const roles = [getTakeoutSellerToken(), getLifeServicesSellerToken(), getWarehouseStoreToken()].map(
    (token) => screen.platform.tokens.find(token)?.role,
  )
  expect(roles).toEqual(['takeoutSeller', 'lifeSeller', 'warehouseStore'])
  expect(globalStore.takeoutSeller.takeoutSellerShopData).toMatchObject({ businessName: '林夏的小厨房' })
  expect(globalStore.lifeServicesSeller.lifeServicesSellerShopData).toMatchObject({ businessName: '林夏家政服务' })

  saveTakeoutSellerToken('old')
  screen.reply('/wmstore/takeout/login', { code: 500, msg: '店铺已停业' })
  expect(await enter('外卖店铺')).toBe('/pages/mine/index')
  expect(getTakeoutSellerToken()).toBe('old')
})

test('renews an expired console login by itself, for the same store', async () => {
  const { platform, ...screen } = await open({ as: 'seller' })
  await screen.tap('自云仓店铺')
  const stores = readWarehouseStores((await dataOf(listWarehouseStoreTokens())) ?? '')
  const { token, id } = stores[1]!
  saveWarehouseStoreToken(token, id)
  const ask = async () => [
    (await getStoreInfo()).data.id,
    (await getWarehouseStoreInfo()).data.id,
    (await getTakeoutSellerStore(1)).data.businessName,
  ]
  const before = await ask()
  const owner = platform.tokens.find(token)!.userId
  for (const role of ['store', 'warehouseStore', 'takeoutSeller'] as const) platform.tokens.endAll(owner, role)
  expect(await ask()).toEqual(before)
  expect([String(before[1]), screen.toasts()]).toEqual([id, []])
})
