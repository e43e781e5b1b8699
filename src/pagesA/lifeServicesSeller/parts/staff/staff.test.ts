import { expect, onTestFinished, test, vi } from 'vitest'
import { setSearchQuery } from '@/core/searchQuery'
import { nav } from '@/kit/nav'
import { listTickets } from '~platform/domains/life/records/orders'
import { employees, leaves, type Leave } from '~platform/domains/life/records/staff'
import type { Job } from '~platform/domains/life/records/tickets'
import { demoUser, users } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { sleepAndWake } from '~test/device'
import { openPage } from '~test/page'

const HOME = '/pagesA/lifeServicesSeller'
const STAFF = '/city-store/business/storeEmployeeList'
const PROVIDERS = '/city-store/business/serviceCertificationsList'
const INVITE = '/city-store/business/addEmployee'
const DATES = '/city-store/employee/calendarOsaList'
const DAY = '/city-store/employee/calendarOsaDayList'
const SCHEDULE = '/city-store/employee/schedulingList'
const ASSIGN = '/city-store/employee/assignment'

const person = (id: number) => ({ id, userName: `名${id}`, nickName: `昵&称${id}`, avatar: '/a.png' })
const staffPage = (first: number, count: number) => ({
  code: 200,
  total: 99,
  rows: Array.from({ length: count }, (_, index) => ({
    id: first + index,
    userId: 100 + first + index,
    userIndex: person(100 + first + index),
  })),
})
const providers = (...states: (number | undefined)[]) => ({
  code: 200,
  list: states.map((status, index) => ({ ...person(index), id: index + 1, status, userIndex: person(50 + index) })),
})

test('ends the staff list after a short page, and opens an employee by name', async () => {
  const screen = await openPage(`${HOME}/staffManage`, { as: 'seller', before: ({ reply }) => void reply(STAFF, staffPage(1, 10)) })
  expect(screen.sent.last(STAFF)!.query).toEqual({ name: '', pageNum: '1', pageSize: '10' })
  screen.reply(STAFF, staffPage(11, 0))
  await screen.scrollToEnd()
  await screen.see('没有更多了')
  expect(screen.sent.last(STAFF)!.query.pageNum).toBe('2')
  await screen.tap('名103')
  expect(screen.route()).toEqual({ path: `${HOME}/staffReservation`, query: { name: '名103', id: '103' } })
  // The staff has changed in the meantime.
  screen.reply(STAFF, staffPage(21, 1))
  await screen.back()
  await screen.see('名121')
  await screen.gone('名103')
})

test('does not open the schedule of a shop without staff', async () => {
  const screen = await openPage(`${HOME}/staffManage`, { as: 'seller', before: ({ reply }) => void reply(STAFF, staffPage(1, 0)) })
  await screen.tap('排班表')
  expect([screen.toasts(), screen.route().path]).toEqual([['请先添加员工'], `${HOME}/staffManage`])
})

test('invites once on a double tap and updates the row; allows another try after a warning', async () => {
  const screen = await openPage(`${HOME}/addStaff`, {
    as: 'seller',
    before: ({ reply }) => void reply(PROVIDERS, providers(0, undefined, 3, 1, 2, 4, 5)),
  })
  expect(screen.queryAll('button').filter(({ textContent }) => textContent!.trim() === '邀请')).toHaveLength(3)
  for (const label of ['邀请中', '已邀请', '他人员工']) await screen.see(label)
  expect(screen.text()).not.toMatch('已拒绝')
  screen.reply(INVITE, { code: 900, msg: '今天不能再邀请' }, { once: true })
  await screen.tap('邀请')
  screen.reply(INVITE, { code: 200 })
  const invite = screen.button('邀请')!
  invite.click()
  invite.click()
  await screen.settle()
  expect(screen.queryAll('button').filter(({ textContent }) => textContent!.trim() === '邀请')).toHaveLength(2)
  expect(screen.sent.to(INVITE).map(({ body }) => body)).toEqual([0, 1].map(() => ({ userId: 50, providerId: 1 })))
  expect(screen.toasts()).toEqual(['今天不能再邀请', '邀请成功'])
})

