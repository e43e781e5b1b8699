import { expect, test } from 'vitest'
import { createPlatform, type Platform } from '~platform/index'
import { listViewingDays } from '~platform/domains/cars/days'
import { cars } from '~platform/domains/cars/records/cars'
import { complaints, reservations } from '~platform/domains/cars/records/reservations'
import { stores } from '~platform/domains/cars/records/stores'
import { demoUser } from '~platform/domains/people/records'
import { makePicture } from '~test/device'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/usedCar/mine/reservationList'
const visitIn = ({ db }: Platform, status: number) => db(reservations).find({ userId: demoUser.buyer, status: status as 0 })!
const pageOf = ({ id, carId }: { id: number; carId: number }) => `/pagesA/usedCar/mine/reservationDetail?prodId=${carId}&id=${id}`
const buttonsIn = (element: Element | null) =>
  [...(element?.querySelectorAll('button') ?? [])].map(({ textContent }) => textContent!.trim())

test('the list and the details page show the state of a visit with its possible actions', async () => {
  const platform = createPlatform()
  const screen = await openPage(LIST, { platform })
  const rows = screen.queryAll('.visit').map((row) => [row.querySelector('b')!.textContent, ...buttonsIn(row.querySelector('footer'))])
  expect(rows).toHaveLength(6)
  expect(rows).toEqual(
    expect.arrayContaining([
      ['待确认', '取消预约', '修改预约'],
      ['待看车', '取消预约'],
      ['已完成', '联系商家'],
      ['已取消', '重新预约'],
      ['已拒绝', '重新预约'],
      ['已评价', '联系商家'],
    ]),
  )
  const expected = [
    ['请耐心等待商家接单', '取消预约', '修改预约'],
    ['商家已接单，请按照约定时间上门看车', '取消预约'],
    ['订单已完成', '投诉', '评价'],
    ['预约已取消', '重新预约'],
    ['商家拒绝了您的预约申请', '重新预约'],
    ['订单已评价'],
  ]
  for (const [status, [title, ...buttons]] of expected.entries()) {
    const own = createPlatform()
    const one = await openPage(pageOf(visitIn(own, status)), { platform: own })
    expect([one.query('.card h2')?.textContent, ...buttonsIn(one.query('.page-layer.is-top footer'))]).toEqual([title, ...buttons])
  }
})

test('a cancelled visit is shown as cancelled at once, and disappears from tabs for other states', async () => {
  const platform = createPlatform()
  const screen = await openPage(LIST, { platform })
  const [fresh, accepted] = [visitIn(platform, 0), visitIn(platform, 1)]
  const others = platform.db(reservations).count({ status: 3 })
  await screen.tap('取消预约', { near: '待确认' })
  await screen.see(`是否确定要取消${fresh.date.slice(5)} ${fresh.timeRange}的看车预约？`)
  await screen.tap('取消')
  await screen.see('待确认')
  expect([fresh.status, screen.toasts()]).toEqual([0, []])
  await screen.tap('取消预约', { near: '待确认' })
  await screen.tap('确定')
  expect(screen.toasts()).toContain('取消成功')
  expect(screen.text()).not.toContain('待确认')
  expect(screen.queryAll('.visit')).toHaveLength(6)

  await screen.tap('待看车')
  expect(screen.queryAll('.visit')).toHaveLength(1)
  await screen.tap('取消预约')
  await screen.tap('确定')
  await screen.see('暂无预约')
  expect([fresh.status, accepted.status, platform.db(reservations).count({ status: 3 })]).toEqual([3, 3, others + 2])
})

test('a visit that the store has accepted in the meantime can only be cancelled, and then booked again', async () => {
  const platform = createPlatform()
  const screen = await openPage(LIST, { platform })
  visitIn(platform, 0).status = 1
  await screen.tap('修改预约')
  await screen.tap('取消预约')
  await screen.tap('确定')
  await screen.see('预约已取消')
  expect(screen.query('[role=dialog]')).toBeNull()
  expect(screen.button('重新预约')).toBeTruthy()
})

/** Chooses the first slot of the day after tomorrow, or of the next day on which the store is open. */
async function chooseTime(screen: Screen, storeId: number) {
  const { schedule } = screen.platform
  const day = listViewingDays(storeId, schedule.now()).findIndex(({ data }, index) => index > 1 && data)
  await screen.tap(screen.queryAll('[aria-label=日期] button')[day]!)
  await screen.tap('09:00-10:00')
  await screen.tap('保存')
  return listViewingDays(storeId, schedule.now())[day]!.date
}

test('changing the time of a visit starts at its current time', async () => {
  const platform = createPlatform()
  const visit = visitIn(platform, 0)
  const days = listViewingDays(visit.storeId, platform.schedule.now()).filter(({ data }, index) => index && data)
  for (const [day, timeRange] of [
    [0, '09:00-10:00'],
    [2, '12:00-13:00'],
    [-1, '17:00-18:00'],
  ] as const) {
    Object.assign(visit, { date: days.at(day)!.date, timeRange })
    const screen = await openPage(LIST, { platform })
    await screen.tap('修改预约')
    const chosen = screen.queryAll('[role=dialog] [aria-checked=true]').map(({ textContent }) => textContent!.trim())
    expect([chosen[0]!.slice(-5), chosen[1]]).toEqual([visit.date.slice(5), timeRange])
  }
})

