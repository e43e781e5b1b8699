import { expect, test, vi } from 'vitest'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { localCoupons } from '~platform/domains/localShops/coupons'
import { localBaskets } from '~platform/domains/localShops/records'
import { demoUser } from '~platform/domains/people/records'
import { takeoutGoods } from '~platform/domains/takeout/records/goods'
import { takeoutOrders } from '~platform/domains/takeout/records/orders'
import { takeoutShops } from '~platform/domains/takeout/records/shops'
import { openPage, type Screen } from '~test/page'

const CART = '/pagesA/takeout/car/index'
const CHECK = '/pagesA/takeout/car/orderCheck'
const SHOP = { noodles: 2, milkTea: 7, pharmacy: 9, fruit: 12 }
const names = { [SHOP.noodles]: '老街片儿川面馆', [SHOP.milkTea]: '青柠奶茶铺', [SHOP.pharmacy]: '安心大药房', [SHOP.fruit]: '鲜果集' }

/** Creates a platform with goods in the buyer's baskets. Goods are given by their shop and their position in its menu. */
function fillBaskets(...rows: [shopId: number, place: number, count: number][]) {
  // Three in the afternoon: the shops are open.
  const platform = createPlatform({ now: new Date(2026, 4, 1, 15).getTime() })
  const added = rows.map(([shopId, place, count]) => {
    const goods = platform.db(takeoutGoods).list({ shopId })[place]!
    const skuId = goods.skuList[0]!.id
    const { id } = platform.db(localBaskets).add({ family: 'takeout', userId: demoUser.buyer, shopId, skuId, count })
    return { id, skuId, name: goods.prodName }
  })
  return { platform, rows: added }
}
/** Menu position of the pharmacy's first prescription medicine. */
const PRESCRIBED = 5

const quotes = (screen: Screen) => screen.sent.to('/takeout/order/buy').map(({ body }) => body)
const checkoutButton = (screen: Screen) => screen.queryAll('footer button').at(-1)!
const isCheckoutEnabled = (screen: Screen) => !checkoutButton(screen).classList.contains('grey')

test('the cart starts with nothing chosen, prices each choice, and passes the selection to the checkout', async () => {
  const { platform, rows } = fillBaskets([SHOP.fruit, 1, 2], [SHOP.noodles, 0, 2], [SHOP.noodles, 3, 1])
  platform.db(takeoutShops).need(SHOP.noodles, '').moq = 20
  const screen = await openPage(CART, { platform })
  expect(quotes(screen)).toEqual([{ buyList: [], receiverInfo: { confirm_id: '' }, submit: 0 }])
  expect(isCheckoutEnabled(screen)).toBe(false)
  await screen.tap('一键结算')
  expect(screen.route().path).toBe(CART)

  await screen.tap(`选择${rows[2]!.name}`)
  await screen.see(/差￥3(\.00)?起送/)
  await screen.tap(checkoutButton(screen))
  expect(screen.route().path).toBe(CART)
  await screen.tap(`选择${rows[1]!.name}`)
  await screen.tap(`选择${names[SHOP.fruit]}`)
  expect(screen.queryAll('[aria-checked=true]')).toHaveLength(6)
  expect(quotes(screen).at(-1).buyList).toEqual([
    { skuId: rows[2]!.skuId, num: 1 },
    { skuId: rows[1]!.skuId, num: 2 },
    { skuId: rows[0]!.skuId, num: 2 },
  ])
  await screen.tap(`选择${names[SHOP.noodles]}`)
  expect(isCheckoutEnabled(screen)).toBe(true)
  await screen.tap('一键结算')
  expect(screen.route().path).toBe(CHECK)
  expect(JSON.parse(screen.route().query.selectObj!)).toEqual({ [SHOP.noodles]: [], [SHOP.fruit]: [rows[0]!.id] })
})

test('the checkout does not open after the buyer has left the cart', async () => {
  const { platform } = fillBaskets([SHOP.noodles, 0, 2])
  const screen = await openPage('/pagesA/takeout/index', { platform })
  nav.push(CART)
  await screen.settle()
  const arrive = screen.hold('/takeout/order/buy')
  await screen.tap('全选')
  await screen.tap('一键结算')
  await screen.back()
  await arrive()
  expect(screen.route().path).toBe('/pagesA/takeout/index')
})

