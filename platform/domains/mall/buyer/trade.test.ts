import type { BasketGroup } from '@/api/basket'
import type { MallOrder } from '@/api/orders'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createPlatform, type Platform } from '../../../index'
import { signIn, testCaller } from '../../../testCaller'
import { users } from '../../people/records'
import { userAddresses } from '../../places/addressBook'
import { incomesOf, shopClaim } from '../lifecycle/income'
import { products } from '../records/goods'
import { splitByWeight, sumOf } from '../../money/cents'
import { userCoupons } from '../../money/couponRecords'
import { orders } from '../records/orders'
import { warehouseStores } from '../records/stores'
import { findSku } from '../records/skus'

const SECOND = 1000
const DAY = 24 * 3600 * SECOND
const SHIPPED_AFTER = 120 * SECOND

let platform: Platform
let call: ReturnType<typeof testCaller>
let buyer: string
let other: string
beforeEach(async () => {
  platform = createPlatform({ now: Date.UTC(2026, 4, 1, 4) })
  call = testCaller(platform)
  buyer = await signIn(platform)
  other = await signIn(platform, '13800000001')
})
afterEach(() => platform.close())

const stockOf = (skuId: number) => findSku(platform, 'mall', skuId)!.storedSku.actualStocks
const cents = (amount: unknown) => Math.round(Number(amount) * 100)
const balance = async (token = buyer) => cents((await call('GET /user/getBalance', undefined, token)).data.number)

/** One piece of a SKU that the shop has in stock, as checkout requests list it. */
function buyItemOf(shopId: number, at = 0) {
  const product = platform.db(products).list({ shopId })[at]!
  const sku = product.skuList.find(({ actualStocks }) => actualStocks > 3)!
  return { skuId: sku.id, num: 1 }
}

async function buy(buyList: object[], more: { token?: string; couponId?: number | ''; submit?: 0 | 1 } = {}) {
  const { token = buyer, couponId = '', submit = 1 } = more
  const [address] = (await call('GET /user/getAddress', undefined, token)).rows
  return call('POST /order/buy', { buyList, receiverInfo: { confirm_id: address.id }, couponId, submit }, token)
}

const ordersOf = async (filter: object = {}, token = buyer): Promise<MallOrder[]> =>
  (await call('POST /order/list?pageNum=1&pageSize=100', filter, token)).rows

async function orderAt(shopId: number) {
  const { data } = await buy([buyItemOf(shopId)])
  const findIt = async () => (await ordersOf()).find(({ orderNumber }) => orderNumber === data.orderNumber)!
  return { orderNumber: data.orderNumber as string, findIt, order: await findIt() }
}

/** Reports a payment the way a payment provider does. */
const report = (request: object) => testCaller(platform, '')('POST /pay-apps/paid', request)
const reportPaid = (order: string) => report({ way: 'alipay', order })
const payByAlipay = async (payData: object, useBalance = '0') => (await call('POST /order/pay/ali', { ...payData, useBalance }, buyer)).data

const apply = (orderId: unknown, serveType: 1 | 2 | 3, more: object = {}) =>
  call(
    'POST /order/serveOrder',
    { list: [{ orderId, serveType, applyReason: '不想要了', applyReasonId: 1, price: '1000000', supplement: '请处理', ...more }] },
    buyer,
  )
const latestCase = async () => (await call('POST /order/serveOrder/list', { pageNum: 1, pageSize: 1 }, buyer)).data[0]

