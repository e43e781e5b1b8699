import { expect, test, vi } from 'vitest'
import { formatDate } from '@/core/dates'
import { setSearchQuery } from '@/core/searchQuery'
import { nav } from '@/kit/nav'
import { listTickets } from '~platform/domains/life/records/orders'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { makePicture, sleepAndWake } from '~test/device'
import { openPage, type Screen } from '~test/page'

const HOME = '/pagesA/lifeServicesSeller'
const RESULTS = `${HOME}/searchPage/orderListSearchPage`
const LIST = '/city-store/order/list'
const BOOKED = '/city-store/order/osaList'
const CANCEL = '/city-store/order/cancelOrder'

const makeOrder = (id: number, more: object = {}) => ({
  id,
  createTime: '2026-05-01 08:00:00',
  orderNumber: `L${id}`,
  payStatus: 2,
  remark: `留言${id}`,
  qmOrderInfo: { consignee: '林夏', phone: '139' },
  userIndex: { id: 12, nickName: '唐&果', avatar: '/a.png' },
  childOrderList: [{ id: 5, serviceType: 2, goodsInfo: '{"prodName":"擦玻璃","employeeNum":2}', userIndexList: [] }],
  qmOrderOsaList: [
    {
      id: 50,
      childOrderId: 5,
      code: `K${id}`,
      status: 1,
      date: '2026-05-02 09:00:00',
      onSiteAppointment: { start: '09:00', end: '10:30' },
      osaUser: '{',
    },
  ],
  ...more,
})
const reply = (count: number, more?: object) => ({
  code: 200,
  total: 99,
  rows: Array.from({ length: count }, (_, index) => makeOrder(index + 1, more)),
})
const cards = (screen: Screen) => screen.queryAll('article').map((card) => card.textContent!.match(/#\d+/)?.[0])

test('drops a late reply for another tab, and lists at most ten booked orders', async () => {
  const screen = await openPage(`${HOME}/index`, { as: 'seller' })
  expect(screen.sent.last(LIST)!.query).toEqual({ pageSize: '10', pageNum: '1' })
  const arrive = screen.hold('/city-store/order/inProgressList', reply(3))
  screen.reply(BOOKED, reply(10))
  screen.button('进行中')!.click()
  await screen.tap('已预约')
  await arrive()
  await screen.scrollToEnd()
  expect(cards(screen)).toHaveLength(10)
  expect(screen.sent.to(BOOKED)).toHaveLength(1)
  await screen.see('我也是有底线的')
  await screen.back()
  expect(screen.route().path).toBe('/pages/mine/index')
})

test('sorts new orders by the time of their visit, those without a time last', async () => {
  const platform = createPlatform({ now: new Date().setHours(9, 0, 0, 0) })
  const screen = await openPage(`${HOME}/index`, { as: 'seller', platform })
  const starts = screen.queryAll('article').map((card) => /^(\S+ \d\d:\d\d)-/.exec(card.textContent!.trim())?.[1])
  expect(starts).toEqual(['今天 17:00', '明天 08:00', expect.stringMatching(/^\d\d-\d\d /), undefined, undefined])
})

test("shows a visit as today's when the phone wakes up the next morning", async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 1, 21), toFake: ['Date'] })
  const screen = await openPage(`${HOME}/index`, { as: 'seller', before: ({ reply: answer }) => void answer(LIST, reply(1)) })
  await screen.see('明天 09:00-10:30')
  await sleepAndWake(10 * 3600_000)
  await screen.settle()
  expect(screen.text()).toContain('今天 09:00-10:30')
})

test('assigns two people to a service that needs two, sorted by employee id', async () => {
  const screen = await openPage(`${HOME}/index`, { as: 'seller', before: ({ reply: answer }) => void answer(LIST, reply(1)) })
  const free = [9, 3, 6].map((id) => ({ id, userId: id * 10, userIndex: { nickName: `员工${id}`, userName: `名${id}` } }))
  screen.reply('/city-store/employee/availableEmployeeList', { code: 200, rows: free })
  screen.reply('/city-store/employee/assignment', { code: 200 })
  screen.reply('/city-store/employee/assignment', { code: 900, msg: '员工在该时段没有空闲' }, { once: true })
  await screen.tap('处理')
  expect(screen.sent.last('/city-store/employee/availableEmployeeList')!.query).toEqual({
    name: '',
    date: '2026-05-02',
    starHour: '09:00',
    endHour: '10:30',
  })
  await screen.tap('员工9')
  await screen.tap('分配')
  for (const name of ['员工3', '员工6']) await screen.tap(name)
  await screen.see('还需要0人')
  await screen.tap('分配')
  expect(screen.toasts()).toEqual(['分配人数不够', '员工在该时段没有空闲'])
  await screen.tap('分配')
  await screen.gone('分配给')
  const visit = { orderId: 1, orderOsaId: 50, childOrderId: 5, date: '2026-05-02', starHour: '09:00', endHour: '10:30' }
  expect(screen.sent.last('/city-store/employee/assignment')!.body).toEqual(
    [3, 9].map((employeeId) => ({ ...visit, employeeId, userId: employeeId * 10 })),
  )
  expect([screen.toasts().at(-1), screen.sent.to(LIST).length]).toEqual(['分配成功', 3])
})