test('counts every quick tap on plus, confirms before removing a row, and deselects goods that were removed elsewhere', async () => {
  const { platform, rows } = fillBaskets([SHOP.noodles, 0, 1], [SHOP.noodles, 3, 1])
  const screen = await openPage(CART, { platform })
  await screen.tap('全选')
  const [plus] = screen.queryAll('[aria-label=增加]')
  plus!.click()
  plus!.click()
  await screen.settle()
  expect(platform.db(localBaskets).get(rows[0]!.id)!.count).toBe(3)
  expect(screen.queryAll('.count').map(({ textContent }) => textContent)).toEqual(['3', '1'])
  expect(quotes(screen).at(-1).buyList[0].num).toBe(3)

  screen.fail('/takeout/basket/update', { once: true })
  await screen.tap(plus!)
  expect(screen.queryAll('.count')[0]!.textContent).toBe('3')

  await screen.tap(screen.queryAll('[aria-label=减少]')[1]!)
  await screen.see('确认要删除该商品吗？')
  await screen.tap('取消')
  expect(platform.db(localBaskets).count()).toBe(2)

  await screen.tap(names[SHOP.noodles]!)
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/store/index', query: { shopId: `${SHOP.noodles}` } })
  platform.db(localBaskets).remove(rows[0]!.id)
  await screen.back()
  expect(quotes(screen).at(-1).buyList).toEqual([{ skuId: rows[1]!.skuId, num: 1 }])
  expect(screen.queryAll('[aria-checked=true]')).toHaveLength(3)

  await screen.tap('编辑')
  await screen.tap('删除', { near: '全选' })
  await screen.see('购物车空空如也，快去选购吧~')
  expect(screen.query('footer')).toBeNull()
})

test('plus adds to what was put into the basket in the shop, even while the cart is reloading', async () => {
  const { platform, rows } = fillBaskets([SHOP.noodles, 9, 1])
  const screen = await openPage(CART, { platform })
  await screen.tap(names[SHOP.noodles]!)
  await screen.tap('增加', { near: rows[0]!.name })
  await screen.tap('增加', { near: rows[0]!.name })
  const arrive = screen.hold('/takeout/basket/list')
  await screen.back()
  await screen.tap('增加')
  await arrive()
  await screen.settle()
  expect([platform.db(localBaskets).get(rows[0]!.id)!.count, screen.query('.count')!.textContent]).toEqual([4, '4'])
})

test('removes a row without waiting for the cart to reload, and keeps a newly opened confirmation', async () => {
  const { platform, rows } = fillBaskets([SHOP.noodles, 0, 1], [SHOP.noodles, 3, 1], [SHOP.fruit, 0, 2])
  const screen = await openPage(CART, { platform })
  await screen.tap('全选')
  const reduce = (row: number) => screen.tap(screen.queryAll('[aria-label=减少]')[row]!)
  const arrive = screen.hold('/takeout/basket/del')
  await reduce(0)
  await screen.tap('确定')
  await screen.back()
  await reduce(1)
  screen.hold('/takeout/basket/list')
  await arrive()
  expect(screen.text()).toContain('确认要删除该商品吗？')
  expect(screen.text()).not.toContain(rows[0]!.name)
  expect(quotes(screen).at(-1).buyList).toEqual([rows[1], rows[2]].map((row, at) => ({ skuId: row!.skuId, num: at + 1 })))
  await screen.tap('确定')
  await screen.gone(rows[1]!.name)
  expect(
    platform
      .db(localBaskets)
      .list()
      .map(({ id }) => id),
  ).toEqual([rows[2]!.id])
})