test('a buyer can order from the basket, return the goods and get the money back', async () => {
  const basket: BasketGroup[] = (await call('POST /product/basket/list', {}, buyer)).data
  expect(basket).toHaveLength(3)
  const ticked = basket.flatMap(({ baskets }) => baskets.filter(({ checked }) => checked))
  const buyList = ticked.map(({ skuId, basketCount }) => ({ skuId, num: basketCount }))
  const { data: quote } = await buy(buyList, { submit: 0 })
  const { data: created } = await buy(buyList, { couponId: quote.usableCoupon[0].id })
  expect(cents(created.actualPay)).toBe(cents(quote.actualPay) - cents(quote.usableCoupon[0].value))
  const left: BasketGroup[] = (await call('POST /product/basket/list', {}, buyer)).data
  expect(left.flatMap(({ baskets }) => baskets).some(({ checked }) => checked)).toBe(false)

  // The balance covers the whole amount, so Alipay is not needed.
  const before = await balance()
  const order = await payByAlipay({ orderNumber: created.orderNumber }, '1')
  expect(order).toBe(1)
  expect(await balance()).toBe(before - cents(created.actualPay))

  const [bought] = (await ordersOf({ orderStatus: 1 })).filter(({ storeId }) => storeId === 12)
  platform.schedule.advance(SHIPPED_AFTER)
  const [line] = (await ordersOf({ id: bought!.id }))[0]!.orderChildList!
  expect(line).toMatchObject({ orderStatus: '2', transList: [{ childOrderId: line!.id }] })
  platform.schedule.advance(60 * SECOND)
  expect((await call('POST /order/confirm', { idList: [line!.id] }, buyer)).code).toBe(200)
  expect(await ordersOf({ id: bought!.id, orderStatus: 8 })).toHaveLength(1)

  await apply(line!.id, 2)
  platform.schedule.advance(8 * SECOND)
  const record = await latestCase()
  expect(record).toMatchObject({ serveStatus: 2, returnsAndRefundsSchedule: 2, price: bought!.actualPay })
  const parcel = { id: record.id, logisticsNo: 'SF1234567890', deliveryCode: 'shunfeng' }
  expect((await call('POST /order/serveOrder/addTransNo', parcel, buyer)).code).toBe(200)
  platform.schedule.advance(65 * SECOND)
  expect(await latestCase()).toMatchObject({ serveStatus: 3, returnsAndRefundsSchedule: 5 })
  expect(await balance()).toBe(before - cents(created.actualPay) + cents(bought!.actualPay))
  expect((await ordersOf({ id: bought!.id }))[0]).toMatchObject({ orderStatus: '5', price: bought!.actualPay })
})

test('the orders of several shops add up to the cent when a coupon is used', async () => {
  const [one, two, three] = [buyItemOf(8), buyItemOf(12), buyItemOf(12, 1)]
  // The mall's demo prices are whole yuan, so set some with cents.
  for (const [{ skuId }, price] of [
    [one, 33.33],
    [two, 10.01],
    [three, 56.67],
  ] as const)
    findSku(platform, 'mall', skuId)!.storedSku.price = price
  const coupon = platform.db(userCoupons).need(1, '')
  Object.assign(coupon, { value: 10, fullUsable: 100.01 })
  const { data: created } = await buy([one, two, three], { couponId: coupon.id })
  expect(created).toMatchObject({ freight: '16.00', discount: '10.00', actualPay: '106.01' })

  const shopOrders = (await ordersOf({ orderStatus: 6 })).filter(({ orderNumber }) => orderNumber.startsWith(created.orderNumber))
  expect(shopOrders).toHaveLength(2)
  expect(shopOrders.reduce((sum, { actualPay }) => sum + cents(actualPay), 0)).toBe(cents(created.actualPay))
  for (const { orderChildList, totalPrice, transportFee, actualPay } of shopOrders) {
    const discounts = orderChildList!.reduce((sum, { couponValue }) => sum + cents(couponValue), 0)
    expect(cents(totalPrice) + cents(transportFee) - discounts).toBe(cents(actualPay))
  }
})

test.each([
  [100, [1, 1, 1], [33, 34, 33]],
  [5, [5, 0, 0], [5, 0, 0]],
  [0, [3, 4], [0, 0]],
  [1, [1, 999], [0, 1]],
])('splits %i cents by the weights %j', (whole, weights, parts) => {
  expect(splitByWeight(whole, weights)).toEqual(parts)
})

