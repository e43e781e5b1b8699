import { expect, test, vi } from 'vitest'
import { readOrderDraft, saveOrderDraft } from '@/core/orderDraft'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { createPlatform, type Platform } from '~platform/index'
import { demoUser } from '~platform/domains/people/records'
import { userAddresses } from '~platform/domains/places/addressBook'
import { ON_SALE, products } from '~platform/domains/mall/records/goods'
import { cancelUnpaid, markPaid, statusOf } from '~platform/domains/mall/lifecycle/orderLife'
import { orders, type Order } from '~platform/domains/mall/records/orders'
import { userCoupons } from '~platform/domains/money/couponRecords'
import { balanceOf, adjustBalance } from '~platform/domains/money/wallet'
import { openPage, type OpenOptions, type Screen } from '~test/page'

const QUERY = '/pagesA/orderCheck/index?addressId='

/** Opens the checkout with one piece of each product, at these prices. */
function openCheckout(prices: Record<number, number>, { platform = createPlatform(), before, ...options }: OpenOptions = {}) {
  const lines = Object.entries(prices).map(([id, price]) => {
    const { shopId, skuList, prodName } = platform.db(products).need(id, '')
    const sku = Object.assign(skuList[0]!, { price, actualStocks: 5 })
    return { basketCount: 1, shopId, shopName: `店铺${shopId}`, prodId: Number(id), skuId: sku.id, sku: { ...sku, prodName } }
  })
  const prepare: OpenOptions['before'] = (network) => {
    saveOrderDraft(lines)
    before?.(network)
  }
  return openPage(QUERY, { platform, before: prepare, ...options })
}

const newOrders = (platform: Platform) => platform.db(orders).list(({ createdAt }) => Date.now() - createdAt < 60_000)

async function submit(screen: Screen) {
  await screen.see('应付')
  await screen.settle()
  await screen.tap('提交订单')
  await screen.see('支付宝')
}

test('goods of two shops are paid together, with a delivery fee for each shop', async () => {
  const screen = await openCheckout({ 1: 20.1, 6: 30.2 })
  await screen.see('应付')
  const quotes = screen.sent.to('/order/buy')
  expect(quotes.map(({ body }) => [body.buyList.length, body.submit])).toEqual([
    [1, 0],
    [1, 0],
    [2, 0],
  ])
  expect(screen.text()).toContain('66.30')

  await submit(screen)
  expect(screen.sent.last('/order/buy')?.body).toMatchObject({ submit: 1, couponId: '', receiverInfo: { confirm_person: '陈默' } })
  await screen.tap('支付')
  await screen.tap('支付成功')
  await screen.settle()
  expect(screen.route().path).toBe('/pagesA/orderPaySuccess/index')
  expect(newOrders(screen.platform).map(statusOf)).toEqual([1, 1])
})

test('shows both prices if an order costs more than the page has shown', async () => {
  const screen = await openCheckout({ 1: 79 })
  await screen.see('87.00')
  screen.platform.db(products).need(1, '').skuList[0]!.price = 199
  await submit(screen)
  expect(screen.toasts()).toEqual(['价格有变动：原￥87.00，现￥199.00'])
})

test('twenty quick taps make one order and one payment', async () => {
  const screen = await openCheckout({ 1: 20 })
  await screen.see('应付')
  await screen.settle()
  const button = (text: string) => screen.queryAll('button').find((element) => element.textContent?.trim() === text)!
  const submitButton = button('提交订单')
  for (let tap = 0; tap < 20; tap += 1) submitButton.click()
  await screen.see('支付宝')
  expect(screen.sent.to('/order/buy').filter(({ body }) => body.submit === 1)).toHaveLength(1)
  // If the app restarts now, it must not offer the goods again, only the order.
  expect(readOrderDraft()).toEqual([])
  await screen.tap('余额')
  const payButton = button('支付')
  for (let tap = 0; tap < 20; tap += 1) payButton.click()
  await screen.settle()
  expect(screen.sent.to('/order/pay/balance')).toHaveLength(1)
  expect(newOrders(screen.platform)).toHaveLength(1)
})

test.each([
  ['', 0],
  ['放门口', 0],
  ['', 3],
])(
  'pays an order whose reply was lost instead of placing it again, even with the remark "%s" or %i minutes later',
  async (remark, minutes) => {
    vi.useFakeTimers()
    const platform = createPlatform({ now: Date.now() })
    const screen = await openCheckout({ 1: 20 }, { platform })
    await screen.see('应付')
    await screen.settle()
    screen.loseReply('POST /order/buy')
    await screen.tap('提交订单')
    await screen.see('后端接口连接异常')
    if (remark) {
      await screen.type('无备注', remark)
      await screen.wait(500)
    }
    platform.schedule.advance(minutes * 60_000)
    await submit(screen)
    expect(newOrders(platform).flatMap((order) => (statusOf(order) === 6 ? order.remark : []))).toEqual([remark])
  },
)

