import { expect, onTestFinished, test, vi } from 'vitest'
import { formatDate } from '@/core/dates'
import { lifeOrders } from '~platform/domains/life/records/orders'
import type { TicketStatus } from '~platform/domains/life/records/tickets'
import { demoUser } from '~platform/domains/people/records'
import { userAddresses } from '~platform/domains/places/addressBook'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const SLOTS = '/city/osa/list/v2'
const inDays = (days: number) => formatDate(new Date(Date.now() + days * 86_400_000))

/** Opens the booking page for a home-visit ticket in the given state. */
async function openBooking(status: TicketStatus = 3) {
  const platform = createPlatform()
  const matches = (ticket: { serviceType: number; status: number; serves: unknown[] }) =>
    ticket.serviceType === 2 && ticket.status === 3 && !ticket.serves.length
  const order = platform.db(lifeOrders).find(({ userId, tickets }) => userId === demoUser.buyer && tickets.some(matches))!
  const osaIndex = order.tickets.findIndex(matches)
  const ticket = order.tickets[osaIndex]!
  ticket.status = status
  const query = `orderId=${order.id}&osaIndex=${osaIndex}`
  return {
    screen: await openPage(`/pagesA/lifeServices/order/prebook?${query}`, { platform }),
    order,
    ticket,
    query: { orderId: `${order.id}`, osaIndex: `${osaIndex}` },
  }
}

const slots = (screen: Screen) => screen.queryAll('[role=radio]')
const booked = (screen: Screen) => [...screen.sent.to('/city/order/osa/add'), ...screen.sent.to('/city/order/osa/update')]

test('a ticket is booked once, for a free slot of the day that is shown', async () => {
  const { screen, order, ticket, query } = await openBooking()
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择预约时间'])
  const free = { id: 7, start: '08:00', end: '09:00', num: 1 }
  // The slots of the day after tomorrow arrive after the buyer has switched back to tomorrow.
  const arrive = screen.hold(SLOTS, { code: 200, data: [{ ...free, id: 8, start: '06:00' }] })
  await screen.tap('后天')
  await screen.tap('明天')
  await arrive()
  expect(screen.text()).not.toContain('06:00')
  expect(screen.sent.to(SLOTS).map(({ body }) => body.date)).toEqual([inDays(0), inDays(2), inDays(1)])
  await screen.tap(slots(screen)[1]!)

  screen.reply(SLOTS, { code: 200, data: [free, { ...free, id: 9, num: 0 }] }, { once: true })
  await screen.tap('后天')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择预约时间', '请选择预约时间'])
  await screen.tap(slots(screen)[0]!)
  await screen.tap(slots(screen)[1]!)
  expect(screen.toasts().at(-1)).toBe('当前时间无法预约')
  expect(slots(screen).map((slot) => slot.getAttribute('aria-checked'))).toEqual(['true', 'false'])

  await screen.tap('明天')
  await screen.tap(slots(screen)[1]!)
  screen.reply('/city/order/osa/add', { code: 900, msg: '该时段已约满' }, { once: true })
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('该时段已约满')
  const submit = screen.queryAll('footer button').at(-1)!
  for (let tap = 0; tap < 4; tap += 1) submit.click()
  await screen.see('预约成功')
  expect(booked(screen)).toHaveLength(2)
  const { userName, phone, address, distance } = ticket.contact!
  expect(booked(screen)[1]!.body).toEqual({
    id: ticket.id,
    date: inDays(1),
    osaId: expect.any(Number),
    osaUserObj: { userName, phone, address, distance },
    businessId: order.shopId,
  })
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/order/prebookResult', query })
  await screen.see(`${inDays(1)} ${ticket.booking!.start.slice(0, 5)}-${ticket.booking!.end.slice(0, 5)}`)
})

test.each([
  [2, '在线预约', 'add'],
  [1, '修改预约', 'update'],
  [6, '修改预约', 'update'],
] as const)('a ticket in state %i opens the page titled %s', async (status, title, call) => {
  const { screen } = await openBooking(status)
  await screen.see(title)
  await screen.tap('明天')
  await screen.tap(slots(screen)[0]!)
  await screen.tap('提交')
  expect(screen.sent.to(`/city/order/osa/${call}`)).toHaveLength(1)
})

test('an appointment whose reply was lost can be sent again', async () => {
  const { screen, ticket } = await openBooking()
  await screen.tap('明天')
  await screen.tap(slots(screen)[0]!)
  screen.loseReply('/city/order/osa/add')
  await screen.tap('提交')
  expect(ticket.status).toBe(1)
  await screen.tap('提交')
  await screen.see('修改预约')
  await screen.tap('提交')
  await screen.see('预约成功')
})

test('books the latest text of an edited address, and drops an address that is now out of range', async () => {
  const { screen, ticket } = await openBooking()
  const contact = ticket.contact!.address
  const edit = async (info: string) => {
    await screen.tap(screen.queryAll('[aria-label=修改]')[0]!)
    await screen.type('详细地址', info)
    await screen.tap('保存')
    await screen.see('常用地址')
  }
  const [own] = screen.platform.db(userAddresses).list({ userId: demoUser.buyer })
  await screen.tap(contact)
  await edit('文苑路99号')
  await screen.tap('确定')
  await screen.see('浙江省杭州市西湖区文苑路99号')

  await screen.tap('浙江省杭州市西湖区文苑路99号')
  screen.reply('/city/order/getRangeShop', { code: 200, data: { Y: [], N: [{ ...own, address: '{}' }] } }, { once: true })
  await edit('远山路1号')
  await screen.tap('确定')
  await screen.see(contact)
  await screen.tap('明天')
  await screen.tap(slots(screen)[0]!)
  await screen.tap('提交')
  expect(booked(screen)[0]!.body.osaUserObj.address).toBe(contact)
})

test('moves on to the new day at midnight, and does not book the slot chosen for the day before', async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 1, 23, 59), toFake: ['Date', 'setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const { screen } = await openBooking()
  const days = () => screen.queryAll('[role=tab]').map(({ textContent }) => textContent)
  expect([days()[0], days()[13]]).toEqual(['今天5月1日', '星期四5月14日'])
  await screen.tap('明天')
  screen.reply(SLOTS, { code: 200, data: [{ id: 7, start: '23:00', end: '24:00', num: 1 }] }, { once: true })
  await screen.tap('今天')
  await screen.tap(slots(screen)[0]!)

  vi.advanceTimersByTime(90_000)
  await screen.settle()
  expect([days()[0], days()[13]]).toEqual(['今天5月2日', '星期五5月15日'])
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择预约时间'])
  await screen.tap(slots(screen)[0]!)
  await screen.tap('提交')
  expect(booked(screen).map(({ body }) => body.date)).toEqual(['2026-05-02'])
})
