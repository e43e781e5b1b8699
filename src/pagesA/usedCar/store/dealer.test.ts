import { expect, test } from 'vitest'
import type { CarStoreReservation } from '@/api/carReservations'
import { cars } from '~platform/domains/cars/records/cars'
import { reservations, type Reservation } from '~platform/domains/cars/records/reservations'
import { DEMO_STORE, employees, stores } from '~platform/domains/cars/records/stores'
import { demoUser } from '~platform/domains/people/records'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'
import { actionsOf } from '../parts/dealer/reservations'

const ORDERS = '/pagesA/usedCar/store/order/orderList'
const listOf = (screen: Screen, wanted: Partial<Reservation>) => screen.platform.db(reservations).list({ storeId: DEMO_STORE, ...wanted })
const seriesOf = (screen: Screen, { carId }: Reservation) => screen.platform.db(cars).get(carId)!.series
const cards = (screen: Screen) => screen.queryAll('article')

test.each([
  [{ status: 0 }, { isNew: true, canAssign: true }],
  [
    { status: '0', date: '2026-04-30' },
    { isNew: true, canAssign: false },
  ],
  [
    { status: 0, businessUserId: 6 },
    { isNew: false, canAssign: false },
  ],
  [{ status: 1 }, { isNew: false, canAssign: true }],
  [
    { status: 1, businessUserId: 6 },
    { isNew: false, canAssign: false },
  ],
  [{ status: 3 }, { isNew: false, canAssign: false }],
])('offers the right actions for a booking with %o', (change, actions) => {
  const booking = { date: '2026-05-01', timeRange: '10:00-11:00', businessUserId: null, ...change } as CarStoreReservation
  expect(actionsOf(booking, new Date(2026, 4, 1, 10, 30))).toEqual(actions)
})

test('accepts a booking for an employee from the second page, and refuses another one with pictures', async () => {
  const screen = await openPage(ORDERS, { as: 'seller' })
  await screen.tap('新订单')
  const fresh = listOf(screen, { status: 0 })
  expect(cards(screen)).toHaveLength(fresh.length)
  const [year, month, day] = fresh[0]!.date.split('-').map(Number)
  const card = (booking: Reservation) => ({ near: seriesOf(screen, booking) })
  const last = screen.platform.db(employees).list({ storeId: DEMO_STORE }).at(-1)!

  await screen.tap('接单', card(fresh[0]!))
  expect(screen.text()).toContain(`是否确定要接单 ${year}年${month}月${day}日 ${fresh[0]!.timeRange}的看车预约？`)
  await screen.tap('确定')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['请选择接待员工!'])
  await screen.tap('陈默')
  await screen.tap(last.userName)
  screen.reply('/car/osa/accept', { code: 500, msg: '该员工已离职' }, { once: true })
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('该员工已离职')
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('接单成功!')
  expect(fresh[0]).toMatchObject({ status: 1, employeeId: last.id })
  expect(cards(screen)).toHaveLength(fresh.length - 1)

  await screen.tap('拒绝接单', card(fresh[1]!))
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('请输入拒绝接单原因')
  await screen.type('拒绝接单原因描述，有助于用户更好的了解被拒绝的原因', '车辆送检')
  await screen.tap('上传凭证')
  await screen.tap('相册')
  await screen.pick(makePicture('a'), makePicture('b'))
  await screen.tap('确定')
  expect(fresh[1]).toMatchObject({ status: 4, refuse: '车辆送检' })
  expect(fresh[1]!.refusePic.split(',')).toHaveLength(2)
  expect(cards(screen)).toHaveLength(fresh.length - 2)
})

test('a visit whose time the buyer has changed is accepted only with its new time', async () => {
  const screen = await openPage(ORDERS, { as: 'seller' })
  await screen.tap('新订单')
  const [visit] = listOf(screen, { status: 0 })
  const near = { near: seriesOf(screen, visit!) }
  visit!.timeRange = '17:00-18:00'
  for (const step of ['接单', '确定', '陈默', '确定']) await screen.tap(step, step === '接单' ? near : undefined)
  await screen.see(/买家已将看车时间改为 .+ 17:00-18:00/)
  await screen.tap('取消')
  expect(visit!.status).toBe(0)
  await screen.see('17:00-18:00')

  visit!.timeRange = '16:00-17:00'
  for (const step of ['分配员工', '陈默', '确定']) await screen.tap(step, step === '分配员工' ? near : undefined)
  await screen.see(/买家已将看车时间改为 .+ 16:00-17:00/)
  await screen.tap('确定')
  expect(visit!.status).toBe(1)

  const [cancelled] = listOf(screen, { status: 0 })
  const series = seriesOf(screen, cancelled!)
  cancelled!.status = 3
  for (const step of ['分配员工', '陈默', '确定']) await screen.tap(step, step === '分配员工' ? { near: series } : undefined)
  expect(screen.toasts().at(-1)).toBe('该预约已取消或处理，无法接单')
  await screen.gone(series)
})