test('does not assign staff for a time that the customer has changed', async () => {
  const platform = createPlatform({ now: new Date().setHours(9, 0, 0, 0) })
  const screen = await openPage(`${HOME}/index`, { as: 'seller', platform })
  const [found] = listTickets(platform.db, 1, ({ status, staffNeeded }) => status === 1 && staffNeeded === 1)
  const { ticket } = found!
  Object.assign(ticket.booking!, { start: '06:00:00', end: '07:00:00' })
  const assign = async () => {
    await screen.tap('处理', { near: ticket.code })
    await screen.tap(screen.query('.people button')!)
    await screen.tap('分配')
  }
  await assign()
  expect([screen.toasts().at(-1), ticket.status]).toEqual([expect.stringMatching('顾客已将上门时间改为 .+ 06:00-07:00'), 1])
  await screen.tap('关闭')
  await screen.see(/ 06:00-07:00/)
  await assign()
  expect(ticket.status).toBe(6)
})

test('cancels once on a double tap, and allows another try after a warning', async () => {
  const screen = await openPage(`${HOME}/index`, { as: 'seller', before: ({ reply: answer }) => void answer(LIST, reply(1)) })
  screen.reply(CANCEL, { code: 900, msg: '服务已经开始' })
  const button = screen.button('取消订单')!
  button.click()
  await screen.tap(button)
  expect(screen.sent.to(CANCEL)).toEqual([])
  const confirm = screen.query('.dialog .confirm')!
  confirm.click()
  await screen.tap(confirm)
  expect(screen.sent.to(CANCEL).map(({ query }) => query)).toEqual([{ code: 'K1' }])
  expect([screen.toasts(), screen.sent.to(LIST).length]).toEqual([['服务已经开始'], 2])
  screen.reply(CANCEL, { code: 200 })
  await screen.tap('取消订单')
  await screen.tap('取消订单', { near: '我再想想' })
  expect([screen.sent.to(CANCEL).length, screen.toasts().at(-1), screen.sent.to(LIST).length]).toEqual([2, '操作成功', 3])
})

test('an order can be handled again at once after the connection was lost', async () => {
  const screen = await openPage(`${HOME}/index`, { as: 'seller', before: ({ reply: answer }) => void answer(LIST, reply(1)) })
  screen.reply(CANCEL, { code: 200 })
  screen.fail(CANCEL, { once: true })
  screen.hold(LIST)
  for (let attempt = 0; attempt < 2; attempt++) {
    await screen.tap('取消订单')
    await screen.tap('取消订单', { near: '我再想想' })
  }
  expect(screen.toasts()).toEqual(['后端接口连接异常', '操作成功'])
})

test('shows an order as it is now when the server refuses to change it', async () => {
  const platform = createPlatform({ now: new Date().setHours(9, 0, 0, 0) })
  const screen = await openPage(`${HOME}/index`, { as: 'seller', platform })
  const [found] = listTickets(platform.db, 1, ({ status }) => status === 1)
  const { ticket } = found!
  const card = () => screen.queryAll('article').find(({ textContent }) => textContent!.includes(ticket.code))!.textContent
  expect(card()).toContain('取消订单')
  // The customer has just cancelled the visit.
  ticket.status = 2
  await screen.tap('取消订单', { near: ticket.code })
  await screen.tap('取消订单', { near: '我再想想' })
  expect(screen.toasts()).toEqual(['只有已预约、未开始的服务可以取消'])
  expect(card()).not.toContain('取消订单')
})