test.each([
  [1, '浙江省', '8.00'],
  [1, '西藏自治区', '20.00'],
  [30, '浙江省', '0.00'],
  [30, '新疆维吾尔自治区', '12.00'],
])('the freight for %i cheap items to %s is %s', async (num, province_name, freight) => {
  const { skuId } = buyItemOf(12)
  Object.assign(findSku(platform, 'mall', skuId)!.storedSku, { price: 9, actualStocks: 100 })
  const address = { province_name, province_id: 1, city_name: '某市', city_id: 2, area_name: '某区', area_id: 3 }
  const { data: confirm_id } = await call('POST /user/addAddress', { consignee: '陈默', phone: '13800000002', info: '1号', address }, buyer)
  const reply = await call('POST /order/buy', { buyList: [{ skuId, num }], receiverInfo: { confirm_id }, couponId: '', submit: 0 }, buyer)
  expect(reply.data.freight).toBe(freight)
})

test('reserves the stock for an unpaid order, and releases it when the order is cancelled or expires', async () => {
  const { skuId } = buyItemOf(8)
  findSku(platform, 'mall', skuId)!.storedSku.actualStocks = 2
  const { data } = await buy([{ skuId, num: 2 }])
  expect(stockOf(skuId)).toBe(0)
  expect((await buy([{ skuId, num: 1 }], { token: other })).msg).toContain('库存不足')

  const [order] = await ordersOf()
  expect(order!.orderNumber).toBe(data.orderNumber)
  expect((await call('POST /order/cancel', { orderId: order!.id }, buyer)).code).toBe(200)
  expect(stockOf(skuId)).toBe(2)
  expect((await call('POST /order/cancel', { orderId: order!.id }, buyer)).code).toBe(500)
  expect(stockOf(skuId)).toBe(2)

  expect(
    (
      await buy(
        [
          { skuId, num: 1 },
          { skuId, num: 1 },
        ],
        { token: other },
      )
    ).code,
  ).toBe(200)
  expect(stockOf(skuId)).toBe(0)
  platform.schedule.advance(DAY)
  expect(stockOf(skuId)).toBe(2)
  expect((await ordersOf({}, other))[0]!.orderStatus).toBe('4')
})

test('a coupon can be used once, and only for the goods it applies to', async () => {
  const own = platform.db(userCoupons).find({ userId: 2, type: 1 })!
  const [fits, differs] = [buyItemOf(1), buyItemOf(8)]
  findSku(platform, 'mall', fits.skuId)!.storedSku.price = 150
  const isOffered = async (unit: object) =>
    (await buy([unit], { submit: 0 })).data.usableCoupon.some(({ id }: { id: number }) => id === own.id)
  expect([await isOffered(fits), await isOffered(differs)]).toEqual([true, false])
  expect((await buy([differs], { couponId: own.id, submit: 0 })).data.discount).toBe('0.00')
  expect((await buy([fits], { couponId: own.id, token: other })).msg).toBe('优惠券不存在')

  expect((await buy([fits], { couponId: own.id })).data.discount).toBe('20.00')
  expect(await isOffered(fits)).toBe(false)
  expect((await buy([{ ...fits, num: 2 }], { couponId: own.id })).msg).toContain('优惠券已使用')
  await call('POST /order/cancel', { orderId: (await ordersOf())[0]!.id }, buyer)
  expect(await isOffered(fits)).toBe(true)
})

test('a coupon comes back once all its goods were refunded before they were sent', async () => {
  const coupon = platform.db(userCoupons).find({ userId: 2, fullUsable: 0 })!
  const { data } = await buy([buyItemOf(8), buyItemOf(12)], { couponId: coupon.id })
  await call('POST /order/pay/balance', { orderNumber: data.orderNumber }, buyer)
  const wasUsed = []
  for (const { orderChildList } of (await ordersOf()).slice(0, 2)) {
    await apply(orderChildList![0]!.id, 1)
    platform.schedule.advance(20 * SECOND)
    wasUsed.push(coupon.isUsed)
  }
  expect(wasUsed).toEqual([true, false])
})

test('a repeated order request returns the same order until that is paid', async () => {
  const unit = buyItemOf(8)
  const stock = stockOf(unit.skuId)
  const [first, again] = [await buy([unit]), await buy([unit])]
  expect(again.data).toMatchObject({ orderNumber: first.data.orderNumber, actualPay: first.data.actualPay })
  expect(stockOf(unit.skuId)).toBe(stock - 1)
  await call('POST /order/pay/balance', { orderNumber: first.data.orderNumber }, buyer)
  expect((await buy([unit])).data.orderNumber).not.toBe(first.data.orderNumber)
})

