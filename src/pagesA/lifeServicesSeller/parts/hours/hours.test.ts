import { expect, test, vi } from 'vitest'
import type { BusinessTimeRule } from '@/api/lifeStoreTimes'
import { bookingTemplates, openingHours } from '~platform/domains/life/records/hours'
import { openPage, type Screen } from '~test/page'
import { validateBookableHours } from './week'

const HOURS = '/city-store/business/addOrUpdateBusinessTimeRules'
const TEMPLATE = '/city-store/storeAppointment/addOrUpdate'
const sent = (screen: Screen, path: string) => screen.sent.to(path).map(({ body }) => body as never)

/** Turns a wheel. 0 is the hour of the start, 2 the hour of the end. */
const turn = (screen: Screen, wheel: number, text: string) =>
  screen.tap([...screen.queryAll('.van-picker-column')[wheel]!.querySelectorAll('li')].find(({ textContent }) => textContent === text)!)
/** Taps the last chip or button whose text starts with `text`. */
const tapLast = (screen: Screen, text: string) =>
  screen.tap(screen.queryAll('button').findLast(({ textContent }) => textContent!.trim().startsWith(text))!)

test('saves changed opening hours once, with the times shown on the wheels', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/businessHours', {
    as: 'seller',
    before: ({ reply }) => reply('/city-store//business/businessTime', { code: 500, msg: '加载失败' }, { once: true }),
  })
  expect(screen.text()).not.toContain('确定')
  await screen.tap('点击重试')
  await screen.tap('重置')
  for (const day of ['周三', '周二', '周一']) await screen.tap(day)
  await tapLast(screen, '周三')
  await screen.tap('自定义')
  await tapLast(screen, '周二')
  await screen.tap('自定义')
  await screen.tap('增加营业时段')
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('周二：结束时间必须大于起始时间')
  await screen.tap('00:00:00-00:00:00')
  await turn(screen, 0, '09时')
  await turn(screen, 2, '12时')
  screen.reply(HOURS, { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('服务器繁忙')
  for (let tap = 0; tap < 3; tap += 1) await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('保存成功')
  expect(screen.queryAll('.days')[1]!.textContent).toBe('周一24小时周二09:00-12:00周三')
  const [, saved, ...others] = sent(screen, HOURS)
  expect(others).toEqual([])
  const rule = (week: number, allDay: number, slots: object[]) => ({
    id: null,
    storeId: 1,
    week,
    allDay,
    appointmentTime: JSON.stringify(slots),
    appointmentTimeDTOList: slots,
  })
  expect(saved).toEqual([
    rule(1, 1, [{ startTime: '00:00:00', endTime: '23:59:59' }]),
    rule(2, 0, [{ startTime: '09:00:00', endTime: '12:00:00' }]),
  ])
  expect(
    screen.platform
      .db(openingHours)
      .get(1)!
      .rules.map(({ week }) => week),
  ).toEqual([1, 2])
})

test.each([null, 'texts'])('a shop can set its opening hours when the server sends %s', async (odd) => {
  const day = { id: 1, week: '1', allDay: '1', appointmentTimeDTOList: null }
  const screen = await openPage('/pagesA/lifeServicesSeller/businessHours', {
    as: 'seller',
    before: ({ reply }) => reply('/city-store//business/businessTime', { code: 200, data: odd && [day] }),
  })
  await screen.tap('周二')
  await screen.tap('确定')
  expect(screen.sent.last(HOURS)!.body.map(({ week }: BusinessTimeRule) => week)).toEqual(odd ? [1, 2] : [2])
})

test('adds a template, fills it, and assigns it to the service', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/editProd?prodId=1000', { as: 'seller' })
  await screen.tap('商品预约')
  await screen.tap('仅工作日')
  await screen.back()
  await screen.see('标准预约')

  await screen.tap('商品预约')
  await screen.tap('添加模板')
  await screen.type('请输入模版名称', '早班')
  await tapLast(screen, '确定')
  expect(sent(screen, TEMPLATE)).toEqual([{ id: null, storeId: 1, name: '早班', storeAppointmentRulesList: [] }])
  await screen.tap('早班')
  await screen.tap('周二')
  await screen.tap('增加可预约时间段')
  await screen.tap('请选择')
  await turn(screen, 0, '08时')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('周二：结束时间必须大于起始时间')
  await turn(screen, 2, '09时')
  await screen.type('可预约数', '3')
  for (let tap = 0; tap < 2; tap += 1) screen.query('footer button')!.click()
  await screen.see('编辑商品')
  await screen.see('早班')
  const [, saved, ...others] = sent(screen, TEMPLATE)
  expect(others).toEqual([])
  const { id } = screen.platform.db(bookingTemplates).find({ name: '早班' })!
  const slots = [{ startTime: '08:00:00', endTime: '09:00:00', num: 3 }]
  expect(saved).toMatchObject({
    id,
    storeAppointmentRulesList: [
      { id: null, appointmentId: id, week: 2, allDay: 0, appointmentTime: JSON.stringify(slots), appointmentTimeDTOList: slots },
    ],
  })
})

