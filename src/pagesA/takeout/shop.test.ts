import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { createPlatform } from '~platform/index'
import { localCoupons } from '~platform/domains/localShops/coupons'
import { localBaskets } from '~platform/domains/localShops/records'
import { demoUser } from '~platform/domains/people/records'
import { takeoutGoods } from '~platform/domains/takeout/records/goods'
import { takeoutOrders } from '~platform/domains/takeout/records/orders'
import { takeoutShops } from '~platform/domains/takeout/records/shops'
import { sleepAndWake } from '~test/device'
import { openPage, type OpenOptions, type Screen } from '~test/page'

const FOOD = 2
const PHARMACY = 9
const HOUR = 3600_000
const noon = new Date(2026, 4, 1, 12).getTime()

/** Opens a shop. `goods` fills the buyer's basket: counts by a part of the goods' names. */
async function openShop(shopId: number, goods: Record<string, number> = {}, before?: OpenOptions['before']) {
  const platform = createPlatform({ now: noon })
  for (const [name, count] of Object.entries(goods)) {
    const found = platform
      .db(takeoutGoods)
      .list({ shopId })
      .find(({ prodName }) => prodName.includes(name))!
    platform.db(localBaskets).add({ family: 'takeout', userId: demoUser.buyer, shopId, skuId: found.skuList[0]!.id, count })
  }
  const screen = await openPage(`/pagesA/takeout/store/index?shopId=${shopId}`, { platform, before })
  await screen.settle()
  return screen
}

const newOrders = ({ platform }: Screen) => platform.db(takeoutOrders).list(({ createdAt }) => createdAt >= noon)
const button = (screen: Screen, text: string) => screen.queryAll('button').find((element) => element.textContent?.trim() === text)!
/** The sum next to the pay button. */
const total = (screen: Screen) => button(screen, '立即支付').parentElement!.textContent!.match(/[\d.]+/)![0]
const orderRequests = (screen: Screen) => screen.sent.to('/takeout/order/buy').filter(({ body }) => body.submit === 1)

test('counts every quick tap on plus, on the page and on the server; the last minus removes the goods', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 1 })
  await screen.tap('购物车，1件')
  const plus = screen.queryAll('[aria-label=增加]').at(-1)!
  plus.click()
  plus.click()
  plus.click()
  await nextTick()
  const rows = () => screen.platform.db(localBaskets).list({ userId: demoUser.buyer, shopId: FOOD })
  expect([rows()[0]?.count, button(screen, '清空').closest('section')!.querySelector('li .count')!.textContent]).toEqual([1, '4'])
  await screen.settle()
  expect(rows().map(({ count }) => count)).toEqual([4])

  for (let count = 4; count > 0; count -= 1) await screen.tap(screen.queryAll('[aria-label=减少]').at(-1)!)
  expect(rows()).toEqual([])
  expect(screen.text()).toContain('￥15起送')
  await screen.tap(screen.queryAll('[aria-label=增加]')[0]!)
  expect(screen.text()).not.toContain('已选商品')
})

test('plus adds to what is in the basket, even while the basket is loading', async () => {
  let arrive: () => unknown = () => {}
  const screen = await openShop(FOOD, { 酸辣汤: 3 }, ({ hold }) => void (arrive = hold('/takeout/basket/list')))
  async function addEarly() {
    await screen.tap('增加', { near: '酸辣汤' })
    await arrive()
    await screen.settle()
    return screen.platform.db(localBaskets).find({ userId: demoUser.buyer, shopId: FOOD })!.count
  }
  expect(await addEarly()).toBe(4)

  await screen.tap('酸辣汤')
  await screen.tap('增加')
  await screen.tap('增加')
  arrive = screen.hold('/takeout/basket/list')
  await screen.back()
  expect(await addEarly()).toBe(7)
})