test('an order is paid only when the payment provider confirms it, and only once', async () => {
  const { orderNumber, order, findIt } = await orderAt(8)
  const before = await balance()
  const first = await payByAlipay({ orderNumber })
  const { data: second } = await call('POST /order/pay', { orderId: order.id, useBalance: '0' }, buyer)
  expect(Object.keys(second).sort()).toEqual(['appid', 'mchId', 'nonceStr', 'paySign', 'prepayId', 'timeStamp'])
  expect((await reportPaid('out_trade_no=1&sign=invented')).code).toBe(500)
  expect((await findIt()).orderStatus).toBe('6')
  expect([(await reportPaid(first)).code, (await reportPaid(first)).code]).toEqual([200, 200])
  expect(await findIt()).toMatchObject({ orderStatus: '1', payStatus: 2 })
  // A second payment goes back to the pay app.
  expect((await report({ way: 'wechat', sign: second.paySign })).msg).toContain('原路退回')
  expect((await call('POST /order/pay/ali', { orderNumber, useBalance: '1' }, buyer)).msg).toBe('订单已支付')
  expect(await balance()).toBe(before)
})

test('a payment split between the balance and a pay app is refunded to both', async () => {
  const unit = buyItemOf(8)
  findSku(platform, 'mall', unit.skuId)!.storedSku.price = 5000
  const { data } = await buy([unit])
  const before = await balance()
  expect((await call('POST /order/pay/balance', { orderNumber: data.orderNumber }, buyer)).msg).toBe('余额不足')
  const order = await payByAlipay({ orderNumber: data.orderNumber }, '1')
  expect(new URLSearchParams(order).get('total_amount')).toBe(((500_000 - before) / 100).toFixed(2))
  expect(await balance()).toBe(before)
  await reportPaid(order)
  expect(await balance()).toBe(0)

  const [{ orderChildList }] = (await ordersOf()) as [MallOrder]
  await apply(orderChildList![0]!.id, 1)
  platform.schedule.advance(13 * SECOND)
  expect(await latestCase()).toMatchObject({ serveStatus: 3, onlyReturnSchedule: 4, price: '5000.00' })
  expect(await balance()).toBe(before)
})

test('refunds a payment that arrives after the order was cancelled', async () => {
  const { orderNumber, order, findIt } = await orderAt(8)
  const paper = await payByAlipay({ orderNumber })
  await call('POST /order/cancel', { orderId: order.id }, buyer)
  expect((await reportPaid(paper)).code).toBe(500)
  expect(await findIt()).toMatchObject({ orderStatus: '4', payStatus: 1 })
})

async function receivedLine(shopId: number) {
  const { orderNumber, findIt } = await orderAt(shopId)
  await call('POST /order/pay/balance', { orderNumber }, buyer)
  platform.schedule.advance(SHIPPED_AFTER + 90 * SECOND)
  const [line] = (await findIt()).orderChildList!
  await call('POST /order/confirm', { idList: [line!.id] }, buyer)
  return { line: line!, findIt }
}

test('received goods earn points once and can be reviewed once', async () => {
  const points = () => platform.db(users).need(2, '').point
  const before = points()
  const { orderNumber, findIt } = await orderAt(8)
  const { points: promised } = platform.db(orders).find({ orderNumber })!.lines[0]!
  await call('POST /order/pay/balance', { orderNumber }, buyer)
  const { id, goodsInfo } = (await findIt()).orderChildList![0]!
  expect((await call('POST /order/confirm', { idList: [id] }, buyer)).code).toBe(500)
  platform.schedule.advance(SHIPPED_AFTER)
  const comments = { isAnonymous: 0, list: [{ orderItemId: id, content: '很好穿', describeScore: 5 }] }
  expect((await call('POST /product/comm/add', comments, buyer)).msg).toBe('收货后才能评价')
  await call('POST /order/confirm', { idList: [id, id] }, buyer)
  expect([promised > 0, points()]).toEqual([true, before + promised])
  expect((await call('POST /product/comm/add', comments, buyer)).code).toBe(200)
  expect((await call('POST /product/comm/add', comments, buyer)).msg).toBe('商品已评价')
  expect((await findIt()).orderStatus).toBe('3')
  const { prodId } = JSON.parse(goodsInfo)
  const { rows } = await call('POST /product/comm/1/1', { prodId, orderBy: 2 })
  expect(rows[0]).toMatchObject({ content: '很好穿', username: '陈默' })
})