test('asks before the back key discards the first hours of a day', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/appointmentManage', { as: 'seller' })
  await screen.tap('仅工作日')
  await screen.tap('周六')
  await screen.tap('增加可预约时间段')
  await screen.back()
  await screen.see('确定离开吗？')
})

test('links from the bookable hours to the opening hours when the shop has none', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/appointmentManage', {
    as: 'seller',
    before: ({ platform }) => platform.db(openingHours).remove(1),
  })
  await screen.tap('标准预约')
  await screen.tap('去设置')
  await screen.tap('周日')
  await screen.tap('确定')
  await screen.back()
  await screen.see('请选择营业时间段')
})

test('keeps a template when the server refuses to delete or copy it', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/appointmentManage', { as: 'seller' })
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请选择预约模板')
  await screen.tap('仅工作日')
  for (const action of ['删除', '复制']) {
    screen.reply(TEMPLATE, { code: 500, msg: '服务器繁忙' }, { once: true })
    await screen.tap(action)
    await tapLast(screen, '确定')
    await screen.see(`确定要${action}仅工作日吗`)
    await tapLast(screen, '取消')
  }
  await screen.tap('修改模板')
  await screen.type('请输入模版名称', '工作日')
  await tapLast(screen, '确定')
  expect(sent(screen, TEMPLATE).at(-1)).toMatchObject({ id: expect.any(Number), isDel: 0, name: '工作日' })
  expect(
    screen.platform
      .db(bookingTemplates)
      .list({ shopId: 1 })
      .map(({ name }) => name),
  ).toEqual(['标准预约', '工作日'])
})

test('blocks taps until the list of templates has reloaded', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/lifeServicesSeller/appointmentManage', { as: 'seller' })
  await screen.tap('仅工作日')
  const arrive = screen.hold('/city-store/storeAppointment/list')
  await screen.tap('复制')
  await tapLast(screen, '确定')
  await screen.wait(400)
  await screen.see('加载中')
  await arrive()
  await screen.gone('加载中')
})

test('a template opened while another one is being copied stays open, with its dialog', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/appointmentManage', { as: 'seller' })
  await screen.tap('仅工作日')
  await screen.tap('复制')
  const release = screen.hold(TEMPLATE)
  await tapLast(screen, '确定')
  await screen.back()
  await screen.tap('标准预约')
  await screen.tap('修改模板')
  await screen.type('请输入模版名称', '每天')
  await release()
  await tapLast(screen, '确定')
  expect(sent(screen, TEMPLATE).at(-1)).toMatchObject({ id: expect.any(Number), name: '每天' })
})

const day = (week: number, ...slots: [string, string, unknown?][]): BusinessTimeRule => ({
  id: null,
  week,
  allDay: slots.length ? 0 : 1,
  appointmentTime: '',
  appointmentTimeDTOList: (slots.length ? slots : [['00:00', '23:59', 1] as const]).map(([start, end, num = 1]) => ({
    startTime: `${start}:00`,
    endTime: `${end}:00`,
    num: num as string,
  })),
})
const outside = '周一：预约时间不在营业时间范围内，请重新设置'
const miscounted = '周一：可预约数必须为正整数'

test.each<[BusinessTimeRule, string | number]>([
  [day(1, ['09:00', '12:00', '3']), 1],
  [day(1, ['11:00', '15:00']), outside],
  [day(1), outside],
  [day(1, ['09:00', '10:00'], ['10:00', '11:00']), '周一：每个营业时段的起始时间必须大于上一个营业时段的结束时间'],
  ...['', '0', '1.5', '-2'].map((count): [BusinessTimeRule, string] => [day(1, ['09:00', '10:00', count]), miscounted]),
  [day(2), 1],
  [day(2, ['00:00', '23:00']), 1],
  // The shop no longer opens on that day.
  [day(3, ['09:00', '10:00']), 0],
])('checks bookable hours against the opening hours (case %#)', (rule, expected) => {
  const read = validateBookableHours([rule], [day(1, ['09:00', '12:00'], ['14:00', '18:00']), day(2)])
  expect(typeof read === 'string' ? read : read.length).toBe(expected)
})
