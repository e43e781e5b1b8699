import { expect, test, vi } from 'vitest'
import { formatDateTime } from '@/core/dates'
import { demoUser } from '~platform/domains/people/records'
import { localBaskets } from '~platform/domains/localShops/records'
import { takeoutGoods } from '~platform/domains/takeout/records/goods'
import { takeoutOrders, type AfterSalesCase, type TakeoutOrder } from '~platform/domains/takeout/records/orders'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/takeout/order/index'
const DETAIL = '/pagesA/takeout/order/detail'
const UNPAID = '/pagesA/takeout/order/detailWaitPay/index'

/** Changes the buyer's latest order, which is from a pharmacy. */
const changeLatest = (screen: Pick<Screen, 'platform'>, changes: Partial<TakeoutOrder>) =>
  Object.assign(
    screen.platform
      .db(takeoutOrders)
      .list({ userId: demoUser.buyer })
      .sort((a, b) => b.createdAt - a.createdAt)[0]!,
    changes,
  )

const makeOrder = (id: number, more: object = {}) => ({
  id,
  orderNumber: `T${id}`,
  storeId: 2,
  storeName: `店铺${id}`,
  businessType: '1',
  payStatus: 2,
  orderStatus: 2,
  actualPay: 12,
  orderChildList: [{ id: id * 100, prodName: `商品${id}`, skuName: '', skuNum: 1, skuPrice: 12, actualSkuPrice: 12 }],
  qmOrderInfo: { transType: '2', orderStatus: 2 },
  ...more,
})
const refusedCase: Omit<AfterSalesCase, 'id' | 'kind' | 'lines'> = {
  step: 'refused', amount: 100, reason: '不想要了', supplement: '', supplementPic: '', rejectReason: '已经做好了', rejectPic: '',
  appliedAt: 1, reviewedAt: 1, answeredAt: 1, paidAt: 0,
} // prettier-ignore

const reply = (...rows: object[]) => ({ code: 200, rows, total: 99 })
const cards = (screen: Screen) => screen.queryAll('article').map((card) => card.textContent!.match(/店铺\d+/)?.[0])

test('shows the rows of the tab chosen last, and ends the list after a page that is not full', async () => {
  const screen = await openPage(`${LIST}?orderStatus=4`, { before: ({ reply: answer }) => answer('/takeout/order/list', reply()) })
  expect(screen.sent.last('/takeout/order/list')!.body).toEqual({ pageSize: 10, pageNum: 1, orderStatus: '4' })
  expect(screen.query('[aria-selected=true]')!.textContent).toBe('退款')
  await screen.see('暂无订单，快去挑选美食吧！')

  screen.reply('/takeout/order/list', ({ body }) => reply(makeOrder(body.orderStatus || 1)))
  const arrive = screen.hold('/takeout/order/list', reply(makeOrder(8)))
  const tab = (text: string) => screen.queryAll('[role=tab]').find(({ textContent }) => textContent === text)!
  tab('进行中').click()
  tab('待评价').click()
  await screen.settle()
  await arrive()
  expect(cards(screen)).toEqual(['店铺3'])
  const { length } = screen.sent
  await screen.scrollToEnd()
  await screen.tap('待评价')
  expect(screen.sent).toHaveLength(length)
})

test("urges the shop from an order's card, and opens the pages of its other buttons", async () => {
  const rows = [
    makeOrder(1, { orderStatus: 2 }),
    makeOrder(2, { orderStatus: 2, qmOrderInfo: { orderStatus: '1' } }),
    makeOrder(3, { orderStatus: 21 }),
  ]
  const screen = await openPage(LIST, {
    before({ reply: answer }) {
      answer('/takeout/order/list', reply(...rows))
      answer('/takeout/order/reminder', { code: 200, msg: '已催促商家' })
    },
  })
  await screen.tap('催单', { near: '店铺2' })
  expect(screen.sent.to('/takeout/order/reminder')).toHaveLength(0)
  await screen.tap('催单', { near: '店铺1' })
  expect(screen.toasts()).toEqual(['已催促商家'])
  await screen.see('出餐完成')
  await screen.tap('申请售后', { near: '店铺3' })
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/order/serveOrder/serve', query: { orderId: '3' } })
  await screen.back()
  await screen.tap('店铺3')
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/store/index', query: { shopId: '2' } })
  await screen.back()
  await screen.tap('商品3')
  expect(screen.route()).toEqual({ path: DETAIL, query: { orderId: '3' } })
})