test('after-sales can be requested again after a refusal', async () => {
  const { line, findIt } = await receivedLine(8)
  await apply(line.id, 2, { supplement: '请拒绝我' })
  expect((await apply(line.id, 1)).msg).toBe('该商品已申请过售后')
  platform.schedule.advance(8 * SECOND)
  const record = await latestCase()
  expect(record).toMatchObject({ serveStatus: 4, returnsAndRefundsSchedule: 6 })
  expect(record.rejectReason).not.toBe('')
  expect((await findIt()).orderChildList![0]).toMatchObject({ isServe: '0', serveStatus: '4', serveIds: [record.id] })
  expect((await apply(line.id, 1)).code).toBe(200)
  const { id } = await latestCase()
  expect((await findIt()).orderChildList![0]).toMatchObject({ isServe: '1', serveStatus: '1', serveIds: [id, record.id] })
  await call('POST /order/serveOrder/delete', { id: record.id }, buyer)
  expect((await findIt()).orderChildList![0]).toMatchObject({ isServe: '1', serveIds: [id] })
})

/** The buyer's warehouse orders. Takes the warehouses' owners away, so that the platform answers for them. */
function simulatedOrders() {
  for (const store of platform.db(warehouseStores).list()) store.ownerId = 0
  return platform.db(orders).list({ kind: 'warehouse', userId: 2 })
}

const applyToWarehouse = (orderId: number, serveType: '1' | '2' | '3', price: number) =>
  call('POST /warehouse/order/serveOrder', { list: [{ orderId, serveType, applyReason: '缺货', price }] }, buyer)

test('warehouse goods can still be picked up after a partial refund, until the rest is refunded', async () => {
  const order = simulatedOrders().find(({ lines }) => lines.every(({ status, serves }) => status === 1 && !serves.length))!
  const [line] = order.lines
  const paid = line!.total - line!.discount
  const { storedSku } = findSku(platform, 'warehouse', Number(line!.goods.skuId))!
  const stock = storedSku.actualStocks
  const seen = async () =>
    (await call('POST /warehouse/order/list', { id: order.id }, buyer)).rows[0].orderChildList.find(
      ({ id }: { id: number }) => id === line!.id,
    )
  const before = await balance()
  await applyToWarehouse(line!.id, '3', 1)
  expect(await seen()).toMatchObject({ orderStatus: '1', isServe: '1', serveStatus: '1' })
  // The warehouse approves the refund and prepares the goods.
  platform.schedule.advance(30 * SECOND)
  expect(line).toMatchObject({ status: 2, refunded: 100 })
  expect(await seen()).toMatchObject({ orderStatus: '2', isServe: '0', serveStatus: '3', totalPrice: ((paid - 100) / 100).toFixed(2) })

  expect((await applyToWarehouse(line!.id, '1', 1_000_000)).code).toBe(200)
  platform.schedule.advance(150 * SECOND)
  expect([line!.status, line!.refunded, await balance()]).toEqual([5, paid, before + paid])
  // The goods were still at the warehouse.
  expect(storedSku.actualStocks).toBe(stock + line!.goods.skuNum)
  expect((await applyToWarehouse(line!.id, '1', 1)).msg).toBe('该商品不能申请售后')
})

test('returned warehouse goods count as refunded, even after a partial refund', async () => {
  const lines = simulatedOrders().flatMap((order) => order.lines)
  const pickedUp = lines.find((line) => line.status === 3)!
  await applyToWarehouse(pickedUp.id, '2', 1)
  platform.schedule.advance(150 * SECOND)
  expect(pickedUp).toMatchObject({ status: 5, refunded: 100 })
})