test('reloads the list again when a second order is handled during a reload', async () => {
  const platform = createPlatform({ now: new Date().setHours(9, 0, 0, 0) })
  const screen = await openPage(`${HOME}/index`, { as: 'seller', platform })
  const releaseCancel = screen.hold(CANCEL)
  await screen.tap('取消订单', { near: '#106' })
  await screen.tap('取消订单', { near: '取消后费用将退还顾客' })
  await screen.tap('处理', { near: '#102' })
  const arrive = screen.hold(LIST, reply(1))
  await releaseCancel()
  await screen.tap(screen.query('.people button')!)
  await screen.tap('分配')
  await arrive()
  expect(screen.toasts()).toEqual(['操作成功', '分配成功'])
  // The earlier reply would still offer buttons for the second order.
  expect(cards(screen)).toEqual(['#105', '#108', '#107'])
})

test('the shop can cancel a visit when it is too late for the customer to do so', async () => {
  const platform = createPlatform({ now: new Date().setHours(12, 0, 0, 0) })
  const [found] = listTickets(platform.db, 1, ({ status, serviceType }) => status === 6 && serviceType === 2)
  const { order, ticket } = found!
  order.userId = demoUser.newcomer
  Object.assign(ticket.booking!, { date: formatDate(platform.schedule.now()), start: '12:30:00', end: '13:30:00' })
  const customer = () => openPage(`/pagesA/lifeServices/order/detail?orderId=${order.id}`, { as: 'new', platform })

  const screen = await customer()
  await screen.tap('取消预约')
  await screen.tap('取消预约', { near: '我再想想' })
  await screen.see('请联系商家协助处理')

  const seller = await openPage(`${HOME}/index`, { as: 'seller', platform })
  await seller.tap('已预约')
  await seller.tap('取消订单', { near: ticket.code })
  await seller.tap('取消订单', { near: '我再想想' })
  await seller.gone(ticket.code)
  platform.schedule.advance(60_000)
  await (await customer()).see(/退款成功[^]*￥148.00/)
  expect(ticket.status).toBe(7)
  const inbox = await openPage('/pagesA/message/index', { as: 'new', platform })
  await inbox.see(/取消了您.+ 12:30的预约，￥148.00将原路退回/)
})

test('reloads every loaded page after an order is handled, so that the merchant keeps their place', async () => {
  const screen = await openPage(`${HOME}/index`, { as: 'seller', before: ({ reply: answer }) => void answer(LIST, reply(10)) })
  await screen.scrollToEnd()
  const seen = screen.sent.to(LIST).map(({ query }) => query.pageNum)
  expect(seen.slice(0, 2)).toEqual(['1', '2'])
  screen.reply(CANCEL, { code: 200 })
  await screen.tap(screen.button('取消订单')!)
  await screen.tap('取消订单', { near: '我再想想' })
  expect(
    screen.sent
      .to(LIST)
      .slice(seen.length)
      .map(({ query }) => query.pageNum),
  ).toEqual(seen)
})

test.each([
  ['index', LIST],
  ['todayReservationDetail?date=2026-05-02', BOOKED],
])('reloads %s when the phone wakes up, and keeps the selected appointment', async (page, address) => {
  const [ticket] = makeOrder(1).qmOrderOsaList
  const tickets = { qmOrderOsaList: [ticket, { ...ticket, id: 51, code: 'K51' }] }
  const screen = await openPage(`${HOME}/${page}`, { as: 'seller', before: ({ reply: answer }) => void answer(address, reply(2, tickets)) })
  const chosen = () => screen.queryAll('article [aria-pressed=true]').map(({ textContent }) => /K\d+/.exec(textContent!)![0])
  await screen.tap('K51')
  expect(chosen()).toEqual(['K51', 'K1'])
  screen.reply(address, reply(1, { ...tickets, remark: '改约下午' }))
  await sleepAndWake()
  await screen.see('改约下午')
  expect(chosen()).toEqual(['K51'])
})

test("opens the chat under the customer's own name, even after a warning", async () => {
  const screen = await openPage(`${HOME}/index`, { as: 'seller', before: ({ reply: answer }) => void answer(LIST, reply(1)) })
  screen.reply('/city-store/message/userReadMessage', { code: 900, msg: '没有未读消息' })
  await screen.tap('发消息')
  expect(screen.route()).toMatchObject({ path: `${HOME}/message/chatPage`, query: { receiver: '12', senderType: '6', name: '唐&果' } })
})