test('shows the state of each order and the actions it allows', async () => {
  const expectAt = new Date(2026, 4, 1, 12, 30).getTime()
  const cases: [pay: TakeoutOrder['pay'], status: TakeoutOrder['status'], text: string, changes?: Partial<TakeoutOrder>][] = [
    ['open', 1, '老街片儿川面馆待付款￥50.00共2件立即支付'],
    ['late', 1, '老街片儿川面馆已取消￥50.00共2件再来一单'],
    ['paid', 1, '预计12:30左右送达进行中老街片儿川面馆￥50.00共2件取消订单'],
    ['paid', 2, '预计5月2日 10:00-10:30送达进行中老街片儿川面馆￥50.00共2件取消订单催单', { reserveDeliveryTime: '5月2日 10:00-10:30' }],
    ['paid', 2, '预计12:05左右可取进行中老街片儿川面馆￥50.00共2件取消订单催单', { transType: 3, selfTakeTime: '12:05' }],
    ['paid', 4, '预计12:30左右送达进行中老街片儿川面馆￥50.00共2件申请售后催单'],
    ['paid', 6, '老街片儿川面馆已完成￥50.00共2件申请售后再来一单去评价'],
    ['paid', 8, '老街片儿川面馆配送异常￥50.00共2件申请售后'],
    ['paid', 23, '老街片儿川面馆待核销￥50.00共2件申请售后再来一单', { transType: 3 }],
  ]
  const screen = await openPage(LIST, {
    before({ platform }) {
      const orders = platform.db(takeoutOrders)
      const base = { ...orders.find({ userId: demoUser.buyer, shopId: 2 })!, isReviewed: false, serves: [], expectAt }
      orders.removeAll({ userId: demoUser.buyer })
      for (const [index, [pay, status, , changes]] of cases.entries())
        orders.add({ ...base, pay, status, ...changes, id: 900 + index, createdAt: Date.now() - index * 1000 })
    },
  })
  expect(screen.queryAll('article').map(({ textContent }) => textContent)).toEqual(cases.map(([, , text]) => text))
})