test('a return from the demo data goes on once its buyer has looked at it', async () => {
  const ofBuyer = platform.db(orders).list({ kind: 'warehouse', userId: 2 })
  const serve = ofBuyer.flatMap(({ lines }) => lines.flatMap(({ serves }) => serves)).find(({ step }) => step === 'agreed')!
  await call(`GET /warehouse/order/serveOrder/info/${serve.id}`, undefined, buyer)
  platform.schedule.advance(300 * SECOND)
  expect(serve.step).toBe('done')
})

test('an exchange is complete once the buyer has received the replacement', async () => {
  const { line } = await receivedLine(8)
  const { skuId } = JSON.parse(line.goodsInfo)
  const [stock, points] = [stockOf(skuId), platform.db(users).need(2, '').point]
  expect((await apply(line.id, 3, { replaceGoods: { skuId: buyItemOf(1).skuId, skuNum: 1 } })).msg).toBe('请选择同款商品的规格')
  expect((await apply(line.id, 3)).code).toBe(200)
  platform.schedule.advance(8 * SECOND)
  const { id } = await latestCase()
  await call('POST /order/serveOrder/addTransNo', { id, logisticsNo: 'YT123456', deliveryCode: 'yuantong' }, buyer)
  platform.schedule.advance(72 * SECOND)
  const record = await latestCase()
  expect(record).toMatchObject({ exchangeSchedule: 8, serveStatus: 2 })
  // The order shows the replacement's parcel first.
  const { data } = await call(`POST /order/getOrder/by/${line.id}`, undefined, buyer)
  expect(data.orderChildList[0].logisticsNo).toBe(record.exchangeLogisticsNo)
  const parcel = { com: record.exchangeDeliveryCode, num: record.exchangeLogisticsNo }
  expect(JSON.parse((await call('POST /order/Serve/kuaidi', parcel, buyer)).data.body).ischeck).toBe(0)
  expect((await call('POST /order/Serve/kuaidi', parcel, other)).code).toBe(500)
  await call(`POST /order/serveOrder/confirm/${id}`, undefined, buyer)
  expect(await latestCase()).toMatchObject({ exchangeSchedule: 5, serveStatus: 3 })
  expect([stockOf(skuId), platform.db(users).need(2, '').point]).toEqual([stock, points])
})

test('a replacement goes to the receiver of the order, even one who is not in the address book', async () => {
  const { line } = await receivedLine(8)
  const order = platform.db(orders).find(({ lines }) => lines.some(({ id }) => id === line.id))!
  const receiver = { ...order.receiver, confirm_id: 0, confirm_person: '何以宁', address: '梧桐路2号' }
  order.lines[0]!.receiver = receiver
  expect((await apply(line.id, 3, { receiverInfoDto: receiver })).msg).toBe('申请提交成功')
  expect(JSON.parse((await latestCase()).receiverInfo)).toEqual(receiver)
})

test('a replacement goes to the address as edited for the exchange', async () => {
  const { line } = await receivedLine(8)
  const { confirm_id } = JSON.parse(line.receiverInfo!)
  Object.assign(platform.db(userAddresses).need(confirm_id, ''), { consignee: '何以宁', info: '梧桐路2号' })
  await apply(line.id, 3, { receiverInfoDto: { confirm_id, confirm_person: '何以宁', address: '梧桐路2号' } })
  expect(JSON.parse((await latestCase()).receiverInfo)).toMatchObject({ confirm_person: '何以宁', address: '梧桐路2号' })
})

test('a refund for several lines is limited to what was paid', async () => {
  const { data } = await buy([buyItemOf(8), buyItemOf(8, 1)])
  await call('POST /order/pay/balance', { orderNumber: data.orderNumber }, buyer)
  const [order] = await ordersOf()
  const list = order!.orderChildList!.map(({ id }) => ({ orderId: id, serveType: '1', applyReason: '多拍', price: '99999' }))
  const before = await balance()
  expect((await call('POST /order/serveOrder', { list }, buyer)).code).toBe(200)
  platform.schedule.advance(60 * SECOND)
  expect(await balance()).toBe(before + cents(order!.actualPay))
})

