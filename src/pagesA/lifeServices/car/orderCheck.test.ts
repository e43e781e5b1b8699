import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import { lifeOrders } from '~platform/domains/life/records/orders'
import { lifeServices } from '~platform/domains/life/records/services'
import { localBaskets } from '~platform/domains/localShops/records'
import { demoUser } from '~platform/domains/people/records'
import { userAddresses } from '~platform/domains/places/addressBook'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const CHECK = '/pagesA/lifeServices/car/orderCheck'
const BUY = '/city/order/buy'
type Kind = 'door' | 'shop'

/** Fills the buyer's basket in a shop that offers both kinds of service. The basket of another shop comes first in the list. */
function fillBasket(...kinds: Kind[]) {
  const platform = createPlatform({ now: new Date(2026, 4, 1, 10).getTime() })
  const services = platform.db(lifeServices).list({ status: 1 })
  const of = (shop: number, kind: Kind) =>
    services.filter(({ shopId, serviceType }) => shopId === shop && serviceType === (kind === 'door' ? 2 : 1))
  const shopId = services.map((service) => service.shopId).find((id) => id > 1 && of(id, 'door').length > 1 && of(id, 'shop').length)!
  const put = ({ shopId: shop, skuList }: (typeof services)[number], count: number) =>
    platform.db(localBaskets).add({ family: 'life', userId: demoUser.buyer, shopId: shop, skuId: skuList[0]!.id, count })
  put(
    services.find((service) => service.shopId === 1)!,
    1,
  )
  const rows = kinds.map((kind, index) => put(of(shopId, kind)[kinds.slice(0, index).filter((other) => other === kind).length]!, index + 1))
  return { platform, shopId, rows, buyList: rows.map(({ skuId, count }) => ({ skuId, num: count })) }
}

const buyRequests = (screen: Screen, submit: 0 | 1) =>
  screen.sent
    .to(BUY)
    .filter(({ body }) => body.submit === submit)
    .map(({ body }) => body)
const payButton = (screen: Screen) => screen.queryAll('footer button').at(-1)!

test('orders services of both kinds once, with a coupon and the remark meant for this shop', async () => {
  const { platform, shopId, buyList } = fillBasket('door', 'shop')
  const screen = await openPage(`${CHECK}?shopId=${shopId}`, { platform })
  const [{ receiverInfo }] = buyRequests(screen, 0)
  expect(buyRequests(screen, 0)).toEqual([{ buyList, receiverInfo: { confirm_id: expect.any(Number) }, submit: 0, remark: '' }])
  await screen.see('× 1')
  await screen.tap('到店使用')
  await screen.see('× 2')

  await screen.tap('订单备注')
  await screen.tap('家有宠物')
  await screen.tap('确定保存')
  await screen.see('家有宠物')
  bus.emit('carPayNotesChange', { shopId: 999, notes: '别家的' })
  expect(globalStore.lifeServices.payNotes).toEqual([])
  await screen.tap('优惠券')
  await screen.tap('确定')
  const { couponId } = buyRequests(screen, 0).at(-1)
  expect(couponId).toBeTruthy()

  const pay = payButton(screen)
  for (let tap = 0; tap < 5; tap += 1) pay.click()
  await screen.see('可用余额')
  expect(buyRequests(screen, 1)).toEqual([{ buyList: buyList.toReversed(), receiverInfo, submit: 1, remark: '家有宠物', couponId }])
  await screen.tap('可用余额')
  await screen.tap('支付')
  const order = platform.db(lifeOrders).find(({ pay: state, remark }) => state === 'paid' && remark === '家有宠物')!
  expect(screen.route()).toEqual({
    path: '/pagesA/lifeServices/order/paySuccess/index',
    query: { payPrice: expect.any(String), orderNumber: order.orderNumber },
  })
})

test('reports a price that rose while the checkout was open', async () => {
  const { platform, shopId, rows } = fillBasket('shop')
  const screen = await openPage(`${CHECK}?shopId=${shopId}`, { platform })
  for (const { skuList } of platform.db(lifeServices).list({ shopId }))
    for (const sku of skuList) if (sku.id === rows[0]!.skuId) sku.price = 1999
  await screen.tap(payButton(screen))
  await screen.see('可用余额')
  expect(screen.toasts()).toEqual([expect.stringMatching(/^价格有变动：原￥\d+\.\d\d，现￥1999\.00$/)])
})

test("does not show the default refund rule while a service's own rule is missing", async () => {
  const { platform, shopId, rows } = fillBasket('shop')
  const service = platform.db(lifeServices).find(({ skuList }) => skuList.some(({ id }) => id === rows[0]!.skuId))!
  const screen = await openPage(`${CHECK}?shopId=${shopId}`, {
    platform,
    before: ({ fail }) => fail(`/city/product/${service.id}`, { once: true }),
  })
  expect(screen.text()).not.toContain('退款规则：')
  await screen.tap('退款规则加载失败，点击重试')
  await screen.see('退款规则：未预约且未使用的券可随时申请退款')
})

test('asks for no address for services at the shop, and leaves an unpaid order in the order list', async () => {
  const { platform, shopId } = fillBasket('shop')
  const screen = await openPage(`${CHECK}?shopId=${shopId}`, { platform })
  expect(screen.text()).not.toContain('上门')
  expect(screen.sent.to('/city/order/getRangeShop')).toEqual([])
  screen.reply(BUY, { code: 200, data: { actualPay: '1.00' } }, { once: true })
  await screen.tap(payButton(screen))
  expect(screen.text()).not.toContain('可用余额')
  await screen.tap(payButton(screen))
  expect(buyRequests(screen, 1).map(({ receiverInfo }) => receiverInfo.confirm_id)).toEqual(['', ''])
  await screen.see('可用余额')
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/lifeServices/order/index')
})

test('for home visits, requests no price and no order until an address within range is saved', async () => {
  const { platform, shopId } = fillBasket('door')
  const [address] = platform.db(userAddresses).list({ userId: demoUser.buyer })
  platform.db(userAddresses).removeAll({ userId: demoUser.buyer })
  const screen = await openPage(`${CHECK}?shopId=${shopId}`, { platform })
  await screen.tap(payButton(screen))
  expect(screen.toasts()).toEqual(['请填写收货地址'])
  expect(screen.sent.to(BUY)).toEqual([])

  await screen.tap('请填写上门地址')
  const { id } = platform.db(userAddresses).add(address!)
  bus.emit('carAddressChoosePopupUpdateAddress', id)
  await screen.see('价格明细')
  expect(buyRequests(screen, 0).map(({ receiverInfo }) => receiverInfo.confirm_id)).toEqual([id])
})

test('buys only the rows chosen in the cart, also after a failed load is retried', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { platform, shopId, rows, buyList } = fillBasket('door', 'door')
  const selectObj = encodeURIComponent(JSON.stringify({ 1: [], [shopId]: [rows[1]!.id] }))
  const screen = await openPage(`${CHECK}?shopId=${shopId}&selectObj=${selectObj}`, {
    platform,
    before: ({ fail }) => fail('/city/order/getRangeShop', { once: true }),
  })
  await screen.tap('加载失败，点击重试')
  await screen.tap(payButton(screen))
  expect(buyRequests(screen, 1).map((body) => body.buyList)).toEqual([[buyList[1]]])
  expect(platform.db(localBaskets).get(rows[0]!.id)).toBeTruthy()
})
