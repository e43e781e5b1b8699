import { expect, test, vi } from 'vitest'
import { getSocketRole } from '@/core/messageSocket'
import { scanCode } from '@/kit/device'
import { demoUser } from '~platform/domains/people/records'
import { takeoutOrders, type TakeoutOrder } from '~platform/domains/takeout/records/orders'
import { openPage, type Screen } from '~test/page'

vi.mock('@/kit/device/scan', () => ({ scanCode: vi.fn() }))

const DESK = '/pagesA/takeoutSeller/index'
const DETAIL = '/pagesA/takeoutSeller/indexDetail'
const ORDERS = '/wmstore/takeout/order'
const SERVES = '/wmstore/takeout/serveOrder'

const open = (url = DESK, before?: (network: Pick<Screen, 'platform' | 'reply' | 'fail'>) => void) =>
  openPage(url, { as: 'seller', before })
const ordersOf = ({ platform }: Pick<Screen, 'platform'>, matches: (order: TakeoutOrder) => boolean) =>
  platform.db(takeoutOrders).list((order) => order.shopId === 1 && matches(order))
const newOrder = (screen: Pick<Screen, 'platform'>, transType: number) =>
  ordersOf(screen, (order) => order.status === 1 && order.transType === transType)[0]!
const cardOf = (screen: Screen, { pickNo }: TakeoutOrder) =>
  screen.queryAll('article').find(({ textContent }) => textContent!.includes(`#${pickNo}`))
const buttonOf = (screen: Screen, order: TakeoutOrder, text: string) =>
  [...cardOf(screen, order)!.querySelectorAll('button')].find(({ textContent }) => textContent === text)!