test('finds a newly registered user by name, and leaves it to them to accept the invitation', async () => {
  const platform = createPlatform({ now: Date.now() })
  const { id, ...newcomer } = platform.db(users).need(demoUser.newcomer, '')
  const friend = platform.db(users).add({ ...newcomer, phone: '13900000077', nickName: '阿楠' })
  const screen = await openPage(`${HOME}/addStaff`, { as: 'seller', platform })
  await screen.scrollToEnd()
  await screen.tap('邀请', { near: '阿楠' })
  platform.schedule.advance(3600_000)
  expect(platform.db(employees).find({ userId: friend.id })).toMatchObject({ shopId: 1, status: 1 })
})

test('a search for providers needs keywords, and shows who has been invited', async () => {
  const screen = await openPage(`${HOME}/searchPage/addStaffSearchPage`, {
    as: 'seller',
    before: ({ reply }) => void reply(PROVIDERS, providers(0, 5)),
  })
  const searchFor = async (words: string) => {
    nav.push(`${HOME}/scheduling`)
    await screen.settle()
    setSearchQuery('addManage', words, 'searchQueryLifeServicesSeller')
    await screen.back()
  }
  await searchFor('')
  expect(screen.sent.to(PROVIDERS)).toHaveLength(0)
  await searchFor('100%&林')
  expect(screen.sent.to(PROVIDERS).map(({ query }) => query)).toEqual([{ name: '100%&林', pageNum: '1', pageSize: '10' }])
  await screen.see('已拒绝')
  screen.reply(INVITE, { code: 200 })
  await screen.tap('邀请')
  await screen.see('邀请中')
})

test("keeps the month and day when another employee is chosen, but not the previous employee's appointments", async () => {
  const screen = await openPage(`${HOME}/staffReservation?id=2&name=阿&方`, {
    as: 'seller',
    before: ({ reply }) => void reply(STAFF, staffPage(1, 2)),
  })
  await screen.tap('下个月')
  const first = screen.query('.grid button:not(.outside)')!
  const day = first.getAttribute('aria-label')!
  screen.reply(DATES, { code: 200, data: [day] })
  await screen.tap('名101')
  expect(screen.sent.last(DATES)!.query).toEqual({ date: day.slice(0, 7), userId: '101' })
  expect(screen.queryAll('.grid .booked')).toHaveLength(1)
  await screen.tap(first)
  screen.fail(DATES)
  await screen.tap('名102')
  expect(screen.queryAll('.grid .booked')).toHaveLength(0)
  expect(screen.queryAll('[aria-pressed=true]').map(({ textContent }) => textContent!.trim())).toContain('名102')
  expect(screen.sent.last(DAY)!.query).toEqual({ date: day, userId: '102' })
  await screen.tap('更多')
  expect(screen.route()).toEqual({ path: `${HOME}/staffReservationDetail`, query: { id: '102', name: '名102', date: day } })
  await screen.see('名102的预约详情')
})

