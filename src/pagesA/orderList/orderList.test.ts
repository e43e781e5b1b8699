import { expect, onTestFinished, test, vi } from 'vitest'
import { setSearchQuery, takeSearchQuery } from '@/core/searchQuery'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { guardStrayTaps } from '@/kit/strayTaps'
import { demoUser } from '~platform/domains/people/records'
import { cancelUnpaid, statusOf } from '~platform/domains/mall/course/orderLife'
import { orders } from '~platform/domains/mall/records/orders'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/orderList/index'

const cards = (screen: Screen) => screen.queryAll('article')
const chosenTabs = (screen: Screen) => screen.queryAll('[aria-selected=true]').map(({ textContent }) => textContent)
/** The card that shows a text. */
const cardOf = (screen: Screen, text: string) => cards(screen).find((card) => card.textContent!.includes(text))!
const tapIn = (screen: Screen, card: string, button: string) =>
  screen.tap([...cardOf(screen, card).querySelectorAll('button')].find(({ textContent }) => textContent!.trim() === button)!)

/** An order with lines of these statuses; more of the first line and of the order besides. */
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
])('the list opens on orders of the kind "%s"', async (kind, tab, address) => {
  const screen = await openPage(`${LIST}?kind=${kind}`, { as: 'seller' })
  await screen.see(tab)
  expect([chosenTabs(screen)[0]?.trim(), screen.sent.to(address).length]).toEqual([tab, 1])
})

test('ten orders show at once, the others follow, and other goods end the list', async () => {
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

  // Whoever comes back finds everything in its place, and up to date.
  screen.platform.db(orders).need(1001, '').isDeleted = true
  await screen.tap(cards(screen)[12]!.querySelector('header + button')!)
  await screen.back()
  expect(cards(screen)).toHaveLength(length - 1)
})

test('a cancelled order stays cancelled, and a deleted one gone', async () => {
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

test('a paid order waits for its shipment', async () => {
  const screen = await openPage(LIST)
  await tapIn(screen, 'Orvane自营旗舰店', '支付')
  await screen.tap('可用余额')
  await screen.tap(screen.query('button.pay')!)
  expect(screen.sent.to('/order/pay/balance')[0]!.body).toEqual({ orderId: 1002 })
  expect(screen.toasts()).toEqual(['支付成功'])
  expect(cardOf(screen, 'Orvane自营旗舰店').textContent).toContain('待发货')
})

test('"修改地址", tapped twice, leaves the address as it was', async () => {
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

test('an address that was tapped for one order is not ticked for the next', async () => {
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

test('what is paid is not offered for payment again when the orders do not load anew', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(LIST)
  await tapIn(screen, 'Orvane自营旗舰店', '支付')
  await screen.tap('可用余额')
  screen.fail('/order/list', { once: true })
  await screen.tap(screen.query('button.pay')!)
  expect(cardOf(screen, 'Orvane自营旗舰店').textContent).toContain('待发货')
})

test('goods that have arrived are confirmed; the way back leads to the complete orders', async () => {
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

test('after-sales: goods are chosen, applied for together, and their records opened', async () => {
  const order = makeOrder(7, [2, 2, 2], { isServe: '1' })
  Object.assign(order.orderChildList[2]!, { isServe: '1', serveStatus: '4', serveIds: [702, 701] })
  // A part was paid back for goods that are still to come.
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

test('a parcel is asked for only where there are several', async () => {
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

test('the kinds of orders: each has its servers, and the agency only its agents', async () => {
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
  // Any place of the card opens it.
  await screen.tap('订单待确认')
  expect(screen.route()).toEqual({ path: '/pagesA/agent/orderCheck', query: { orderNumber: 'N5' } })
  await screen.back()
  await screen.tap('删除订单')
  await screen.tap('确定')
  expect(screen.sent.to('/dealer/order/del/N5')).toHaveLength(1)
  expect(cards(screen)).toHaveLength(0)
})

test('only a case that was paid back says so, whatever its goods line stands at', async () => {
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
  // The agency tells it by the line.
  await screen.tap('产品代理')
  await screen.tap('退款/售后')
  expect(paidBack()).toEqual([true, true, true, true])
})

test('what the server refuses changes nothing, and its reason is told', async () => {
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
])('an order that was cancelled elsewhere says so once "%s" was refused', async (button, confirmation) => {
  const screen = await openPage(LIST)
  for (const order of screen.platform.db(orders).list({ userId: demoUser.buyer })) {
    if (statusOf(order) === 6) cancelUnpaid(screen.platform, order)
  }
  await tapIn(screen, 'Orvane自营旗舰店', button)
  await screen.tap(confirmation)
  await screen.see('已取消')
  expect(cardOf(screen, 'Orvane自营旗舰店').textContent).toContain('已取消')
})

test('a late reply to an earlier tab is dropped, and a page that failed is asked for again', async () => {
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

test('goods are bought again; once their popup has closed, the back key leaves the page', async () => {
  const screen = await openPage(LIST, { before: ({ reply: answer }) => answer('/order/list', reply(makeOrder(3, [3]))) })
  await screen.tap('再买一单')
  await screen.see('立即购买')
  await screen.tap('加入购物车')
  // The same unit as before, not the first.
  expect(screen.sent.to('/product/basket/add').map(({ body }) => body)).toEqual([expect.objectContaining({ skuId: 5001 })])
  await screen.back()
  expect(screen.route().path).not.toBe(LIST)
})

test('the shop is reminded in its chat, once', async () => {
  vi.useFakeTimers()
  const screen = await openPage(LIST, { before: ({ reply: answer }) => answer('/order/list', reply(makeOrder(1, [1]))) })
  const heard = vi.fn()
  screen.platform.sockets.onFrame(heard)
  await screen.wait(100)
  await screen.tap('催发货')
  await screen.see('提醒发货成功')
  await screen.tap('帮我跟进')
  // Another page knows of it.
  nav.push(LIST, { curOrderStatus: 1 })
  await screen.settle()
  await screen.tap('催发货')
  await screen.tap('联系卖家')
  expect(heard.mock.calls.map(([frame]) => frame)).toEqual([expect.objectContaining({ receiver: 3, receiverType: 2, contentType: 1 })])
  expect(screen.route()).toMatchObject({ path: '/pagesA/message/chatPage', query: { receiver: '3', name: '店铺1' } })
})

test('a search shows the orders of its kind, and new words search again', async () => {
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

test('an order is found by its number too, whatever was searched before', async () => {
  setSearchQuery('orderList', '手机')
  takeSearchQuery('orderList')
  const platform = createPlatform()
  // The whole of it: numbers are made of the time, and a few digits may stand in another one by chance.
  const { orderNumber } = platform.db(orders).find({ id: 1006 })!
  const screen = await openPage(`/pagesA/orderList/orderSearchPage?keyword=${orderNumber}`, { platform })
  expect(cards(screen)).toHaveLength(1)
  await screen.tap('待支付')
  expect(screen.sent.to('/order/list').map(({ query }) => query.payWay)).toEqual(['ali', undefined])
})
