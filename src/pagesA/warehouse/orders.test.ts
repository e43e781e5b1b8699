import { expect, test, vi } from 'vitest'
import { setSearchQuery } from '@/core/searchQuery'
import { nav } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { orders, type Order, type ServeRecord } from '~platform/domains/mall/records/orders'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { makePicture } from '~test/device'
import { openPage, type OpenOptions, type Screen } from '~test/page'

const LIST = '/pagesA/warehouse/myStore/orderList'
const REVIEW = '/warehousestore/order/serveOrder/reviewServeOrder'

const createPlatformWithOrder = (isWanted: (order: Order) => boolean) => {
  const platform = createPlatform()
  return { platform, order: platform.db(orders).list({ kind: 'warehouse', storeId: 901 }).find(isWanted)! }
}
const areAt =
  (status: number, count: number) =>
  ({ lines }: Order) =>
    lines.length === count && lines.every((line) => line.status === status && !line.serves.length)
const demoServe: Omit<ServeRecord, 'id'> = {
  type: 1,
  step: 'applied',
  price: 100,
  reason: '不想要了',
  supplement: '',
  pictures: '',
  rejectReason: '',
  createdAt: 0,
  reviewedAt: 0,
}
const cardOf = (screen: Screen, number: string) => screen.queryAll('article').find(({ textContent }) => textContent!.includes(number))!

test('prepares and hands over goods without reloading the list', async () => {
  const { platform, order } = createPlatformWithOrder(areAt(1, 2))
  const screen = await openPage(`${LIST}?status=1`, { as: 'seller', platform })
  const tap = (text: string) =>
    screen.tap([...cardOf(screen, order.orderNumber).querySelectorAll('button')].find(({ textContent }) => textContent!.trim() === text)!)
  const statuses = () => order.lines.map(({ status }) => status)
  await tap('一键备货')
  expect(cardOf(screen, order.orderNumber).textContent).toMatch(/待自提.*一键自提/)
  expect(statuses()).toEqual([2, 2])
  await tap('一键自提')
  expect(cardOf(screen, order.orderNumber).textContent).toMatch(/已完成/)
  expect([screen.toasts(), statuses()]).toEqual([
    ['备货完成', '自提成功'],
    [3, 3],
  ])
  expect(screen.sent.to('/warehousestore/order/order/list')).toHaveLength(1)
})

test('orders that move up after others were handled are not skipped', async () => {
  const { platform, order } = createPlatformWithOrder(areAt(1, 1))
  const { id: _, ...model } = order
  const numbers = Array.from({ length: 20 }, (__, at) => `W${at}.`)
  for (const orderNumber of numbers) platform.db(orders).add({ ...structuredClone(model), orderNumber })
  const screen = await openPage(`${LIST}?status=1`, { as: 'seller', platform })
  for (let taps = 0; taps < 3; taps++) await screen.tap('一键备货')
  while (!screen.text().includes('没有更多了')) await screen.scrollToEnd()
  expect(numbers.filter((number) => !cardOf(screen, number))).toEqual([])
})

test('the tab with all orders loads no page again after an order was handled', async () => {
  const screen = await openPage(LIST, { as: 'seller' })
  await screen.tap('一键备货')
  await screen.scrollToEnd()
  expect(screen.sent.to('/warehousestore/order/order/list').map(({ query }) => query.pageNum)).toEqual(['1', '2'])
})

test('asks to confirm a changed pick-up person before the goods are handed over', async () => {
  const { platform, order } = createPlatformWithOrder(areAt(2, 1))
  const screen = await openPage(`${LIST}?status=2`, { as: 'seller', platform })
  order.receiver = { ...order.receiver, confirm_person: '何以宁', confirm_phone: '13912345678' }
  await screen.tap('一键自提', { near: order.orderNumber })
  await screen.see('提货人现为 何以宁 13912345678，是否确认自提？')
  // The buyer changes the person again while the seller is reading.
  order.receiver = { ...order.receiver, confirm_phone: '13987654321' }
  await screen.tap('确定')
  await screen.see('提货人现为 何以宁 13987654321，是否确认自提？')
  await screen.tap('取消')
  expect(order.lines[0]!.status).toBe(2)
  await screen.tap('一键自提', { near: order.orderNumber })
  expect(order.lines[0]!.status).toBe(3)
})

