import { expect, onTestFinished, test, vi } from 'vitest'
import { setSearchQuery, takeSearchQuery } from '@/core/searchQuery'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { guardStrayTaps } from '@/kit/strayTaps'
import { demoUser } from '~platform/domains/people/records'
import { cancelUnpaid, statusOf } from '~platform/domains/mall/lifecycle/orderLife'
import { products } from '~platform/domains/mall/records/goods'
import { orders } from '~platform/domains/mall/records/orders'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/orderList/index'

const cards = (screen: Screen) => screen.queryAll('article')
const chosenTabs = (screen: Screen) => screen.queryAll('[aria-selected=true]').map(({ textContent }) => textContent)
const cardOf = (screen: Screen, text: string) => cards(screen).find((card) => card.textContent!.includes(text))!
const tapIn = (screen: Screen, card: string, button: string) =>
  screen.tap([...cardOf(screen, card).querySelectorAll('button')].find(({ textContent }) => textContent!.trim() === button)!)

/** An order whose lines have these statuses. `more` is added to the order, `lineMore` to each line. */
function makeOrder(id: number, statuses: number[], more: object = {}, lineMore: object = {}) {
  const line = (orderStatus: number, at: number) => ({
    id: id * 10 + at,
    orderId: id,
    orderStatus: `${orderStatus}`,
    isServe: '0',
    isComment: 0,
    goodsInfo: JSON.stringify({
      prodId: 5,
      skuId: 5001,
      prodName: `商品${id}-${at}`,
      skuName: '红色',
      skuPic: '/a.png',
      skuPrice: 12.5,
      skuNum: 2,
    }),
    ...lineMore,
  })
  const orderChildList = statuses.map(line)
  return {
    id,
    orderNumber: `N${id}`,
    orderStatus: `${statuses[0]}`,
    payStatus: 1,
    isServe: '0',
    actualPay: 25,
    storeId: 3,
    storeName: `店铺${id}`,
    orderChildList,
    ...more,
  }
}
const reply = (...rows: object[]) => ({ code: 200, rows, total: rows.length })

test.each([
  ['warehouse', '自云仓订单', '/warehouse/order/list'],
  ['dealer', '产品代理', '/dealer/order/listV2'],
  ['x', '普通订单', '/order/list'],
])('opens with the orders of the kind "%s"', async (kind, tab, address) => {
  const screen = await openPage(`${LIST}?kind=${kind}`, { as: 'seller' })
  await screen.see(tab)
  expect([chosenTabs(screen)[0]?.trim(), screen.sent.to(address).length]).toEqual([tab, 1])
})

test('shows ten orders at first, loads the others while scrolling, and ends with recommended goods', async () => {
  const screen = await openPage(LIST)
  const asked = () => screen.sent.to('/order/list')
  expect(asked()).toHaveLength(1)
  expect(asked()[0]).toMatchObject({ query: { pageNum: '1', pageSize: '10' }, body: { orderStatus: '' } })
  expect(cards(screen)).toHaveLength(10)
  while (!screen.text().includes('没有更多了')) await screen.scrollToEnd()
  const { length } = cards(screen)
  expect(length).toBeGreaterThan(15)
  await screen.see('你可能喜欢')
  expect(screen.sent.to('/product/list/1/10')).toHaveLength(1)

  // Returning keeps the loaded orders, and updates them.
  screen.platform.db(orders).need(1001, '').isDeleted = true
  await screen.tap(cards(screen)[12]!.querySelector('header + button')!)
  await screen.back()
  expect(cards(screen)).toHaveLength(length - 1)
})

test('a cancelled order stays cancelled, and a deleted one stays away', async () => {
  const screen = await openPage(`${LIST}?curOrderStatus=6&orderStatusIndex=1`)
  await tapIn(screen, 'Orvane自营旗舰店', '取消订单')
  await screen.tap('确定')
  expect(screen.toasts()).toContain('取消订单成功')
  expect(cardOf(screen, 'Orvane自营旗舰店').textContent).toMatch(/已取消.*删除订单再买一单/)

  await screen.tap('全部状态')
  await tapIn(screen, '已取消', '删除订单')
  await screen.tap('确定')
  expect(cardOf(screen, 'Orvane自营旗舰店')?.textContent ?? '').not.toContain('已取消')
  await screen.tap('待支付')
  expect(cards(screen)).toHaveLength(1)
})

