import { beforeEach, expect, test, vi } from 'vitest'
import type { BasketItem } from '@/api/basket'
import { readWarehouseOrder } from '@/components/orders/orderRecord'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { warehouseProducts } from '~platform/domains/mall/records/goods'
import { basketRows, orders } from '~platform/domains/mall/records/orders'
import { pickupPersons } from '~platform/domains/mall/records/stores'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { openPage, type OpenOptions, type Screen } from '~test/page'
import { readOrderState } from './parts/shopping/orderState'

const TAB = '/pagesA/warehouse/index'
const SHOP = '/pagesA/warehouse/classify?shopId=901&businessId=901&businessName=西湖自云仓'
const ORDER = '/pagesA/warehouse/payMent'
const device = { latitude: 30.2741, longitude: 120.1551 }

/** The phone asks once, and then remembers the answer. */
let permission: PermissionState
const locate = vi.fn((tell: (fix: object) => void) => {
  permission = 'granted'
  tell({ coords: device })
})
beforeEach(() => {
  permission = 'prompt'
  locate.mockClear()
  vi.spyOn(navigator.permissions, 'query').mockImplementation(async () => ({ state: permission }) as PermissionStatus)
  vi.stubGlobal('isSecureContext', true)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition: locate } as unknown as Geolocation)
})

/** Fills the buyer's basket at the warehouse with these items: count, price, stock. */
const withBasket =
  (...pieces: [count: number, price: number, stock: number][]): NonNullable<OpenOptions['before']> =>
  ({ reply }) => {
    const baskets = pieces.map(([basketCount, price, actualStocks], at): BasketItem => {
      const sku = { id: at + 10, properties: '', skuName: `规格${at}`, prodName: `商品${at}`, price, pic: '', actualStocks }
      return { basketId: at + 1, prodId: 5, basketCount, skuId: sku.id, sku }
    })
    reply('/warehouse/basket/list', { code: 200, data: [{ shop: { id: 901, businessName: '西湖自云仓' }, baskets }] })
    reply('/warehouse/basket/update', { code: 200 })
  }

test('lists the warehouses near the device, and then near a chosen place', async () => {
  const screen = await openPage(TAB, {
    before: ({ reply, fail }) => {
      fail('/map/v3/geocode/regeo', { once: true })
      reply('/warehouse/product/listV2/1/10', {
        code: 200,
        data: { data: [{ id: 5, shopId: 99, businessName: '小仓', dis: '1km' }], total: 1 },
      })
    },
  })
  // No position is requested before the user has agreed.
  await screen.tap('取消')
  expect([locate.mock.calls.length, screen.sent.to('/warehouse/product/listV2/*')]).toEqual([0, []])
  await screen.tap('重新定位')
  await screen.tap('确定')
  await screen.see('小仓')
  expect(screen.sent.last('/warehouse/product/listV2/1/10')!.body).toEqual({ ...device, dis: '200', keywords: '' })
  // The name of the place failed to load.
  expect(screen.text()).not.toContain('浙江省')
  bus.emit('netWorkStatusChange', true)
  await screen.see(/浙江省杭州市.+号/)

  await screen.tap('小仓')
  expect(screen.route()).toMatchObject({ path: '/pagesA/warehouse/classify', query: { shopId: '5', businessId: '5', address: '' } })
  expect(globalStore.warehouseStoreInfomation).toMatchObject({ shopId: 99, businessName: '小仓' })

  const before = locate.mock.calls.length
  globalStore.mapDataUrl = { type: '2', city: '宁波市', latitude: 29.87, longitude: 121.55 }
  nav.switchTab(TAB)
  await screen.see('浙江省宁波市')
  expect(screen.sent.last('/warehouse/product/listV2/1/10')!.body).toMatchObject({ latitude: 29.87, longitude: 121.55 })
  expect(locate).toHaveBeenCalledTimes(before)
  await screen.back()
  expect(screen.route().path).toBe('/pages/index/index')
})