test('checks out prescription medicine on its own, and continues to the prescription form', async () => {
  const { platform, rows } = fillBaskets([SHOP.noodles, 0, 2], [SHOP.pharmacy, PRESCRIBED, 1])
  const screen = await openPage(CART, { platform })
  await screen.tap('全选')
  expect(screen.toasts()).toEqual(['含处方药，需单独结算'])
  await screen.tap('含处方药')
  expect(screen.route().path).toBe(CART)
  await screen.tap(`选择${names[SHOP.noodles]}`)
  await screen.tap('一键结算')
  await screen.tap('立即支付')
  const { path, query } = screen.route()
  expect([path, query.shopId]).toEqual(['/pagesA/takeout/medicine/editPrescriptionInfo', `${SHOP.pharmacy}`])
  const [order] = platform.db(takeoutOrders).list({ userId: demoUser.buyer, pay: 'open' })
  expect(JSON.parse(query.orderBuyInfo!)).toMatchObject({ orderNumber: order!.orderNumber })
  expect(order!.lines[0]!.skuId).toBe(rows[1]!.skuId)

  // Going back and paying again continues with the same order.
  await screen.back()
  await screen.tap('确认退出')
  await screen.tap('立即支付')
  expect(screen.route().path).toBe(path)
  expect(platform.db(takeoutOrders).list({ userId: demoUser.buyer, pay: 'open' })).toHaveLength(1)
})

const checkoutUrl = ({ rows }: ReturnType<typeof fillBaskets>, ...shops: number[]) =>
  `${CHECK}?selectObj=${encodeURIComponent(JSON.stringify(Object.fromEntries(shops.map((shopId, index) => [shopId, [rows[index]!.id]]))))}`

test('orders from three shops with one payment, each with its own options', async () => {
  const filled = fillBaskets([SHOP.noodles, 0, 2], [SHOP.milkTea, 0, 2], [SHOP.fruit, 1, 2])
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles, SHOP.milkTea, SHOP.fruit), { platform: filled.platform })
  const infos = () => screen.sent.last('/takeout/order/buyV2')!.body.buyInfos
  const confirm_id = infos()[0].receiverInfo.confirm_id
  expect(infos()).toEqual(
    filled.rows.map(({ skuId }) => ({ buyList: [{ skuId, num: 2 }], receiverInfo: { confirm_id }, cutleryNum: 1, remark: '' })),
  )
  expect(screen.sent.last('/takeout//business/time/area/v2')!.body).toHaveLength(3)

  await screen.tap('配送时间', { near: names[SHOP.milkTea] })
  await screen.tap('明天')
  const slot = screen.queryAll('[role=radio]')[1]!.querySelector('span')!.firstChild!.textContent!.trim()
  await screen.tap(slot)
  await screen.see(`预计 ${slot} 送达`)
  await screen.tap('有可用优惠券', { near: names[SHOP.noodles] })
  await screen.tap('确定')
  await screen.tap('口味、偏好等要求', { near: names[SHOP.fruit] })
  await screen.type('备注', '要熟一点的')
  await screen.tap('确定保存')
  const buyInfos = infos()
  expect(buyInfos.map(({ reserveDeliveryTime }: { reserveDeliveryTime?: string }) => reserveDeliveryTime)).toEqual([
    undefined,
    slot,
    undefined,
  ])
  expect(buyInfos.map(({ couponId }: { couponId?: number }) => !!couponId)).toEqual([true, false, false])
  expect(buyInfos[2].remark).toBe('要熟一点的')

  // A refused order can be tried again.
  screen.reply('/takeout/order/buyV2', { code: 900, msg: '店铺繁忙' }, { once: true })
  await screen.tap('立即支付')
  expect(screen.toasts()).toContain('店铺繁忙')
  expect(screen.text()).not.toContain('可用余额')

  const pay = screen.queryAll('footer button').at(-1)!
  pay.click()
  pay.click()
  await screen.settle()
  const orders = filled.platform.db(takeoutOrders).list({ userId: demoUser.buyer, pay: 'open' })
  expect(orders).toHaveLength(3)
  await screen.tap('可用余额')
  await screen.tap(screen.query('button.pay')!)
  expect(screen.sent.last('/takeout/order/pay/balance')!.body).toMatchObject({ orderNumber: orders[0]!.checkoutNumber })
  expect(orders.map(({ pay: state }) => state)).toEqual(['paid', 'paid', 'paid'])
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/order/index', query: {} })
  expect(screen.toasts()).toContain('支付成功')
})

test('a coupon that is used in one shop is not offered in another, which then gets the next best', async () => {
  const filled = fillBaskets([SHOP.noodles, 1, 3], [SHOP.fruit, 1, 3])
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles, SHOP.fruit), { platform: filled.platform })
  for (const shop of [SHOP.noodles, SHOP.fruit]) {
    await screen.tap('有可用优惠券', { near: names[shop] })
    await screen.tap('确定')
  }
  await screen.see('-￥8')
  await screen.see('-￥3')
  await screen.see('已优惠￥11.00')
  await screen.tap('-￥8')
  await screen.see(/外卖红包.*已用于本次结算的其他店铺/s)
})