test.each(['earlier', 'in the basket', 'at the checkout'])('removes a dish that went off sale %s, and orders the others', async (when) => {
  const takeDown = ({ platform, reply }: Pick<Screen, 'platform' | 'reply'>) => {
    const { id: basketId, skuId } = platform.db(localBaskets).list({ shopId: FOOD })[1]!
    const egg = platform.db(takeoutGoods).find(({ skuList }) => skuList.some(({ id }) => id === skuId))!
    egg.status = 0
    // The local platform leaves such rows out. Other servers send them without their SKU.
    reply('/takeout/basket/list', async (_, ask) => {
      const answer = await (await ask()).json()
      const row = { basketId, skuId, prodId: egg.id, prodName: egg.prodName, basketCount: 2, sku: null }
      if (platform.db(localBaskets).get(basketId)) answer.data[0].baskets.push(row)
      return answer
    })
  }
  const screen = await openShop(FOOD, { 酸辣汤: 4, 卤蛋: 2 }, when === 'earlier' ? takeDown : undefined)
  if (when === 'at the checkout') {
    await screen.tap('去结算')
    takeDown(screen)
    await screen.tap('立即支付')
    expect(button(screen, '立即支付')).toBeUndefined()
  }
  await screen.tap('购物车，6件')
  const reduce = () => screen.tap(screen.queryAll('li [aria-label=减少]')[1]!)
  if (when === 'in the basket') {
    takeDown(screen)
    await reduce()
  }
  await screen.see(/卤蛋\s*已下架/)
  await reduce()
  await screen.tap('去结算')
  await screen.tap('立即支付')
  expect(newOrders(screen)[0]!.lines.map(({ prodName }) => prodName)).toEqual(['酸辣汤'])
})

test.each([
  ['/takeout/basket/list', '购物车加载失败，点击重试'],
  ['/takeout/order/buy', '价格加载失败，点击重试'],
])('offers a retry instead of calling the basket empty or too small when %s fails', async (address, message) => {
  const screen = await openShop(FOOD, { 酸辣汤: 3 }, ({ fail }) => fail(address, { once: true }))
  const bar = () => screen.query('.summary')!.textContent!
  expect(bar()).toMatch(new RegExp(`^\\d*￥-.*${message}$`))
  await screen.tap(message)
  expect(bar()).toMatch(/^3￥\d+.*配送费3/)
  expect(screen.text()).not.toContain('重试')
})

test('does not add a specification that has no SKU or lacks a value', async () => {
  const screen = await openShop(FOOD, {}, ({ platform }) => {
    const [noodles] = platform.db(takeoutGoods).list({ shopId: FOOD })
    noodles!.skuList = noodles!.skuList.filter(({ skuName }) => skuName !== '大份 中辣')
  })
  await screen.tap('选规格')
  await screen.tap('大份')
  await screen.tap('中辣')
  await screen.tap('加入购物车')
  expect(screen.text()).toContain('￥--')
  await screen.tap('大份')
  await screen.tap('加入购物车')
  expect(screen.toasts()).toEqual(['请选择完整规格', '请选择完整规格'])

  await screen.tap('标准份')
  await screen.tap('加入购物车')
  expect(screen.sent.to('/takeout/basket/add').map(({ body }) => body)).toEqual([
    { shopId: '2', prodId: 2000, skuId: 2000002, basketCount: 1 },
  ])
  expect(screen.text()).not.toContain('加入购物车')
})

test.each([
  [{ moqTotal: '0.00' }, '去结算'],
  [{}, '差￥20起送'],
  [{ moqTotal: '4.50' }, '差￥4.5起送'],
])('shows what is missing for an order with %j: %s', async (quote, text) => {
  const screen = await openShop(6, { 小炒牛肉: 1 }, ({ reply }) =>
    reply('/takeout/order/buy', { code: 200, data: { actualPay: '41.10', freight: '3.00', ...quote } }),
  )
  expect(screen.text()).toContain(text)
  expect(screen.text()).toContain('38.1')
})

test('creates one order however often it is tapped, at the price that is then paid', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  await screen.tap('优惠券')
  await screen.tap('确定')
  const sum = total(screen)
  const pay = button(screen, '立即支付')
  for (let tap = 0; tap < 10; tap += 1) pay.click()
  await screen.see('余额')
  expect(orderRequests(screen)).toHaveLength(1)
  expect(newOrders(screen)).toHaveLength(1)
  expect(screen.query('[aria-label=支付]')!.textContent).toContain(sum)

  await screen.back()
  expect(screen.route().path).toBe('/pagesA/takeout/order/index')
})

