import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { demoUser } from '~platform/domains/people/records'
import { userAddresses } from '~platform/domains/places/addressBook'
import { takeoutOrders, type TakeoutOrder } from '~platform/domains/takeout/records/orders'
import { takeoutShops } from '~platform/domains/takeout/records/shops'
import { createPlatform } from '~platform/index'
import { makePicture, sleepAndWake } from '~test/device'
import { openPage, type Screen } from '~test/page'

const LIST = '/pagesA/takeout/order/index'
/** Ids of the buyer's orders from a tea shop and a pharmacy. */
const [TEA, MEDICINE] = [2, 3]

const change =
  (id: number, changes: Partial<TakeoutOrder>) =>
  ({ platform }: Pick<Screen, 'platform'>) =>
    void Object.assign(platform.db(takeoutOrders).get(id)!, changes)
const bodyOf = (screen: Screen, address: string) => screen.sent.last(address)!.body

test('changes the address, time and remark of an unpaid order in one request', async () => {
  const screen = await openPage(`/pagesA/takeout/order/detailWaitPay/update?orderId=${TEA}`, {
    before(network) {
      change(TEA, { pay: 'open', createdAt: Date.now(), remark: '少冰' })(network)
      const { db } = network.platform
      const { id: _, ...home } = db(userAddresses).find({ userId: demoUser.buyer })!
      db(userAddresses).add({ ...home, info: '文苑路90号', consignee: '小陈', longitude: 120.1301 })
    },
  })
  await screen.tap('预约时间')
  const slot = screen
    .queryAll('[role=radio]')
    .at(-1)!
    .textContent!.match(/\d+月\d+日 [\d:-]+/)![0]
  await screen.tap(screen.queryAll('[role=radio]').at(-1)!)
  await screen.see(`${slot} 送达`)

  await screen.tap('收货信息')
  await screen.tap('文苑路90号')
  await screen.tap('确定')
  await screen.see('小陈')
  await screen.tap('预约时间')
  expect(bodyOf(screen, '/takeout/business/time/area')).toMatchObject({ longitude: 120.1301 })
  await screen.back()

  await screen.tap('订单备注')
  await screen.type('备注', '')
  await screen.tap('确定保存')
  screen.reply('/takeout/order/update', { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('确认修改')
  await screen.see(`${slot} 送达`)
  await screen.tap('确认修改')
  expect(screen.toasts()).toEqual(['请稍后再试', '修改成功'])
  expect(bodyOf(screen, '/takeout/order/update')).toEqual({ id: TEA, addressId: expect.any(Number), remark: '', reserveDeliveryTime: slot })
  expect(screen.platform.db(takeoutOrders).get(TEA)).toMatchObject({
    remark: '',
    reserveDeliveryTime: slot,
    receiver: { consignee: '小陈' },
  })
})

test('after a change that made the delivery dearer, an order can only be paid once the new price is shown', async () => {
  const url = `/pagesA/takeout/order/detailWaitPay/index?orderId=${TEA}`
  const screen = await openPage(url, { before: change(TEA, { pay: 'open', createdAt: Date.now() }) })
  await screen.tap('修改')
  const { fees, deliveryFee } = screen.platform.db(takeoutOrders).get(TEA)!
  change(TEA, { fees: fees + 300, deliveryFee: deliveryFee + 300 })(screen)
  const arrive = screen.hold(`/takeout/order/get/${TEA}`)
  await screen.back()
  await expect(screen.tap('立即支付')).rejects.toThrow('disabled')
  await arrive()
  await screen.tap('立即支付')
  expect(screen.query('[role=dialog] .amount')!.textContent).toBe('￥37.50')
})

test('offers the next delivery times of a closed shop, and marks the chosen one', async () => {
  const screen = await openPage(`/pagesA/takeout/order/detailWaitPay/update?orderId=${TEA}`, {
    before(network) {
      change(TEA, { pay: 'open', createdAt: Date.now(), reserveDeliveryTime: '' })(network)
      const { db } = network.platform
      db(takeoutShops).get(db(takeoutOrders).get(TEA)!.shopId)!.workTime = new Date().getHours() < 12 ? '13:00-23:00' : '01:00-11:00'
    },
  })
  const chosen = () => screen.queryAll('[role=radio][aria-checked=true]').map(({ textContent }) => textContent)
  await screen.tap('预约时间')
  expect(chosen()).toEqual([])
  const next = screen.queryAll('[role=radio]')[1]!
  const text = next.textContent
  await screen.tap(next)
  await screen.tap('预约时间')
  expect(chosen()).toEqual([text])
})

test('changes only the address of a paid order', async () => {
  const screen = await openPage(`/pagesA/takeout/order/detailWaitPay/update?orderId=${TEA}&type=1`, {
    before: change(TEA, { status: 1, remark: '少冰' }),
  })
  expect(screen.text()).not.toMatch(/预约时间|订单备注/)
  await screen.tap('确认修改')
  expect(bodyOf(screen, '/takeout/order/update')).toEqual({ id: TEA, addressId: expect.any(Number), remark: '少冰' })
})

test('an address that is added while changing an order can be chosen for it', async () => {
  const screen = await openPage(`/pagesA/takeout/order/detailWaitPay/update?orderId=${TEA}&type=1`, { before: change(TEA, { status: 1 }) })
  await screen.tap('收货信息')
  await screen.tap('新增地址')
  await screen.type('收件人', '许知远')
  await screen.type('手机号', '13912345678')
  await screen.type('详细地址', '东风路7号')
  await screen.tap('请选择所在地区')
  for (const name of ['浙江省', '杭州市', '西湖区']) await screen.tap(name)
  await screen.tap('保存')
  await screen.tap('东风路7号')
  await screen.tap('确定')
  // The order has the address only once the whole change is confirmed.
  await screen.back()
  await screen.tap('继续填写')
  await screen.tap('确认修改')
  expect(screen.platform.db(takeoutOrders).get(TEA)!.receiver).toMatchObject({ consignee: '许知远', address: '东风路7号' })
})

test('an order can be left without a question if nothing was changed, and while a change is being sent', async () => {
  const screen = await openPage(LIST, { before: change(TEA, { pay: 'open', createdAt: Date.now(), reserveDeliveryTime: '' }) })
  const openOrder = async () => {
    nav.push('/pagesA/takeout/order/detailWaitPay/update', { orderId: TEA })
    await screen.see('立即送达')
  }
  await openOrder()
  await screen.tap('预约时间')
  await screen.tap('立即配送')
  await screen.back()
  expect(screen.route().path).toBe(LIST)

  await openOrder()
  await screen.tap('订单备注')
  await screen.type('备注', '去冰')
  await screen.tap('确定保存')
  const arrive = screen.hold('/takeout/order/update')
  await screen.tap('确认修改')
  await screen.back()
  expect(screen.route().path).toBe(LIST)
  await arrive()
  expect(screen.toasts()).toEqual(['修改成功'])
})

test('requests a cancellation with a reason, shows its progress, and withdraws it', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`/pagesA/takeout/order/cancelOrder/reason?orderId=${TEA}`, { before: change(TEA, { status: 1 }) })
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择取消订单的原因'])
  await screen.tap('其他原因')
  await screen.tap('提交')
  await screen.tap('提交')
  expect(screen.sent.to('/takeout/order/cancel').map(({ body }) => body)).toEqual([{ orderId: String(TEA), reason: '其他原因' }])
  await screen.wait(2000)
  expect(screen.route()).toEqual({ path: LIST, query: { orderStatus: '4' } })

  await screen.tap('售后详情', { near: '青柠奶茶铺' })
  await screen.see('等待商家同意')
  expect(screen.text()).toContain('￥34.50')
  await screen.tap('撤销申请')
  await screen.tap('确定')
  expect(screen.toasts()).toContain('已取消售后')
  expect(screen.route()).toEqual({ path: LIST, query: {} })
  expect(screen.platform.db(takeoutOrders).get(TEA)!.serves[0]!.step).toBe('withdrawn')
})