test('after agreeing once, the user is only asked by the phone, until they refuse there', async () => {
  const before = () => storage.set('locationAccept', 1)
  let screen = await openPage(TAB, { before })
  await screen.see(/浙江省杭州市.+号/)
  expect(screen.text()).not.toContain('是否开启定位服务')

  permission = 'prompt'
  locate.mockImplementationOnce(((_: unknown, fail: (error: object) => void) => fail({ code: 1, PERMISSION_DENIED: 1 })) as never)
  screen = await openPage(TAB, { before })
  expect(screen.text()).not.toContain('是否开启定位服务')
  nav.push('/pagesA/mine/receivAddress')
  await screen.back()
  await screen.see('是否开启定位服务')
})

const badge = (screen: Screen) => screen.query('article button b')?.textContent

test('adds goods to the basket of their warehouse, and removes them again', async () => {
  const screen = await openPage(SHOP)
  await screen.tap('生鲜水果')
  await screen.tap('选规格')
  await screen.tap('增加')
  await screen.tap('加入购物车')
  expect([screen.toasts(), badge(screen)]).toEqual([['添加购物车成功'], '2'])

  await screen.tap('已选商品')
  await screen.tap('减少')
  expect(badge(screen)).toBe('1')
  const asked = screen.sent.to('/warehouse/product/list/1/12').length
  await screen.tap('减少')
  await screen.see('确定删除该商品吗?')
  await screen.tap('确定')
  await screen.see('请选购')
  expect([badge(screen), screen.sent.to('/warehouse/product/list/1/12').length]).toEqual([undefined, asked + 1])
})

test('does not load goods without stock, and shows whole prices without decimals', async () => {
  const goods = [12, 12.5, 0, null].map((price, at) => ({ id: at + 1, prodName: `商品${at}`, pic: '', price, totalStocks: 0 }))
  const screen = await openPage(SHOP, {
    before: ({ reply }) => reply('/warehouse/product/list/1/12', { code: 200, data: { data: goods, total: 4 } }),
  })
  expect(screen.queryAll('article .price').map(({ textContent }) => textContent)).toEqual(['¥12', '¥12.5', '¥0', '¥'])
  await screen.tap('选规格')
  expect([screen.toasts(), screen.sent.to('GET /warehouse/product/1')]).toEqual([['该商品库存为0'], []])
})

test('a warehouse without goods in its first category does not look empty', async () => {
  const screen = await openPage(SHOP, {
    before: ({ reply }) => reply('/warehouse/product/list/1/12', { code: 200, data: { data: [], total: 0 } }),
  })
  await screen.see('该分类暂无商品，请看其他分类')
})

test('searches the goods of a warehouse, and checks out the basket as it is shown', async () => {
  const screen = await openPage(SHOP, { before: withBasket([2, 10, 5]) })
  await screen.tap('店内商品')
  await screen.type('输入关键字', '饼干', { enter: true })
  await screen.see('黄油曲奇饼干')
  expect(screen.sent.last('/warehouse/product/list/1/12')!.body).toMatchObject({ keywords: '饼干', shopId: '901', categoryId: '' })
  const asked = screen.sent.to('/warehouse/basket/list').length
  await screen.tap('去结算')
  expect([screen.route().path, screen.sent.to('/warehouse/basket/list').length]).toEqual([ORDER, asked])
  await screen.see('¥20.00')
})

test('finds a warehouse by its name from anywhere', async () => {
  const screen = await openPage('/pagesA/warehouse/applicaSearchList?keyword=西湖')
  await screen.see('西湖自云仓')
  expect(screen.sent.last('/warehouse/product/listV2/1/12')!.body).toEqual({
    longitude: '110.300680',
    latitude: '25.328904',
    dis: '100',
    keywords: '西湖',
  })
  expect(screen.text()).not.toMatch(/km|分钟/)
})

async function openCheckout(options: OpenOptions = {}) {
  const screen = await openPage(SHOP, { before: withBasket([2, 10, 3], [1, 2.5, 9]), ...options })
  await screen.tap('去结算')
  return screen
}

