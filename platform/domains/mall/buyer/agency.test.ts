import { afterEach, beforeEach, expect, test } from 'vitest'
import type { PriceZone } from '@/api/dealer'
import type { MallOrder } from '@/api/orders'
import { createPlatform, type Platform } from '../../../index'
import { signIn, testCaller } from '../../../testCaller'
import { products, type Product } from '../records/goods'
import { orders } from '../records/orders'

let platform: Platform
let call: ReturnType<typeof testCaller>
let agent: string
beforeEach(async () => {
  platform = createPlatform({ now: Date.UTC(2026, 4, 1, 4) })
  call = testCaller(platform)
  agent = await signIn(platform, '13800000001')
})
afterEach(() => platform.close())

/** Sets the price of a shop's first product. Agents pay 85% of it: 51 or 85 in these tests, both in the lowest price band. */
function cheapGoods(shopId: number, price: number): Product {
  const product = platform.db(products).list({ shopId })[0]!
  Object.assign(product, { price })
  Object.assign(product.skuList[0]!, { price, actualStocks: 10 })
  return product
}
const bands = async (): Promise<PriceZone[]> => (await call('POST /dealer/basket/list', {}, agent)).data
const listed = async (): Promise<MallOrder[]> => (await call('GET /dealer/order/listV2?pageNum=1&pageSize=50', undefined, agent)).rows

test('an agent can split an order between addresses, and change the split until it is paid', async () => {
  const product = cheapGoods(8, 60)
  const [sku] = product.skuList
  const { data: regions } = await call('GET /dealer/region')
  const { rows } = await call('POST /dealer/region/product/list/1/500', { regionId: regions[0].id, status: 1 })
  expect(rows.find(({ id }: Product) => id === product.id)).toMatchObject({ price: 51 })

  await call('POST /dealer/basket/add', { skuId: sku!.id, prodId: product.id, shopId: 8, basketCount: 1 }, agent)
  const [lowest, ...others] = await bands()
  expect(lowest).toMatchObject({ id: 1, amount: 100, baskets: [{ basketCount: 1, regionId: 1, sku: { id: sku!.id, price: 51 } }] })
  expect(others.flatMap(({ baskets }) => baskets)).toEqual([])
  expect(await call('POST /dealer/order/settlement', { buyList: [{ skuId: sku!.id, num: 1 }] }, agent)).toMatchObject({
    code: 900,
    msg: '百元区商品合计未满100元',
  })

  const { data: settled } = await call('POST /dealer/order/settlement', { buyList: [{ skuId: sku!.id, num: 9 }] }, agent)
  expect((await listed())[0]).toMatchObject({ orderNumber: settled.orderNumber, orderStatus: null, orderChildList: null })
  const { data: draft } = await call(`GET /dealer/order/info/${settled.orderNumber}`, undefined, agent)
  expect(draft).toMatchObject({ orderStatus: null, region: [{ id: 1, goodsList: [{ num: 9 }] }, { goodsList: null }, { goodsList: null }] })

  const [home, office] = (await call('GET /user/getAddress', undefined, agent)).rows
  const submit = (...parts: [num: number, address: number][]) =>
    call(
      'POST /dealer/order/submit',
      { orderNumber: settled.orderNumber, submit: 1, buyList: parts.map(([num, address]) => ({ skuId: sku!.id, num, address })) },
      agent,
    )
  expect((await submit([9, home.id])).code).toBe(200)
  // Ordering more than is in stock is refused and leaves the order unchanged.
  expect((await submit([11, home.id])).msg).toContain('库存不足')
  expect(sku!.actualStocks).toBe(1)
  expect((await submit([4, home.id], [5, office.id])).code).toBe(200)
  expect(sku!.actualStocks).toBe(1)
  expect((await listed()).filter(({ orderNumber }) => orderNumber === settled.orderNumber)).toMatchObject([
    { orderStatus: '6', totalPrice: '459.00' },
  ])

  await call('POST /dealer/order/pay/balance', { orderNumber: settled.orderNumber }, agent)
  expect((await submit([9, home.id])).code).toBe(500)
  platform.schedule.advance(12_000)
  const { data: order } = await call(`GET /dealer/order/info/${settled.orderNumber}`, undefined, agent)
  const [{ goodsList }] = order.region
  expect(goodsList.map(({ receiverInfo }: { receiverInfo: string }) => JSON.parse(receiverInfo).confirm_id)).toEqual([home.id, office.id])
  expect(new Set(goodsList.map(({ logisticsNo }: { logisticsNo: string }) => logisticsNo)).size).toBe(2)
})

