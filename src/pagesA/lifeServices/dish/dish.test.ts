import { expect, test, vi } from 'vitest'
import { openSharedTarget } from '@/core/shareCode'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { lifeOrders } from '~platform/domains/life/records/orders'
import { lifeReviews } from '~platform/domains/life/records/reviews'
import { lifeServices } from '~platform/domains/life/records/services'
import { demoUser } from '~platform/domains/people/records'
import { userAddresses } from '~platform/domains/places/addressBook'
import { openPage, type Screen } from '~test/page'

const DISH = '/pagesA/lifeServices/dish/index'
const HOME_VISIT = `${DISH}?shopId=1&prodId=1000`
const BUY = '/city/order/buy'

const buyRequests = (screen: Screen, submit: 0 | 1) =>
  screen.sent
    .to(BUY)
    .filter(({ body }) => body.submit === submit)
    .map(({ body }) => body)
/** The address to which a home visit was ordered. */
const destination = (screen: Screen) => screen.platform.db(userAddresses).get(buyRequests(screen, 1)[0]!.receiverInfo.confirm_id)!.info
const button = (screen: Screen, name: string) =>
  screen
    .queryAll('button')
    .find((one) => one.textContent!.trim() === name || one.ariaLabel === name || one.getAttribute('aria-label') === name)!

test('buys three after two quick taps on plus, and does not reuse the coupon for the next purchase', async () => {
  const screen = await openPage(HOME_VISIT)
  await screen.tap('加入购物车')
  await screen.tap('立即抢购')
  const [sku] = screen.platform.db(lifeServices).get(1000)!.skuList
  const { receiverInfo } = buyRequests(screen, 0).at(-1)
  expect(receiverInfo.confirm_id).toBeTruthy()

  await screen.tap('优惠券')
  await screen.tap('确定')
  const { couponId } = buyRequests(screen, 0).find((order) => order.couponId)

  button(screen, '增加').click()
  button(screen, '增加').click()
  const pay = button(screen, '立即支付')
  for (let tap = 0; tap < 5; tap += 1) pay.click()
  await screen.see('可用余额')
  expect(buyRequests(screen, 1)).toEqual([{ buyList: [{ skuId: sku!.id, num: 3 }], receiverInfo, submit: 1, couponId }])

  await screen.tap('可用余额')
  await screen.tap('支付')
  await screen.see('支付成功 ￥')
  expect(screen.route().path).toBe(DISH)
  expect(button(screen, '购物车，1种')).toBeUndefined()
  await screen.tap('关闭')
  await screen.tap('立即抢购')
  expect(buyRequests(screen, 0).at(-1)).toEqual({ buyList: [{ skuId: sku!.id, num: 1 }], receiverInfo, submit: 0 })
})

test('a new count replaces the order whose reply was lost', async () => {
  const screen = await openPage(HOME_VISIT)
  const counts = () =>
    screen.platform
      .db(lifeOrders)
      .list(({ userId, pay, lines }) => userId === demoUser.buyer && pay === 'open' && lines[0]!.goodsId === 1000)
      .map(({ lines }) => lines[0]!.num)
  await screen.tap('立即抢购')
  screen.loseReply(BUY)
  await screen.tap('立即支付')
  expect(counts()).toEqual([1])
  await screen.tap('增加')
  await screen.tap('立即支付')
  await screen.see('可用余额')
  expect(counts()).toEqual([2])
})

test('opens the paid order in place of the service page, and the order list when the buyer does not pay', async () => {
  const screen = await openPage(HOME_VISIT)
  const latest = () =>
    screen.platform
      .db(lifeOrders)
      .list({ userId: demoUser.buyer })
      .sort((a, b) => a.createdAt - b.createdAt)
      .at(-1)!
  await screen.tap('立即抢购')
  await screen.tap('立即支付')
  await screen.tap('可用余额')
  await screen.tap('支付')
  await screen.tap('查看订单')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/order/detail', query: { orderId: `${latest().id}` } })

  nav.push(HOME_VISIT)
  await screen.settle()
  await screen.tap('立即抢购')
  await screen.tap('立即支付')
  await screen.see('可用余额')
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/lifeServices/order/index')
})

test.each([
  [{ code: 900, msg: '店铺休息中', data: { orderNumber: 'L1', actualPay: '1.00' } }, '店铺休息中'],
  [{ code: 200, data: { actualPay: '1.00' } }, '操作失败，请稍后重试'],
])('opens no payment without an order, and allows another try: %j', async (reply, message) => {
  const screen = await openPage(HOME_VISIT)
  await screen.tap('立即抢购')
  screen.reply(BUY, reply, { once: true })
  await screen.tap('立即支付')
  expect(screen.toasts()).toContain(message)
  expect(screen.text()).not.toContain('可用余额')
  await screen.tap('立即支付')
  await screen.see('可用余额')
})