test('a paid order waits for shipment', async () => {
  const screen = await openPage(LIST)
  await tapIn(screen, 'Orvane自营旗舰店', '支付')
  await screen.tap('可用余额')
  await screen.tap(screen.query('button.pay')!)
  expect(screen.sent.to('/order/pay/balance')[0]!.body).toEqual({ orderId: 1002 })
  expect(screen.toasts()).toEqual(['支付成功'])
  expect(cardOf(screen, 'Orvane自营旗舰店').textContent).toContain('待发货')
})

test('a double tap on "修改地址" does not change the address', async () => {
  onTestFinished(guardStrayTaps())
  const screen = await openPage(`${LIST}?curOrderStatus=6&orderStatusIndex=1`)
  const at = (timeStamp: number, event: Event) => Object.defineProperty(event, 'timeStamp', { value: timeStamp })
  const press = async (time: number, text: string) => {
    for (const type of ['pointerdown', 'click'])
      screen.button(text)!.dispatchEvent(at(time, new MouseEvent(type, { bubbles: true, cancelable: true, detail: 1 })))
    await screen.settle()
  }
  await press(0, '修改地址')
  const comes = Object.assign(new Event('animationstart', { bubbles: true }), { animationName: 'kit-shield' })
  screen.button('确定')!.closest('.kit-layer')!.dispatchEvent(at(50, comes))
  await press(500, '确定')
  expect(screen.sent.to('/order/updateAddress')).toEqual([])
  await press(1500, '确定')
  expect(screen.sent.to('/order/updateAddress')).toHaveLength(1)
})

test('an address tapped for one order is not preselected for the next', async () => {
  const screen = await openPage(LIST, { before: ({ reply: answer }) => answer('/order/list', reply(makeOrder(6, [6]), makeOrder(7, [6]))) })
  const ticks = () => screen.queryAll('[role=radio]').map((row) => row.getAttribute('aria-checked'))
  await tapIn(screen, '店铺6', '修改地址')
  const usual = ticks()
  expect(usual.filter((tick) => tick === 'true')).toHaveLength(1)
  await screen.tap(screen.queryAll('[role=radio][aria-checked=false]')[0]!)
  expect(ticks()).not.toEqual(usual)
  await screen.back()
  await tapIn(screen, '店铺7', '修改地址')
  expect(ticks()).toEqual(usual)
})

test('does not offer to pay again if the orders fail to reload after a payment', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(LIST)
  await tapIn(screen, 'Orvane自营旗舰店', '支付')
  await screen.tap('可用余额')
  screen.fail('/order/list', { once: true })
  await screen.tap(screen.query('button.pay')!)
  expect(cardOf(screen, 'Orvane自营旗舰店').textContent).toContain('待发货')
})

test('confirms the receipt of goods, and going back leads to the completed orders', async () => {
  const screen = await openPage(`${LIST}?curOrderStatus=2&orderStatusIndex=3`)
  const shop = cards(screen)[0]!.querySelector('b')!.textContent!
  await tapIn(screen, shop, '确认收货')
  await screen.see('确认收到货了吗')
  await screen.tap('确定')
  expect(screen.route().path).toBe('/pagesA/productReceiptSuccess/index')
  await screen.back()
  expect(chosenTabs(screen)).toEqual(['普通订单', '已完成'])
  expect(cardOf(screen, shop).textContent).toContain('去评价')
})