test('lets the buyer deselect a coupon that became invalid during the checkout', async () => {
  const filled = fillBaskets([SHOP.noodles, 0, 2])
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles), { platform: filled.platform })
  await screen.tap('有可用优惠券')
  await screen.tap('确定')
  for (const coupon of filled.platform.db(localCoupons).list()) coupon.isUsed = true
  await screen.tap('立即支付')
  await screen.see('优惠券不可用，请重新选择')
  await screen.tap('优惠券')
  await screen.tap('确定')
  await screen.tap('立即支付')
  await screen.see('可用余额')
})

test('orders the rest of the cart when one of its shops no longer exists', async () => {
  const filled = fillBaskets([SHOP.noodles, 0, 2])
  const screen = await openPage(CART, {
    platform: filled.platform,
    before: ({ reply }) =>
      reply('/takeout/basket/list', async (_, ask) => {
        const { data, ...rest } = await (await ask()).json()
        return { ...rest, data: [{ shop: null, baskets: data[0].baskets }, ...data] }
      }),
  })
  await screen.tap(`选择${filled.rows[0]!.name}`)
  await screen.tap('一键结算')
  await screen.see('立即支付')
  expect(screen.sent.last('/takeout/order/buyV2')!.body.buyInfos).toMatchObject([{ buyList: [{ skuId: filled.rows[0]!.skuId, num: 2 }] }])
})

test('reports a price that rose while the checkout was open', async () => {
  const filled = fillBaskets([SHOP.noodles, 0, 2])
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles), { platform: filled.platform })
  for (const sku of filled.platform.db(takeoutGoods).list({ shopId: SHOP.noodles })[0]!.skuList) sku.price = 100
  await screen.tap('立即支付')
  await screen.see('可用余额')
  expect(screen.toasts()).toEqual([expect.stringMatching(/^价格有变动：原￥\d\d\.\d\d，现￥2\d\d\.\d\d$/)])
})

test('keeps a booked delivery time until it has passed, then tells the buyer and offers new times', async () => {
  const filled = fillBaskets([SHOP.noodles, 0, 2], [SHOP.fruit, 1, 2])
  const { schedule } = filled.platform
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles, SHOP.fruit), { platform: filled.platform })
  const times = () =>
    screen.sent.last('/takeout/order/buyV2')!.body.buyInfos.map((info: { reserveDeliveryTime?: string }) => info.reserveDeliveryTime)
  async function writeRemark(remark: string) {
    await screen.tap('订单备注', { near: names[SHOP.noodles] })
    await screen.type('备注', remark)
    await screen.tap('确定保存')
  }
  await screen.tap('配送时间', { near: names[SHOP.fruit] })
  await screen.tap('5月1日 16:00-16:30')
  schedule.advance(10 * 60_000)
  await writeRemark('少油')
  expect(times()).toEqual([undefined, '5月1日 16:00-16:30'])
  schedule.advance(30 * 60_000)
  await writeRemark('少盐')
  expect(screen.toasts()).toEqual(['所选时间已不可预约，请重新选择'])
  expect(times()).toEqual([undefined, undefined])

  schedule.advance(24 * 3600_000)
  await screen.tap('配送时间', { near: names[SHOP.fruit] })
  await screen.tap('5月2日 17:00-17:30')
  expect(times()).toEqual([undefined, '5月2日 17:00-17:30'])
})

test('adding a remark replaces the order whose reply was lost', async () => {
  const filled = fillBaskets([SHOP.noodles, 0, 2])
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles), { platform: filled.platform })
  const open = () => filled.platform.db(takeoutOrders).list({ userId: demoUser.buyer, pay: 'open', shopId: SHOP.noodles })
  screen.loseReply('/takeout/order/buyV2')
  await screen.tap('立即支付')
  expect(open().map(({ remark }) => remark)).toEqual([''])
  await screen.tap('口味、偏好等要求')
  await screen.type('备注', '少油')
  await screen.tap('确定保存')
  await screen.tap('立即支付')
  await screen.see('可用余额')
  expect(open().map(({ remark }) => remark)).toEqual(['少油'])
})