test('a checkout that is still loading does not leave out a dish that is added meanwhile', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  const arrive = screen.hold('/takeout/order/buy')
  await screen.tap('去结算')
  await screen.tap('卤蛋')
  await arrive()
  await screen.tap('增加')
  await screen.back()
  await screen.tap('去结算')
  await screen.tap('立即支付')
  expect(newOrders(screen)[0]!.lines.map(({ prodName }) => prodName)).toEqual(['酸辣汤', '卤蛋'])
})

test('a checkout that opens late includes a dish that was added in the meantime', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  const arrive = screen.hold('/takeout/order/buy')
  await screen.tap('去结算')
  await screen.tap('增加', { near: '卤蛋' })
  await arrive()
  await screen.tap('立即支付')
  expect(newOrders(screen)[0]!.lines.map(({ prodName }) => prodName)).toEqual(['酸辣汤', '卤蛋'])
})

test('repeats a failed prescription check without ordering again', async () => {
  const screen = await openShop(PHARMACY, { 阿莫西林: 2 })
  await screen.tap('去结算')
  screen.reply('/takeout/order/disease/update', { code: 500, msg: '系统繁忙' }, { once: true })
  await screen.tap('立即支付')
  expect(screen.route().path).toBe('/pagesA/takeout/store/index')
  await screen.tap('立即支付')
  expect(screen.route().path).toBe('/pagesA/takeout/medicine/editPrescriptionInfo')
  expect(orderRequests(screen)).toHaveLength(1)
  expect(JSON.parse(screen.route().query.orderBuyInfo!)).toMatchObject({ orderNumber: newOrders(screen)[0]!.orderNumber })
})

test.each([
  [{ code: 900, msg: '店铺休息中', data: { orderNumber: 'T1', actualPay: '1.00' } }, '店铺休息中'],
  [{ code: 200, data: { actualPay: '1.00' } }, '操作失败，请稍后重试'],
])('opens no payment without an order, and allows another try: %j', async (reply, message) => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  screen.reply('/takeout/order/buy', reply, { once: true })
  await screen.tap('立即支付')
  expect(screen.toasts()).toContain(message)
  expect(screen.text()).not.toContain('余额')
  await screen.tap('立即支付')
  await screen.see('可用余额')
})

test.each(['立即支付', '去结算'])('removes goods that went off sale before "%s" from the basket, and orders the rest', async (tapped) => {
  const screen = await openShop(FOOD, { 酸辣汤: 2, 片儿川: 1 })
  if (tapped === '立即支付') await screen.tap('去结算')
  const soup = screen.platform.db(takeoutGoods).find(({ shopId, prodName }) => shopId === FOOD && prodName === '酸辣汤')!
  soup.status = 0
  await screen.tap(tapped)
  expect(screen.toasts()).toContain('商品已下架，请重新选择')
  expect(button(screen, '立即支付')).toBeUndefined()
  await screen.tap('购物车，1件')
  await screen.tap('去结算')
  await screen.tap('立即支付')
  await screen.see('可用余额')
  expect(newOrders(screen).map(({ lines }) => lines.map(({ prodName }) => prodName))).toEqual([['老杭州片儿川']])
})

test('explains why a closed shop does not deliver at once, and accepts a booking', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 }, ({ platform }) => void (platform.db(takeoutShops).get(FOOD)!.workTime = '14:00-20:00'))
  await screen.tap('去结算')
  await screen.see('立即配送休息中')
  await screen.tap('立即支付')
  expect(screen.toasts()).toEqual([expect.stringContaining('营业时间14:00-20:00，请选择预约时间')])
  await screen.tap('增加', { near: '餐具数量' })
  await screen.tap('增加', { near: '餐具数量' })
  await screen.tap('预约配送')
  expect(screen.queryAll('.slots [aria-checked=true]')).toEqual([])
  await screen.tap(screen.query('.slots button')!)
  await screen.tap('立即支付')
  expect(orderRequests(screen).at(-1)?.body.cutleryNum).toBe(3)
  expect(newOrders(screen)).toMatchObject([{ reserveDeliveryTime: '5月1日 14:00-14:30' }])
})

