import { expect, test, vi } from 'vitest'
import { lastDays } from '@/components/mallConsole/orders/days'
import { setSearchQuery } from '@/core/searchQuery'
import { nav } from '@/kit/nav'
import { orders } from '~platform/domains/mall/records/orders'
import { shipFromAddresses } from '~platform/domains/mall/records/shopSettings'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform, type Platform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/myStore/orderList'
const ORDERS = '/store/order/order/list'

/** An order of the demo seller's shop whose lines have these statuses and no after-sales cases. */
const orderAt = (platform: Platform, ...statuses: number[]) =>
  platform
    .db(orders)
    .list({ kind: 'mall', storeId: 1 })
    .find(({ lines }) => lines.map(({ status }) => status).join() === statuses.join() && lines.every(({ serves }) => !serves.length))!

const sendPage = (childOrderId: string, more = '') => `/pagesA/myStore/sendGoods?orderNumber=S1&childOrderId=${childOrderId}${more}`
async function fillShipment(screen: Screen) {
  await screen.tap('请选择物流公司')
  await screen.tap('顺丰速运')
  await screen.type('物流单号', 'SF123456')
}

test('ships one parcel on a double tap, and updates the list', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1)
  for (const address of platform.db(shipFromAddresses).list()) address.isDefault = false
  const screen = await openPage(`${LIST}?status=1`, { as: 'seller', platform })
  await screen.tap('去发货', { near: order.orderNumber })
  expect(screen.route()).toEqual({
    path: '/pagesA/myStore/sendGoods',
    query: { orderNumber: order.orderNumber, childOrderId: `${order.lines[0]!.id}` },
  })

  await screen.tap('确认')
  await fillShipment(screen)
  await screen.tap('确认')
  expect(screen.toasts()).toEqual(['物流公司不能为空', '发货地址不能为空'])
  await screen.tap('请选择发货地址')
  await screen.tap('滨江分仓')
  // What was typed is still there.
  await screen.see('浙江省杭州市滨江区江南大道1300号')
  screen.fail('/store/order/order/verifyDelivery', { once: true })
  await screen.tap('确认')
  expect(order.lines[0]!.status).toBe(1)

  const button = screen.query('footer button')!
  button.click()
  await screen.tap(button)
  await screen.tap(button)
  expect(screen.sent.to('/store/order/order/verifyDelivery')).toHaveLength(2)
  expect(screen.sent.last('/store/order/order/verifyDelivery')!.body).toMatchObject({
    childOrderIds: `${order.lines[0]!.id}`,
    deliveryCode: 'shunfeng',
    logisticsNo: 'SF123456',
    remark: null,
    shippingInfo: { deliveryPerson: expect.any(String), address: '浙江省杭州市滨江区江南大道1300号' },
  })
  expect(order.lines[0]!.parcels).toHaveLength(1)
  await screen.gone('确认发货')
  await screen.settle()
  expect([screen.route().path, screen.text().includes(order.orderNumber)]).toEqual([LIST, false])
})

test('shows the current receiver, and asks the seller to confirm one that the buyer has changed', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1)
  const receiver = {
    ...order.receiver,
    province_name: '江苏省',
    city_name: '南京市',
    area_name: '玄武区',
    address: '梧桐路1号',
    confirm_person: '沈青',
  }
  order.receiver = receiver
  const screen = await openPage(sendPage(`${order.lines[0]!.id}`).replace('S1', order.orderNumber), { as: 'seller', platform })
  await screen.see(/江苏省南京市玄武区梧桐路1号\s*沈青/)
  await fillShipment(screen)

  order.receiver = { ...receiver, address: '梧桐路2号', confirm_person: '何以宁' }
  await screen.tap('确认')
  await screen.see(/商品将寄给 江苏省南京市玄武区梧桐路2号 何以宁 \d+，是否发货？/)
  await screen.tap('取消')
  await screen.see(/梧桐路2号\s*何以宁/)
  order.receiver = receiver
  screen.fail('/store/order/serveOrder/*', { once: true })
  await screen.tap('确认')
  expect(screen.sent.to('/store/order/order/verifyDelivery')).toEqual([])
  await screen.tap('确认')
  await screen.tap('确定')
  expect(order.lines[0]!.parcels).toHaveLength(1)
})