test('turns a basket into one order, which can then be paid', async () => {
  const platform = createPlatform()
  for (const person of platform.db(pickupPersons).list({ userId: 2 })) person.isDefault = person.userName === '林阿姨'
  const screen = await openCheckout({ platform })
  const arrive = screen.hold('/warehouse/order/buy', { code: 200, data: { orderNumber: 'W1' } })
  const child = { id: 1, goodsInfo: '{}', receiverInfo: '{"confirm_person":"林阿姨","confirm_phone":"13900000021"}' }
  screen.reply('/warehouse/order/list', {
    code: 200,
    rows: [{ id: 1, orderNumber: 'W1', orderStatus: 6, totalPrice: '32.50', orderChildList: [child] }],
    total: 1,
  })
  await screen.see(/林阿姨 139\*\*\*\*00021/)
  await screen.tap('增加', { near: '商品0' })
  await screen.see('¥32.50')
  await screen.tap('增加', { near: '商品0' })
  expect(screen.toasts()).toEqual(['最多购买3件哦'])
  screen.fail('/warehouse/basket/update')
  await screen.tap('增加', { near: '商品1' })
  expect(screen.text()).toContain('¥32.50')

  const button = screen.queryAll('button').find(({ textContent }) => textContent!.trim() === '确认订单')!
  button.click()
  await screen.tap(button)
  await arrive()
  await screen.see('余额')
  expect(screen.query('.amount')?.textContent).toBe('￥32.50')
  expect(screen.sent.to('/warehouse/order/buy').map(({ body }) => body)).toEqual([
    {
      buyList: [
        { skuId: 10, num: 3 },
        { skuId: 11, num: 1 },
      ],
      receiverInfo: { pickupId: 2, confirm_person: '林阿姨', confirm_phone: '13900000021' },
    },
  ])
  expect(screen.route()).toEqual({ path: ORDER, query: { orderNumber: 'W1' } })
})

test('shows both prices if goods become more expensive during the checkout', async () => {
  const screen = await openPage(SHOP)
  await screen.tap('生鲜水果')
  await screen.tap('选规格')
  await screen.tap('加入购物车')
  await screen.tap('去结算')
  await screen.see('陈默')
  for (const { skuList } of screen.platform.db(warehouseProducts).list({ shopId: 901 })) for (const sku of skuList) sku.price = 199
  await screen.tap('确认订单', { near: '合计' })
  await screen.see('余额')
  expect(screen.toasts().at(-1)).toMatch(/^价格有变动：原￥\d+\.\d\d，现￥199\.00$/)
})

test('after a lost reply, changing the count replaces the order', async () => {
  const platform = createPlatform()
  const ordered = () =>
    platform
      .db(orders)
      .list(({ kind, createdAt, lines }) => kind === 'warehouse' && Date.now() - createdAt < 60_000 && lines[0]!.status === 6)
  const screen = await openPage(SHOP, { platform })
  await screen.tap('生鲜水果')
  await screen.tap('选规格')
  await screen.tap('加入购物车')
  // Counts may be strings.
  for (const row of platform.db(basketRows).list({ kind: 'warehouse' })) Object.assign(row, { count: String(row.count) })
  await screen.tap('去结算')
  await screen.see('陈默')
  screen.loseReply('/warehouse/order/buy')
  await screen.tap('确认订单', { near: '合计' })
  expect([screen.toasts().at(-1), ordered().length]).toEqual(['后端接口连接异常', 1])

  await screen.tap('增加')
  await screen.tap('确认订单', { near: '合计' })
  await screen.see('余额')
  expect(ordered().map(({ lines, orderNumber }) => [lines.map(({ goods }) => goods.skuNum), orderNumber])).toEqual([
    [[2], screen.route().query.orderNumber],
  ])
})

test('after a lost reply, an order of the same goods for another pick-up person is kept', async () => {
  const platform = createPlatform()
  const [first, second] = platform.db(pickupPersons).list({ userId: demoUser.buyer })
  for (const person of [first!, second!]) {
    for (const one of [first!, second!]) one.isDefault = one === person
    const screen = await openPage(SHOP, { platform })
    await screen.tap('生鲜水果')
    await screen.tap('选规格')
    await screen.tap('加入购物车')
    await screen.tap('去结算')
    await screen.see(person.userName)
    if (person === second) {
      screen.loseReply('/warehouse/order/buy')
      await screen.tap('确认订单', { near: '合计' })
    }
    await screen.tap('确认订单', { near: '合计' })
    await screen.see('余额')
  }
  const made = platform.db(orders).list(({ kind, createdAt }) => kind === 'warehouse' && Date.now() - createdAt < 60_000)
  expect(made.map(({ lines }) => lines[0]!.status)).toEqual([6, 4, 6])
})