test('restores the count when the server refuses a change, and does not go below one', async () => {
  const screen = await openPage(HOME_VISIT)
  await screen.tap('立即抢购')
  screen.reply(BUY, { code: 500, msg: '库存不足' }, { once: true })
  await screen.tap('增加')
  expect(screen.toasts()).toContain('库存不足')
  await screen.tap('减少')
  expect(screen.toasts()).toContain('最少购买一份')
  expect(buyRequests(screen, 0).map(({ buyList }) => buyList[0].num)).toEqual([1, 2])
})

test('requires an address within range for a home visit, and none for a service at the shop', async () => {
  const forget = ({ platform }: Pick<Screen, 'platform'>) => platform.db(userAddresses).removeAll({ userId: demoUser.buyer })
  const screen = await openPage(HOME_VISIT, { before: forget })
  await screen.tap('立即抢购')
  await screen.see('选择您的地址')
  await screen.tap('立即支付')
  expect(screen.toasts()).toContain('请填写收货地址')
  expect(buyRequests(screen, 1)).toEqual([])

  const { id, shopId } = screen.platform.db(lifeServices).find(({ serviceType, status }) => serviceType === 1 && status === 1)!
  nav.push(DISH, { shopId, prodId: id })
  await screen.settle()
  await screen.tap('立即抢购')
  await screen.see('商家地址')
  await screen.tap('立即支付')
  expect(buyRequests(screen, 1)).toMatchObject([{ receiverInfo: { confirm_id: '' } }])
})

test('a home visit goes to the address that the buyer has just made the default', async () => {
  const screen = await openPage('/pagesA/mine/receivAddress')
  await screen.tap('默认收货地址', { near: '清波街15号' })
  nav.push(HOME_VISIT)
  await screen.tap('立即抢购')
  await screen.tap('立即支付')
  expect(destination(screen)).toBe('清波街15号')
})

test('keeps the chosen address when its price fails to load', async () => {
  const screen = await openPage(HOME_VISIT)
  await screen.tap('立即抢购')
  await screen.tap('上门地址')
  await screen.tap('清波街15号')
  screen.fail(BUY, { once: true })
  await screen.tap('确定')
  await screen.tap('立即支付')
  expect(destination(screen)).toBe('清波街15号')
})

test('tells the buyer that the choice of a coupon, or of none, counts only once it is confirmed', async () => {
  const screen = await openPage(HOME_VISIT)
  await screen.tap('立即抢购')
  await screen.tap('优惠券')
  await screen.see(/已优惠￥[1-9]/)
  await screen.back()
  const message = '优惠券选择未生效，选好后请点“确定”'
  expect(screen.toasts()).toEqual([message])
  await screen.tap('优惠券')
  await screen.tap('确定')
  await screen.tap('优惠券')
  await screen.back()
  expect(screen.toasts()).toEqual([message])
  await screen.tap('优惠券')
  await screen.tap(screen.query('.coupon[aria-checked=true]')!)
  await screen.back()
  expect(screen.toasts()).toEqual([message, message])
})

test('ignores a coupon that was chosen for another page', async () => {
  const screen = await openPage(HOME_VISIT)
  await screen.tap('立即抢购')
  await screen.tap('优惠券')
  await screen.back()
  bus.emit('changeCoupon', { id: 5, value: 9 })
  await screen.settle()
  expect(buyRequests(screen, 0)).toHaveLength(1)
})

test('sends the useful marks of two comments that are tapped within half a second', async () => {
  vi.useFakeTimers()
  const screen = await openPage(HOME_VISIT, {
    before({ platform }) {
      const reviews = platform.db(lifeReviews).list({ shopId: 1 }).slice(0, 2)
      for (const review of reviews) Object.assign(review, { likedBy: [], goods: [{ ...review.goods[0]!, goodsId: 1000 }] })
    },
  })
  const marks = screen.queryAll('[aria-pressed=false]')
  expect(marks.length).toBeGreaterThan(1)
  marks[0]!.click()
  marks[1]!.click()
  await screen.wait(500)
  expect(new Set(screen.sent.to('/city/product/comm/like').map(({ body }) => body.commId)).size).toBe(2)
})

test('counts kinds of services on the basket button, and opens a service from a share code', async () => {
  const screen = await openPage(HOME_VISIT)
  await screen.tap('加入购物车')
  await screen.tap('加入购物车')
  expect(screen.toasts()).toEqual(['添加成功', '添加成功'])
  await screen.tap('购物车，1种')
  await screen.tap('去结算')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/car/orderCheck', query: { shopId: '1' } })

  openSharedTarget({ sort: 'lifeServicesDish', id: 2, prodId: 2000 })
  expect(screen.route()).toEqual({ path: DISH, query: { shopId: '2', prodId: '2000' } })
})