test('a booking that the buyer has cancelled offers no actions any more once the server refuses one', async () => {
  const screen = await openPage(ORDERS, { as: 'seller' })
  await screen.tap('新订单')
  const [cancelled] = listOf(screen, { status: 0 })
  const series = seriesOf(screen, cancelled!)
  cancelled!.status = 3
  await screen.tap('拒绝接单', { near: series })
  await screen.type('拒绝接单原因描述，有助于用户更好的了解被拒绝的原因', '车辆送检')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['该预约单已处理'])
  await screen.tap('取消')
  expect(screen.text()).not.toContain(series)
})

test('filters bookings by tab, keyword and calendar day', async () => {
  const screen = await openPage(ORDERS, { as: 'seller' })
  for (const [tab, status, state = tab] of [
    ['已完成', 2],
    ['已取消', 3],
    ['已拒绝', 4],
    ['已接单', 1, '待看车'],
  ] as const) {
    await screen.tap(screen.queryAll('[role=tab]').find(({ textContent }) => textContent === tab)!)
    const count = listOf(screen, { status }).length
    expect(cards(screen).map((card) => card.querySelector('header > b')!.textContent)).toEqual(Array(count).fill(state))
  }
  const accepted = listOf(screen, { status: 1 }).sort((a, b) => a.date.localeCompare(b.date))
  const wanted = accepted.at(-1)!
  await screen.type('搜索预约单', seriesOf(screen, wanted), { enter: true })
  expect(cards(screen).map(({ textContent }) => textContent)).toEqual([expect.stringContaining(seriesOf(screen, wanted))])
  await screen.type('搜索预约单', '')
  await screen.tap('日历展示')
  while (!screen.query(`.booked[aria-label="${wanted.date}"]`)) await screen.tap('下个月')
  const ofMonth = accepted.map(({ date }) => date).filter((date) => date.startsWith(wanted.date.slice(0, 7)))
  expect(screen.queryAll('.booked').map((day) => day.getAttribute('aria-label'))).toEqual([...new Set(ofMonth)])
  await screen.tap(wanted.date)
  expect(cards(screen)).toHaveLength(accepted.filter(({ date }) => date === wanted.date).length)
  await screen.tap('列表展示')
  expect(cards(screen)).toHaveLength(accepted.length)
})

test('a dealer renames the store, and calls and answers a buyer; an employee sees the bookings, but cannot edit the store', async () => {
  const screen = await openPage('/pagesA/usedCar/store/index', { as: 'seller' })
  const store = () => screen.platform.db(stores).get(DEMO_STORE)!
  const { logoPic } = store()
  await screen.tap('编辑名字')
  await screen.type('名称', '林夏精选车行')
  await screen.tap('保存')
  expect(store()).toMatchObject({ businessName: '林夏精选车行', logoPic })
  expect(screen.button('林夏精选车行')).toBeTruthy()

  const reviewed = listOf(screen, { status: 5 }).find(({ review }) => !review!.reply)!
  const detail = await openPage(`/pagesA/usedCar/store/order/orderDetail?id=${reviewed.id}`, { as: 'seller', platform: screen.platform })
  await detail.tap('联系买家')
  await detail.see(`+86-${reviewed.phone}`)
  await detail.tap('取消')
  await detail.tap('回复')
  await detail.type('请输入需要评论的内容', '欢迎再来')
  detail.reply('/car/osa/business/reply', { code: 500, msg: '含有敏感词' }, { once: true })
  await detail.tap('确定')
  expect(detail.toasts()).toEqual(['含有敏感词'])
  await detail.tap('确定')
  await detail.see('林夏精选车行')
  expect(detail.button('回复')).toBeUndefined()
  expect(reviewed.review!.reply).toBe('欢迎再来')

  // An employee who has applied for a store of their own still works for this one.
  screen.platform.db(stores).add({ ...store(), id: 99, ownerId: demoUser.buyer, businessName: '自己的店', state: 2 })
  const staff = await openPage('/pagesA/usedCar/staff/index', { as: 'buyer', platform: screen.platform })
  expect(staff.text()).toContain('林夏精选车行')
  expect(staff.text()).not.toContain('商品管理')
  expect(cards(staff)).toHaveLength(10)
  expect(staff.query('[alt=编辑名字]')).toBeNull()
  await staff.tap('查看更多预约')
  expect(staff.route().path).toBe('/pagesA/usedCar/staff/order/orderList')
})