test('after a lost reply, an order of the same goods for somebody else is kept', async () => {
  const platform = createPlatform()
  await submit(await openCheckout({ 1: 20 }, { platform }))
  const [gift] = newOrders(platform)

  const screen = await openCheckout({ 1: 20 }, { platform })
  await screen.see('应付')
  await screen.settle()
  await screen.tap(screen.query('.address-card')!)
  await screen.tap(platform.db(userAddresses).list({ userId: demoUser.buyer })[1]!.info)
  await screen.tap('确定')
  screen.loseReply('POST /order/buy')
  await screen.tap('提交订单')
  await submit(screen)
  expect(newOrders(platform).map((order) => [statusOf(order), order === gift])).toEqual([
    [6, true],
    [4, false],
    [6, false],
  ])
})

test('reopening a page that was left while its order was being placed pays that order', async () => {
  const platform = createPlatform()
  const screen = await openCheckout({ 1: 20 }, { platform })
  await screen.see('应付')
  await screen.settle()
  const answer = screen.hold('POST /order/buy')
  await screen.tap('提交订单')
  const draft = readOrderDraft()
  nav.redirect('/pages/index/index')
  await answer()
  expect(readOrderDraft()).toEqual([])

  saveOrderDraft(draft)
  await nav.push('/pagesA/orderCheck/index')
  await submit(screen)
  expect(newOrders(platform)).toHaveLength(1)
})

test('each shop receives the remark that was written for it', async () => {
  const platform = createPlatform()
  const goods = platform.db(products).list({ shopId: 1, status: ON_SALE }).at(-1)!
  const screen = await openCheckout({ 6: 20, [goods.id]: 30 }, { platform })
  await screen.type('无备注', ' 请放门口 ')
  await submit(screen)
  expect(newOrders(platform).map(({ storeId, remark }) => [storeId, remark])).toEqual([
    [expect.any(Number), ''],
    [1, '请放门口'],
  ])

  const seller = await openPage('/pagesA/myStore/orderList?status=6', { as: 'seller', platform })
  await seller.see('买家备注请放门口')
  await seller.tap('查看详情', { near: '请放门口' })
  expect(seller.route().path).toBe('/pagesA/myStore/orderDetail')
  await seller.see('买家备注请放门口')
})

test('a warning opens no payment sheet, and a closed sheet reopens for the same order', async () => {
  const screen = await openCheckout({ 1: 20 })
  await screen.see('应付')
  await screen.settle()
  screen.reply('POST /order/buy', { code: 900, msg: '活动太火爆了' }, { once: true })
  await screen.tap('提交订单')
  await screen.see('活动太火爆了')
  await screen.gone('支付宝')

  await submit(screen)
  await screen.tap('关闭')
  await screen.gone('支付宝')
  await submit(screen)
  expect(newOrders(screen.platform)).toHaveLength(1)

  // The goods are no longer in the cart, so the user has to know where they are.
  await screen.tap('关闭')
  await screen.tap('返回')
  expect(screen.toasts().at(-1)).toBe('订单已提交，请到订单列表付款')
})

/** Places an order of 300 yuan with a discount of 30, and closes the payment sheet. */
async function orderWithCoupon(options?: OpenOptions) {
  const screen = await openCheckout({ 1: 300 }, options)
  await screen.see('应付')
  await screen.tap('优惠券')
  await screen.tap('满200减30')
  await screen.see('总计优惠¥30.00')
  await submit(screen)
  await screen.tap('关闭')
  return screen
}
const isOpen = (order: Order) => statusOf(order) === 6

test.each<[change: string, price: string, make: (screen: Screen) => Promise<unknown>]>([
  ['count', '￥570.00', (screen) => screen.tap('增加')],
  ['remark', '￥270.00', (screen) => screen.type('无备注', '请放门口')],
  [
    'address',
    '￥270.00',
    async (screen) => {
      await screen.tap('枫林花园')
      await screen.tap('滨江')
      await screen.tap('确定')
    },
  ],
])('changing the %s replaces the order that was already placed, and keeps its coupon', async (_, price, make) => {
  vi.useFakeTimers()
  const screen = await orderWithCoupon()
  await make(screen)
  await screen.wait(500)
  await screen.see(price.slice(1))
  // The order is cancelled by now, and its goods have left the cart.
  await screen.tap('返回')
  await screen.tap('继续填写')
  await submit(screen)
  expect(screen.query('[aria-label=支付]')?.textContent).toContain(price)
  const [, latest, ...more] = newOrders(screen.platform)
  expect([newOrders(screen.platform).filter(isOpen), more]).toEqual([[latest], []])
})