/** Opens the address editor from the sheet of a checkout, and saves an address whose reply does not arrive yet. */
async function saveAddressSlowly() {
  const filled = fillBaskets([SHOP.noodles, 0, 2])
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles), { platform: filled.platform })
  await screen.tap(screen.query('.address')!)
  await screen.tap('修改', { near: '枫林花园' })
  await screen.type('收件人', '林阿姨')
  const arrive = screen.hold('/user/updateAddress')
  await screen.tap('保存')
  return { screen, arrive }
}

test('an address that is saved after the buyer has gone back to the checkout is updated there, and the choice stays open', async () => {
  const { screen, arrive } = await saveAddressSlowly()
  await screen.back()
  const prices = screen.sent.to('/takeout/order/buyV2').length
  await arrive()
  // Its delivery fee may be another one now.
  expect(screen.sent.to('/takeout/order/buyV2')).toHaveLength(prices + 1)
  expect(screen.text()).toMatch(/选择收货地址[^]*林阿姨/)
  await screen.back()
  expect(screen.text()).toMatch(/确认订单[^]*林阿姨/)
})

test('an address that is out of reach after a late edit is not replaced by another one', async () => {
  const { screen, arrive } = await saveAddressSlowly()
  await screen.back()
  await screen.back()
  screen.reply('/takeout/order/getRangeShop', { code: 200, data: { Y: [{ id: 91, info: '父母家' }], N: [] } })
  await arrive()
  await screen.tap('立即支付')
  expect(screen.toasts().at(-1)).toBe('请填写收货地址')
})

test('the editor closes at once if its address was saved while the map was open', async () => {
  const { screen, arrive } = await saveAddressSlowly()
  await screen.tap('地图')
  await arrive()
  await screen.back()
  expect(screen.route().path).toBe(CHECK)
})

test('tells the buyer that a saved address is out of reach, because the order then goes to another one', async () => {
  const filled = fillBaskets([SHOP.noodles, 0, 2])
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles), { platform: filled.platform })
  await screen.tap(screen.query('.address')!)
  await screen.tap('修改', { near: '江南大道' })
  await screen.tap('保存')
  expect(screen.text()).toMatch(/确认订单\s*文苑路88号/)
  expect(screen.toasts().at(-1)).toBe('该地址超出配送范围，请核对订单信息')
})

test('resets the delivery time for another address, and orders nothing without an address within range', async () => {
  const filled = fillBaskets([SHOP.noodles, 0, 2])
  const screen = await openPage(checkoutUrl(filled, SHOP.noodles), { platform: filled.platform })
  await screen.tap('配送时间')
  await screen.tap(screen.queryAll('[role=radio]')[2]!)
  await screen.see('预计')
  // The address editor is opened from the address sheet.
  await screen.tap(screen.query('.address')!)
  const finished = vi.fn()
  bus.on('addressChoosePopupUpdateFinish', finished)
  const [first, second] = [
    { id: 91, info: '新家' },
    { id: 92, info: '新公司' },
  ]
  screen.reply('/takeout/order/getRangeShop', { code: 200, data: { Y: [first, second], N: [] } }, { once: true })
  screen.reply('/takeout/order/buyV2', { code: 200, data: { actualPay: 1, discount: 0, orders: [{}] } })
  bus.emit('carAddressChoosePopupUpdateAddress', '92')
  await screen.see('新公司')
  await screen.see('立即配送')
  expect(screen.toasts()).toEqual(['地址已更改，请重新选择送达时间'])
  expect(screen.text()).not.toContain('选择收货地址')
  expect(screen.sent.last('/takeout/order/buyV2')!.body.buyInfos[0].receiverInfo).toEqual({ confirm_id: 92 })
  expect(finished).toHaveBeenCalledOnce()

  await screen.tap('新公司')
  screen.reply('/takeout/order/getRangeShop', { code: 200, data: { Y: [], N: [first] } })
  bus.emit('carAddressChoosePopupUpdateAddress', 91)
  await screen.see('填写地址后可选')
  await screen.tap('立即支付')
  expect(screen.toasts()).toContain('请填写收货地址')
  expect(screen.sent.to('/takeout/order/buyV2').every(({ body }) => body.submit === 0)).toBe(true)
  bus.off('addressChoosePopupUpdateFinish', finished)
})