test('bookings can be handled even if the store fails to load', async () => {
  const screen = await openPage('/pagesA/usedCar/store/index', {
    as: 'seller',
    before: ({ reply }) => reply('/car/business/*', { code: 500, msg: '系统维护中' }),
  })
  expect(screen.text()).toContain('点击重试')
  expect(screen.button('商品管理')).toBeTruthy()
  expect(cards(screen)).toHaveLength(10)
})

test('cars can be withdrawn, put up again and deleted, and each state offers its own actions', async () => {
  const screen = await openPage('/pagesA/usedCar/store/prod/prodList', { as: 'seller' })
  /** State of a car, followed by the texts of its buttons. */
  const stateOf = (series: string) =>
    [
      ...cards(screen)
        .find(({ textContent }) => textContent!.includes(series))!
        .querySelectorAll('.picture > i, footer button'),
    ].map(({ textContent }) => textContent!.trim())
  while (!screen.text().includes('没有更多了')) await screen.scrollToEnd()
  const carById = (id: number) => screen.platform.db(cars).get(id)!
  expect([13, 1, 25, 37].map((id) => stateOf(carById(id).series))).toEqual([
    ['已下架', '删除', '编辑', '上架'],
    ['已上架', '查看', '下架'],
    ['审核中', '查看', '撤回'],
    ['审核失败', '查看', '删除', '重新编辑'],
  ])
  expect(screen.text()).toContain(`¥${Number(carById(1).price).toFixed(2)}万`)

  await screen.tap('撤回', { near: carById(25).series })
  await screen.see('是否确定要撤销上架此商品内容')
  await screen.tap('取消')
  await screen.tap('下架', { near: carById(1).series })
  await screen.tap('确定')
  expect([carById(1).status, stateOf(carById(1).series)]).toEqual([0, ['已下架', '删除', '编辑', '上架']])
  await screen.tap('编辑', { near: carById(1).series })
  expect(screen.route()).toEqual({ path: '/pagesA/usedCar/store/saleCar', query: { prodId: '1' } })
  await screen.back()
  await screen.tap('上架', { near: carById(1).series })
  await screen.tap('确定')
  expect(carById(1).status).toBe(1)
  await screen.tap('删除', { near: carById(13).series })
  await screen.tap('取消')
  expect(carById(13).isDeleted).toBeFalsy()

  await screen.tap('审核失败')
  await screen.tap('查看', { near: carById(37).series })
  expect(screen.text()).toContain(carById(37).vin)
  await screen.tap('删除')
  await screen.tap('确定')
  expect(carById(37).isDeleted).toBe(true)
  await screen.see('暂无车辆')
  await screen.tap('全部')
  await screen.type('搜索店铺内的汽车信息', carById(1).series, { enter: true })
  expect(cards(screen).map(({ textContent }) => textContent)).toEqual([expect.stringContaining(carById(1).series)])
})

test('on a slow connection, a deleted or withdrawn car does not offer the same action again', async () => {
  const screen = await openPage('/pagesA/usedCar/store/prod/prodList', { as: 'seller' })
  while (!screen.text().includes('没有更多了')) await screen.scrollToEnd()
  const [gone, withdrawn] = [13, 1].map((id) => screen.platform.db(cars).get(id)!.series)
  screen.hold('/car/business/prod/list')
  await screen.tap('删除', { near: gone })
  await screen.tap('确定')
  expect(screen.text()).not.toContain(gone)
  await screen.tap('下架', { near: withdrawn })
  await screen.tap('确定')
  expect(cards(screen).find(({ textContent }) => textContent!.includes(withdrawn!))!.textContent).toMatch(/已下架.*上架$/)
})

test('a private seller finds their car again, and sees that it was rejected', async () => {
  const screen = await openPage('/pagesA/usedCar/mine/index', { as: 'buyer' })
  const { id: _, ...refused } = screen.platform.db(cars).get(37)!
  screen.platform.db(cars).add({ ...refused, userId: demoUser.buyer, businessId: 0 })
  await screen.tap('我卖的车')
  await screen.tap(refused.series)
  await screen.see('审核不通过')
})