test('orders nothing without a pick-up person, and stays on the page after a refusal', async () => {
  const platform = createPlatform()
  platform.db(pickupPersons).removeAll({ userId: 2 })
  const screen = await openCheckout({ platform })
  await screen.tap('确认订单', { near: '合计' })
  expect([screen.toasts(), screen.sent.to('/warehouse/order/buy')]).toEqual([['请填写提货人'], []])

  const other = await openCheckout()
  other.reply('/warehouse/order/buy', { code: 900, msg: '库存不足', data: { orderNumber: 'W1' } })
  await other.tap('确认订单', { near: '合计' })
  expect([other.toasts(), other.route()]).toEqual([['库存不足'], { path: ORDER, query: {} }])
})

test('orders for the person who was just made the default, even if the page still shows the previous one', async () => {
  const screen = await openCheckout()
  await screen.tap('提货人：')
  await screen.tap('默认收货地址', { near: '林阿姨' })
  const arrive = screen.hold('/warehouse/pickup/list')
  await screen.back()
  await screen.tap('确认订单', { near: '合计' })
  expect(screen.button('确认订单')!.getAttribute('aria-busy')).toBe('true')
  await arrive()
  expect(screen.sent.last('/warehouse/order/buy')!.body.receiverInfo.confirm_person).toBe('林阿姨')
})

const line = (orderStatus: number, more: object = {}) => ({ orderStatus, isServe: 0, isComment: 0, ...more })
const inService = (orderStatus: number) => line(orderStatus, { isServe: 1, serveStatus: 1 })
test.each([
  [{ orderStatus: '1', orderChildList: [line(1)] }, '待发货 备货中', '修改提货人 申请退款'],
  [{ orderStatus: 2, isServe: '1', orderChildList: [inService(2)] }, '售后处理中 ', '售后详情 联系商家'],
  [{ orderStatus: 2, isServe: '1', orderChildList: [inService(2), line(2)] }, '待收货 需您自提', '修改提货人 申请售后 售后详情 确认收货'],
  [{ orderStatus: 3, orderChildList: [line(3), line(3)] }, '交易完成 已自提', '删除订单 申请售后 去评价'],
  [{ orderStatus: 4, payStatus: 1, orderChildList: [line(4)] }, '已取消 ', '删除订单 再买一单'],
  [{ orderStatus: 4, payStatus: 2, orderChildList: [line(4)] }, '已取消 ', '删除订单 退款成功 再买一单'],
  [{ orderStatus: 8, orderChildList: [line(3, { isComment: 1 })] }, ' ', '删除订单 再买一单'],
  [{ orderStatus: 7, orderChildList: [line(7)] }, '库存不足取消 ', ''],
])('shows the state of an order: %j', (order, words, buttons) => {
  const state = readOrderState(readWarehouseOrder(order as never))
  expect([`${state.title} ${state.note}`, state.buttons.join(' ')]).toEqual([words, buttons])
})

async function openUnpaid() {
  const platform = createPlatform()
  const order = platform
    .db(orders)
    .list({ kind: 'warehouse', userId: 2 })
    .find(({ lines }) => lines[0]!.status === 6)!
  return { order, screen: await openPage(`${ORDER}?orderNumber=${order.orderNumber}`, { platform }) }
}

test('an order can get another pick-up person, who stays when somebody else is deleted', async () => {
  const { order, screen } = await openUnpaid()
  await screen.tap('修改提货人')
  expect(screen.route().query).toEqual({ orderId: `${order.id}`, addressId: '1' })
  await screen.tap('使用', { near: '林阿姨' })
  await screen.see(/林阿姨 139\*\*\*\*00021/)

  await screen.tap('修改提货人')
  await screen.tap('删除', { near: '陈默' })
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['删除成功', '已修改默认地址'])
  expect([screen.route().path, order.receiver.confirm_person]).toEqual(['/pagesA/warehouse/addressList', '林阿姨'])
})

