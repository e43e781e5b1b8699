import { expect, test, vi } from 'vitest'
import { findError } from '@/components/form/formCheck'
import { sleepAndWake } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { demoUser, smsCodes, users } from '~platform/domains/people/records'
import { findPointError, toUserKey } from './parts/pointGift'
import { shareRules } from './parts/shareApplication'
import { findCurrentDay } from './parts/useDailyCheckIn'

test.each([
  ['', '输入积分不能少于0'],
  ['0', '输入积分不能少于0'],
  ['861', '输入积分数量超过可用数量'],
  ['860', ''],
])('checks a gift of "%s" out of 860 points: %s', (typed, message) => {
  expect(findPointError(typed, 860)).toBe(message)
})

test('finds the receiver by an ID of any length, or by a phone number', () => {
  expect(['1', '12345678', '1234567890', '13800000001', '138000000012', ''].map(toUserKey)).toEqual([
    { id: '1' }, { id: '12345678' }, { id: '1234567890' }, { phone: '13800000001' }, undefined, undefined,
  ]) // prettier-ignore
})

/** The points are sent, but the reply is lost, and so is the reply to the check that follows. */
function loseGift(screen: Screen) {
  screen.reply(
    '/user/point/send',
    async (_, askPlatform) => {
      await askPlatform()
      screen.fail('/user/point', { once: true })
      throw new TypeError('Failed to fetch')
    },
    { once: true },
  )
}

test('sends points to another user, and lists them in the history', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/mine/integral')
  await screen.see(/积分赠送\s*赠送给林夏[^]*-30/)
  await screen.tap('已消耗')
  expect(screen.sent.last('/user/point/info')!.body).toEqual({ pageSize: 16, pageNum: 1, numberType: 0 })
  expect(screen.text()).not.toContain('+390')
  await screen.tap('积分赠送', { near: '860' })

  // The late reply for an earlier entry is ignored.
  const arrive = screen.hold('/user/search', { code: 200, data: { nickName: '别人' } })
  await screen.type('手机号/ID', '1')
  await screen.wait(300)
  await screen.type('手机号/ID', '100001')
  await screen.wait(300)
  await screen.see('林夏')
  await arrive()
  expect(screen.text()).not.toContain('别人')

  await screen.type('赠送积分', '60')
  await screen.wait(300)
  // Typed just before the tap, so it has not been checked yet.
  await screen.type('赠送积分', '6000')
  screen.query('footer button')!.click()
  await screen.see('输入积分数量超过可用数量')
  expect(screen.route().path).toBe('/pagesA/mine/integralSend')

  await screen.type('赠送积分', '60')
  await screen.wait(300)
  await screen.tap('赠送')
  expect(screen.route().query).toEqual({ type: 'sendPoint', phoneNumber: '13800000002', params: '{"id":"100001","num":"60"}' })
  const { code } = screen.platform.db(smsCodes).get('13800000002')!
  // The points are sent but the reply is lost. The next attempt does not send them again.
  loseGift(screen)
  await screen.type('验证码', code)
  expect(screen.route().path).toBe('/pages/login/fillCode')
  await screen.type('验证码', '000000')
  await screen.see(/800[^]*-60/)
  expect(screen.route().path).toBe('/pagesA/mine/integral')
  expect(screen.sent.last('/user/point/info')!.body.numberType).toBe(0)
  expect(screen.sent.last('/user/point/send')!.body).toEqual({ id: '100001', num: '60', code })
})

test('the search for the receiver can be retried after a failure', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/mine/integralSend')
  await screen.type('赠送积分', '60')
  screen.fail('/user/search', { once: true })
  await screen.type('手机号/ID', '100001')
  await screen.wait(300)
  expect(screen.text()).not.toContain('输入的手机号/ID不正确')
  await screen.tap('被赠送人加载失败，点击重试')
  await screen.see('林夏')
  expect(screen.button('赠送')!.getAttribute('aria-disabled')).toBe('false')
  await screen.type('手机号/ID', '999999')
  await screen.wait(300)
  await screen.see('输入的手机号/ID不正确')
})