test('sets and cancels leave for a whole slot, and keeps the dialog open after a refusal', async () => {
  const screen = await openPage(`${HOME}/scheduling`, { as: 'seller' })
  const SET = '/city-store/employee/scheduling'
  await screen.tap(screen.queryAll('button[aria-pressed]').at(-1)!)
  const plan = screen.sent.last(SCHEDULE)!.body as Record<string, unknown>
  expect(plan.week).toBe(new Date(`${String(plan.date)}T12:00`).getDay() || 7)
  screen.reply(SET, { code: 900, msg: '该时段已有预约' }, { once: true })
  await screen.tap('设置休假')
  await screen.tap('确定')
  await screen.see('确定此时段要调整为休假吗？')
  expect(screen.toasts()).toEqual(['该时段已有预约'])
  screen.button('确定')!.click()
  await screen.tap('确定')
  const { userId, employeeId, date } = plan
  expect(screen.sent.to(SET)).toHaveLength(2)
  expect(screen.sent.last(SET)!.body).toMatchObject({
    userId,
    employeeId,
    date,
    offStart: expect.stringMatching(/^\d\d:\d\d:\d\d$/) as string,
  })
  await screen.tap('取消休假')
  await screen.tap('确定')
  await screen.gone('取消休假')
  expect(screen.sent.last('/city-store/employee/cancelScheduling')!.body).toMatchObject([{ userId, date }])

  // A slot that may have changed offers no buttons.
  screen.fail(SCHEDULE, { once: true })
  await screen.tap('设置休假')
  await screen.tap('确定')
  await screen.see('点击重试')
  expect(screen.button('设置休假')).toBeUndefined()
})

test('shows the leave that a colleague has entered first', async () => {
  const screen = await openPage(`${HOME}/scheduling`, { as: 'seller' })
  await screen.tap(screen.queryAll('button[aria-pressed]').at(-1)!)
  const { userId, employeeId, date } = screen.sent.last(SCHEDULE)!.body as Omit<Leave, 'shopId'>
  screen.platform.db(leaves).add({ shopId: 1, userId, employeeId, date, offStart: '08:00:00', offEnd: '20:00:00' })
  await screen.tap('设置休假')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['该时段已有预约或休假'])
  await screen.tap('取消')
  await screen.see('取消休假')
})

test.each(['scheduling', 'schedulingDetail?id=106&employeeId=6&date=2026-05-01&weekNum=5'])(
  'switches to the new day after midnight: %s',
  async (page) => {
    vi.useFakeTimers({ now: new Date(2026, 4, 1, 23, 59), toFake: ['Date', 'setInterval', 'clearInterval'] })
    onTestFinished(() => void vi.useRealTimers())
    const screen = await openPage(`${HOME}/${page}`, { as: 'seller', before: ({ reply }) => void reply(SCHEDULE, { code: 200, data: {} }) })
    expect(screen.sent.last(SCHEDULE)!.body).toMatchObject({ date: '2026-05-01', week: 5 })
    vi.advanceTimersByTime(90_000)
    await screen.settle()
    expect(screen.sent.last(SCHEDULE)!.body).toMatchObject({ date: '2026-05-02', week: 6 })
    const days = screen.queryAll('button[aria-pressed]').slice(-14)
    expect([days[0]!.textContent, days[0]!.getAttribute('aria-pressed')]).toEqual(['周六05.02', 'true'])
  },
)

const appointment = {
  ...{
    id: 21,
    employeeId: 6,
    orderId: 7,
    orderOsaId: 8,
    childOrderId: 9,
    date: '2026-05-02',
    startHour: '09:00:00',
    endHour: '10:30:00',
  },
  ...{
    order: { id: 7, userIndex: person(1) },
    childOrder: { goodsInfo: '{"prodName":"擦玻璃"}' },
    orderOsa: { osaUser: '{"address":"文三路1号"}' },
  },
}
const free = { code: 200, rows: [55, 56].map((id) => ({ id: id + 100, userId: id, userIndex: person(id) })) }

