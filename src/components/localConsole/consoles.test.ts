import { expect, test, vi } from 'vitest'
import { getLifeServicesStaffToken } from '@/core/tokens'
import { scanCode } from '@/kit/device'
import { nav } from '@/kit/nav'
import { listTickets } from '~platform/domains/life/records/orders'
import { employees } from '~platform/domains/life/records/staff'
import { openPage, type Screen } from '~test/page'

vi.mock('@/kit/device/scan', () => ({ scanCode: vi.fn() }))

const SELLER = '/pagesA/lifeServicesSeller'
const STAFF = '/pagesA/lifeServicesStaff'
const INVITATIONS = '/city-store/cityEmployee/inviteList'

/** A ticket that can be redeemed at the counter. */
const openTicket = ({ platform }: Screen) =>
  listTickets(platform.db, 1, ({ serviceType, status, serves }) => serviceType === 1 && status === 3 && !serves.length)[0]!.ticket

async function scan(screen: Screen, text: string) {
  vi.mocked(scanCode).mockResolvedValueOnce(text)
  await screen.tap('扫一扫')
}

test('the bottom bar redeems a scanned ticket, and the desk reloads its orders', async () => {
  const screen = await openPage(`${SELLER}/index`, { as: 'seller' })
  const sent = () => screen.sent.to('/city-store/order/osaCode')
  for (const text of ['', 'https://orvane.example', 'null', '{"orderId":3}', '券码 12']) await scan(screen, text)
  expect([sent(), screen.toasts()]).toEqual([[], []])

  await scan(screen, '{"code":"1"}')
  expect(screen.toasts()).toEqual(['验券码输入错误'])

  const ticket = openTicket(screen)
  const loads = screen.sent.to('/city-store/order/list').length
  vi.mocked(scanCode).mockResolvedValueOnce(JSON.stringify({ code: ticket.code }))
  const button = screen.queryAll('button').find((one) => one.querySelector('[alt=扫一扫]'))!
  button.click()
  button.click()
  await screen.see('验券成功')
  expect([sent().length, sent()[1]!.body, ticket.status]).toEqual([2, { code: ticket.code }, 5])
  await screen.tap('确定')
  await screen.gone('验券成功')
  expect(screen.sent.to('/city-store/order/list').length).toBe(loads + 1)

  // Without a camera, people type the digits instead.
  ticket.status = 3
  await scan(screen, ticket.code)
  await screen.see('验券成功')
  expect([sent()[2]!.body, ticket.status]).toEqual([{ code: ticket.code }, 5])
})

test.each([
  [SELLER, 'seller', '/city-store/order/osaCode'],
  [STAFF, 'buyer', '/city-store/cityEmployee/employeeOsaCode'],
] as const)('%s: redeems a typed code', async (area, as, address) => {
  const screen = await openPage(`${area}/scanByHand`, { as })
  await screen.tap('确定')
  expect(screen.sent.to(address)).toEqual([])
  await screen.type('请输入验券码', '1')
  await screen.tap('确定')
  const { code } = openTicket(screen)
  const release = screen.hold(address)
  await screen.type('请输入验券码', code, { enter: true })
  await screen.type('请输入验券码', '6688')
  await release()
  await screen.see('验券成功')
  expect(screen.query<HTMLInputElement>('input')!.value).toBe('6688')
  expect(screen.toasts()).toEqual(['请输入验券码', '验券码输入错误'])
  expect(screen.sent.last(address)!.body).toEqual({ code })
})

test('an invited user enters the staff console from the mine tab, and leaves it by logging out', async () => {
  const screen = await openPage('/pages/mine/index', {
    as: 'new',
    before: ({ platform }) => void platform.db(employees).add({ shopId: 17, userId: 3, status: 1 }),
  })
  await screen.tap('员工接单')
  await screen.see('林夏家政服务公司安排您为员工')
  screen.reply('/city-store/cityEmployee/invited', { code: 900, msg: '稍后再试' }, { once: true })
  await screen.tap('同意')
  await screen.see('林夏家政服务公司安排您为员工')
  await screen.tap('拒绝')
  expect(screen.sent.last('/city-store/cityEmployee/invited')!.query).toEqual({ storeId: '1', status: '5' })
  await screen.gone('林夏家政服务')
  // The invitation from the next shop follows.
  await screen.see('公司安排您为员工')
  await screen.tap('同意')
  expect(screen.route().path).toBe(`${STAFF}/index`)
  expect(screen.platform.tokens.find(getLifeServicesStaffToken())).toMatchObject({ role: 'lifeStaff', shopId: 17 })

  nav.redirect(`${STAFF}/mine`)
  await screen.see('新来的朋友')
  await screen.see('ID:3')
  nav.switchTab('/pages/mine/index')
  await screen.settle()
  await screen.tap('设置')
  await screen.tap('退出登录')
  expect(getLifeServicesStaffToken()).toBe('')
})

test('an employee gets into the console although the reply to their consent was lost', async () => {
  const screen = await openPage('/pages/mine/index', { as: 'new' })
  await screen.tap('员工接单')
  screen.loseReply('/city-store/cityEmployee/invited')
  await screen.tap('同意')
  await screen.tap('同意')
  await screen.see('暂无订单')
  expect(screen.route().path).toBe(`${STAFF}/index`)
})

test('users without an invitation see no entry to the staff console', async () => {
  const screen = await openPage('/pages/mine/index', { as: 'seller' })
  expect(screen.sent.to(INVITATIONS)).toHaveLength(1)
  expect(screen.text()).not.toContain('员工接单')
})

test('the merchant’s own page begins with the name of the shop', async () => {
  expect((await openPage(`${SELLER}/mine`, { as: 'seller' })).text()).toMatch(/^林夏家政服务\n/)
})

test('the staff’s own page shows each figure under its own label', async () => {
  const screen = await openPage(`${STAFF}/mine`, {
    before: ({ reply }) => reply('/city-store/cityEmployee/pageHome', { code: 200, data: { finishSum: 3, osaSum: 7 } }),
  })
  expect(screen.text()).toMatch(/已预约\s*3\s*已服务\s*7/)
})

test('each console has its own search pages and passes the words on to the results', async () => {
  const words = (area: string) => JSON.parse(localStorage.getItem(`searchQueryLifeServices${area}`)!) as unknown
  const screen = await openPage(`${SELLER}/searchPage/index?target=staffManage&searchValue=陈`, { as: 'seller' })
  expect(screen.sent.last('/city-store/business/storeEmployeeList')!.query).toEqual({ pageNum: '1', pageSize: '20', name: '陈' })
  await screen.tap('陈默')
  expect(screen.route().path).toBe(`${SELLER}/searchPage/staffManageSearchPage`)

  const staff = await openPage(`${STAFF}/searchPage/index?target=todayList&date=2026-05-01`)
  await staff.tap('搜索')
  expect(staff.route()).toEqual({ path: `${STAFF}/searchPage/todayReservationDetailSearchPage`, query: { date: '2026-05-01' } })
  expect(words('Staff')).toMatchObject([{ target: 'todayList', keywords: '' }])
})