test('going back after a lost reply shows whether the points were sent', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/mine/integral')
  await screen.tap('积分赠送', { near: '860' })
  // Points received in the meantime must not hide that the gift was sent.
  screen.platform.db(users).need(demoUser.buyer, '').point = 920
  await screen.type('手机号/ID', '13800000001')
  await screen.type('赠送积分', '60')
  await screen.wait(300)
  await screen.tap('赠送')
  loseGift(screen)
  await screen.type('验证码', screen.platform.db(smsCodes).get('13800000002')!.code)
  screen.fail('/user/point', { once: true })
  await screen.back()
  expect(screen.button('赠送')!.getAttribute('aria-disabled')).toBe('true')
  await screen.tap('加载失败，点击重试')
  await screen.see(/860[^]*-60/)
  expect(screen.toasts()).toContain('积分赠送成功')
  expect(screen.sent.to('/user/point/send')).toHaveLength(1)
})

/** Opens the page for the SMS code, which is all that is missing to send 60 of 860 points. */
async function openGift() {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/mine/integral')
  await screen.tap('积分赠送', { near: '860' })
  await screen.type('手机号/ID', '100001')
  await screen.type('赠送积分', '60')
  await screen.wait(300)
  await screen.tap('赠送')
  return { screen, code: screen.platform.db(smsCodes).get('13800000002')!.code }
}

test.each(['before', 'after'])('sends points once if the user goes back %s they are deducted', async (order) => {
  const { screen, code } = await openGift()
  const arrive = screen.hold('/user/point/send', { code: 200 })
  await screen.type('验证码', code)
  if (order === 'before') await screen.back()
  screen.platform.db(users).need(demoUser.buyer, '').point -= 60
  if (order === 'after') await screen.back()
  else await arrive()
  expect([screen.route().path, screen.toasts().at(-1)]).toEqual(['/pagesA/mine/integral', '积分赠送成功'])
  await arrive()
  expect(screen.route().path).toBe('/pagesA/mine/integral')
})

test('does not send points again when an earlier request goes through late', async () => {
  const { screen, code } = await openGift()
  screen.fail('/user/point/send', { once: true })
  await screen.type('验证码', code)
  await screen.type('验证码', '000000')
  screen.platform.db(users).need(demoUser.buyer, '').point -= 60
  await screen.type('验证码', code)
  expect(screen.route().path).toBe('/pagesA/mine/integral')
  expect(screen.sent.to('/user/point/send')).toHaveLength(2)
})

test('signs in once on a double tap, and shows the coupon of the day', async () => {
  const screen = await openPage('/pagesA/mine/daliyAttendance')
  await screen.see(/已签到0天[^]*签到第1天红包/)
  await screen.tap('第3天')
  await screen.see('签到第3天红包')
  expect(screen.text()).not.toContain('去使用')
  await Promise.all([screen.tap('立即签到'), screen.tap('立即签到')])
  expect(screen.sent.to('POST /activity/register')).toHaveLength(1)
  expect(screen.toasts()).toContain('签到成功')
  await screen.see(/已签到1天[^]*签到第1天红包[^]*去使用[^]*今日已签到/)
})

test('a phone that slept past midnight can sign in for the new day', async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 1, 21), toFake: ['Date'] })
  const screen = await openPage('/pagesA/mine/daliyAttendance')
  await screen.tap('立即签到')
  await screen.see('今日已签到')
  await sleepAndWake(11 * 3600_000)
  await screen.tap('立即签到')
  await screen.see('已签到2天')
})

test('a refused sign-in does not count as a success, and a completed round selects no day', async () => {
  const days = [1, 2].map((id) => ({ id, remake: `${id}`, isRegister: id === 1 ? 1 : 0 }))
  const screen = await openPage('/pagesA/mine/daliyAttendance', {
    before: ({ reply }) => {
      reply('/activity/register/config', { code: 200, rows: days })
      reply('POST /activity/register', { code: 900, msg: '活动已结束' }, { once: true })
    },
  })
  await screen.see('签到第2天红包')
  await screen.tap('立即签到')
  expect(screen.toasts()).toEqual(['活动已结束'])
  screen.reply('/activity/register/config', { code: 200, rows: days.map((day) => ({ ...day, isRegister: 1 })) })
  await screen.tap('立即签到')
  expect(screen.text()).not.toContain('红包')
  expect(screen.query('[aria-pressed=true]')).toBeNull()

  expect(findCurrentDay([{ id: 1, remake: '', isRegister: 0 }], false)).toBeUndefined()
})

