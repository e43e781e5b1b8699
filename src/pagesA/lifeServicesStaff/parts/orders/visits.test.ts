import { expect, test } from 'vitest'
import { setSearchQuery } from '@/core/searchQuery'
import { nav } from '@/kit/nav'
import { agreeToServe, applyForAfterSale } from '~platform/domains/life/lifecycle/afterSales'
import { listTickets } from '~platform/domains/life/records/orders'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform } from '~platform/index'
import { makePicture, sleepAndWake } from '~test/device'
import { openPage, type Screen } from '~test/page'

const HOME = '/pagesA/lifeServicesStaff'
const API = '/city-store/cityEmployee'
const DAY = `${API}/employeeCalendarOsaDayList`

async function giveEvidence(screen: Screen, placeholder: string) {
  await screen.type(placeholder, '已到达')
  await screen.tap('上传凭证（最多6张）')
  await screen.pick(makePicture('a'), makePicture('b'))
}

test('reports a home visit from arrival to completion', async () => {
  const screen = await openPage(`${HOME}/index`)
  await screen.tap('进行中')
  await screen.tap('确定服务')
  await screen.tap('确定')
  await screen.type('上传已到达服务地址的照片或视频，有助于商家确定您已到达服务地点', '已到达')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['请输入开始服务内容', '请上传凭证'])
  await screen.tap('上传凭证（最多6张）')
  await screen.pick(makePicture('a'), makePicture('b'))

  screen.reply(`${API}/startService`, { code: 900, msg: '服务暂时不能开始' }, { once: true })
  const confirm = screen.button('确定')!
  confirm.click()
  confirm.click()
  await screen.settle()
  expect([screen.sent.to(`${API}/startService`).length, screen.toasts().at(-1)]).toEqual([1, '服务暂时不能开始'])
  await screen.tap('确定')
  await screen.gone('上传上门凭证：')
  const { id, serviceEvidence, servicePic } = screen.sent.last(`${API}/startService`)!.body as Record<string, string>
  expect([serviceEvidence, servicePic!.split(',').length]).toEqual(['已到达', 2])
  expect(screen.button('确定服务')).toBeUndefined()

  await screen.tap('结束服务', { near: '许知远方' })
  await giveEvidence(screen, '上传服务完成后的照片或视频，有助于商家确定您已完成服务')
  await screen.tap('确定')
  await screen.see('服务完成')
  expect(screen.sent.last(`${API}/endService`)!.body).toMatchObject({ id })
  await screen.back()
  expect(screen.route().path).toBe('/pages/mine/index')
})

test('moves an appointment that is reported as abnormal to its own tab', async () => {
  const screen = await openPage(`${HOME}/index`)
  const count = screen.queryAll('article').length
  await screen.tap('上报异常')
  await giveEvidence(screen, '上传异常原因，有助于平台更好的处理异常订单')
  await screen.tap('确定')
  await screen.gone('异常原因上报：')
  expect(screen.queryAll('article')).toHaveLength(count - 1)
  await screen.tap('异常单')
  await screen.see('异常原因: 已到达')
})

test('a visit leaves the open work once it is refunded', async () => {
  const platform = createPlatform()
  const { db, schedule } = platform
  const [visit] = listTickets(db, 1, ({ status, jobs }) => status === 5 && jobs.some(({ userId }) => userId === demoUser.buyer))
  const { order, ticket } = visit!
  applyForAfterSale(platform, order, [ticket], { reason: '服务未完成', supplement: '只做了一半', supplementPic: '' })
  schedule.advance(5000)
  agreeToServe(platform, visit!, ticket.serves[0]!)
  schedule.advance(5000)
  const screen = await openPage(`${HOME}/index`, { platform })
  await screen.tap('进行中')
  await screen.see('确定服务')
  expect(screen.text()).not.toContain(ticket.contact!.userName)
})

test("passes a customer's name with special characters to the chat", async () => {
  const order = { remark: '', userIndex: { id: 12, nickName: '唐&果 100%', avatar: '/a.png' } }
  const rows = [{ id: 1, date: '2026-05-01', startHour: '09:00:00', endHour: '10:00:00', order, orderOsa: { status: 6 }, childOrder: {} }]
  const screen = await openPage(`${HOME}/index`, { before: ({ reply }) => void reply(`${API}/employeeOsaList`, { code: 200, rows }) })
  expect(screen.sent.last(`${API}/employeeOsaList`)!.query).toEqual({ pageSize: '10', pageNum: '1' })
  await screen.tap('发消息')
  expect(screen.route()).toMatchObject({
    path: '/pagesA/message/chatPage',
    query: { receiver: '12', senderType: '1', receiverType: '1', name: '唐&果 100%' },
  })
})

test('loads a whole day at once, and sends the keywords of a search within it', async () => {
  const data = Array.from({ length: 12 }, (_, id) => ({ id, date: '2026-05-02', orderOsa: { status: 4 } }))
  const screen = await openPage(`${HOME}/todayReservationDetail?date=2026-05-02`, {
    before: ({ reply }) => void reply(DAY, { code: 200, data }),
  })
  await screen.scrollToEnd()
  await screen.see('我也是有底线的')
  expect([screen.queryAll('article').length, screen.sent.to(DAY).map(({ query }) => query)]).toEqual([12, [{ date: '2026-05-02' }]])
  setSearchQuery('todayList', '100%&玻璃', 'searchQueryLifeServicesStaff')
  nav.push(`${HOME}/searchPage/todayReservationDetailSearchPage`, { date: '2026-05-02' })
  await screen.settle()
  expect(screen.sent.last(DAY)!.query).toEqual({ date: '2026-05-02', keyword: '100%&玻璃' })
})

test('an employee can start after accepting an invitation that arrived while the phone was asleep', async () => {
  const screen = await openPage(`${HOME}/index`, {
    as: 'new',
    before: ({ reply }) => reply(`${API}/inviteList`, { code: 200, rows: [] }, { once: true }),
  })
  await screen.see('您还不是生活服务店铺的员工')
  await sleepAndWake()
  expect(screen.sent.to(`${API}/employeeOsaList`)).toHaveLength(0)
  await screen.tap('同意')
  await screen.see('暂无订单')
  expect(screen.sent.to(`${API}/employeeOsaList`)).toHaveLength(1)
})

test.each(['index', 'mine', 'scanByHand', 'todayReservationDetail'])(
  '%s tells users that they work for no shop, and asks for no login',
  async (page) => {
    const screen = await openPage(`${HOME}/${page}`, {
      as: 'new',
      before: ({ reply, fail }) => {
        reply(`${API}/inviteList`, { code: 200, rows: [] })
        fail(`${API}/inviteList`, { once: true })
      },
    })
    await screen.tap('加载失败，点击重试')
    await screen.see('您还不是生活服务店铺的员工')
    expect(screen.text()).not.toContain('登录状态已过期')
  },
)