test('after-sales: several goods can be chosen and applied for together, and their records open', async () => {
  const order = makeOrder(7, [2, 2, 2], { isServe: '1' })
  Object.assign(order.orderChildList[2]!, { isServe: '1', serveStatus: '4', serveIds: [702, 701] })
  // Partly refunded, while the goods are still being delivered.
  const partlyRefunded = makeOrder(9, [2], { isServe: '1' }, { isServe: '1', serveStatus: '3', serveIds: [901] })
  const screen = await openPage(LIST, {
    before: ({ reply: answer }) => {
      answer('/order/list', reply({ ...order, isServe: '0' }, { ...order, id: 8, storeName: '店铺8' }, partlyRefunded))
      answer('/order/serveOrder/info/702', { code: 200, data: { serveType: 2 } })
      answer('/order/serveOrder/info/901', { code: 200, data: { serveType: 1 } })
    },
  })
  await tapIn(screen, '店铺7', '申请售后')
  await screen.see('请选择申请售后的商品')
  await screen.tap('申请售后', { near: '请选择申请售后的商品' })
  expect(screen.toasts()).toContain('请选择需要申请售后的商品')
  const rows = screen.queryAll('[role=checkbox]')
  expect(rows).toHaveLength(2)
  for (const row of rows) await screen.tap(row)
  await screen.tap(screen.queryAll('footer button').at(-1)!)
  expect(screen.route()).toEqual({ path: '/pagesA/orderAfterSales/index', query: { id: '7', childIds: '70,71' } })

  await screen.back()
  await tapIn(screen, '店铺8', '售后详情')
  expect(screen.route()).toEqual({ path: '/pagesA/orderService/index', query: { id: '8', childId: '702' } })

  await screen.back()
  await tapIn(screen, '店铺9', '售后详情')
  expect(screen.route()).toEqual({ path: '/pagesA/orderRequestRefund/orderRefunApplyDetail', query: { id: '9', childId: '901' } })
})

test('only asks which parcel to track if there are several', async () => {
  const parcels = (...ids: string[]) => ({ transList: ids.map((id) => ({ id, logisticsNo: `SF${id}`, logisticsInfo: '' })) })
  const [one, two, many] = [makeOrder(1, [2], {}, parcels('11')), makeOrder(2, [2], {}, parcels('21', '22')), makeOrder(3, [2, 2])]
  const screen = await openPage(LIST, { before: ({ reply: answer }) => answer('/order/list', reply(one, two, many)) })
  const expectTrace = async (query: object) => {
    expect(screen.route()).toEqual({ path: '/pagesA/orderLogistics/index', query })
    await screen.back()
  }
  await tapIn(screen, '店铺1', '查看物流')
  await expectTrace({ id: '1', childId: '10' })

  await tapIn(screen, '店铺2', '查看物流')
  await screen.tap('物流单号:SF22')
  await screen.tap('确定')
  await expectTrace({ id: '2', childId: '20', transId: '22' })

  await tapIn(screen, '店铺3', '查看物流')
  await screen.tap('商品3-1', { near: '选择查询物流商品' })
  await screen.tap('查询物流')
  await expectTrace({ id: '3', childId: '31' })
})

test('each kind of orders has its own endpoints, and only agents see those of the agency', async () => {
  const place = { dis: '1.2km', latitude: '30.1', longitude: '120.2', storePic: '/shop.png', storeBanner: '/banner.png' }
  const warehouseOrder = makeOrder(4, [1, 1], { isServe: '1', ...place }, { isServe: '1' })
  warehouseOrder.orderChildList.forEach((line, at) => Object.assign(line, { serveIds: [at * 10 + 1, at * 10 + 2] }))
  const screen = await openPage(LIST, {
    before: ({ reply: answer }) => {
      answer('/dealer/getDealer', { code: 200, data: { status: 1 } })
      answer('/warehouse/order/list', reply(warehouseOrder))
      answer('/dealer/order/listV2', reply({ ...makeOrder(5, []), orderStatus: null, orderChildList: null }))
      answer('/dealer/order/del/N5', { code: 200 })
    },
  })
  expect(
    screen
      .queryAll('[role=tab]')
      .slice(0, 3)
      .map(({ textContent }) => textContent),
  ).toEqual(['普通订单', '自云仓订单', '产品代理'])

  await screen.tap('自云仓订单')
  await screen.tap('售后详情')
  await screen.tap('商品4-1', { near: '请选择售后详情的商品' })
  await screen.tap(screen.queryAll('footer button').at(-1)!)
  expect(screen.route()).toEqual({ path: '/pagesA/orderRequestRefund/wareHouseRefunApplyDetail', query: { id: '4', childId: '12' } })
  await screen.back()
  await screen.tap('店铺4')
  expect(screen.route()).toMatchObject({
    path: '/pagesA/warehouse/classify',
    query: { shopId: '3', dis: '1.2km', storeBannerId: '/shop.png' },
  })
  expect(globalStore.warehouseStoreInfomation).toMatchObject({ shopId: 3, latitude: '30.1' })
  await screen.back()

  await screen.tap('产品代理')
  // Tapping anywhere on the card opens the order.
  await screen.tap('订单待确认')
  expect(screen.route()).toEqual({ path: '/pagesA/agent/orderCheck', query: { orderNumber: 'N5' } })
  await screen.back()
  await screen.tap('删除订单')
  await screen.tap('确定')
  expect(screen.sent.to('/dealer/order/del/N5')).toHaveLength(1)
  expect(cards(screen)).toHaveLength(0)
})

