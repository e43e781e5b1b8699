import { expect, test } from 'vitest'
import { createPlatform, type Platform } from '~platform/index'
import { statusOf } from '~platform/domains/mall/lifecycle/orderLife'
import { products } from '~platform/domains/mall/records/goods'
import { orders } from '~platform/domains/mall/records/orders'
import { openPage } from '~test/page'

/** Opens the page with this quantity of each product's first SKU. */
function openConfirmation(counts: Record<number, unknown>, platform = createPlatform()) {
  const prodList = Object.entries(counts).map(([goodsId, num]) => {
    const sku = Object.assign(platform.db(products).need(goodsId, '').skuList[0]!, { price: 20.1, oriPrice: 25, actualStocks: 50 })
    return { goodsId, skuId: sku.id, num }
  })
  const orderDetail = JSON.stringify({ prodList: [...prodList, { goodsId: 1, skuId: 999, num: 1 }] })
  return openPage(`/pages/shoppingCart/shoppingCartOrdercheck?orderDetail=${encodeURIComponent(orderDetail)}`, { platform })
}
const newOrders = (platform: Platform) => platform.db(orders).list(({ createdAt }) => Date.now() - createdAt < 60_000)

test('creates a single unpaid order and opens it for payment', async () => {
  const screen = await openConfirmation({ 1: 8 })
  await screen.see('共减￥39.2元')
  await screen.tap('增加')
  await screen.tap('增加')
  await screen.see('180.90')
  await screen.tap('微信')
  await screen.tap('枫林花园')
  await screen.tap('滨江')
  await screen.tap('确定')

  screen.reply('/order/buy', { code: 900, msg: '活动太火爆了' }, { once: true })
  await screen.tap('提交订单')
  expect([screen.toasts(), screen.route().path]).toEqual([['活动太火爆了'], '/pages/shoppingCart/shoppingCartOrdercheck'])

  const button = screen.queryAll('button').find(({ textContent }) => textContent?.trim() === '提交订单')!
  for (let tap = 0; tap < 5; tap += 1) button.click()
  await screen.see('待支付')
  const [order, ...more] = newOrders(screen.platform)
  expect(more).toEqual([])
  expect([statusOf(order!), order!.lines[0]!.goods.skuNum, order!.receiver.confirm_person]).toEqual([6, 9, '陈默'])
  expect(order!.receiver.area_name).toBe('滨江区')
  expect(screen.route()).toEqual({ path: '/pagesA/orderDetail/index', query: { ids: `${order!.id}` } })
  await screen.tap('支付')
  expect(screen.query('[role=radio][aria-checked=true]')?.textContent).toContain('微信')
})

test.each([
  ['-2', 1],
  ['x', 1],
  ['2.9', 2],
  [40, 9],
])('reads a quantity of %s in the URL as %i', async (num, count) => {
  const screen = await openConfirmation({ 1: num })
  await screen.see((count * 20.1).toFixed(2))
})

test('says that there is nothing to buy when the goods in the URL are no longer sold', async () => {
  const screen = await openConfirmation({})
  await screen.see('没有要购买的商品')
  expect(screen.queryAll('[role=radio]')).toEqual([])
})

test('opens the list of unpaid orders for goods from several shops', async () => {
  const screen = await openConfirmation({ 1: 1, 6: 1 })
  expect(screen.queryAll('h2')).toHaveLength(2)
  await screen.tap('提交订单')
  expect(screen.route()).toEqual({ path: '/pagesA/orderList/index', query: { curOrderStatus: '6' } })
  expect(newOrders(screen.platform).map(statusOf)).toEqual([6, 6])
})

test('a retry after a lost reply keeps an earlier order of the same goods to another address', async () => {
  const gift = await openConfirmation({ 1: 1 })
  await gift.see('枫林花园')
  await gift.tap('提交订单')

  const { platform } = gift
  const screen = await openConfirmation({ 1: 1 }, platform)
  await screen.tap('枫林花园')
  await screen.tap('滨江')
  await screen.tap('确定')
  screen.loseReply('POST /order/buy')
  await screen.tap('提交订单')
  await screen.tap('提交订单')
  expect(newOrders(platform).map(statusOf)).toEqual([6, 4, 6])
})