test('ships goods even if the server returns no receiver', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1)
  const detail = `/store/order/order/${order.id}`
  const screen = await openPage(`${LIST}?status=1`, {
    as: 'seller',
    platform,
    before: ({ reply }) => reply('/store/order/serveOrder/getServeOrderInfo', { code: 200, msg: '操作成功', data: null }),
  })
  await screen.tap('去发货', { near: order.orderNumber })
  await screen.see(`${order.receiver.address}`)
  await fillShipment(screen)

  // A lost reply does not mean that there is no receiver, so the request can be repeated.
  screen.fail(detail, { once: true })
  await screen.tap('确认')
  expect(screen.text()).not.toContain('仍要发货')
  await screen.tap('商品加载失败，点击重试')
  screen.reply(detail, { code: 200, msg: '操作成功', data: null })
  await screen.tap('确认')
  await screen.see('没有查到这些商品的收货信息，仍要发货吗？')
  await screen.tap('取消')
  expect(order.lines[0]!.parcels).toEqual([])
  await screen.tap('确认')
  await screen.tap('确定')
  expect(order.lines[0]!.parcels).toHaveLength(1)
})

test('does not add a parcel again after a lost reply, but other goods can still go into it', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1, 1)
  const ids = order.lines.map(({ id }) => id)
  const open = (lineIds: string) => openPage(sendPage(lineIds).replace('S1', order.orderNumber), { as: 'seller', platform })
  const counts = () => order.lines.map(({ parcels }) => parcels.length)
  const screen = await open(`${ids[0]}`)
  await fillShipment(screen)
  screen.loseReply('/store/order/order/verifyDelivery')
  await screen.tap('确认')
  await screen.tap('确认')
  expect([counts(), screen.toasts().at(-1)]).toEqual([[1, 0], '发货成功'])

  const both = await open(ids.join())
  await fillShipment(both)
  await both.tap('确认')
  expect(counts()[1]).toBe(1)
})

test('sends only the rest of an order, even if its page still lists goods that have just been sent', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1, 1)
  const screen = await openPage(`/pagesA/myStore/orderDetail?orderId=${order.id}`, { as: 'seller', platform })
  await screen.tap('确认发货')
  await fillShipment(screen)
  await screen.tap('确认')
  const release = screen.hold(`/store/order/order/${order.id}`)
  await screen.see('一键全发')
  await screen.tap('一键全发')
  await release()
  await fillShipment(screen)
  await screen.type('物流单号', 'SF777777')
  await screen.tap('确认')
  expect(order.lines.map(({ parcels }) => parcels.map(({ logisticsNo }) => logisticsNo))).toEqual([['SF123456'], ['SF777777']])
})

test('ships all goods, even those that the server leaves out of the order', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1, 1)
  const ids = order.lines.map(({ id }) => id)
  const [line] = order.lines
  const listed = { id: line!.id, orderStatus: '1', goodsInfo: JSON.stringify(line!.goods), receiverInfo: JSON.stringify(order.receiver) }
  const screen = await openPage(sendPage(ids.join()).replace('S1', order.orderNumber), {
    as: 'seller',
    platform,
    before: ({ reply }) => reply('/store/order/serveOrder/getServeOrderInfo', { code: 200, data: { childOrderList: [listed] } }),
  })
  await fillShipment(screen)
  await screen.tap('确认')
  expect(order.lines.map(({ parcels }) => parcels.length)).toEqual([1, 1])
})