test('opens the sheet of delivery times under its own title', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 3 })
  await screen.tap('去结算')
  await screen.tap('选择时间')
  await screen.see('选择送达时间')
})

test('a reopened checkout keeps the pick-up and its phone number, but not the coupon', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  await screen.tap('优惠券')
  await screen.tap('确定')
  await screen.tap('到店自取')
  await screen.tap('立即支付')
  expect(screen.toasts()).toContain('请填写预留电话')
  await screen.type('请填写手机号', '13900001111')
  await screen.tap('自取时间')
  await screen.tap(screen.queryAll('.slots button')[2]!)
  expect(screen.text()).toContain('今天5月1日')

  await screen.back()
  await screen.tap('去结算')
  expect(screen.sent.last('/takeout/order/buy')?.body).toMatchObject({ selfTake: 1, submit: 0 })
  expect(screen.sent.last('/takeout/order/buy')?.body).not.toHaveProperty('couponId')
  expect(screen.text()).not.toContain('今天5月1日')
  await screen.tap('立即支付')
  expect(orderRequests(screen)[0]?.body).toMatchObject({
    receiverInfo: { confirm_id: '' },
    selfTakePhone: '13900001111',
    selfTakeTime: expect.stringMatching(/^\d\d:\d\d$/),
    reserveDeliveryTime: '',
    cutleryNum: 1,
  })
})

test('lets the buyer deselect a coupon that became invalid during the checkout', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  await screen.tap('优惠券')
  await screen.tap('确定')
  for (const coupon of screen.platform.db(localCoupons).list()) coupon.isUsed = true
  await screen.tap('立即支付')
  expect(screen.toasts()).toEqual(['优惠券不可用，请重新选择'])
  await screen.tap('优惠券')
  await screen.tap('确定')
  await screen.tap('立即支付')
  expect(newOrders(screen)).toHaveLength(1)
})

test('keeps a chosen time when a coupon is added and overnight, until the time has passed', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  const { schedule } = screen.platform
  const chooseCoupon = async () => {
    await screen.tap('优惠券')
    await screen.tap('确定')
  }
  await screen.tap('去结算')
  await screen.tap('预约配送')
  await screen.tap('明天')
  await screen.tap('5月2日 12:00-12:30')
  schedule.advance(14 * HOUR)
  await chooseCoupon()
  await screen.see('预约配送今天5月2日 12:00-12:30')
  schedule.advance(9 * HOUR)
  await chooseCoupon()
  await screen.see('预约配送今天5月2日 12:00-12:30')
  schedule.advance(HOUR)
  await chooseCoupon()
  expect(screen.toasts()).toEqual(['所选时间已不可预约，请重新选择'])
  await screen.see('预约配送选择时间')

  // A checkout that was left open does not offer yesterday's times.
  await screen.tap('到店自取')
  schedule.advance(24 * HOUR)
  await screen.tap('自取时间')
  await screen.see('5月3日 13:00-13:30')
  expect(screen.text()).not.toContain('5月2日')
})

/** Taps the checkout's address, which is shown together with its person. */
const openAddresses = (screen: Screen, address: string) =>
  screen.tap(screen.queryAll('button').find((element) => element.textContent!.startsWith(address))!)

test('tells the buyer that another address has cleared the chosen time', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  await screen.tap('预约配送')
  await screen.tap('明天')
  await screen.tap('5月2日 12:00-12:30')
  await openAddresses(screen, '文苑路88号')
  await screen.tap('清波街15号')
  await screen.tap('确定')
  await screen.see('预约配送选择时间')
  expect(screen.toasts()).toEqual(['地址已更改，请重新选择送达时间'])
})