test.each([
  ['is refunded with the last goods if nothing was shipped', 0, 0],
  ['is kept by the shop if something was shipped', SHIPPED_AFTER, 800],
])('the freight of goods refunded one by one %s', async (_, wait, kept) => {
  const units = [buyItemOf(8), buyItemOf(8, 1)]
  for (const { skuId } of units) findSku(platform, 'mall', skuId)!.storedSku.price = 10
  const { data } = await buy(units)
  expect(data.freight).toBe('8.00')
  const before = await balance()
  await call('POST /order/pay/balance', { orderNumber: data.orderNumber }, buyer)
  const [order] = await ordersOf()
  platform.schedule.advance(wait)
  for (const { id } of order!.orderChildList!) {
    expect(await balance()).toBeLessThan(before - 800)
    await apply(id, 1)
    platform.schedule.advance(20 * SECOND)
  }
  expect(await balance()).toBe(before - kept)
  const ofShop = incomesOf(platform, shopClaim('mall', 8)).filter((income) => income.order.id === order!.id)
  expect(sumOf(ofShop, ({ left }) => left)).toBe(kept)
})

test("changing a basket row to another SKU merges it with that SKU's row, up to the stock", async () => {
  const { skuList, id: prodId } = platform
    .db(products)
    .list({ shopId: 8 })
    .find(({ skuList }) => skuList.length > 1)!
  const [one, two] = skuList as [(typeof skuList)[0], (typeof skuList)[0]]
  Object.assign(one, { actualStocks: 5 })
  Object.assign(two, { actualStocks: 4 })
  const add = (skuId: number, basketCount: number) => call('POST /product/basket/add', { skuId, prodId, shopId: 8, basketCount }, other)
  await add(one.id, 2)
  await add(one.id, 1)
  await add(two.id, 3)
  expect((await add(one.id, 3)).msg).toContain('库存仅剩5件')
  const rows = async () => ((await call('POST /product/basket/list', {}, other)).data as BasketGroup[]).flatMap(({ baskets }) => baskets)
  const [newest, oldest] = await rows()
  expect([newest!.basketCount, oldest!.basketCount]).toEqual([3, 3])
  await call('POST /product/basket/update', { basketId: oldest!.basketId, basketCount: 3, skuId: two.id }, other)
  expect(await rows()).toMatchObject([{ basketId: oldest!.basketId, skuId: two.id, basketCount: 4 }])
})

test("a user cannot read or change another user's orders, after-sales applications or basket", async () => {
  const [order] = await ordersOf()
  const sent = (await ordersOf({ orderStatus: 2 }))[0]!.orderChildList![0]!
  const record = await latestCase()
  const [address] = (await call('GET /user/getAddress', undefined, other)).rows
  const basketId = ((await call('POST /product/basket/list', {}, buyer)).data as BasketGroup[])[0]!.baskets[0]!.basketId
  const attempts: [string, object?][] = [
    ['POST /order/cancel', { orderId: order!.id }],
    ['POST /order/pay/balance', { orderNumber: order!.orderNumber }],
    ['POST /order/pay/ali', { orderId: order!.id }],
    [`POST /order/del/${order!.id}`],
    ['POST /order/confirm', { idList: [sent.id] }],
    ['PUT /order/updateAddress', { ids: [order!.orderChildList![0]!.id], receiverInfo: { confirm_id: address.id } }],
    ['POST /product/comm/add', { isAnonymous: 0, list: [{ orderItemId: sent.id }] }],
    ['POST /order/serveOrder', { list: [{ orderId: sent.id, serveType: 1, applyReason: '不想要了', price: 1 }] }],
    [`GET /order/serveOrder/info/${record.id}`],
    ['POST /order/serveOrder/delete', { id: record.id }],
    ['POST /product/basket/update', { basketId, basketCount: 1 }],
  ]
  for (const [address, body] of attempts) expect((await call(address, body, other)).msg, address).toMatch(/不存在|没有该商品/)
  expect((await call(`POST /order/getOrder/by/${order!.id}`, undefined, other)).data).toBeNull()
  expect(await ordersOf({ id: order!.id }, other)).toEqual([])
})