test('a parcel that is entered again with the right courier can be tracked', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1)
  const screen = await openPage(`/pagesA/myStore/orderDetail?orderId=${order.id}`, { as: 'seller', platform })
  const send = async (button: string, courier: string) => {
    await screen.tap(button)
    await screen.tap('请选择物流公司')
    await screen.tap(courier)
    await screen.type('物流单号', '7312345678')
    await screen.tap('确认')
    await screen.see('订单编号')
  }
  await send('确认发货', '顺丰速运')
  await send('添加物流', '中通快递')
  for (const [place, courier] of ['中通快递', '顺丰速运'].entries()) {
    await screen.tap('查看物流')
    await screen.tap(screen.queryAll('[role=radio]')[place]!)
    await screen.tap('确定')
    await screen.see(`${courier} 7312345678`)
    await screen.back()
  }
})

test('asks before sending goods for two addresses in one parcel, and the buyer sees both addresses', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1, 1)
  order.userId = demoUser.buyer
  const [first, second] = order.lines
  second!.receiver = { ...order.receiver, address: '梧桐路2号', confirm_person: '何以宁' }
  const buyer = await openPage(`/pagesA/orderDetail/index?ids=${order.id}`, { platform })
  await buyer.see(order.receiver.address!)
  await buyer.see(/梧桐路2号\s*何以宁/)

  const alone = await openPage(sendPage(`${first!.id}`).replace('S1', order.orderNumber), { as: 'seller', platform })
  await alone.see(order.receiver.address!)
  expect(alone.text()).not.toContain('梧桐路2号')
  const screen = await openPage(sendPage(`${first!.id},${second!.id}`).replace('S1', order.orderNumber), { as: 'seller', platform })
  await screen.see(/梧桐路2号\s*何以宁/)
  await fillShipment(screen)
  await screen.tap('确认')
  await screen.see('这些商品要寄往2处')
  await screen.tap('取消')
  expect(screen.sent.to('/store/order/order/verifyDelivery')).toEqual([])
  await screen.tap('确认')
  await screen.tap('确定')
  expect(order.lines.map(({ parcels }) => parcels.length)).toEqual([1, 1])
})

test('the buyer is told where the parcel goes, and returns the goods to the address that they came from', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1)
  const [line] = order.lines
  order.userId = demoUser.buyer
  line!.receiver = { ...order.receiver, address: '梧桐路2号' }
  const screen = await openPage(sendPage(`${line!.id}`).replace('S1', order.orderNumber), { as: 'seller', platform })
  await fillShipment(screen)
  await screen.tap('发货地址')
  await screen.tap('滨江分仓')
  await screen.tap('确认')

  const notices = await openPage('/pagesA/message/index', { platform })
  await notices.tap('物流')
  await notices.see(/收货地址：.*梧桐路2号/)
  const application = `/pagesA/orderRequestRefund/index?id=${order.id}&childsId=${line!.id}&refundStatus=2`
  await (await openPage(application, { platform })).see(/寄件地址\s*江南大道1300号/)
})

test('ships from the default address, or from one that is chosen after a reload', async () => {
  const screen = await openPage(sendPage('57'), { as: 'seller' })
  await screen.see('文苑路66号')
  await screen.tap('发货地址')
  nav.resetCoveredPages()
  await screen.tap('滨江分仓')
  // The list shows the same address, so this checks that it has closed.
  expect(screen.route().path).toBe('/pagesA/myStore/sendGoods')
  await screen.see('浙江省杭州市滨江区江南大道1300号')
  expect(screen.text()).not.toContain('文苑路66号')
})

test('an exchange only sends the courier and the tracking number', async () => {
  const screen = await openPage(sendPage('57', '&type=Service'), {
    as: 'seller',
    before: ({ reply }) => reply('/store/order/serveOrder/exchangeDelivery', { code: 900, msg: '该申请已处理' }),
  })
  await fillShipment(screen)
  await screen.tap('确认')
  expect(screen.sent.last('/store/order/serveOrder/exchangeDelivery')!.body).toEqual({
    serveOrderId: 57,
    exchangeLogisticsNo: 'SF123456',
    exchangeDeliveryCode: 'shunfeng',
  })
  expect([screen.toasts().at(-1), screen.route().path]).toEqual(['该申请已处理', '/pagesA/myStore/sendGoods'])
})

