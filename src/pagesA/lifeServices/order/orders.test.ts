import { expect, test, vi } from 'vitest'
import { formatDateTime } from '@/core/dates'
import { nav } from '@/kit/nav'
import { lifeOrders, type LifeOrder } from '~platform/domains/life/records/orders'
import { lifeShops } from '~platform/domains/life/records/shops'
import { demoUser } from '~platform/domains/people/records'
import { sleepAndWake } from '~test/device'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/lifeServices/order/index'
const DETAIL = '/pagesA/lifeServices/order/detail'
const UNPAID = '/pagesA/lifeServices/order/detailWaitPay/index'
const SUCCESS = '/pagesA/lifeServices/order/paySuccess/index'
const QRCODE = '/city/order/qrcode'

const findOrder = ({ platform }: Pick<Screen, 'platform'>, matches: (order: LifeOrder) => unknown) =>
  platform.db(lifeOrders).find((order) => order.userId === demoUser.buyer && matches(order))!
const isUnpaid = ({ pay }: LifeOrder) => pay === 'open'

/** Opens `page` for the buyer's first order that matches. */
async function openOrder(
  page: string,
  matches: (order: LifeOrder) => unknown,
  before?: (network: Pick<Screen, 'reply' | 'fail' | 'platform'>) => void,
) {
  const list = await openPage(LIST)
  const { id } = findOrder(list, matches)
  const screen = await openPage(`${page}?orderId=${id}`, { before })
  return { screen, id: String(id), order: findOrder(screen, matches) }
}

test("loads the orders of each tab, and shows the tab's own text when there are none", async () => {
  const screen = await openPage(LIST)
  expect(screen.sent.last('/city/order/list')!.body).toEqual({ pageSize: 10, pageNum: 1, orderStatus: '' })
  screen.reply('/city/order/list', { code: 200, rows: [], total: 0 })
  for (const [tab, text] of [
    ['进行中', '暂无进行中订单'],
    ['待评价', '暂无待评价订单'],
    ['退款', '暂无退款售后订单'],
    ['全部订单', '暂无订单'],
  ] as const) {
    await screen.tap(tab)
    await screen.see(text)
  }
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/lifeServices/index')
})

test('shows the state of each order and the actions it allows', async () => {
  const screen = await openPage(LIST)
  const cards = screen.queryAll('article').map(({ textContent }) => textContent!.replace(/\d{4}-\d\d-\d\d/, '某日'))
  expect(cards).toEqual([
    '净屋保洁待付款日常保洁4小时￥194.00数量 1立即支付',
    '净屋保洁服务中￥915.00共3件查看券码再来一单',
    '安心修待使用水管漏水维修有效期至某日￥79.00数量 1查看券码再来一单',
    '剪艺造型待使用男士剪发有效期至某日￥144.00数量 3查看券码再来一单',
    '剪艺造型服务中女士剪发有效期至某日￥156.00数量 2查看券码再来一单',
    '湖畔推拿馆已取消全身推拿￥198.00数量 1再来一单',
    '净屋保洁售后完成厨房深度清洁有效期至某日￥244.00数量 1再来一单',
    '净屋保洁已完成￥269.00共2件再来一单',
    '净屋保洁售后驳回日常保洁4小时有效期至某日￥194.00数量 1再来一单',
    '湖畔推拿馆已完成肩颈推拿有效期至某日￥128.00数量 1再来一单',
  ])
})

test('pays an order from the list, and stays there when the payment sheet is closed', async () => {
  const screen = await openPage(LIST)
  const { orderNumber, id } = findOrder(screen, isUnpaid)
  await screen.tap('立即支付')
  await screen.back()
  expect([screen.route().path, screen.query('button.pay')]).toEqual([LIST, null])

  await screen.tap('立即支付')
  await screen.tap('可用余额')
  await screen.tap(screen.query('button.pay')!)
  expect(screen.toasts()).toContain('支付成功')
  expect(screen.route()).toEqual({ path: SUCCESS, query: { payPrice: expect.stringMatching(/^\d+\.\d\d$/), orderNumber } })
  await screen.tap('查看订单')
  expect(screen.route()).toEqual({ path: DETAIL, query: { orderId: String(id) } })
  await screen.back()
  await screen.gone('立即支付')
})

