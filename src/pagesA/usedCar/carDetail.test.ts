import { expect, test } from 'vitest'
import { createPlatform } from '~platform/index'
import { listViewingDays } from '~platform/domains/cars/days'
import { cars, isOnSale } from '~platform/domains/cars/records/cars'
import { enquiries, favourites } from '~platform/domains/cars/records/buyerActivity'
import { reservations } from '~platform/domains/cars/records/reservations'
import { DEMO_STORE, stores } from '~platform/domains/cars/records/stores'
import { demoUser } from '~platform/domains/people/records'
import { openPage, type Screen } from '~test/page'

const CAR = 6
const PAGE = `/pagesA/usedCar/carDetail?carId=${CAR}`

const hasButton = (screen: Screen, name: string) => screen.queryAll('button').some(({ textContent }) => textContent!.trim() === name)

/** Chooses the third hour of tomorrow, which is always free. */
async function chooseTime(screen: Screen) {
  await screen.tap('请选择看车时间')
  await screen.tap(screen.queryAll('[aria-label=日期] button')[1]!)
  await screen.tap('11:00-12:00')
  await screen.tap('确定')
}

test('a visit can be booked with another phone number, even if the new booking fails to load', async () => {
  const screen = await openPage(PAGE)
  const { db, schedule } = screen.platform
  const before = db(reservations).count()
  const { businessId } = db(cars).get(CAR)!
  const tomorrow = listViewingDays(businessId, schedule.now())[1]!.date

  await screen.tap('预约看车')
  await screen.see('138****0002')
  await screen.tap(screen.queryAll('[role=dialog] footer button').at(-1)!)
  expect(screen.toasts()).toContain('请选择预约时间')
  await chooseTime(screen)
  await screen.tap('清空手机号')
  const book = () => screen.tap(screen.queryAll('[role=dialog] footer button').at(-1)!)
  await book()
  await screen.type('请输入手机号', '12900000000')
  await book()
  expect(screen.toasts().slice(-2)).toEqual(['请输入预约手机号', '请输入正确的预约手机号'])
  expect(db(reservations).count()).toBe(before)

  screen.fail('/car/osa/get')
  await screen.type('请输入手机号', '13912345678 ')
  await book()
  expect(screen.toasts()).toContain('预约成功')
  expect(db(reservations).find({ phone: '13912345678' })).toMatchObject({
    userId: demoUser.buyer,
    carId: CAR,
    storeId: businessId,
    date: tomorrow,
    timeRange: '11:00-12:00',
    status: 0,
  })
  await screen.see(`已预约 ${tomorrow.slice(5)} 11:00-12:00 看车`)
  await screen.tap('预约看车')
  expect(screen.button('已预约')).toHaveProperty('disabled', true)

  // A reopened page shows the booking, until the visit is cancelled.
  const later = await openPage(PAGE, { platform: screen.platform })
  await later.tap(`已预约 ${tomorrow.slice(5)} 11:00-12:00 看车，查看预约 ›`)
  await later.tap('取消预约', { near: '11:00-12:00' })
  await later.tap('确定')
  await later.back()
  expect(later.text()).not.toContain('已预约')
  await later.tap('预约看车')
  expect(later.button('已预约')).toBeUndefined()
})

test('keeps the chosen time when the server refuses a booking', async () => {
  const screen = await openPage(PAGE, { before: ({ reply }) => reply('/car/osa/add', { code: 500, msg: '该时间段已约满' }) })
  await screen.tap('预约看车')
  await screen.tap('请选择看车时间')
  await screen.tap('全部日期')
  expect(screen.query('[aria-expanded=true]')).toBeTruthy()
  await screen.back()
  await chooseTime(screen)
  await screen.tap(screen.queryAll('[role=dialog] footer button').at(-1)!)
  expect(screen.toasts()).toContain('该时间段已约满')
  await screen.see(/\d\d-\d\d 11:00-12:00/)
  expect(hasButton(screen, '已预约')).toBe(false)
})

test('shows a booking whose reply was lost', async () => {
  const screen = await openPage(PAGE)
  await screen.tap('预约看车')
  await chooseTime(screen)
  screen.loseReply('/car/osa/add')
  await screen.tap(screen.queryAll('[role=dialog] footer button').at(-1)!)
  expect(screen.button('已预约')).toHaveProperty('disabled', true)
  await screen.see(/已预约 \d\d-\d\d 11:00-12:00 看车/)
})