test("requests a refund with a reason in the buyer's own words", async () => {
  const screen = await openPage(`/pagesA/takeout/order/serveOrder/serve?orderId=${MEDICINE}`)
  await screen.see('￥42.6')
  await screen.tap('提交')
  await screen.tap('退款原因')
  await screen.tap('其他原因')
  await screen.tap('确定')
  await screen.type('其他原因', '买错了')
  await screen.tap('确定')
  await screen.see('其他原因 买错了')
  await screen.tap('退款原因')
  await screen.tap('商品漏送')
  await screen.back()
  await screen.tap('提交')
  await screen.type('必填,请详细填写申请说明', '尺寸不合适')
  await screen.tap('减少', { near: '感冒灵颗粒' })
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择退款原因', '请填写其他原因详细内容', '请填写详细申请说明', '操作成功'])
  const common = { serveType: 1, applyReasonId: 9, applyReason: '其他原因 买错了', supplement: '尺寸不合适', supplementPic: '' }
  expect(bodyOf(screen, '/takeout/order/serveOrder')).toEqual({ list: [{ ...common, childOrderId: 301, price: 25.8, goodsNum: 2 }] })
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/order/serveOrder/detail', query: { orderId: String(MEDICINE) } })
  await screen.see('等待平台审核')
  expect(screen.text()).not.toContain('感冒灵颗粒')
  // The platform replies while the phone is asleep.
  screen.platform.db(takeoutOrders).get(MEDICINE)!.serves[0]!.step = 'reviewed'
  await sleepAndWake()
  await screen.see('等待商家同意')
})