test('changing a checkout cancels all its earlier orders, even for very many shops', async () => {
  const screen = await openCheckout({ 1: 20 })
  await submit(screen)
  await screen.tap('关闭')
  const { id: _, ...first } = newOrders(screen.platform)[0]!
  for (let shop = 2; shop <= 45; shop += 1)
    screen.platform.db(orders).add({ ...first, orderNumber: `${first.orderNumber}${shop}`, lines: structuredClone(first.lines) })
  await screen.tap('增加')
  await screen.see('48.00')
  expect(newOrders(screen.platform).filter(isOpen)).toEqual([])
})

test('does not order again if the earlier order has been paid in the meantime', async () => {
  const screen = await orderWithCoupon()
  markPaid(screen.platform, newOrders(screen.platform)[0]!, 27_000, 1)
  await screen.tap('增加')
  await screen.see('支付成功')
  expect(newOrders(screen.platform)).toHaveLength(1)
})

test('places no other order while the earlier one cannot be cancelled', async () => {
  const screen = await orderWithCoupon()
  screen.fail('POST /order/cancel', { once: true })
  await screen.tap('增加')
  await screen.tap('运费未算出，点此重试')
  await screen.see('570.00')
  await submit(screen)
  expect(newOrders(screen.platform).filter(isOpen)).toHaveLength(1)
})

test('choosing the same address keeps the order, and choosing the same coupon removes it', async () => {
  const screen = await orderWithCoupon()
  await screen.tap('枫林花园')
  await screen.tap('确定')
  await submit(screen)
  expect(newOrders(screen.platform)).toHaveLength(1)
  await screen.tap('关闭')
  await screen.tap(screen.query('main .coupon')!)
  await screen.tap(screen.query('[aria-pressed=true]')!)
  await screen.gone('总计优惠')
  await submit(screen)
  expect(screen.sent.last('/order/buy')?.body.couponId).toBe('')
})

test('drops a coupon that was used elsewhere, and places the order without it', async () => {
  const screen = await openCheckout({ 1: 300 })
  await screen.see('应付')
  await screen.tap('优惠券')
  await screen.tap('满200减30')
  await screen.see('总计优惠¥30.00')
  const coupon = screen.platform.db(userCoupons).list(({ userId, name }) => userId === demoUser.buyer && name === '满200减30')[0]!
  coupon.isUsed = true
  await screen.tap('提交订单')
  await screen.gone('总计优惠')
  expect(screen.toasts()).toEqual(['优惠券已使用或已过期，请重新选择'])
  await submit(screen)
  expect(screen.query('[aria-label=支付]')?.textContent).toContain('￥300.00')
})

test.each([
  ['满200减30', { 1: 150 }, '300.00'],
  // Only valid for the first goods, so the total alone doesn't tell.
  ['数码尖货立减券', { 1: 1000, 3: 1500 }, '3500.00'],
])('tells the buyer that a smaller quantity has cleared the coupon "%s"', async (coupon, prices, total) => {
  const screen = await openCheckout(prices)
  await screen.tap('增加')
  await screen.see(total)
  await screen.tap('优惠券')
  await screen.tap(coupon)
  await screen.see('总计优惠')
  await screen.tap('减少')
  await screen.gone('总计优惠')
  expect(screen.toasts()).toEqual(['未达到优惠券使用门槛，已取消使用'])
})

test('an address that was deleted elsewhere is no longer shown as chosen', async () => {
  const screen = await openCheckout({ 1: 20 })
  await screen.see('应付')
  screen.platform.db(userAddresses).removeAll(() => true)
  await screen.tap('提交订单')
  await screen.see('暂未选择收货地址')
  expect(screen.toasts()).toEqual(['请选择收货地址'])
})

test.each(['late', 'lost'])(
  'an order never goes to the receiver from before an edit, even if the reloaded addresses are %s',
  async (how) => {
    const screen = await openCheckout({ 1: 20 })
    await screen.see('应付')
    await screen.tap('枫林花园')
    await screen.tap('修改')
    await screen.type('收件人', '林阿姨')
    const showAddresses = how === 'late' ? screen.hold('/user/getAddress') : screen.settle
    if (how === 'lost') screen.fail('/user/getAddress', { once: true })
    await screen.tap('保存')
    screen.button('提交订单')!.click()
    await showAddresses()
    await submit(screen)
    const sent = screen.sent.to('/order/buy').filter(({ body }) => body.submit === 1)
    expect(sent.map(({ body }) => body.receiverInfo.confirm_person)).toEqual(['林阿姨'])
  },
)

