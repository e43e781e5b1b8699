import { expect, test, vi } from 'vitest'
import { formatDateTime } from '@/core/dates'
import { demoUser } from '~platform/domains/people/records'
import { takeoutOrders, type TakeoutOrder } from '~platform/domains/takeout/records/orders'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/takeout/order/index'
const DETAIL = '/pagesA/takeout/order/detail'
const UNPAID = '/pagesA/takeout/order/detailWaitPay/index'

/** The buyer's latest order, of a pharmacy, in another state. */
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
const reply = (...rows: object[]) => ({ code: 200, rows, total: 99 })
const cards = (screen: Screen) => screen.queryAll('article').map((card) => card.textContent!.match(/店铺\d+/)?.[0])

test('a tab chosen during a load shows its own rows, and a page that is not full ends the list', async () => {
  const screen = await openPage(`${LIST}?orderStatus=4`, { before: ({ reply: answer }) => answer('/takeout/order/list', reply()) })
  expect(screen.sent.last('/takeout/order/list')!.body).toEqual({ pageSize: 10, pageNum: 1, orderStatus: '4' })
  expect(screen.query('[aria-selected=true]')!.textContent).toBe('退款')
  await screen.see('暂无订单，快去挑选美食吧！')

  screen.reply('/takeout/order/list', ({ body }) => reply(makeOrder(body.orderStatus || 1)))
  screen.reply('/takeout/order/list', reply(makeOrder(8)), { once: true, delay: 40 })
  const tab = (text: string) => screen.queryAll('[role=tab]').find(({ textContent }) => textContent === text)!
  tab('进行中').click()
  tab('待评价').click()
  await new Promise((resolve) => setTimeout(resolve, 60))
  await screen.settle()
  expect(cards(screen)).toEqual(['店铺3'])
  const { length } = screen.sent
  await screen.scrollToEnd()
  await screen.tap('待评价')
  expect(screen.sent).toHaveLength(length)
})

test('the buttons of a card: urging, ordering again, and the pages that they open', async () => {
  const rows = [
    makeOrder(1, { orderStatus: 2 }),
    makeOrder(2, { orderStatus: 2, qmOrderInfo: { orderStatus: '1' } }),
    makeOrder(3, { orderStatus: 21 }),
  ]
  const screen = await openPage(LIST, {
    before({ reply: answer }) {
      answer('/takeout/order/list', reply(...rows))
      answer('/takeout/order/reminder', { code: 200, msg: '已催促商家' })
      answer('/takeout/basket/order/again', { code: 900, msg: '商品已下架' }, { once: true })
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
  await screen.tap('商品3')
  expect(screen.route()).toEqual({ path: DETAIL, query: { orderId: '3' } })
})

test('an order is paid from the list; medicine first needs its prescription', async () => {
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

test('a pick-up shows its code, also right after a reload; a delivery asks for none', async () => {
  const before = (isCollected: boolean) => (network: Pick<Screen, 'platform'>) =>
    void changeLatest(network, { status: 1, transType: isCollected ? 3 : 2, pickCode: isCollected ? '183920' : '', selfTakeTime: '18:30' })
  const screen = await openPage(`${DETAIL}?orderId=3`, { before: before(true) })
  await screen.see('183920')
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
  // What has changed meanwhile shows on return.
  Object.assign(delivered.platform.db(takeoutOrders).get(3)!.receiver!, { address: '江南大道1288号' })
  await delivered.back()
  await delivered.see('江南大道1288号')

  await delivered.tap('取消订单')
  await delivered.tap('确定')
  expect(delivered.route()).toEqual({ path: '/pagesA/takeout/order/cancelOrder/reason', query: { orderId: '3' } })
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

test('an order that was paid elsewhere is not offered for payment', async () => {
  const screen = await openPage(`${UNPAID}?orderId=3`)
  expect(screen.route()).toEqual({ path: DETAIL, query: { orderId: '3' } })
})

test('an order that does not load can be asked for again', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(`${DETAIL}?orderId=3`, { before: ({ fail }) => fail('/takeout/order/get/3', { once: true }) })
  await screen.tap('加载失败，点击重试')
  await screen.see('安心大药房')
})