test.each([
  [1, false],
  [2, true],
])('a paid service of type %i asks for an appointment: %s', async (serviceType, needsBooking) => {
  const screen = await openPage(LIST)
  const { orderNumber, id } = findOrder(screen, ({ tickets }) =>
    tickets.some((ticket) => ticket.serviceType === serviceType && ticket.status === 3),
  )
  screen.reply('/city/order/getId/*', { code: 200, data: { id } })
  nav.push(SUCCESS, { orderNumber })
  await screen.settle()
  expect(screen.text().includes('服务前请先预约')).toBe(needsBooking)
})

test('mentions the appointment while the order is still unknown, and reports why the order does not open', async () => {
  const busy = { code: 900, msg: '订单正在生成' }
  const screen = await openPage(`${SUCCESS}?orderNumber=L7`, { before: ({ reply }) => reply('/city/order/getId/L7', busy) })
  await screen.see('服务前请先预约')
  expect(screen.toasts()).toEqual([])
  await screen.tap('查看订单')
  expect([screen.toasts(), screen.route().path]).toEqual([['订单正在生成'], SUCCESS])
  screen.reply('/city/order/getId/L7', { code: 200, data: { id: 80 } })
  await screen.tap('查看订单')
  expect(screen.route()).toEqual({ path: DETAIL, query: { orderId: '80' } })
})

test('opens a paid order before its tickets exist, and shows them once they do', async () => {
  const order = { id: 80, orderNumber: 'L7', payStatus: 2, orderStatus: 1, storeName: '安心修', orderChildList: [], qmOrderOsa: null }
  const screen = await openPage(`${SUCCESS}?orderNumber=L7`, {
    before({ reply }) {
      reply('/city/order/getId/L7', { code: 200, data: { id: 80 } })
      reply('/city/order/get/80', { code: 200, data: order })
    },
  })
  await screen.see('服务前请先预约')
  await screen.tap('查看订单')
  await screen.see('安心修')
  const ticket = { id: 1, code: '7', isServe: '0', serviceType: '2', status: 2 }
  screen.reply('/city/order/get/80', { code: 200, data: { ...order, qmOrderOsa: [ticket] } })
  await sleepAndWake()
  await screen.see('重新预约上门时间')
  expect(screen.text()).not.toContain('undefined')
})

test('reordering opens the shop once, and only after the server has accepted it', async () => {
  const screen = await openPage(LIST, {
    before: ({ reply }) => reply('/city/basket/order/again', { code: 900, msg: '服务已下架' }, { once: true }),
  })
  await screen.tap('再来一单', { near: '安心修' })
  expect([screen.toasts(), screen.route().path]).toEqual([['服务已下架'], LIST])
  const [button] = screen.queryAll('footer button').filter(({ textContent }) => textContent!.includes('再来一单'))
  button!.click()
  await screen.tap(button!)
  expect(screen.sent.to('/city/basket/order/again')).toHaveLength(2)
  expect(screen.route().path).toBe('/pagesA/lifeServices/store/index')
})

test('orders are found by their services', async () => {
  const screen = await openPage('/pagesA/lifeServices/order/orderSearchPage')
  await screen.type('搜索服务项目', '水管')
  await screen.see('水管漏水维修')
  expect(screen.sent.last('/city/order/list')!.body).toEqual({ pageSize: 10, pageNum: 1, orderStatus: '', goodsName: '水管' })
  await screen.type('搜索服务项目', '潜水')
  await screen.see('搜索无结果')
})