test('deletes only the chosen draft, and only for its owner', async () => {
  const [sku] = cheapGoods(8, 100).skuList
  const settle = async (num: number) =>
    (await call('POST /dealer/order/settlement', { buyList: [{ skuId: sku!.id, num }] }, agent)).data.orderNumber as string
  const [first, second] = [await settle(5), await settle(6)]
  const drafts = async () => (await listed()).flatMap(({ orderNumber, orderStatus }) => (orderStatus === null ? orderNumber : []))
  expect(await drafts()).toEqual([second, first])
  expect((await call(`POST /dealer/order/del/${first}`, undefined, await signIn(platform))).code).toBe(500)
  expect((await call(`POST /dealer/order/del/${first}`, undefined, agent)).code).toBe(200)
  expect(await drafts()).toEqual([second])
})

test('only agents can check out, and they can get a refund for goods that are out of stock', async () => {
  const { skuList } = cheapGoods(8, 100)
  expect((await call('POST /dealer/order/settlement', { buyList: [{ skuId: skuList[0]!.id, num: 5 }] }, await signIn(platform))).msg).toBe(
    '您还不是产品代理',
  )
  const [line] = platform.db(orders).find(({ kind, userId, lines }) => kind === 'dealer' && userId === 1 && lines[0]!.status === 7)!.lines
  const apply = (serveType: number) =>
    call(
      'POST /dealer/order/serveOrder',
      { list: [{ orderId: line!.id, serveType, applyReason: '缺货', price: line!.total / 100 }] },
      agent,
    )
  expect((await apply(2)).code).toBe(500)
  expect((await apply(1)).code).toBe(200)
  platform.schedule.advance(20_000)
  expect(line).toMatchObject({ status: 5, refunded: line!.total })
})

test('the pick-up person of a warehouse order can be chosen after ordering', async () => {
  const buyer = await signIn(platform)
  const { data: shop } = await call('POST /warehouse/product/list/1/1', { shopId: 904 }, buyer)
  const { data: goods } = await call(`GET /warehouse/product/${shop.data[0].id}`, undefined, buyer)
  const sku = goods.skuList.find(({ actualStocks }: { actualStocks: number }) => actualStocks > 2)
  const order = { buyList: [{ skuId: sku.id, num: 2 }] }
  const { data: created } = await call('POST /warehouse/order/buy', order, buyer)
  expect((await call('POST /warehouse/order/buy', order, buyer)).data).toEqual(created)
  const find = async (): Promise<MallOrder> =>
    (await call('POST /warehouse/order/list', { orderNumber: created.orderNumber }, buyer)).rows[0]
  const placed = await find()
  expect(placed).toMatchObject({ orderStatus: '6', transportFee: '0.00' })
  expect(JSON.parse(placed.address!)).toMatchObject({ city_name: '杭州市' })

  expect((await call('POST /warehouse/pickup/add', { userName: '何以宁', phone: '12345', isDefault: '0' }, buyer)).code).toBe(500)
  await call('POST /warehouse/pickup/add', { userName: '何以宁', phone: '13900000001', isDefault: '1' }, buyer)
  const { rows } = await call('POST /warehouse/pickup/list', {}, buyer)
  expect(rows.map(({ isDefault }: { isDefault: string }) => isDefault)).toEqual(['0', '0', '1'])
  const named = (pickupId: number) => call('POST /warehouse/order/update', { orderId: placed.id, receiverInfoDto: { pickupId } }, buyer)
  expect((await named(3)).code).toBe(500) // Another user's pick-up person.
  expect((await named(rows[2].id)).code).toBe(200)
  expect(JSON.parse((await find()).orderChildList![0]!.receiverInfo!)).toMatchObject({ confirm_person: '何以宁', pickupId: rows[2].id })
})
