import { expect, test } from 'vitest'
import { userAddresses } from '~platform/domains/places/addressBook'
import { products } from '~platform/domains/mall/records/goods'
import { orders } from '~platform/domains/mall/records/orders'
import { statusOf } from '~platform/domains/mall/lifecycle/orderLife'
import { demoUser } from '~platform/domains/people/records'
import type { Platform } from '~platform/index'
import { createAgencyBasket } from '~test/cart'
import { openPage, type OpenOptions, type Screen } from '~test/page'

const PAGE = '/pagesA/agent/orderCheck'

/** Opens the checkout with five pieces at 51 yuan, all going to the agent's first address. */
const openCheckout = (options: OpenOptions = {}, url = PAGE) =>
  openPage(url, {
    as: 'seller',
    platform: createAgencyBasket([{ prodId: 7, price: 60, count: 5, isSelected: true, stock: 20 }]),
    ...options,
  })
const sellerAddresses = (platform: Platform) => platform.db(userAddresses).list({ userId: demoUser.seller })
const newOrders = (platform: Platform) =>
  platform.db(orders).list(({ createdAt, isDeleted }) => Date.now() - createdAt < 60_000 && !isDeleted)
const submissions = (screen: Screen, submit: 0 | 1) => screen.sent.to('/dealer/order/submit').filter(({ body }) => body.submit === submit)
const sentQuantities = (screen: Screen) => screen.sent.last('/dealer/order/submit')!.body.buyList.map(({ num }: { num: number }) => num)

/** Moves this many pieces of the first goods row to the first of the other addresses. */
async function splitOrder(screen: Screen, count: number) {
  await screen.tap('支持选择多个收货地址')
  await screen.tap('修改地址')
  await screen.tap(screen.query('.one > button')!)
  for (let piece = 1; piece < count; piece += 1) await screen.tap(screen.query('.one [aria-label=增加]')!)
  await screen.tap('确认修改')
  await screen.tap('继续下单')
}
async function closePayment(screen: Screen) {
  await screen.see('支付宝')
  await screen.tap('关闭')
  await screen.gone('支付宝')
}

test('goods split between two addresses are priced, ordered once, and paid with the order number only', async () => {
  const screen = await openCheckout()
  await screen.see('￥255.00')
  await splitOrder(screen, 2)
  expect(sentQuantities(screen)).toEqual([3, 2])
  await screen.type('可填写备注', ' 分开包装 ')
  await screen.tap('提交订单')
  await closePayment(screen)
  await screen.tap('提交订单')
  expect(submissions(screen, 1)).toHaveLength(1)
  await screen.tap('可用余额')
  await screen.tap(screen.query('button.pay')!)
  expect(screen.sent.last('/dealer/order/pay/balance')!.body).toEqual({ orderNumber: expect.stringMatching(/^D/) })
  expect(screen.route().path).toBe('/pagesA/orderPaySuccess/index')
  expect(newOrders(screen.platform).map((order) => [statusOf(order), order.remark, order.lines.length])).toEqual([[1, '分开包装', 2]])
})

test('a shop gets the remarks for all price bands', async () => {
  const goods = { isSelected: true, stock: 20 }
  const platform = createAgencyBasket([
    { prodId: 7, price: 60, count: 5, ...goods },
    { prodId: 14, price: 1000, count: 2, ...goods },
  ])
  const screen = await openCheckout({ platform })
  await screen.see('千元区')
  await screen.type('可填写备注', '分开包装', { at: 0 })
  await screen.type('可填写备注', '周末送货', { at: 1 })
  await screen.tap('提交订单')
  expect(newOrders(platform).map(({ remark }) => remark)).toEqual(['分开包装；周末送货'])
})

test('leaving without paying tells where the order is, because its goods have left the basket', async () => {
  const screen = await openCheckout()
  await screen.see('￥255.00')
  await screen.tap('提交订单')
  await closePayment(screen)
  await screen.back()
  expect(screen.toasts()).toEqual(['订单已提交，请到订单列表付款'])
})

test('reports a price that has risen since it was shown, but not the first price', async () => {
  const screen = await openCheckout()
  await screen.see('￥255.00')
  const product = screen.platform.db(products).need(7, '')
  product.price = product.skuList[0]!.price = 100
  await screen.tap('提交订单')
  await closePayment(screen)
  expect(screen.toasts()).toEqual(['价格有变动：原￥255.00，现￥425.00'])
})

test('a submitted order that changes is settled again before it can be paid', async () => {
  const screen = await openCheckout()
  await screen.see('￥255.00')
  await splitOrder(screen, 2)
  await screen.tap('提交订单')
  await closePayment(screen)

  // Changes the address in the main list while the settlement fails.
  screen.reply('/dealer/order/settlement', { code: 500, msg: '系统繁忙' }, { once: true })
  await screen.tap(screen.queryAll('button.place')[1]!)
  await screen.tap(screen.query('.one > button')!)
  await screen.tap('确认修改')
  expect(screen.toasts()).toContain('系统繁忙')
  const settlementCount = screen.sent.to('/dealer/order/settlement').length
  await screen.tap('提交订单')
  await screen.see('支付宝')
  expect(screen.sent.to('/dealer/order/settlement')).toHaveLength(settlementCount + 1)
  expect(sentQuantities(screen)).toEqual([4, 1])
  expect(newOrders(screen.platform).filter((order) => statusOf(order) === 6)).toHaveLength(1)
})