test('reorders the goods that are still sold, and names those that are not', async () => {
  const screen = await openPage(LIST, { before: (network) => void changeLatest(network, { status: 6 }) })
  const { shopId, lines } = changeLatest(screen, {})
  const [kept, gone] = lines
  screen.platform.db(takeoutGoods).get(gone!.goodsId)!.status = 0
  screen.reply('/takeout/basket/order/again', { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('再来一单', { near: '安心大药房' })
  expect([screen.route().path, screen.toasts()]).toEqual([LIST, ['请稍后再试']])
  await screen.tap('再来一单', { near: '安心大药房' })
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/store/index', query: { shopId: String(shopId) } })
  expect(screen.toasts().at(-1)).toBe(`“${gone!.prodName}”已下架或售罄，未加入购物车`)
  expect(screen.platform.db(localBaskets).list({ userId: demoUser.buyer, shopId })).toMatchObject([
    { skuId: kept!.skuId, count: kept!.num },
  ])
})

test("shows the pick-up code again after a refused cancellation, with the shop's reason", async () => {
  const screen = await openPage(LIST, {
    before(network) {
      const order = changeLatest(network, { status: 23, transType: 3, pickCode: '183920', receiver: undefined })
      const { lines } = order
      order.serves = [
        {
          ...refusedCase,
          id: order.id * 100,
          kind: 'cancel',
          lines: lines.map(({ id, num, price }) => ({ lineId: id, num, amount: price })),
        },
      ]
    },
  })
  await screen.tap('共', { near: '待核销' })
  await screen.see('183920')
  await screen.tap('售后详情')
  await screen.see('商家拒绝原因：已经做好了')
})

test('pays an order from the list, but asks for the prescription of medicine first', async () => {
  const screen = await openPage(LIST, { before: (before) => void changeLatest(before, { pay: 'open', status: 1 }) })
  screen.reply('/takeout/order/disease/update', { code: 200, data: [{ flag: true }, { flag: false }] }, { once: true })
  await screen.tap('立即支付')
  const { path, query } = screen.route()
  expect([path, query.shopId, JSON.parse(query.orderBuyInfo!)]).toEqual([
    '/pagesA/takeout/medicine/editPrescriptionInfo',
    '9',
    { orderNumber: expect.stringMatching(/^T/), actualPay: expect.anything() },
  ])
  await screen.back()
  if (screen.route().path !== LIST) await screen.tap('确认退出')
  await screen.tap('立即支付')
  await screen.tap('可用余额')
  await screen.tap(screen.query('button.pay')!)
  expect(screen.toasts()).toContain('支付成功')
  expect(screen.queryAll('article')[0]!.textContent).toMatch(/预计\d\d:\d\d左右送达进行中安心大药房/)
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/takeout/index')
})

test('shows the code of a pick-up, retries it after a failure, and requests none for a delivery', async () => {
  const before = (isPickup: boolean) => (network: Pick<Screen, 'platform'>) =>
    void changeLatest(network, { status: 1, transType: isPickup ? 3 : 2, pickCode: isPickup ? '183920' : '', selfTakeTime: '18:30' })
  const screen = await openPage(`${DETAIL}?orderId=3`, { before: before(true) })
  await screen.see('183920')
  const lost = await openPage(`${DETAIL}?orderId=3`, {
    before(network) {
      before(true)(network)
      network.fail('/takeout/order/qrcode', { once: true })
    },
  })
  await lost.tap('核销码加载失败，点击重试')
  await lost.see('183920')
  expect(screen.sent.to('/takeout/order/qrcode').map(({ body }) => body)).toEqual([
    { userId: demoUser.buyer, orderNumber: expect.any(String), sort: 'selfTakeout' },
  ])

  const delivered = await openPage(`${DETAIL}?orderId=3`, { before: before(false) })
  expect(delivered.sent.to('/takeout/order/qrcode')).toHaveLength(0)
  await delivered.tap('联系商家')
  const { path, query } = delivered.route()
  expect(path).toBe('/pagesA/message/chatPage')
  expect(query).toMatchObject({ receiver: '9', receiverType: '5', isNormalOrder: 'true', isAgentOrder: 'false', isTakeoutStore: 'true' })
  expect(JSON.parse(query.orderList!)).toHaveLength(2)
  // Changes made in the meantime show on return.
  Object.assign(delivered.platform.db(takeoutOrders).get(3)!.receiver!, { address: '江南大道1288号' })
  await delivered.back()
  await delivered.see('江南大道1288号')

  await delivered.tap('取消订单')
  await delivered.tap('确定')
  expect(delivered.route()).toEqual({ path: '/pagesA/takeout/order/cancelOrder/reason', query: { orderId: '3' } })
})

test.each<[string, TakeoutOrder['status'], boolean]>([
  ['waits to be collected', 23, true],
  ['has been collected', 6, false],
])('reports a refused pick-up code only while it is needed: the order %s', async (_, status, canTryAgain) => {
  const screen = await openPage(`${DETAIL}?orderId=3`, {
    before(network) {
      changeLatest(network, { status, transType: 3, pickCode: '183920' })
      network.reply('/takeout/order/qrcode', { code: 500, msg: '系统繁忙' }, { once: true })
    },
  })
  expect([screen.text().includes('核销码加载失败，点击重试'), screen.toasts()]).toEqual([canTryAgain, canTryAgain ? ['系统繁忙'] : []])
})

test('an unpaid order can be paid or cancelled until its time is up', async () => {
  const screen = await openPage(`${UNPAID}?orderId=3`, {
    before: (network) => void changeLatest(network, { pay: 'open', createdAt: Date.now() }),
  })
  await screen.see(/支付剩余1[45]:\d\d/)
  screen.reply('/takeout/order/cancel', { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('取消订单')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['请稍后再试'])

  await screen.tap('修改')
  screen.reply('/takeout/order/get/3', { code: 200, data: makeOrder(3, { payStatus: 1, timeoutDate: formatDateTime(Date.now() + 2000) }) })
  await screen.back()
  await screen.see('支付超时，订单已取消')
  expect(screen.text()).toContain('订单信息')
  expect(screen.text()).not.toContain('立即支付')
})

test.each([
  ['a delivery', { transType: 2 }, /文苑路7号\s*何晴[^]*16600001111/],
  ['a pick-up', { transType: 3, receiver: undefined }, /自取时间 12:05\s*预留电话 16600002222/],
] as const)('shows the address or time of %s before it is paid', async (_, changes, text) => {
  const screen = await openPage(`${UNPAID}?orderId=3`, {
    before(network) {
      const { receiver } = changeLatest(network, { pay: 'open', createdAt: Date.now() })
      Object.assign(receiver!, { address: '文苑路7号', consignee: '何晴', phone: '16600001111' })
      changeLatest(network, { selfTakeTime: '12:05', selfTakePhone: '16600002222', reserveDeliveryTime: '5月2日 10:00-10:30', ...changes })
    },
  })
  await screen.see(text)
})

test('opens the details instead of the payment when an order was paid elsewhere', async () => {
  const screen = await openPage(`${UNPAID}?orderId=3`)
  expect(screen.route()).toEqual({ path: DETAIL, query: { orderId: '3' } })
})

test('retries an order that failed to load', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(`${DETAIL}?orderId=3`, { before: ({ fail }) => fail('/takeout/order/get/3', { once: true }) })
  await screen.tap('加载失败，点击重试')
  await screen.see('安心大药房')
})