test('one tap orders for an address that was chosen after the addresses had failed to reload', async () => {
  const screen = await openCheckout({ 1: 20 })
  await screen.see('应付')
  screen.fail('/user/getAddress', { once: true })
  nav.push('/pagesA/mine/receivAddress')
  await screen.settle()
  screen.fail('/user/getAddress', { once: true })
  await screen.back()
  await screen.tap('枫林花园')
  await screen.tap('确定')
  await submit(screen)
})

test('ignores an outdated price that arrives late', async () => {
  const old = { code: 200, data: { freight: 99, actualPay: 999, usableCoupon: [] } }
  let arrive = () => {}
  const screen = await openCheckout({ 1: 20 }, { before: ({ hold }) => (arrive = hold('POST /order/buy', old)) })
  await screen.tap('增加')
  await screen.see('48.00')
  arrive()
  await screen.settle()
  expect(screen.text()).toContain('48.00')
  expect(screen.text()).not.toContain('99')
})

test.each<[occasion: string, again: (screen: Screen) => unknown]>([
  ['a tap', (screen) => screen.tap('运费未算出，点此重试')],
  ['a reconnection', () => bus.emit('netWorkStatusChange', true)],
])('orders nothing without a price, and %s loads it again', async (_, again) => {
  const screen = await openCheckout({ 1: 20 }, { before: ({ fail }) => fail('POST /order/buy', { once: true }) })
  await screen.see('商品合计')
  await again(screen)
  await screen.see('28.00')
  expect(screen.sent.to('/order/buy').every(({ body }) => body.submit === 0)).toBe(true)
})

test('a payment app pays what the balance does not cover', async () => {
  const platform = createPlatform()
  adjustBalance(platform, demoUser.buyer, 3000 - balanceOf(platform, demoUser.buyer), 7, '提现')
  const screen = await openCheckout({ 1: 50.2 }, { platform })
  await submit(screen)
  await screen.tap('余额')
  await screen.tap('支付')
  await screen.see('28.2') // 50.20 plus 8 for delivery, less 30 from the balance.
  await screen.tap('支付宝')
  await screen.tap('支付')
  await screen.tap('支付成功')
  await screen.settle()
  expect(screen.sent.last('/order/pay/ali')?.body.useBalance).toBe('1')
  expect(balanceOf(platform, demoUser.buyer)).toBe(0)
  expect(screen.route().path).toBe('/pagesA/orderPaySuccess/index')
})

test('a cancelled payment leaves the order in the list, and a missing payment app keeps the sheet open', async () => {
  vi.useFakeTimers()
  const screen = await openCheckout({ 1: 20 })
  await submit(screen)
  await screen.tap('支付')
  await screen.tap('未安装')
  await screen.see('请先安装微信!')
  await screen.tap('支付')
  await screen.tap('取消')
  await screen.see('用户取消支付')
  await screen.wait(3000)
  expect(screen.route().path).toBe('/pagesA/orderList/index')
  expect(newOrders(screen.platform).map(statusOf)).toEqual([6])
})

test('paying an order that was cancelled meanwhile leads to the order list, but any other refusal keeps the sheet open', async () => {
  const screen = await openCheckout({ 1: 20 })
  await submit(screen)
  screen.reply('/order/pay/ali', { code: 500, msg: '支付宝暂不可用' }, { once: true })
  await screen.tap('支付宝')
  await screen.tap('支付')
  expect([screen.toasts(), screen.route().path]).toEqual([['支付宝暂不可用'], '/pagesA/orderCheck/index'])
  cancelUnpaid(screen.platform, newOrders(screen.platform)[0]!)
  await screen.tap('支付')
  expect([screen.toasts().at(-1), screen.route().path]).toEqual(['订单已取消', '/pagesA/orderList/index'])
})

test('sends nothing without an address, and offers to add one', async () => {
  const screen = await openCheckout({ 1: 20 }, { as: 'new' })
  await screen.see('暂未选择收货地址')
  await screen.tap('提交订单')
  expect(screen.toasts()).toEqual(['请选择收货地址'])
  expect(screen.sent.to('/order/buy')).toEqual([])
  await screen.tap('新增收货地址')
  expect(screen.route().path).toBe('/pagesA/mine/editorAddress')
})

test('the number of pieces can still be reduced when the stock is too low', async () => {
  const platform = createPlatform()
  const { shopId, skuList } = platform.db(products).need(1, '')
  const sku = { ...skuList[0]!, prodName: '苹果', actualStocks: 1 }
  const before = () => saveOrderDraft([{ basketCount: 3, shopId, prodId: 1, skuId: sku.id, sku }])
  const screen = await openPage(QUERY, { platform, before })
  await screen.tap('增加')
  await screen.tap('减少')
  expect(screen.query('.count')!.textContent).toBe('2')
})