test("keeps the buttons of a refused refund on a day's page until the list is reloaded", async () => {
  const screen = await openPage(`${HOME}/todayReservationDetail?date=2026-05-02`, {
    as: 'seller',
    before: ({ reply: answer }) => void answer(BOOKED, reply(4, { serveStatus: 2 })),
  })
  expect(screen.sent.last(BOOKED)!.query).toEqual({ pageSize: '10', pageNum: '1', date: '2026-05-02' })
  await screen.see('我也是有底线的')
  screen.reply('/city-store/serveOrder/refuseRefund', { code: 200 })
  await screen.tap(screen.button('拒绝退款')!)
  await screen.tap('确定')
  await screen.type('拒绝退款原因描述，有助于平台更好的处理售后问题', '已当面确认')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['请输入拒绝退款原因', '请上传凭证'])
  await screen.tap('上传凭证（最多6张）')
  await screen.pick(makePicture('a'), makePicture('b'))
  await screen.tap('确定')
  const { serveOrderId, reason, pic } = screen.sent.last('/city-store/serveOrder/refuseRefund')!.body as Record<string, string>
  expect([serveOrderId, reason, pic!.split(',').length]).toEqual([1, '已当面确认', 2])
  await screen.gone('拒绝退款原因：')
  expect([!!screen.button('拒绝退款'), screen.sent.to(BOOKED).length]).toEqual([true, 1])
})

test('applies the search keywords to every tab, and loads nothing without them', async () => {
  const screen = await openPage(RESULTS, { as: 'seller' })
  expect(screen.sent.to(LIST)).toHaveLength(0)
  await screen.see('暂无订单')
  nav.push(`${HOME}/todayReservationDetail`)
  await screen.settle()
  setSearchQuery('orderList', '100%&玻璃', 'searchQueryLifeServicesSeller')
  await screen.back()
  expect(screen.sent.last(LIST)!.query).toEqual({ pageSize: '10', pageNum: '1', keyword: '100%&玻璃' })
  await screen.tap('异常单')
  expect(screen.sent.last('/city-store/order/abnormalList')!.query.keyword).toBe('100%&玻璃')
  expect(screen.sent.to(LIST)).toHaveLength(1)
})

test("shows the appointments of a day in the calendar, and opens that day's orders", async () => {
  const screen = await openPage(`${HOME}/index`, { as: 'seller' })
  await screen.tap('已预约')
  await screen.tap('日历展示')
  const hours = [...screen.text().matchAll(/(\S+) 开始\n\S+ (\S+) 结束/g)].map(([, start = '', end = '']) => [start, end])
  expect(hours.length).toBeGreaterThan(0)
  expect(hours.filter(([start, end]) => start! >= end!)).toEqual([])
  await screen.tap('下个月')
  const [first] = screen.queryAll('.grid button:not(.outside)')
  const day = first!.getAttribute('aria-label')!
  await screen.tap(first!)
  expect(screen.sent.last('/city-store/order/calendarOsaList')!.query).toEqual({ date: day.slice(0, 7) })
  expect(screen.sent.last('/city-store/order/calendarOsaDayList')!.query).toEqual({ date: day })
  await screen.tap('列表展示')
  await screen.tap('日历展示')
  expect(screen.query('[aria-pressed=true][aria-label]')!.getAttribute('aria-label')).toBe(day)
  await screen.tap('更多')
  expect(screen.route()).toEqual({ path: `${HOME}/todayReservationDetail`, query: { date: day } })
})

test('removes a visit from the list that was cancelled while the calendar was open', async () => {
  const screen = await openPage(`${HOME}/index`, { as: 'seller', before: (network) => network.reply(BOOKED, reply(2)) })
  await screen.tap('已预约')
  expect(cards(screen)).toEqual(['#1', '#2'])
  await screen.tap('日历展示')
  screen.reply(BOOKED, reply(1))
  await screen.tap('列表展示')
  expect(cards(screen)).toEqual(['#1'])
})

test('keeps the appointments of a day when a reload fails, and clears them when another day is chosen', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const DAY = '/city-store/order/calendarOsaDayList'
  const screen = await openPage(`${HOME}/index`, { as: 'seller' })
  await screen.tap('已预约')
  await screen.tap('日历展示')
  const appointments = () => screen.queryAll('article').length
  const count = appointments()
  expect(count).toBeGreaterThan(0)
  const reconnect = screen.cut()
  await sleepAndWake()
  await screen.see('最新预约加载失败')
  expect(appointments()).toBe(count)
  reconnect()

  let arrive = screen.hold(DAY, { code: 200, data: [{ id: 7 }] })
  await screen.tap('最新预约加载失败，点击重试')
  expect(appointments()).toBe(count)
  await arrive()
  expect(appointments()).toBe(1)

  await screen.tap('下个月')
  arrive = screen.hold(DAY, { code: 200, data: [{ id: 8 }, { id: 9 }] })
  await screen.tap(screen.query('.grid button:not(.outside)')!)
  expect(appointments()).toBe(0)
  await arrive()
  expect(appointments()).toBe(2)
})