async function requestRefund(screen: Screen) {
  await screen.tap('退款原因')
  await screen.tap('商品漏送')
  await screen.tap('确定')
  await screen.type('必填,请详细填写申请说明', '没有收到')
  await screen.tap('提交')
  await screen.see('等待平台审核')
}

test('a second refund can claim what the first one left, and then nothing more', async () => {
  const platform = createPlatform({ now: Date.now() })
  const order = platform.db(takeoutOrders).get(MEDICINE)!
  const [first, second] = order.lines
  const screen = await openPage(`/pagesA/takeout/order/serveOrder/serve?orderId=${MEDICINE}`, { platform })
  const apply = () => requestRefund(screen)
  async function openAfterRefund() {
    platform.schedule.advance(60_000)
    nav.relaunch(LIST)
    await screen.tap('共', { near: '安心大药房' })
  }
  await screen.tap(second!.prodName)
  await apply()
  await openAfterRefund()
  expect([first!.returned, second!.returned]).toEqual([first!.num, 0])
  await screen.tap('售后详情')
  await screen.see('退款成功')
  await screen.back()

  await screen.tap('申请售后')
  await screen.see('已退款')
  await apply()
  // The order's page offers no further refund now, and links to the open case.
  await screen.back()
  expect(screen.text()).not.toContain('申请售后')
  await screen.tap('售后详情')
  await screen.see('等待平台审核')
  await screen.tap('撤销申请')
  await screen.tap('确定')
  expect(order.serves.map(({ step }) => step)).toEqual(['paid', 'withdrawn'])
  await screen.tap('共', { near: '安心大药房' })
  await screen.tap('申请售后')
  await apply()
  await openAfterRefund()
  expect(order.lines.map(({ num, returned }) => num - returned)).toEqual([0, 0])
  await screen.see('售后详情')
  expect(screen.text()).not.toContain('申请售后')
})

test('withdrawing a refund request keeps an earlier one that the platform is reviewing', async () => {
  const platform = createPlatform({ now: Date.now() })
  const order = platform.db(takeoutOrders).get(MEDICINE)!
  const form = `/pagesA/takeout/order/serveOrder/serve?orderId=${MEDICINE}`
  const screen = await openPage(form, { platform })
  await screen.tap(order.lines[0]!.prodName)
  await requestRefund(screen)
  Object.assign(order.serves[0]!, { step: 'refused', interfere: { status: 0, reason: '', at: Date.now() } })
  nav.relaunch(form)
  await screen.settle()
  await screen.tap(order.lines[1]!.prodName)
  await requestRefund(screen)
  await screen.tap('撤销申请')
  await screen.tap('确定')
  expect(order.serves.map(({ step }) => step)).toEqual(['refused', 'withdrawn'])
})

test('a refund that the shop has agreed to in the meantime cannot be withdrawn, and is shown as it is now', async () => {
  const screen = await openPage(`/pagesA/takeout/order/serveOrder/serve?orderId=${MEDICINE}`)
  await requestRefund(screen)
  screen.platform.db(takeoutOrders).get(MEDICINE)!.serves[0]!.step = 'paid'
  await screen.tap('撤销申请')
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('售后已经完成，不能撤销')
  expect(screen.text()).toContain('退款成功')
  expect(screen.query('[role=dialog]')).toBeNull()
})