test('shows which goods are left before a hand-over, if the buyer has asked back some since the list loaded', async () => {
  const { platform, order } = createPlatformWithOrder(areAt(2, 2))
  const [first] = order.lines
  const screen = await openPage(`${LIST}?status=2`, { as: 'seller', platform })
  first!.serves.push({ ...demoServe, id: first!.id * 100 })
  await screen.tap('一键自提', { near: order.orderNumber })
  expect([screen.toasts(), order.lines.map(({ status }) => status)]).toEqual([['订单有变动，请核对商品'], [2, 2]])
  expect(cardOf(screen, order.orderNumber).textContent).toMatch(/售后处理中.*待自提.*一键自提/)
  await screen.tap('一键自提', { near: order.orderNumber })
  expect(order.lines.map(({ status }) => status)).toEqual([2, 3])
})

test('goods in after-sales delay neither the seller nor the buyer of the others', async () => {
  const { platform, order } = createPlatformWithOrder((one) => areAt(2, 2)(one) && one.userId === demoUser.buyer)
  const [first, second] = order.lines
  first!.status = 1
  order.createdAt = platform.schedule.now()
  const seller = (status: number) => openPage(`${LIST}?status=${status}`, { as: 'seller', platform })
  const buyer = () => openPage(`/pagesA/warehouse/payMent?orderNumber=${order.orderNumber}`, { platform })
  const card = (screen: Screen) => cardOf(screen, order.orderNumber).textContent
  // Only one of two items is ready.
  expect(card(await seller(1))).toMatch(/待备货.*一键备货/)
  expect((await buyer()).text()).not.toContain('确认收货')

  first!.serves.push({ ...demoServe, id: first!.id * 100 })
  const screen = await seller(2)
  expect(card(screen)).toMatch(/待自提.*一键自提/)
  await screen.tap('一键自提', { near: order.orderNumber })
  expect(order.lines.map(({ status }) => status)).toEqual([1, 3])
  expect(card(screen)).toMatch(/售后处理中/)

  second!.status = 2
  const page = await buyer()
  await page.tap('确认收货')
  expect(order.lines.map(({ status }) => status)).toEqual([1, 3])
  await page.see('售后处理中')
  expect(page.text()).not.toContain('确认收货')
  await page.tap('售后详情')
  await page.tap(first!.goods.prodName)
  await page.tap('售后详情', { near: '请选择' })
  expect(page.route().path).toBe('/pagesA/orderRequestRefund/wareHouseRefunApplyDetail')
})

test('waits for the owner of a warehouse, however long, and refunds automatically what they approve', async () => {
  const platform = createPlatform({ now: Date.now() })
  const own = platform.db(orders).list({ kind: 'warehouse', storeId: 901, userId: demoUser.buyer })
  const order = own.find(({ lines }) => lines.length === 1 && lines[0]!.status === 6)!
  const [line] = order.lines
  const page = `/pagesA/warehouse/payMent?orderNumber=${order.orderNumber}`
  const later = () => platform.schedule.advance(3600_000)

  const buyer = await openPage(page, { platform })
  await buyer.tap('支付')
  await buyer.tap('余额')
  await buyer.tap('支付', { near: '余额' })
  later()
  expect(line!.status).toBe(1)
  await buyer.tap('查看订单')
  await buyer.tap('申请退款', { near: line!.goods.prodName })
  await buyer.tap('申请售后', { near: '请选择' })
  await buyer.tap('仅退款（货在自提点）')
  await buyer.tap('退款原因')
  await buyer.tap('不喜欢/不想要了')
  await buyer.tap('确定')
  await buyer.type('补充描述', '不急用了')
  await buyer.tap('上传凭证')
  await buyer.pick(makePicture('a'))
  await buyer.tap('提交')
  later()
  expect([line!.status, line!.serves.map(({ step }) => step)]).toEqual([1, ['applied']])

  const owner = await openPage(`${LIST}?status=7`, { as: 'seller', platform })
  await owner.tap('确认退款', { near: line!.goods.prodName })
  await owner.tap('确定')
  later()
  expect(line).toMatchObject({ status: 5, refunded: line!.total - line!.discount })
})