test('sends an enquiry to the store only once on a double tap', async () => {
  const screen = await openPage(PAGE)
  const { db } = screen.platform
  const before = db(enquiries).list().length
  await screen.tap('联系卖家')
  await screen.see(`+86-${db(stores).get(db(cars).get(CAR)!.businessId)!.phone}`)
  await screen.back()
  for (const way of screen.queryAll('button').filter(({ textContent }) => textContent!.trim() === '优惠咨询')) {
    await screen.tap(way)
    await screen.see('获取优惠')
    await screen.back()
  }
  await screen.tap('查报价单')
  await screen.tap('我有旧车出售')
  const button = screen.button('获取优惠')!
  button.click()
  await screen.tap(button)
  expect(screen.toasts()).toContain('提交成功')
  expect(screen.query('[role=dialog]')).toBeNull()
  expect(db(enquiries).list()).toHaveLength(before + 1)
  expect(db(enquiries).list().at(-1)).toMatchObject({
    userId: demoUser.buyer,
    carId: CAR,
    storeId: db(cars).get(CAR)!.businessId,
    phone: '13800000002',
    hasOldCar: true,
  })
})

test("an enquiry appears in the chat of the store's owner", async () => {
  const own = createPlatform()
  const car = own.db(cars).find((one) => one.businessId === DEMO_STORE && isOnSale(one))!
  const screen = await openPage(`/pagesA/usedCar/carDetail?carId=${car.id}`, { platform: own })
  for (const step of ['查报价单', '获取优惠']) await screen.tap(step)
  const dealer = await openPage('/pagesA/message/index', { as: 'seller', platform: own })
  await dealer.see(car.series)
  await dealer.tap('陈默')
  await dealer.see('我的手机号：13800000002')
})

test('the star adds a car to the favourites of this user only, and removes it again', async () => {
  const platform = createPlatform()
  const screen = await openPage(PAGE, { platform })
  const kept = () => platform.db(favourites).list({ carId: CAR })
  await screen.tap('收藏')
  expect(screen.toasts()).toContain('收藏成功')
  expect(kept()).toMatchObject([{ userId: demoUser.buyer }])
  expect(screen.sent.last('/car/favorite')?.body).toEqual({
    prodId: CAR,
    prodName: platform.db(cars).get(CAR)!.series,
    shopI: platform.db(cars).get(CAR)!.businessId,
  })
  await screen.tap('收藏')
  expect(screen.toasts()).toContain('取消收藏成功')
  expect(kept()).toEqual([])
})

test('the star shows that a favourite is gone, also if the reply to its removal was lost', async () => {
  const screen = await openPage(PAGE)
  const star = () => screen.query('[aria-label=收藏]')!.getAttribute('aria-pressed')
  await screen.tap('收藏')
  screen.loseReply('DELETE /car/del/favorite/*')
  await screen.tap('收藏')
  expect([star(), screen.platform.db(favourites).count({ carId: CAR })]).toEqual(['true', 0])
  await screen.tap('收藏')
  expect(star()).toBe('false')
})

test.each([
  ['a private seller', (id: number) => id === 0, '该车辆由个人发布'],
  ['a withdrawn listing', (_: number, isSold: boolean) => !isSold, '该车辆已下架'],
])('a car from %s offers neither visits nor enquiries', async (_, matches, note) => {
  const platform = createPlatform()
  const car = platform.db(cars).find((one) => matches(one.businessId, isOnSale(one)))!
  const screen = await openPage(`/pagesA/usedCar/carDetail?ids=${car.id}`, { platform })
  await screen.see(car.series)
  await screen.see(note)
  for (const way of ['预约看车', '查报价单', '优惠咨询']) expect(hasButton(screen, way)).toBe(false)
  expect(hasButton(screen, '联系卖家')).toBe(!!car.businessId)
  if (!car.businessId) expect(screen.sent.to('/car/business/*')).toEqual([])
})

test('reviews that failed to load can be loaded again', async () => {
  const screen = await openPage(PAGE, { before: ({ fail }) => fail('/car/osa/comm/list', { once: true }) })
  await screen.tap('评价加载失败，点击重试')
  await screen.see('评价（')
})

test('only the seller can open a car that is under review', async () => {
  const screen = await openPage('/pagesA/usedCar/carDetail?carId=25')
  await screen.see('该车辆正在审核中')
  const seller = await openPage('/pagesA/usedCar/carDetail?carId=25', { as: 'seller', platform: screen.platform })
  await seller.see(seller.platform.db(cars).get(25)!.series)
})

test('shows the parameters in groups, without internal ids', async () => {
  const screen = await openPage(`/pagesA/usedCar/carBasicInfo?carId=${CAR}`)
  await screen.see('牌证信息')
  await screen.tap('参数配置')
  await screen.see('轴距')
  expect(screen.text()).not.toContain(`${CAR}1`)
  await screen.tap('变速箱')
  expect(screen.query('[aria-current]')?.textContent).toBe('变速箱')
})

test('a shop shows its cars on sale and can be called', async () => {
  const screen = await openPage('/pagesA/usedCar/carShop?shopId=2')
  const carsOnSale = screen.platform.db(cars).list((car) => car.businessId === 2 && isOnSale(car))
  expect(screen.queryAll('.car h3').map(({ textContent }) => textContent)).toEqual(carsOnSale.map(({ series }) => series))
  expect(screen.text()).toContain(`在售${carsOnSale.length}\n`)
  await screen.tap('联系卖家')
  await screen.tap('+86-000-5000001')
  await screen.see('复制号码')
})