test('shows no total in the basket or at the checkout before it is known', async () => {
  const failOnce =
    (address: string): OpenOptions['before'] =>
    ({ reply }) =>
      reply(address, { code: 500, msg: '系统繁忙' }, { once: true })
  const basket = await openCheckout({ before: failOnce('/dealer/basket/list') }, '/pagesA/agent/basket')
  expect(basket.text()).not.toContain('￥')
  const check = await openCheckout({ before: failOnce('/dealer/order/submit') })
  await check.see('￥51.00')
  expect(check.text().match(/￥[\d.]+/g)).toEqual(['￥51.00'])
  await check.tap('提交订单')
  await check.see('￥255.00')
})

test('ignores the late reply to an earlier price request', async () => {
  const screen = await openCheckout()
  await screen.see('￥255.00')
  const arrive = screen.hold('/dealer/order/submit', { code: 200, data: { actualPay: 999, totalAmount: 999, freight: 0, discount: 0 } })
  const chooseAddress = async (place: number) => {
    await screen.tap(screen.query('.address-card')!)
    screen.queryAll('.one > button')[place]!.click()
  }
  await chooseAddress(1)
  screen.reply('/dealer/order/submit', { code: 200, data: { actualPay: 111, totalAmount: 111, freight: 0, discount: 0 } }, { once: true })
  await chooseAddress(0)
  await screen.see('￥111.00')
  await arrive()
  expect(screen.text()).not.toContain('￥999')
})

test('continues a settled order with its own prices, and can still split it between addresses', async () => {
  const detail = {
    id: 1,
    orderNumber: 'D1',
    orderStatus: null,
    createTime: '2026-05-01 10:00:00',
    actualPrice: '260.00',
    totalPrice: '255.00',
    discount: '0.00',
    transportFee: '5.00',
  }
  const goods = { childId: 1, orderId: 1, prodName: '帆布包', skuName: '白', skuPic: '', price: '51.00', num: 5, skuId: 7001, regionId: 1 }
  const region = [
    { id: 1, amount: 100, goodsList: [goods] },
    { id: 2, amount: 1000, goodsList: null },
  ]
  const before: OpenOptions['before'] = ({ reply }) => reply('/dealer/order/info/D1', { code: 200, data: { ...detail, region } })
  const screen = await openCheckout({ before }, `${PAGE}?orderNumber=D1`)
  await screen.see('￥260.00')
  expect(screen.sent.to('/dealer/order/settlement')).toEqual([])
  expect(screen.sent.to('/dealer/order/submit')).toEqual([])
  screen.reply('/dealer/order/submit', { code: 200, data: { actualPay: 265, totalAmount: 255, freight: 10, discount: 0 } })
  await splitOrder(screen, 1)
  await screen.see('￥265.00')
  expect(screen.sent.last('/dealer/order/submit')!.body).toMatchObject({
    orderNumber: 'D1',
    buyList: [
      { skuId: 7001, num: 4 },
      { skuId: 7001, num: 1 },
    ],
  })
  expect(screen.text()).toContain('百元区')
})

test('explains an order below the minimum amount, and does not order when the server replies with a warning', async () => {
  const small = createAgencyBasket([{ prodId: 7, price: 60, isSelected: true }])
  const screen = await openCheckout({ platform: small })
  await screen.see('您当前订单百元区商品合计未满100元，不符合支付条件，请继续选购商品')

  const other = await openCheckout()
  await other.see('￥255.00')
  other.reply('/dealer/order/submit', { code: 900, msg: '活动太火爆了' }, { once: true })
  await other.tap('提交订单')
  expect(other.toasts()).toEqual(['活动太火爆了'])
  expect(other.text()).not.toContain('支付宝')
})

test('goods for a deleted address go to the default address', async () => {
  const screen = await openCheckout()
  await screen.see('￥255.00')
  await splitOrder(screen, 2)
  await screen.tap('支持选择多个收货地址')
  await screen.tap('修改地址')
  const [home] = sellerAddresses(screen.platform)
  const { info, consignee, phone } = home!
  expect(screen.query('.present')!.textContent).toContain(`${info}${consignee} ${phone.slice(0, 3)}****`)
  await screen.tap('+ 新增地址')
  screen.platform.db(userAddresses).removeAll(({ id, userId }) => userId === demoUser.seller && id !== home!.id)
  await screen.back()
  await screen.settle()
  expect(sentQuantities(screen)).toEqual([5])
})

test('without any address, only asks the agent to add one', async () => {
  const platform = createAgencyBasket([{ prodId: 7, price: 60, count: 5, isSelected: true }])
  platform.db(userAddresses).removeAll(() => true)
  const screen = await openCheckout({ platform })
  await screen.see('请先添加一个收货地址')
  expect(screen.sent.to('/dealer/basket/list')).toEqual([])
  await screen.tap('立即添加')
  expect(screen.route().path).toBe('/pagesA/mine/receivAddress')
})