test('counts usable tickets after requesting all QR codes, and retries a missing code', async () => {
  const counts: (string | undefined)[] = []
  const three = ({ tickets }: LifeOrder) => tickets.length === 3 && tickets.every(({ status }) => status === 3)
  const { screen, order } = await openOrder(DETAIL, three, ({ reply }) =>
    reply(QRCODE, () => {
      counts.push(/\d张可用/.exec(document.body.textContent!)?.[0])
      return counts.length === 1 ? { code: 900, msg: '稍后再试' } : { code: 200, data: { qrCode: 'iVBORw0KGgo=' } }
    }),
  )
  await screen.see('我的券码(3张可用)')
  expect(counts.slice(1)).toEqual(['0张可用', '0张可用'])
  expect(screen.sent.to(QRCODE).map(({ body }) => body)).toEqual(
    order.tickets.map(({ code }) => ({ userId: demoUser.buyer, orderNumber: order.orderNumber, code })),
  )
  expect(screen.queryAll('[alt=券码二维码]')).toHaveLength(2)
  await screen.tap('二维码加载失败，点击重试')
  expect(screen.queryAll('[alt=券码二维码]')).toHaveLength(3)

  // The shop scans the second code while the buyer's phone is asleep.
  order.tickets[1]!.status = 5
  await sleepAndWake()
  await screen.see('我的券码(2张可用)')
  await screen.tap(screen.queryAll('li button')[1]!)
  await screen.tap('申请售后')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/order/serve/reason', query: { orderId: String(order.id), osaIndex: '1' } })
})

test('does not report the missing QR code of a used ticket', async () => {
  const matches = ({ tickets: [first, ...others] }: LifeOrder) =>
    others.length === 2 && others.every(({ status }) => status === 3) && !!first
  const { screen, order } = await openOrder(DETAIL, matches, (network) => {
    findOrder(network, matches).tickets[0]!.status = 4
    network.reply(QRCODE, ({ body }) => ({ code: 500, msg: `没有${(body as { code: string }).code}` }))
  })
  const refused = order.tickets.slice(1).map(({ code }) => `没有${code}`)
  expect([screen.queryAll('.picture button').length, screen.toasts()]).toEqual([2, refused])
})

test('redeems a code when the shop scans it, not when the scan is cancelled', async () => {
  const { screen, order } = await openOrder(DETAIL, ({ shopId, tickets }) => shopId > 1 && tickets.length > 1 && tickets[0]!.status === 3)
  const [ticket] = order.tickets
  await screen.tap('模拟门店扫码')
  await screen.tap('取消')
  expect(ticket!.status).toBe(3)
  await screen.tap('模拟门店扫码')
  await screen.tap('扫码核销')
  expect(ticket!.status).toBe(5)
  await screen.see(`${order.tickets.length - 1}张可用`)
})

test('cancels an appointment or shows why it cannot, and confirms a finished service', async () => {
  const { screen, order } = await openOrder(DETAIL, ({ tickets }) => tickets[0]?.status === 1)
  const { id } = order.tickets[0]!
  screen.reply('/city/order/osa/cancel', { code: 500, msg: '距离上门时间不足1小时' }, { once: true })
  await screen.tap('取消预约')
  await screen.tap('取消预约', { near: '我再想想' })
  await screen.see('无法取消预约')
  expect(screen.sent.to('/city/order/osa/cancel').map(({ body }) => body)).toEqual([{ orderOsaId: id }])
  await screen.tap('我知道了')
  expect(screen.sent.to('/city/order/osa/cancel')).toHaveLength(1)

  await screen.tap('取消预约')
  await screen.back()
  expect(screen.route().path).toBe(DETAIL)
  await screen.tap('取消预约')
  await screen.tap('取消预约', { near: '我再想想' })
  await screen.see('预约已取消，您可重新预约')
  await screen.see('重新预约上门时间')

  await screen.tap(screen.queryAll('li button')[1]!)
  await screen.tap('确认完成')
  await screen.tap('确认')
  expect(screen.sent.last('/city/order/confirm')!.body).toEqual({ osaId: order.tickets[1]!.id })
  await screen.see('服务已结束，期待您的评价')
})

test.each(['取消预约', '确认完成'])('a refused “%s” shows what the shop has done in the meantime', async (action) => {
  const { screen, order } = await openOrder(DETAIL, ({ tickets }) => tickets[0]?.status === 1)
  await screen.tap(action)
  order.tickets[0]!.status = 7
  await screen.tap(screen.query('.dialog .confirm')!)
  await screen.see('商家已取消预约')
})