test('going back while a pick-up person is being saved closes no further page', async () => {
  const { order, screen } = await openUnpaid()
  nav.push(ORDER, { orderNumber: order.orderNumber })
  await screen.settle()
  await screen.tap('修改提货人')
  const arrive = screen.hold('/warehouse/order/update')
  await screen.tap('使用', { near: '林阿姨' })
  await screen.back()
  await arrive()
  expect(nav.pages()).toHaveLength(2)
})

test('an order whose pick-up person is deleted gets the new default one', async () => {
  const { order, screen } = await openUnpaid()
  await screen.tap('修改提货人')
  await screen.tap('删除', { near: '陈默' })
  await screen.tap('确定')
  await screen.see(/林阿姨 139\*\*\*\*00021/)
  expect([screen.route().path, order.receiver.confirm_person]).toEqual([ORDER, '林阿姨'])
})

test('making an edited pick-up person the default keeps their new name', async () => {
  const screen = await openPage('/pagesA/warehouse/addressList')
  await screen.tap('修改', { near: '林阿姨' })
  await screen.type('收件人', '林大姐')
  const arrive = screen.hold('/warehouse/pickup/list')
  await screen.tap('保存')
  await screen.tap('删除', { near: '陈默' })
  await screen.tap('确定')
  await arrive()
  await screen.see(/林大姐\s*139/)
  const left = screen.platform.db(pickupPersons).list({ userId: demoUser.buyer })
  expect(left.map(({ userName, isDefault }) => [userName, isDefault])).toEqual([['林大姐', true]])
})

test('pays an order by its number, and navigates to a warehouse without coordinates', async () => {
  const { order, screen } = await openUnpaid()
  await screen.tap('支付')
  await screen.tap('余额')
  await screen.tap('支付', { near: '余额' })
  expect(screen.sent.last('/warehouse/order/pay/balance')!.body).toEqual({ orderId: '', orderNumber: order.orderNumber })

  const row = { ...order, orderStatus: 2, storeName: '小仓', address: '{"city_name":"杭州市","area_name":"西湖区"}', orderChildList: [] }
  const other = await openPage(`${ORDER}?orderNumber=W1`, {
    before: ({ reply }) => reply('/warehouse/order/list', { code: 200, rows: [row], total: 1 }),
  })
  await other.tap('导航')
  await other.see('高德地图')
  await other.tap('取消')
  await other.tap('联系自提点')
  expect(other.toasts()).toEqual(['该自云仓商铺没设置电话号码'])
})

test('an automatic refund does not open the page of its order again', async () => {
  const row = { id: 1, orderNumber: 'W1', orderStatus: 5, orderChildList: [{ id: 1, orderStatus: 5, goodsInfo: '{}' }] }
  const screen = await openPage(`${ORDER}?orderNumber=W1`, {
    before: ({ reply }) => reply('/warehouse/order/list', { code: 200, rows: [row], total: 1 }),
  })
  await screen.tap('退款详情')
  expect([screen.toasts(), nav.pages().length]).toEqual([['没有找到售后记录'], 1])
})

test('the first pick-up person becomes the default', async () => {
  const screen = await openPage('/pagesA/warehouse/addressList', { as: 'new' })
  await screen.see('暂无收货地址，请添加提货人')
  await screen.tap('添加提货人')
  await screen.type('请输入手机号', '12812345678')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['请填写正确的手机号'])
  await screen.type('手机号', '13812345678')
  await screen.tap('保存')
  await screen.see('提货人不能为空')
  await screen.type('请输入收件人', '王小明')
  await screen.tap('默认收货地址')
  await screen.tap('保存')
  expect(screen.sent.last('/warehouse/pickup/add')!.body).toEqual({
    userName: '王小明',
    phone: '13812345678',
    isDefault: '1',
    noCard: '+86',
  })
  await screen.see(/王小明\s*138\*\*\*\*45678/)
})