test('keeps the chosen time when the address only becomes the default', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  await openAddresses(screen, '文苑路88号')
  await screen.tap('清波街15号')
  await screen.tap('确定')
  await screen.tap('预约配送')
  await screen.tap('明天')
  await screen.tap('5月2日 12:00-12:30')
  await openAddresses(screen, '清波街15号')
  await screen.tap('修改', { near: '清波街15号' })
  await screen.tap('默认收货地址')
  await screen.tap('保存')
  await screen.see('预约配送明天5月2日 12:00-12:30')
  expect(screen.toasts()).toEqual(['保存地址成功'])
})

test('updates the times of a checkout that is resumed the next morning', async () => {
  vi.useFakeTimers({ now: noon, toFake: ['Date'] })
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  await screen.tap('预约配送')
  await screen.tap('明天')
  await screen.tap('5月2日 12:00-12:30')
  screen.platform.schedule.advance(22 * HOUR)
  await sleepAndWake(22 * HOUR)
  await screen.see('预约配送今天5月2日 12:00-12:30')
  await screen.tap('到店自取')
  await screen.see('自取时间10:00')
  await sleepAndWake(HOUR)
  await screen.see('自取时间11:00')
})

test('does not ask for a new time while a booked order is being paid in another app', async () => {
  vi.useFakeTimers({ now: noon, toFake: ['Date'] })
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  await screen.tap('预约配送')
  await screen.tap('5月1日 13:00-13:30')
  await screen.tap('立即支付')
  screen.platform.schedule.advance(HOUR)
  await sleepAndWake(HOUR)
  await screen.settle()
  expect(screen.toasts()).toEqual([])
})

test('keeps the goods of an order whose reply was lost, whatever is changed before the next try', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  screen.loseReply('/takeout/order/buy')
  await screen.tap('立即支付')
  await screen.tap('口味、偏好等要求')
  await screen.type('备注', '少油')
  await screen.tap('确定保存')
  await screen.tap('到店自取')
  expect(screen.sent.last('/takeout/order/buy')!.body.buyList).toEqual([{ skuId: expect.any(Number), num: 4 }])
  await screen.back()
  await screen.tap('去结算')
  await screen.type('请填写手机号', '+86 139 1234-5678')
  await screen.tap('立即支付')
  await screen.see('可用余额')
  expect(newOrders(screen)).toMatchObject([
    { pay: 'cancelled', remark: '' },
    { pay: 'open', remark: '少油', selfTakePhone: '13912345678', lines: [{ num: 4 }] },
  ])
})

test('keeps the coupon of an order whose reply was lost, whatever is changed before the next try', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  await screen.tap('优惠券')
  await screen.tap('确定')
  screen.loseReply('/takeout/order/buy')
  await screen.tap('立即支付')
  await screen.tap('到店自取')
  await screen.type('请填写手机号', '13912345678')
  await screen.tap('立即支付')
  const [lost, made] = newOrders(screen)
  expect(lost).toMatchObject({ pay: 'cancelled', couponId: expect.any(Number) })
  expect(made).toMatchObject({ pay: 'open', couponId: lost!.couponId })
})

test('shows the price of the first goods even if the basket fails to load after them', async () => {
  const screen = await openShop(FOOD)
  screen.fail('/takeout/basket/list', { once: true })
  await screen.tap(screen.queryAll('[aria-label=增加]')[0]!)
  expect(screen.query('.summary')!.textContent).toMatch(/^1￥[1-9].*(去结算|差￥\d+起送)$/)
})

test('shows the price of one piece when the second of two quick taps fails', async () => {
  const screen = await openShop(FOOD)
  const plus = () => screen.queryAll('[aria-label=增加]')[0]!
  await screen.tap(plus())
  const { textContent: sum } = screen.query('.summary')!
  await screen.tap(screen.queryAll('[aria-label=减少]')[0]!)
  screen.fail('/takeout/basket/update', { once: true })
  plus().click()
  plus().click()
  await screen.settle()
  expect(screen.query('.summary')!.textContent).toBe(sum)
})