test('an appointment can be cancelled again at once after a refusal', async () => {
  const { screen } = await openOrder(DETAIL, ({ tickets }) => tickets[0]?.status === 1)
  screen.reply('/city/order/osa/cancel', { code: 500, msg: '系统繁忙' }, { once: true })
  screen.hold('/city/order/get/*')
  await screen.tap('取消预约')
  await screen.tap(screen.query('.dialog .confirm')!)
  await screen.tap('我知道了')
  await screen.tap('取消预约')
  await screen.see('确定取消预约吗？', { ms: 2000 })
})

test('offers a review and a chat with the shop for a completed order', async () => {
  const { screen, id, order } = await openOrder(
    DETAIL,
    ({ tickets, isReviewed }) => !isReviewed && tickets.length && tickets.every(({ status, serves }) => status === 4 && !serves.length),
  )
  await screen.tap('联系商家')
  expect(screen.route().query).toMatchObject({
    msgType: '1',
    senderType: '1',
    receiver: String(order.shopId),
    receiverType: '6',
    isLifeServiceStore: 'true',
  })
  await screen.back()
  await screen.tap('去评价')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/order/evaluate', query: { orderId: id } })
})

test('shows a review on the pages of the shop and of the service', async () => {
  const { screen, order } = await openOrder(
    '/pagesA/lifeServices/order/evaluate',
    ({ tickets, isReviewed }) => tickets.length > 0 && tickets.every(({ status, serves }) => status === 4 && !serves.length) && !isReviewed,
  )
  const [{ goodsId, prodName }] = order.lines as [(typeof order.lines)[number]]
  const shopName = screen.platform.db(lifeShops).get(order.shopId)!.businessName
  await screen.type(`写评价：${shopName}`, '门店很干净')
  await screen.type(`写评价：${prodName}`, '手法很专业')
  await screen.tap('提交')
  for (const page of [`store/index?shopId=${order.shopId}`, `dish/index?shopId=${order.shopId}&prodId=${goodsId}`]) {
    const reader = await openPage(`/pagesA/lifeServices/${page}`, { platform: screen.platform })
    if (page.startsWith('store')) await reader.tap('评价')
    await reader.see(/门店很干净\s手法很专业/)
  }
})

test('an unpaid order can be paid or cancelled until its time is up', async () => {
  const { screen, id, order } = await openOrder(UNPAID, isUnpaid)
  await screen.see(/支付剩余1[45]:\d\d/)
  screen.reply('/city/order/cancel', { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('取消订单')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['请稍后再试'])

  // A cancelled order cannot be paid, even before its deadline.
  const answer = (payStatus: number, ms: number) => {
    const reply = {
      id,
      payStatus,
      storeId: order.shopId,
      storeName: '净屋保洁',
      orderNumber: 'L1',
      actualPay: 1,
      orderChildList: [],
      timeoutDate: formatDateTime(Date.now() + ms),
    }
    screen.reply(`/city/order/get/${id}`, { code: 200, data: reply }, { once: true })
  }
  async function reopenOrder() {
    await screen.tap('净屋保洁')
    await screen.back()
  }
  answer(3, 600_000)
  await reopenOrder()
  await screen.see('订单已取消')
  expect(screen.text()).not.toContain('立即支付')
  answer(1, 2000)
  await reopenOrder()
  await screen.see('立即支付')
  await screen.see('订单信息')
  expect(screen.text()).not.toContain('立即支付')

  order.pay = 'paid'
  await reopenOrder()
  expect(screen.route()).toEqual({ path: DETAIL, query: { orderId: id } })
})

test('retries an order that failed to load', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { screen } = await openOrder(
    DETAIL,
    ({ tickets }) => tickets.length,
    ({ fail }) => fail('/city/order/get/*', { once: true }),
  )
  await screen.tap('加载失败，点击重试')
  await screen.see('我的券码')
})