test('the time of a visit can be changed directly from the list', async () => {
  const platform = createPlatform()
  const visit = visitIn(platform, 0)
  const screen = await openPage(LIST, { platform })
  await screen.tap('修改预约')
  screen.reply('/car/osa/update', { code: 500, msg: '系统繁忙' }, { once: true })
  await chooseTime(screen, visit.storeId)
  expect(screen.toasts()).toContain('系统繁忙')
  const date = await chooseTime(screen, visit.storeId)
  expect(visit).toMatchObject({ date, timeRange: '09:00-10:00', status: 0 })
  await screen.see(`${date.slice(5)} 09:00-10:00`)
  expect(screen.query('[role=dialog]')).toBeNull()
})

test.each([true, false])('a refused visit can be booked again, and links to the new one (details loaded: %s)', async (hasDetails) => {
  const platform = createPlatform()
  const refused = visitIn(platform, 4)
  const screen = await openPage(pageOf(refused), { platform })
  await screen.see(`商家拒绝原因：${refused.refuse}`)
  if (!hasDetails) screen.fail('/car/osa/get')
  await screen.tap('重新预约')
  const date = await chooseTime(screen, refused.storeId)
  expect(screen.toasts()).toContain('重新预约成功')
  const { carId, storeId, phone, userId } = refused
  const [fresh] = platform.db(reservations).list({ carId, userId, status: 0 })
  expect(fresh).toMatchObject({ storeId, phone, date, timeRange: '09:00-10:00' })
  expect(refused.status).toBe(4)
  await screen.tap('查看新预约')
  expect(screen.route()).toEqual(
    hasDetails
      ? { path: '/pagesA/usedCar/mine/reservationDetail', query: { prodId: `${carId}`, id: `${fresh!.id}` } }
      : { path: LIST, query: {} },
  )
})

test("calls the store, not the buyer's own number", async () => {
  const platform = createPlatform()
  const screen = await openPage(LIST, { platform })
  await screen.tap('联系商家', { near: '已完成' })
  await screen.see(`+86-${platform.db(stores).get(visitIn(platform, 2).storeId)!.phone}`)
})

test("a visit can be reviewed once, and the review appears in the user's list", async () => {
  const platform = createPlatform()
  const visit = visitIn(platform, 2)
  const screen = await openPage(pageOf(visit), { platform })
  await screen.tap('评价')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请填写评论内容'])
  await screen.tap('4星')
  await screen.type('写写你对看车的感受吧', '车况和照片一样')
  await screen.back()
  await screen.tap('继续填写')
  const isAnonymous = () => screen.query('[role=checkbox]')!.getAttribute('aria-checked')
  expect(isAnonymous()).toBe('false')
  await screen.tap('匿名评价')
  expect(isAnonymous()).toBe('true')
  await screen.tap('提交')
  await screen.see('订单已评价')
  expect(visit.review).toEqual({ score: 4, comment: '车况和照片一样', isAnonymous: true, reply: '', date: expect.any(String) })

  visit.review!.reply = '欢迎再来'
  const reviews = await openPage('/pagesA/usedCar/mine/myEvaluate', { platform })
  const [latest] = reviews.queryAll('.review')
  for (const text of ['匿名', '车况和照片一样', '商家回复：欢迎再来']) expect(latest!.textContent).toContain(text)
})

test('the review form shows the car even if the store has closed since', async () => {
  const platform = createPlatform()
  const { id, carId, storeId } = visitIn(platform, 2)
  platform.db(stores).get(storeId)!.state = 2
  const screen = await openPage(`/pagesA/usedCar/mine/evaluate?id=${id}&carId=${carId}`, { platform })
  await screen.see(platform.db(cars).get(carId)!.series)
})

test('a complaint is submitted with its pictures, and can be withdrawn until it is handled', async () => {
  const platform = createPlatform()
  const visit = visitIn(platform, 2)
  const screen = await openPage(pageOf(visit), { platform })
  const lastToast = () => screen.toasts().at(-1)
  await screen.tap('投诉')
  await screen.type('请输入手机号', '12000000000')
  await screen.tap('提交')
  expect(lastToast()).toBe('请填写正确的手机号')
  await screen.type('手机号', '13912345678')
  await screen.type('请描述您要投诉的内容…', '价格和说好的不一样')
  await screen.tap('提交')
  expect(lastToast()).toBe('请上传图片')
  await screen.tap('添加图片')
  await screen.tap('相册')
  await screen.pick(makePicture('a'), makePicture('b'))
  expect(screen.sent.last('/file/upload')?.headers.authorization).toBeUndefined()
  await screen.tap('提交')
  await screen.see('订单已完成')
  const made = platform.db(complaints).find({ info: '价格和说好的不一样' })!
  expect(made).toMatchObject({
    userId: demoUser.buyer,
    reservationId: visit.id,
    carId: visit.carId,
    phone: '13912345678',
    isHandled: false,
  })
  expect(made.pic.split(',')).toHaveLength(2)

  const list = await openPage('/pagesA/usedCar/mine/myComplaint', { platform })
  const count = platform.db(complaints).count()
  await list.tap('撤销投诉', { near: made.info })
  await list.tap('确定')
  expect(list.text()).not.toContain(made.info)
  expect([platform.db(complaints).get(made.id), platform.db(complaints).count()]).toEqual([undefined, count - 1])
  await list.tap('已处理')
  await list.see('处理记录')
  expect(list.button('撤销投诉')).toBeUndefined()
})