test('the goods of a single line can be prepared on the page of their order', async () => {
  const { platform, order } = createPlatformWithOrder(areAt(1, 2))
  const screen = await openPage(`/pagesA/warehouse/afterSales/orderDetail?orderId=${order.id}`, { as: 'seller', platform })
  await screen.see(/提货人：.*\*\*\*\*/)
  await screen.tap('确认备货')
  expect(order.lines.map(({ status }) => status)).toEqual([2, 1])
  await screen.see('待备货')
  await screen.tap('一键备货')
  await screen.see('一键自提')
  expect(screen.text()).not.toMatch(/待备货|确认备货/)
})

test.each(['orderRequestRefund/wareHouseRefunApplyDetail', 'orderService/warehouseIndex'])(
  'goods are returned to their pick-up point: %s',
  async (page) => {
    const { platform, order } = createPlatformWithOrder((one) => areAt(3, 1)(one) && one.userId === demoUser.buyer)
    const [line] = order.lines
    line!.serves.push({ ...demoServe, id: line!.id * 100, type: 2, step: 'agreed' })
    const screen = await openPage(`/pagesA/${page}?id=${order.id}&childId=${line!.id * 100}`, { platform })
    await screen.see(/请把商品退回.*西湖自云仓，杭州市西湖区文苑路66号，0571-88001234/)
  },
)

test('refuses an application with a reason, and keeps the reason after a failure', async () => {
  const { platform, order } = createPlatformWithOrder(({ lines }) =>
    lines.some(({ serves }) => serves[0]?.step === 'applied' && serves[0].type === 2),
  )
  const screen = await openPage(`${LIST}?status=7`, { as: 'seller', platform })
  await screen.tap('退货退款(未提货)')
  expect(screen.sent.last('/warehousestore/order/serveOrder/list')!.query).toEqual({
    pageSize: '10',
    pageNum: '1',
    startTime: '',
    endTime: '',
    prodName: '',
    serveType: '2',
  })
  await screen.tap('拒绝退货')
  await screen.see('拒绝退货原因：')
  await screen.type('请输入', '已经拆封')
  screen.reply(REVIEW, { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('确定')
  await screen.see('拒绝退货原因：')
  await screen.tap('确定')
  expect(screen.sent.last(REVIEW)!.body).toEqual({ revieweStatus: 2, id: order.lines[0]!.serves[0]!.id, rejectReason: '已经拆封' })
  expect(order.lines[0]!.serves[0]).toMatchObject({ step: 'refused', rejectReason: '已经拆封' })
  await screen.see('退款退货已驳回')
})

test("calls the pick-up person or, from a search, the number of the buyer's account", async () => {
  const called: string[] = []
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android')
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    called.push(this.href)
  })
  const goods = { goodsInfo: '{}', receiverInfo: '{"confirm_phone":"13900000001"}', orderStatus: '2' }
  const rows = [{ id: 1, orderNumber: 'W1', user: { phonenumber: '13900000002' }, childOrderList: [{ id: 11, ...goods }] }]
  for (const page of ['orderList', 'orderSearch']) {
    const before: OpenOptions['before'] = ({ reply }) => reply('/warehousestore/order/order/list', { code: 200, rows })
    const screen = await openPage(`/pagesA/warehouse/myStore/${page}`, { as: 'seller', before })
    await screen.tap('联系买家')
    // Only the first time, a note has explained the permission.
    expect(storage.get('wareHousemyStoreOderList')).toBe(page === 'orderList' ? 1 : undefined)
  }
  expect(called).toEqual(['tel:13900000001', 'tel:13900000002'])
  vi.restoreAllMocks()
})

test('going back from the results skips the search and leads to the list', async () => {
  const screen = await openPage('/pagesA/warehouse/myStore/advance', { as: 'seller' })
  for (const page of [
    '/pagesA/warehouse/myStore/index',
    '/pagesA/warehouse/myStore/index',
    LIST,
    '/pages/searchPage/index?target=warehouseMyStore',
  ])
    nav.push(page)
  setSearchQuery('warehouseMyStore', '牛奶')
  nav.push('/pagesA/warehouse/myStore/orderSearch')
  await screen.see('牛奶')
  expect(screen.sent.last('/warehousestore/order/order/list')!.query.prodName).toBe('牛奶')
  await screen.back()
  expect(screen.route().path).toBe(LIST)

  const alone = await openPage('/pagesA/warehouse/myStore/orderSearch', { as: 'seller' })
  await alone.back()
  expect(alone.route().path).not.toBe('/pagesA/warehouse/myStore/orderSearch')
})