test('only marks a case as refunded if it was, whatever the status of its goods line', async () => {
  const { orderChildList, ...order } = makeOrder(4, [5], { price: 25, isServe: '1' })
  const { goodsInfo } = orderChildList[0]!
  const served = { ...order, goodsInfo, orderStatus: 5 }
  const records = [
    { ...served, id: 1, serveStatus: 4, returnsAndRefundsSchedule: 6 },
    { ...served, id: 2, serveStatus: 5, onlyReturnSchedule: 7 },
    { ...served, id: 3, serveStatus: 3, onlyReturnSchedule: 4 },
    { ...served, id: 4, serveStatus: 3, returnsAndRefundsSchedule: 5, orderStatus: undefined },
  ]
  const screen = await openPage(`${LIST}?curOrderStatus=5&orderStatusIndex=4`, {
    as: 'seller',
    before: ({ reply: answer }) => {
      for (const kind of ['', '/warehouse', '/dealer']) answer(`${kind}/order/serveOrder/list`, { code: 200, data: records })
    },
  })
  const paidBack = () => cards(screen).map(({ textContent }) => textContent!.includes('极速退款成功'))
  expect(paidBack()).toEqual([false, false, true, true])
  await screen.tap('自云仓订单')
  await screen.tap('退款/售后')
  expect(paidBack()).toEqual([false, false, true, true])
  // For the agency, the status of the goods line decides.
  await screen.tap('产品代理')
  await screen.tap('退款/售后')
  expect(paidBack()).toEqual([true, true, true, true])
})

test('shows why the server refused an action, and changes nothing', async () => {
  const screen = await openPage(LIST, {
    before: ({ reply: answer }) => {
      answer('/order/list', reply(makeOrder(6, [6]), makeOrder(2, [2])))
      answer('/order/cancel', { code: 900, msg: '订单已支付' })
      answer('/order/confirm', { code: 900, msg: '商品还在路上' })
    },
  })
  await tapIn(screen, '店铺6', '取消订单')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['订单已支付'])
  expect(cardOf(screen, '店铺6').textContent).toContain('待支付')
  await tapIn(screen, '店铺2', '确认收货')
  await screen.tap('确定')
  expect(screen.toasts()).toContain('商品还在路上')
  await screen.see('确认收到货了吗')
})

test.each([
  ['取消订单', '确定'],
  ['支付', '支付'],
])('shows an order that was cancelled elsewhere as cancelled once "%s" is refused', async (button, confirmation) => {
  const screen = await openPage(LIST)
  for (const order of screen.platform.db(orders).list({ userId: demoUser.buyer })) {
    if (statusOf(order) === 6) cancelUnpaid(screen.platform, order)
  }
  await tapIn(screen, 'Orvane自营旗舰店', button)
  await screen.tap(confirmation)
  await screen.see('已取消')
  expect(cardOf(screen, 'Orvane自营旗舰店').textContent).toContain('已取消')
})

test('ignores a late reply for an earlier tab, and can retry a failed page', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(LIST)
  const arrive = screen.hold('/order/list', reply(makeOrder(1, [6])))
  const [unpaid, unsent] = ['待支付', '待发货'].map((tab) => screen.queryAll('[role=tab]').find(({ textContent }) => textContent === tab)!)
  unpaid!.click()
  unsent!.click()
  await screen.settle()
  await arrive()
  expect(cardOf(screen, '店铺1')).toBeUndefined()

  screen.fail('/order/list', { once: true })
  await screen.tap('待支付')
  await screen.tap('加载失败，点击重试')
  expect(cards(screen)).toHaveLength(2)
})