test.each([
  ['/takeout/business/time/area', '预约配送', '5月1日 13:00-13:30'],
  ['/takeout/order/getRangeShop', '选择您的收货地址', '陈默 · '],
])('offers a retry instead of an empty list when %s fails', async (address, row, shown) => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 }, ({ fail }) => address.includes('Range') && fail(address))
  await screen.tap('去结算')
  screen.fail(address)
  await screen.tap(row)
  expect(screen.text()).not.toContain('暂无')
  screen.reply(address, (_, askPlatform) => askPlatform())
  await screen.tap('加载失败，点击重试')
  await screen.see(shown)
})

test.each([null, { N: null }])('opens the checkout without an address within range: %j', async (data) => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 }, ({ reply }) => reply('/takeout/order/getRangeShop', { code: 200, data }))
  await screen.tap('去结算')
  await screen.see('选择您的收货地址')
})

test('retrying the times does not open the addresses, which failed before', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 }, ({ fail }) => fail('/takeout/order/getRangeShop'))
  await screen.tap('去结算')
  await screen.tap('选择您的收货地址')
  await screen.tap(screen.queryAll('[aria-label=关闭]').at(-1)!)
  await screen.tap('到店自取')
  screen.fail('/takeout/business/time/area', { once: true })
  await screen.tap('自取时间')
  await screen.tap('加载失败，点击重试')
  expect(screen.queryAll('[role=dialog]:not([inert])').map((sheet) => sheet.getAttribute('aria-label'))).toEqual([
    '确认订单',
    '选择自取时间',
  ])
})

test("a remark written on a dish's page also shows on the shop's page", async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('酸辣汤')
  expect(screen.route().path).toBe('/pagesA/takeout/dish/index')
  await screen.tap('去结算')
  await screen.tap('口味、偏好等要求')
  await screen.type('备注', '不要葱')
  await screen.tap('确定保存')
  await screen.back()
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/takeout/store/index')
  await screen.tap('去结算')
  await screen.see('不要葱')
  await screen.tap('立即支付')
  expect(newOrders(screen)).toMatchObject([{ remark: '不要葱' }])
})

test('shows the newest price, whichever reply arrives last', async () => {
  const screen = await openShop(FOOD, { 酸辣汤: 4 })
  await screen.tap('去结算')
  const price = (actualPay: string) => ({ code: 200, data: { actualPay, freight: '0.00' } })
  const arrive = screen.hold('/takeout/order/buy', price('11.11'))
  button(screen, '到店自取').click()
  screen.reply('/takeout/order/buy', price('22.22'), { once: true })
  button(screen, '外卖配送').click()
  await screen.settle()
  await arrive()
  expect(total(screen)).toBe('22.22')
})

test.each([
  [{ imgFront: '/front.png', imgLobby: '/inside.png' }, ['/front.png', '/inside.png']],
  [{ imgFront: undefined, imgLobby: '/inside.png' }, ['/inside.png']],
  [{ imgFront: undefined, imgLobby: undefined }, []],
])('a shop shows the photos that it has: %o', async (photos, shown) => {
  const screen = await openShop(FOOD, {}, ({ platform }) => Object.assign(platform.db(takeoutShops).get(FOOD)!, photos))
  await screen.tap('商家')
  expect(screen.queryAll('[aria-label=查看店铺照片] img').map((photo) => photo.getAttribute('src'))).toEqual(shown)
})

test('a shop is shared with its name and picture', async () => {
  const screen = await openShop(FOOD)
  const { businessName, logoPic } = screen.platform.db(takeoutShops).get(FOOD)!
  await screen.tap('更多')
  await screen.tap('分享商家')
  await screen.tap('微信')
  await screen.see('分享给微信好友')
  await screen.see(businessName)
  expect(screen.queryAll('img').at(-1)!.getAttribute('src')).toBe(logoPic)
})

test('sends all useful marks of reviews that are marked in quick succession', async () => {
  vi.useFakeTimers()
  const screen = await openShop(FOOD)
  await screen.tap(screen.queryAll('[role=tab]')[1]!)
  const marks = screen.queryAll('button').filter((element) => element.textContent?.trim() === '有用')
  marks[0]!.click()
  marks[1]!.click()
  await screen.wait(500)
  expect(screen.sent.to('/takeout/product/comm/like')).toHaveLength(2)
})