test("takes a delivery from its acceptance to the customer's door", async () => {
  const screen = await open()
  const order = newOrder(screen, 2)
  await screen.see('林夏的小厨房')
  expect(getSocketRole()).toBe('takeoutSeller')

  const tabCounts = () => screen.queryAll('[role=tab]').map(({ textContent }) => Number(/\d+/.exec(textContent!)?.[0] ?? 0))
  const [placed = 0, , toMake = 0] = tabCounts()
  await screen.see(`${toMake}待发货`)
  await screen.tap(buttonOf(screen, order, '接单'))
  screen.reply(`${ORDERS}/receivingOrder`, { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('确认')
  expect(screen.toasts()).toEqual(['请稍后再试'])
  await screen.tap('确认')
  expect(screen.sent.last(`${ORDERS}/receivingOrder`)!.body).toEqual({ orderId: order.id, transType: 2 })
  expect(screen.toasts()).toContain('接受订单成功')
  expect(cardOf(screen, order)).toBeUndefined()
  expect([tabCounts()[0], tabCounts()[2]]).toEqual([placed - 1, toMake + 1])
  await screen.see(`${toMake + 1}待发货`)

  await screen.tap('待出餐')
  await screen.tap(buttonOf(screen, order, '出餐完成'))
  await screen.tap('确定')
  expect(screen.toasts()).toContain(`#${order.pickNo}出餐完成`)
  await screen.tap('进行中')
  const setOff = buttonOf(screen, order, '开始配送')
  setOff.click()
  setOff.click()
  await screen.settle()
  expect(screen.sent.to(`${ORDERS}/storeDelivery`)).toHaveLength(1)
  await screen.tap(buttonOf(screen, order, '完成送餐'))
  expect(cardOf(screen, order)).toBeUndefined()
  expect(order.status).toBe(6)
})

test("shows today's figures, tasks and pending counts", async () => {
  const figures = {
    waitPay: 3,
    waitDeliver: 4,
    serverReturn: 5,
    payPriceSum: '1234.5',
    payPeopleSum: 6,
    payOrderSum: 7,
    payPrice: '205.75',
  }
  const screen = await open(DESK, ({ reply }) => {
    reply(`${ORDERS}/pageHome`, { code: 200, data: figures })
    reply(`${ORDERS}/pendingOrder`, { code: 200, data: { newOrder: '0', performOrder: '2' } })
  })
  const [tasks, sales] = screen.queryAll('.cells').map(({ textContent }) => textContent!.trim())
  expect(tasks).toMatch(/^3待付款4待发货5售后\/退款[\d.]+综合评分$/)
  expect(sales).toBe('1234.50支付金额(元)6支付人数7支付订单数205.75支付客单价(元)')
  expect(screen.queryAll('nav i').map(({ textContent }) => textContent)).toEqual(['2'])
})

test('the sums of an order add up to what the shop earns', async () => {
  const screen = await open(DESK, ({ platform }) => {
    const order = newOrder({ platform }, 2)
    order.lines[0]!.discount = 450
  })
  const order = newOrder(screen, 2)
  await screen.tap(buttonOf(screen, order, '展开完整信息'))
  const sums = [...cardOf(screen, order)!.querySelectorAll('dd')].map(({ textContent }) => Number(textContent!.replace('¥', '')))
  expect(sums).toContain(-4.5)
  const [, income] = /预计收入 ([\d.]+)/.exec(cardOf(screen, order)!.textContent!)!
  expect(sums.reduce((sum, part) => sum + part, 0)).toBeCloseTo(Number(income))
})

test('pays the income shown on the card into the wallet, and deducts later refunds', async () => {
  const screen = await open()
  const { platform } = screen
  const [delivered, refunded] = [
    ordersOf(screen, ({ status }) => status === 22)[0]!,
    ordersOf(screen, ({ serves }) => serves.length > 0)[0]!,
  ]
  refunded.serves[0]!.amount = 1234
  await screen.tap('进行中')
  const [, income] = /预计收入 ([\d.]+)/.exec(cardOf(screen, delivered)!.textContent!)!
  await screen.tap(buttonOf(screen, delivered, '完成送餐'))
  await screen.tap('退款')
  await screen.tap('同意退款')
  platform.schedule.advance(60_000)

  const wallet = await openPage('/pagesA/expenditure/index', { as: 'seller', platform })
  const lines = wallet.queryAll('article').map(({ textContent }) => textContent!.split('余额')[0]!)
  expect(lines.filter((line) => line.includes('外卖'))).toEqual([
    `消费¥-12.34外卖退款给顾客 订单${refunded.orderNumber}`,
    `收益¥${income}外卖收入 订单${delivered.orderNumber}`,
  ])
})

test.each([
  ['新订单', 1],
  ['待出餐', 2],
  ['进行中', 21],
] as const)('lists the orders under "%s" by the time they are due, across all pages', async (tab, status) => {
  const due = [7, 3, 9, 1, 8, 3, 6, 2, 5, 4, 18, 11, 17, 12, 16, 13, 15, 14, 10]
  const screen = await open(DESK, ({ platform }) => {
    const orders = platform.db(takeoutOrders)
    const model = orders.list({ shopId: 1 })[0]!
    orders.removeAll({ shopId: 1 })
    due.forEach((minute, at) =>
      orders.add({ ...model, id: 901 + at, pickNo: `${minute}`, status, pay: 'paid', createdAt: at, expectAt: minute * 60_000 }),
    )
    if (status === 1) orders.add({ ...model, id: 999, pickNo: '0', status, pay: 'open', createdAt: 99, expectAt: 0 })
  })
  await screen.tap(tab)
  await screen.scrollToEnd()
  const shown = screen.queryAll('article').map(({ textContent }) => Number(/#(\d+)/.exec(textContent!)![1]))
  expect(shown).toEqual([...due.sort((a, b) => a - b), ...(status === 1 ? [0] : [])])
})

test('lists a refund that awaits the shop before newer ones that are answered', async () => {
  const screen = await open(DESK, ({ platform }) => {
    const [order] = ordersOf({ platform }, ({ serves }) => serves.length > 0)
    const { serves, ...rest } = order!
    for (const [id, pickNo, step] of [[901, '071', 'refused'], [902, '072', 'paid'], [903, '073', 'applied']] as const)
      platform.db(takeoutOrders).add({ ...rest, id, pickNo, serves: [{ ...serves[0]!, id: id * 100, step, appliedAt: Date.now() + id }] })
  }) // prettier-ignore
  const [earlier] = ordersOf(screen, ({ serves }) => serves.length > 0)
  await screen.tap('退款')
  const shown = screen.queryAll('article').map(({ textContent }) => /#(\d+)/.exec(textContent!)![1])
  expect(shown).toEqual(['073', earlier!.pickNo, '072', '071'])
})

test('a meal is handed over for its pick-up code', async () => {
  const screen = await open()
  const order = newOrder(screen, 3)
  await screen.tap(buttonOf(screen, order, '接单'))
  expect(screen.sent.last(`${ORDERS}/receivingOrder`)!.body).toEqual({ orderId: order.id, transType: '3' })
  Object.assign(order, { status: 23, readyAt: Date.now(), pickNo: '12', pickCode: '8866' })

  await screen.tap('输入出餐码')
  await screen.type('验证码', '123456')
  expect(screen.toasts().at(-1)).toBe('取餐码不正确')
  await screen.type('验证码', '8866')
  await screen.tap('确定')
  expect(screen.sent.last(`${ORDERS}/pickNoOrder`)!.body).toEqual({ pickNo: '8866' })
  expect(screen.route()).toEqual({ path: DETAIL, query: { code: '', orderId: String(order.id) } })
  await screen.tap('核销完成')
  await screen.tap('确定')
  expect(screen.sent.last(`${ORDERS}/pickNoOrder`)!.body).toEqual({ orderId: order.id, pickNo: '8866' })
  expect(screen.toasts()).toContain('#12核销完成')
  await screen.see('已自取')
})

test('opens an order only for a valid voucher, as a QR code or as digits', async () => {
  const screen = await open()
  const order = newOrder(screen, 3)
  for (const text of ['', 'https://orvane.example', '{"orderId":3}', '{"code":"000000","orderId":3}']) {
    vi.mocked(scanCode).mockResolvedValueOnce(text)
    await screen.tap('扫码出餐')
    expect(screen.route().path).toBe(DESK)
  }
  expect(screen.sent.to(`${ORDERS}/pickNoOrder`)).toHaveLength(1)
  for (const text of [JSON.stringify({ code: order.pickCode, orderId: order.id }), order.pickCode]) {
    vi.mocked(scanCode).mockResolvedValueOnce(text)
    await screen.tap('扫码出餐')
    expect(screen.route()).toEqual({ path: DETAIL, query: { code: '', orderId: String(order.id) } })
    await screen.back()
  }
})

test('finds new orders within 18 seconds from any list, but only while the desk is visible', async () => {
  const ticks: (() => void)[] = []
  const setTimer = globalThis.setInterval
  vi.stubGlobal('setInterval', (action: () => void, ms: number) => {
    if (ms === 18_000) ticks.push(action)
    return setTimer(action, ms)
  })
  const clear = vi.spyOn(globalThis, 'clearInterval')
  const screen = await open(DESK, (network) => ordersOf(network, ({ status }) => status === 1).forEach((order) => (order.status = 7)))
  await screen.see('暂无数据')
  const [order] = ordersOf(screen, ({ status }) => status === 7)
  order!.status = 1
  ticks.at(-1)!()
  await screen.settle()
  expect(cardOf(screen, order!)).toBeDefined()
  await screen.tap('历史订单')
  await screen.tap('1个新订单，点击接单')
  expect(cardOf(screen, order!)).toBeDefined()

  clear.mockClear()
  await screen.tap('商品管理')
  expect(clear).toHaveBeenCalled()
  expect(ticks).toHaveLength(1)
  await screen.back()
  expect(ticks).toHaveLength(2)
})

test('loads all orders page by page, and retries a list that failed to load', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const rows = Array.from({ length: 20 }, (_, at) => ({
    id: at + 1, orderNumber: `T${at}`, orderTime: '', payStatus: 2, totalPrice: 9, childOrderList: [],
    qmOrderInfo: { transType: '2', orderStatus: 1, pickNo: `${at + 1}` },
  })) // prettier-ignore
  const screen = await open(DESK, ({ fail }) => fail(`${ORDERS}/list`, { once: true }))
  screen.reply(`${ORDERS}/list`, ({ query: { pageNum, pageSize } }) => {
    const start = (Number(pageNum) - 1) * Number(pageSize)
    return { code: 200, rows: rows.slice(start, start + Number(pageSize)), total: 20 }
  })
  await screen.tap('加载失败，点击重试')
  await screen.scrollToEnd()
  expect(screen.queryAll('article')).toHaveLength(20)
  expect(screen.sent.last(`${ORDERS}/list`)!.query).toEqual({ status: '1', pageNum: '2', pageSize: '16' })
})

test('refuses one refund with a reason, and accepts another', async () => {
  const screen = await open()
  const [order] = ordersOf(screen, ({ serves }) => serves.length > 0)
  await screen.tap('退款')
  await screen.tap('拒接退款')
  await screen.type('拒绝退款原因描述，有助于平台更好的处理售后问题', '已当面补送')
  await screen.tap('确定')
  expect(screen.sent.last(`${SERVES}/refuseRefund`)!.body).toEqual({
    serveOrderIds: String(order!.serves[0]!.id * 100),
    reason: '已当面补送',
    pic: '',
  })
  await screen.see('已拒绝退款')
  expect(screen.text()).toContain('拒绝退款原因：已当面补送')
  expect(screen.query('[role=tab][aria-selected=true]')!.textContent).toBe('退款') // The count is gone.

  order!.serves[0]!.step = 'reviewed'
  screen.reply(`${SERVES}/list`, ({ query }) => ({
    code: 200,
    total: 1,
    rows:
      query.pageNum === '1'
        ? [{ orderId: 7, qmOrder: {}, qmOrderInfo: {}, serveOrderList: [5, 6].map((id) => ({ id, serveType: 4, cancelSchedule: 1 })) }]
        : [],
  }))
  await screen.tap('退款')
  screen.reply(`${SERVES}/agreeRefund`, { code: 200 })
  await screen.tap('同意退款')
  expect(screen.sent.last(`${SERVES}/agreeRefund`)!.body).toEqual({ serveOrderIds: '5,6', reason: '', pic: '' })
  expect(screen.toasts()).toContain('同意退款成功')
})

test('accepts a new order while the list of refunds is still reloading', async () => {
  const screen = await open()
  const order = newOrder(screen, 2)
  await screen.tap('退款')
  screen.hold(`GET ${SERVES}/list`)
  await screen.tap('同意退款')
  await screen.tap('同意退款')
  expect(screen.sent.to(`${SERVES}/agreeRefund`)).toHaveLength(1)
  await screen.tap('新订单')
  await screen.tap(buttonOf(screen, order, '接单'))
  await screen.tap('确认')
  expect(order.status).not.toBe(1)
})

test('a refund can also be accepted on its own page', async () => {
  const screen = await open()
  const [order] = ordersOf(screen, ({ serves }) => serves.length > 0)
  const [serve] = order!.serves
  serve!.amount = 1234
  await screen.tap('退款')
  await screen.tap('退款原因')
  expect(screen.route()).toEqual({ path: DETAIL, query: { code: '30', orderId: String(order!.id) } })
  await screen.see('退款金额：¥12.34')
  await screen.tap('同意退款')
  await screen.gone('同意退款')
  expect([screen.toasts(), serve!.step]).toEqual([['同意退款成功'], 'agreed'])
})

test('shows the details of refunded and refused cases', async () => {
  const at = new Date(2026, 4, 1, 12, 30).getTime()
  const screen = await open(DESK, (network) => {
    const [order] = ordersOf(network, ({ serves }) => serves.length > 0)
    const [serve] = order!.serves
    const answered = { reason: '商品错送', supplement: '送成了炒饭', amount: 1234, answeredAt: at }
    Object.assign(order!, { pickNo: '031' }).serves = [{ ...serve!, ...answered, step: 'paid', paidAt: at }]
    const refusal = { step: 'refused', rejectReason: '已当面补送', rejectPic: '/static/logo.png' } as const
    network.platform
      .db(takeoutOrders)
      .add({ ...order!, id: 901, pickNo: '032', serves: [{ ...serve!, ...answered, ...refusal, id: 90_100, appliedAt: 1 }] })
  })
  await screen.tap('退款')
  const person = '苏木000-1000009用户0.7km | 点击查看配送地址'
  const asked = '退款原因：商品错送详细说明：送成了炒饭'
  expect(screen.queryAll('article').map(({ textContent }) => textContent!.split(/下单 .*复制/))).toEqual([
    [`#031退款成功${asked}${person}已退款成功¥12.342026-05-01 12:30:00钱款已原路退回用户账号`, '退款成功'],
    [`#032已驳回${asked}拒绝退款原因：已当面补送${person}`, '已拒绝退款'],
  ])
  expect(screen.queryAll('article')[1]!.querySelectorAll('.result img')).toHaveLength(1)
})

test('keeps showing an order when a reload returns no data, and clears the page after a cancellation', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await open(`${DETAIL}?code=&orderId=13`, ({ fail, platform }) => {
    platform.db(takeoutOrders).need(13, '').userId = demoUser.buyer
    fail(`${ORDERS}/13`, { once: true })
  })
  await screen.tap('加载失败，点击重试')
  await screen.see('商家未接单')
  screen.reply(`${ORDERS}/receivingOrder`, { code: 200 }, { once: true })
  screen.reply(`GET ${ORDERS}/13`, { code: 200 }, { once: true })
  await screen.tap('接单')
  await screen.tap('确认')
  await screen.see('商家未接单')
  await screen.tap('取消订单')
  await screen.tap('确定')
  expect(screen.toasts()).toContain('取消订单成功')
  await screen.see('暂无数据')

  const { orderNumber, refunded } = screen.platform.db(takeoutOrders).need(13, '')
  const buyer = await openPage('/pagesA/message/index', { platform: screen.platform })
  await buyer.see(`订单${orderNumber}已取消，￥${(refunded / 100).toFixed(2)}已原路退回`)
})

test('reports that the shop failed to load, and retries its name and rating with one tap', async () => {
  const screen = await open(DESK, ({ fail }) => fail('/wmstore/takeout/login', { once: true }))
  expect(screen.text()).not.toContain('林夏的小厨房')
  await screen.tap('店铺信息加载失败，点击重试')
  await screen.see('林夏的小厨房')
  await screen.see(/4\.1\s*综合评分/)
})

test('new orders ring after the first tap, even on an iPhone that is no longer touched', async () => {
  let isTapped = false
  const start = vi.fn()
  const part = { connect: () => part, start, stop() {}, gain: { setValueAtTime() {}, exponentialRampToValueAtTime() {} } }
  class Context {
    currentTime = 0
    state = 'suspended'
    /** Only starts when it is called during a tap. */
    async resume() {
      if (isTapped) this.state = 'running'
    }
  }
  vi.stubGlobal('AudioContext', Context)
  for (const name of ['OscillatorNode', 'GainNode']) vi.stubGlobal(name, function () { return part }) // prettier-ignore
  vi.useFakeTimers()
  const screen = await open()
  await screen.wait(18_000)
  expect(start).not.toHaveBeenCalled()
  isTapped = true
  await screen.tap('历史订单')
  isTapped = false
  // The tap itself does not ring: somebody else may have accepted the order in the meantime.
  expect(start).not.toHaveBeenCalled()
  await screen.wait(18_000)
  expect(start).toHaveBeenCalledTimes(3)
})