test('goods can be bought again, and the back key leaves the page once the popup has closed', async () => {
  const screen = await openPage(LIST, { before: ({ reply: answer }) => answer('/order/list', reply(makeOrder(3, [3]))) })
  await screen.tap('再买一单')
  await screen.see('立即购买')
  await screen.tap('加入购物车')
  // The SKU that was ordered before, not the first one.
  expect(screen.sent.to('/product/basket/add').map(({ body }) => body)).toEqual([expect.objectContaining({ skuId: 5001 })])
  await screen.back()
  expect(screen.route().path).not.toBe(LIST)
})

test.each([
  ['says that another one is selected', [5001], '已选：', ['该规格已售罄，请重新选择']],
  ['does not ask for another one if there is none', [5000, 5001, 5002], '已售罄', []],
])('buying goods again whose specification is sold out %s', async (_, soldOut, shown, toasts) => {
  const platform = createPlatform()
  for (const sku of platform.db(products).need(5, '').skuList) if (soldOut.includes(sku.id)) sku.actualStocks = 0
  const screen = await openPage(LIST, { platform, before: ({ reply: answer }) => answer('/order/list', reply(makeOrder(3, [3]))) })
  await screen.tap('再买一单')
  await screen.see(shown)
  expect(screen.toasts()).toEqual(toasts)
})

test('reminds the shop in its chat, but only once', async () => {
  vi.useFakeTimers()
  const screen = await openPage(LIST, { before: ({ reply: answer }) => answer('/order/list', reply(makeOrder(1, [1]))) })
  const heard = vi.fn()
  screen.platform.sockets.onFrame(heard)
  await screen.wait(100)
  await screen.tap('催发货')
  await screen.see('提醒发货成功')
  await screen.tap('帮我跟进')
  // Another page also knows that the shop has been reminded.
  nav.push(LIST, { curOrderStatus: 1 })
  await screen.settle()
  await screen.tap('催发货')
  await screen.tap('联系卖家')
  expect(heard.mock.calls.map(([frame]) => frame)).toEqual([expect.objectContaining({ receiver: 3, receiverType: 2, contentType: 1 })])
  expect(screen.route()).toMatchObject({ path: '/pagesA/message/chatPage', query: { receiver: '3', name: '店铺1' } })
})

test('says in Chinese why the shop cannot be reminded', async () => {
  const screen = await openPage(LIST, { before: ({ fail }) => fail('/user/getInfo') })
  await screen.tap('催发货')
  expect(new Set(screen.toasts())).toEqual(new Set(['后端接口连接异常']))
})

test('searches the orders of one kind, and again with new words', async () => {
  setSearchQuery('warehouseOrderList', '茶')
  const screen = await openPage('/pagesA/orderList/orderSearchPage', {
    before: ({ reply: answer }) => answer('/warehouse/order/list', reply(makeOrder(4, [6]))),
  })
  expect(screen.sent.to('/warehouse/order/list').map(({ body }) => body)).toEqual([
    { pageNum: 1, pageSize: 10, orderStatus: '', goodsName: '茶' },
  ])
  expect(chosenTabs(screen)).toEqual(['自云仓订单', '全部状态'])

  nav.push('/pages/searchPage/sonIndex', { target: 'orderList' })
  await screen.settle()
  setSearchQuery('orderList', '手机')
  await screen.back()
  expect(screen.sent.to('/order/list').map(({ body }) => body)).toEqual([{ orderStatus: '', goodsName: '手机' }])
  expect(cards(screen).length).toBeGreaterThan(0)
  expect(cards(screen).every(({ textContent }) => textContent!.includes('手机'))).toBe(true)
})

test('finds an order by its number, whatever was searched before', async () => {
  setSearchQuery('orderList', '手机')
  takeSearchQuery('orderList')
  const platform = createPlatform()
  // The whole number: it is made from the time, so a few of its digits could also appear in another one.
  const { orderNumber } = platform.db(orders).find({ id: 1006 })!
  const screen = await openPage(`/pagesA/orderList/orderSearchPage?keyword=${orderNumber}`, { platform })
  expect(cards(screen)).toHaveLength(1)
  await screen.tap('待支付')
  expect(screen.sent.to('/order/list').map(({ query }) => query.payWay)).toEqual(['ali', undefined])
})