test('a replacement that was sent although the reply got lost is not refused the second time', async () => {
  const platform = createPlatform()
  const serve = platform
    .db(orders)
    .list({ kind: 'mall', storeId: 1 })
    .flatMap(({ lines }) => lines.flatMap(({ serves }) => serves))
    .find(({ type }) => type === 3)!
  serve.step = 'returned'
  const screen = await openPage(sendPage(`${serve.id}`, '&type=Service'), { as: 'seller', platform })
  await fillShipment(screen)
  screen.loseReply('/store/order/serveOrder/exchangeDelivery')
  await screen.tap('确认')
  await screen.tap('确认')
  expect([serve.replacement!.logisticsNo, screen.toasts().at(-1)]).toEqual(['SF123456', '发货成功'])
})

test('changes the receiver of goods that have not been shipped', async () => {
  const platform = createPlatform()
  const order = orderAt(platform, 1, 1)
  const ids = order.lines.map(({ id }) => id)
  const screen = await openPage(`/pagesA/myStore/orderDetail?orderId=${order.id}`, { as: 'seller', platform })
  await screen.see('付款时间:')
  await screen.tap('修改地址')
  expect(screen.route().query).toEqual({ orderNumber: order.orderNumber, childOrderId: ids.join() })

  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['请填写正确的手机号'])
  await screen.type('请输入手机号', '+86 139-0000 1234')
  await screen.tap('保存')
  await screen.see('收件人不能为空')
  await screen.type('收件人', '许知远')
  await screen.type('请填写详细地址', '文苑路8号')
  await screen.tap('保存')
  await screen.see('地区不能为空')
  await screen.tap('请选择所在地区')
  for (const region of ['浙江省', '杭州市', '西湖区']) await screen.tap(region)
  const street = screen.query('.group button')
  if (street) await screen.tap(street)
  await screen.tap('保存')
  const { body } = screen.sent.last('/store/order/childOrder/editReceiverInfo')!
  expect(body).toEqual({
    orderNumber: order.orderNumber,
    childOrderId: ids,
    receiverInfo: {
      confirm_id: null,
      confirm_person: '许知远',
      confirm_phone: '+8613900001234',
      province_id: 330000,
      city_id: 330100,
      area_id: 330106,
      lon: '',
      lat: '',
      address: '浙江省杭州市西湖区文苑路8号',
    },
  })
  await screen.see('付款时间:')
  await screen.see('浙江省杭州市西湖区文苑路8号')
  // A third line has already been shipped.
  order.lines.push({ ...order.lines[0]!, id: ids[0]! + 50, status: 2, goods: { ...order.lines[0]!.goods, prodName: '先寄的茶杯' } })
  await screen.tap('一键全发')
  expect(screen.route().query.childOrderId).toBe(ids.join())
  const shown = screen.text()
  expect(order.lines.map(({ goods }) => shown.includes(goods.prodName))).toEqual([true, true, false])
})

test('does not offer to change the receiver without any goods', async () => {
  const screen = await openPage('/pagesA/myStore/editShippingAddress?orderNumber=M1&childOrderId=', { as: 'seller' })
  await screen.see('没有可以修改地址的商品')
  expect(screen.text()).not.toContain('保存')
})