test('reassigns an appointment to one other person', async () => {
  const screen = await openPage(`${HOME}/schedulingDetail?name=林&id=106&employeeId=6&date=2020-01-01&weekNum=3`, {
    as: 'seller',
    before: ({ reply }) => void reply(SCHEDULE, { code: 200, data: { employeeAppointmentList: [appointment] } }),
  })
  await screen.see('已约1时段')
  screen.reply('/city-store/employee/availableEmployeeList', free)
  screen.reply(ASSIGN, { code: 200 })
  await screen.tap('调整')
  expect(screen.sent.last('/city-store/employee/availableEmployeeList')!.query).toEqual({
    name: '',
    date: '2026-05-02',
    starHour: '09:00:00',
    endHour: '10:30:00',
  })
  await screen.tap('分配')
  for (const name of ['名55', '名56']) await screen.tap(name)
  screen.reply(SCHEDULE, { code: 200, data: {} })
  await screen.tap('分配')
  expect(screen.toasts()).toEqual(['请选择员工', '分配成功'])
  expect(screen.sent.to(ASSIGN).map(({ body }) => body)).toEqual([
    [
      {
        id: 21,
        employeeId: 6,
        orderId: 7,
        orderOsaId: 8,
        childOrderId: 9,
        userId: 55,
        date: '2026-05-02',
        starHour: '09:00:00',
        endHour: '10:30:00',
      },
    ],
  ])
  await screen.see('已约0时段')

  const lastDay = screen.queryAll('button[aria-pressed]').at(-1)!
  await screen.tap(lastDay)
  const { date } = screen.sent.last(SCHEDULE)!.body as { date: string }
  expect(lastDay.textContent).toContain(date.slice(5).replace('-', '.'))
})

test('names the new time of a visit that the customer has moved, and takes it off the schedule', async () => {
  const platform = createPlatform({ now: new Date().setHours(9, 0, 0, 0) })
  const [found] = listTickets(platform.db, 1, ({ status, jobs }) => status === 6 && jobs.length === 1)
  const { ticket } = found!
  const [{ userId, employeeId }] = ticket.jobs as [Job]
  const screen = await openPage(`${HOME}/schedulingDetail?name=林&id=${userId}&employeeId=${employeeId}&date=${ticket.booking!.date}`, {
    as: 'seller',
    platform,
  })
  await screen.see('已约1时段')
  Object.assign(ticket, { status: 1, jobs: [], booking: { ...ticket.booking!, start: '06:00:00', end: '07:00:00' } })
  await screen.tap('调整')
  await screen.tap(screen.query('.people button')!)
  await screen.tap('分配')
  expect(screen.toasts()).toEqual([expect.stringMatching('顾客已将上门时间改为 .+ 06:00-07:00')])
  await screen.tap('关闭')
  await screen.see('已约0时段')
})

test('keeps the schedule when the connection is lost while an appointment is reassigned', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(`${HOME}/schedulingDetail?name=林&id=106&employeeId=6&weekNum=3`, {
    as: 'seller',
    before: ({ reply }) => void reply(SCHEDULE, { code: 200, data: { employeeAppointmentList: [appointment] } }),
  })
  screen.reply('/city-store/employee/availableEmployeeList', free)
  await screen.tap('调整')
  await screen.tap('名55')
  screen.cut()
  await screen.tap('分配')
  await screen.tap('关闭')
  await screen.see('已约1时段')
})

test('keeps the schedule when a reload fails, and reassigns nothing while it is out of date', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const plan = { employeeAppointmentList: [appointment, { ...appointment, id: 22 }] }
  const screen = await openPage(`${HOME}/schedulingDetail?name=林&id=106&employeeId=6&weekNum=3`, {
    as: 'seller',
    before: ({ reply }) => void reply(SCHEDULE, { code: 200, data: plan }),
  })
  const reconnect = screen.cut()
  await sleepAndWake()
  await screen.see('最新预约加载失败')
  await screen.see('已约2时段')
  reconnect()

  screen.reply('/city-store/employee/availableEmployeeList', free)
  screen.reply(ASSIGN, { code: 200 })
  await screen.tap('调整')
  await screen.tap('名55')
  const arrive = screen.hold(SCHEDULE, { code: 500, msg: '系统繁忙' })
  await screen.tap('分配')
  screen.button('调整')!.click()
  await screen.settle()
  expect(screen.sent.to('/city-store/employee/availableEmployeeList')).toHaveLength(1)
  await arrive()
  await screen.see(/系统繁忙\s*点击重试/)
  expect(screen.button('调整')).toBeUndefined()
})