const person = { points: '10000', realName: '林夏', idCard: '33010619900307002x', phone: '13800000001' }
test.each([
  [{}, undefined],
  [{ realName: '' }, '请将信息填写完整'],
  [{ points: '9000', idCard: '1' }, '行权配股额度不能小于1万'],
  [{ idCard: '3301061990030700' }, '请输入正确的身份证号'],
  [{ phone: '12800000001' }, '请输入正确的手机号'],
])('checks an application for shares with %j: %s', (change, message) => {
  expect(findError({ ...person, ...change }, shareRules)?.message).toBe(message)
})

test('converts points into shares', async () => {
  const screen = await openPage('/pagesA/mine/rightsIssue/applicationList', { as: 'seller' })
  await screen.see(/15200[^]*行权配股记录100股/)
  await screen.tap('申请中')
  await screen.tap('申请行权配股')
  await screen.type('行权配股额度', '20000')
  expect(screen.toasts()).toContain('已超出可用额度')
  expect(screen.query<HTMLInputElement>('[aria-label=行权配股额度]')!.value).toBe('15200')
  await screen.type('姓名', person.realName)
  await screen.type('身份证号', person.idCard)
  await screen.type('账号手机号', person.phone)
  screen.fail('/user/shareholding/apply', { once: true })
  await screen.tap('确认')
  expect(screen.route().path).toBe('/pagesA/mine/rightsIssue/applicationPage')
  await Promise.all([screen.tap('确认'), screen.tap('确认')])
  await screen.see(/0\s*申请行权配股[^]*行权配股记录152股[^]*申请中[^]*行权配股记录100股/)
  expect(screen.toasts()).toContain('行权配股申请提交成功')
  expect(screen.sent.to('/user/shareholding/apply')).toHaveLength(2)
  await screen.tap('申请行权配股')
  expect(screen.toasts()).toContain('积分不满1万，不允许申请行权配股')
})

test('does not complain about too few points before they are known', async () => {
  const LIST = '/pagesA/mine/rightsIssue/applicationList'
  const screen = await openPage(LIST, { as: 'seller', before: ({ fail }) => fail('/user/getInfo') })
  await screen.tap('申请行权配股')
  expect([screen.route().path, screen.toasts().filter((text) => text.includes('不满1万'))]).toEqual([LIST, []])
  const arrive = screen.hold('/user/getInfo')
  await screen.tap('申请行权配股')
  expect(screen.route().path).toBe(LIST)
  await arrive()
  expect(screen.route().path).toBe('/pagesA/mine/rightsIssue/applicationPage')
})

test.each([
  ['the right package', {}, undefined],
  ['a changed package', { body: 'changed' }, '安装包校验未通过，已停止安装'],
  ['a missing package', { body: 'gone', status: 404 }, '下载失败，请稍后再试'],
])('installs only the right package on Android: %s', async (_, { body, status }: { body?: string; status?: number }, message) => {
  const openDocument = vi.fn(async () => {})
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android')
  window.orvaneShell = { openDocument }
  const screen = await openPage('/pagesA/mine/rightsIssue/rightsIssue')
  if (body) screen.reply('/partner-app/app.apk', () => new Response(body, { status }))
  await screen.tap('安卓下载')
  if (message) await vi.waitFor(() => expect(screen.toasts()).toContain(message))
  else await vi.waitFor(() => expect(openDocument).toHaveBeenCalledOnce())
  await screen.gone('应用下载中')
  expect(openDocument).toHaveBeenCalledTimes(message ? 0 : 1)
  delete window.orvaneShell
  vi.restoreAllMocks()
})