test('lets the buyer appeal to the platform after a refusal', async () => {
  const screen = await openPage(`/pagesA/takeout/order/serveOrder/detail?orderId=15`)
  await screen.see('商家审核不通过')
  expect(screen.text()).not.toContain('退款到账')
  await screen.tap('平台介入')
  await screen.see('您已申请平台介入')
  expect(screen.text()).toContain('退款到账')
  expect(screen.query('footer')!.textContent).toBe('联系客服')
})

test('sends one review of rider, shop and goods, and asks before a started one is discarded', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`/pagesA/takeout/order/evaluate?orderId=${MEDICINE}`)
  await screen.tap('不满意')
  await screen.back()
  await screen.tap('继续评价')
  await screen.tap('正品保障')
  await screen.tap('效果好')
  await screen.tap('匿名评价')
  await screen.type('写评价：防水创可贴 50片', '很粘')
  await screen.tap('提交')
  await screen.tap('提交')
  expect(screen.sent.to('/takeout/product/comm/add').map(({ body }) => body)).toEqual([
    {
      business: {
        isAnonymous: 1,
        orderItemId: MEDICINE,
        pics: '',
        content: '正品保障,效果好',
        totalScore: 5,
        medicinalVeracity: 5,
        deliveryValidity: 5,
      },
      list: [{ childId: 301, satisfiedScore: 0, skuContent: '很粘', skuPics: '' }],
      rider: { riderScore: '0', riderContent: '' },
    },
  ])
  await screen.wait(2000)
  expect(screen.route().path).toBe(LIST)

  const food = await openPage(LIST, { before: change(TEA, { transType: 2 }) })
  await food.tap('去评价', { near: '青柠奶茶铺' })
  expect(food.text()).not.toContain('骑手评分')
  await food.tap('提交')
  const { business, ...rest } = bodyOf(food, '/takeout/product/comm/add')
  expect(business).toMatchObject({ flavorScore: 5, packageScore: 5 })
  expect(rest).toEqual({ list: [] })
})

test('a photo of a dish is sent even without stars and words', async () => {
  const screen = await openPage(`/pagesA/takeout/order/evaluate?orderId=${TEA}`)
  screen.reply('/file/upload', { code: 200, data: { url: '/tea.png' } })
  await screen.tap(screen.queryAll('[aria-label=添加文件]').at(-1)!)
  await screen.pick(makePicture('tea'))
  await screen.tap('提交')
  expect(bodyOf(screen, '/takeout/product/comm/add').list).toMatchObject([{ satisfiedScore: 0, skuPics: '/tea.png' }])
})

test('going back leaves an empty review at once, and a started one at the second attempt', async () => {
  const screen = await openPage(LIST)
  await screen.tap('去评价', { near: '青柠奶茶铺' })
  await screen.see('匿名评价')
  await screen.back()
  expect(screen.route().path).toBe(LIST)
  await screen.tap('去评价', { near: '青柠奶茶铺' })
  await screen.tap('匿名评价')
  await screen.back()
  await screen.see('评价就差最后一步啦！')
  await screen.back()
  expect(screen.route().path).toBe(LIST)
})

test('finds orders while the user types, and searches again after no results', async () => {
  const screen = await openPage('/pagesA/takeout/order/orderSearchPage')
  const searchedNames = () => screen.sent.to('/takeout/order/list').map(({ body }) => body.goodsName)
  await screen.type('搜索外卖订单', '没')
  await screen.type('搜索外卖订单', '没有的')
  await screen.see('没有找到订单')
  await screen.type('搜索外卖订单', '')
  await screen.tap('奶茶')
  await screen.see('青柠奶茶铺')
  expect(searchedNames()).toEqual(['没有的', '奶茶'])
  expect(bodyOf(screen, '/takeout/order/list')).toEqual({ pageSize: 10, pageNum: 1, orderStatus: '', goodsName: '奶茶' })
  await screen.tap('申请售后', { near: '青柠奶茶铺' })
  expect(screen.route().path).toBe('/pagesA/takeout/order/serveOrder/serve')
})