test('shows receivers without the names of their region, and tracks one of several parcels', async () => {
  const parcel = (id: number) => ({
    id,
    childOrderId: 71,
    deliveryCode: 'shunfeng',
    logisticsNo: `SF${id}`,
    logisticsInfo: JSON.stringify([{ context: `到达${id}` }]),
  })
  const line = {
    id: 71,
    orderId: 7,
    orderStatus: '2',
    deliveryCode: 'yuantong',
    logisticsNo: 'YT1',
    goodsInfo: JSON.stringify({ prodName: '茶杯', skuPrice: 12.5, skuNum: 1 }),
    receiverInfo: JSON.stringify({ address: '杭州市文苑路8号', confirm_person: '陈默', confirm_phone: '139' }),
    orderTransList: [parcel(91), parcel(92)],
  }
  const order = { id: 7, orderNumber: 'M7', orderStatus: '2', status: 2, childOrderList: [line] }
  const screen = await openPage('/pagesA/myStore/orderDetail?orderId=7', {
    as: 'seller',
    before({ reply }) {
      reply('/store/order/order/7', { code: 200, data: order })
      reply('/store/order/logistics/selectLogistics', { code: 200, data: [{ time: '12-01', context: '已到杭州' }] })
    },
  })
  for (const text of ['杭州市文苑路8号', '到达92', '￥12.5', '快递']) await screen.see(text)
  expect(screen.text()).not.toMatch(/undefined|￥12\.50/)
  await screen.tap('查看物流')
  await screen.tap('物流单号:SF92')
  await screen.tap('确定')
  expect(screen.route()).toEqual({ path: '/pagesA/myStore/orderLogistics', query: { id: '7', childId: '71', transId: '92' } })
  for (const text of ['顺丰速运 SF92', '12-01 已到杭州', '送至 杭州市文苑路8号', '￥12.50']) await screen.see(text)
  expect(screen.sent.last('/store/order/logistics/selectLogistics')!.query).toEqual({
    orderId: '7',
    logisticsNo: 'SF92',
    deliveryCode: 'shunfeng',
  })
})

test('reloads the list for another tab or period, but waits until both dates are set', async () => {
  vi.setSystemTime(new Date(2026, 2, 10, 0, 30))
  expect(lastDays(7)).toEqual({ startTime: '2026-03-03', endTime: '2026-03-10' })
  vi.useRealTimers()
  const screen = await openPage(`${LIST}?status=`, { as: 'seller' })
  expect(screen.sent.last(ORDERS)!.query).toEqual({ pageNum: '1', pageSize: '10' })
  await screen.type('起始时间', '2026-01-02')
  expect(screen.sent.to(ORDERS)).toHaveLength(1)
  // The next page still belongs to the current list.
  await screen.scrollToEnd()
  expect(screen.sent.last(ORDERS)!.query).toEqual({ pageNum: '2', pageSize: '10' })
  await screen.type('结束时间', '2026-02-03')
  const days = { startTime: '2026-01-02', endTime: '2026-02-03' }
  expect(screen.sent.last(ORDERS)!.query).toMatchObject({ pageNum: '1', ...days })
  await screen.tap('退款售后')
  expect(screen.sent.last('/store/order/serveOrder/list')!.query).toEqual({ pageNum: '1', pageSize: '10', ...days })
  await screen.tap('全部', { near: '近1日' })
  const [record] = screen.queryAll('article')
  await screen.tap(record!.querySelector('button')!)
  expect(screen.route().path).toBe('/pagesA/myStore/orderServiceDetail')
})

test('loads a new list for each keyword', async () => {
  const screen = await openPage('/pagesA/myStore/orderSearch', { as: 'seller', before: () => setSearchQuery('myStoreOrder', '围巾') })
  await screen.scrollToEnd()
  expect(screen.sent.to(ORDERS)[0]!.query).toEqual({ pageNum: '1', pageSize: '10', prodName: '围巾' })
  nav.push('/pages/searchPage/sonIndex', { target: 'myStoreOrder', searchValue: '围巾' })
  await screen.settle()
  setSearchQuery('myStoreOrder', '大衣')
  await screen.back()
  const asked = screen.sent.to(ORDERS).slice(-1)
  expect(asked.map(({ query }) => [query.pageNum, query.prodName])).toEqual([['1', '大衣']])
  await screen.see('大衣')
})
