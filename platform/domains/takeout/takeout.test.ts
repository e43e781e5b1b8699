import { existsSync } from 'node:fs'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createPlatform, type Platform } from '../../index'
import { signIn, testCaller } from '../../testCaller'
import { balanceOf, adjustBalance, walletTransactions } from '../money/wallet'
import { demoUser } from '../people/records'
import { takeoutGoods } from './records/goods'
import { takeoutOrders } from './records/orders'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
/** 15:00, local time. */
const NOW = new Date(2026, 4, 1, 15).getTime()

let platform: Platform
let call: ReturnType<typeof testCaller>
let store: ReturnType<typeof testCaller>
let buyer: string
beforeEach(async () => {
  platform = createPlatform({ now: NOW })
  call = testCaller(platform)
  store = testCaller(platform, '/store-api')
  buyer = await signIn(platform)
})
afterEach(() => platform.close())

const SHOP = { kitchen: 1, noodles: 2, stall: 6, pharmacy: 9 }

const menuOf = async (shopId: number) => {
  const { data } = await call('POST /takeout/product/list', { shopId })
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- the rows of a reply
  return data.flatMap((category: any) => category.data) as any[]
}
const homeOf = async (shopIds: number | string, token = buyer) =>
  (await call('POST /takeout/order/getRangeShop', { shopIds }, token)).data.Y[0]
const orderBy = async (orderNumber: string, token = buyer) =>
  (await call('POST /takeout/order/list', { pageNum: 1, pageSize: 50 }, token)).rows.find(
    (order: { orderNumber: string }) => order.orderNumber === orderNumber,
  )
const getOrder = async (id: number, token = buyer) => (await call(`GET /takeout/order/get/${id}`, undefined, token)).data

async function payFor(orderNumber: string, token = buyer) {
  const { data } = await call('POST /takeout/order/pay/ali', { orderNumber, useBalance: '0' }, token)
  await testCaller(platform, '')('POST /pay-apps/paid', { way: 'alipay', order: data })
}

async function order(shopId: number, options: object = {}, pick = (goods: { price: number }) => Number(goods.price) > 14) {
  const goods = (await menuOf(shopId)).find(pick)
  const buyList = [{ skuId: goods.skuList[0].id, num: 2 }]
  const { id } = await homeOf(shopId)
  const { data } = await call('POST /takeout/order/buy', { buyList, receiverInfo: { confirm_id: id }, submit: 1, ...options }, buyer)
  return orderBy(data.orderNumber)
}

const enterConsole = async () => {
  const token = await signIn(platform, '13800000001')
  return (await store('POST /wmstore/takeout/login', { token })).data.access_token as string
}

test('a dish that is booked for tomorrow arrives on time, at the quoted price', async () => {
  const dish = (await menuOf(SHOP.noodles)).find(({ skuList }) => skuList.length > 1)
  const sku = dish.skuList.at(-1)
  expect(dish.skuTree.map(({ name }: { name: string }) => name)).toEqual(['份量', '辣度'])
  await call('POST /takeout/basket/add', { shopId: SHOP.noodles, prodId: dish.id, skuId: sku.id, basketCount: 1 }, buyer)
  await call('POST /takeout/basket/add', { shopId: SHOP.noodles, prodId: dish.id, skuId: sku.id, basketCount: 1 }, buyer)
  const [{ baskets }] = (await call('POST /takeout/basket/list', { shopId: SHOP.noodles }, buyer)).data
  expect(baskets).toMatchObject([{ basketCount: 2, skuId: sku.id }])

  const home = await homeOf(SHOP.noodles)
  const place = { longitude: home.longitude, latitude: home.latitude }
  const days = (await call('POST /takeout/business/time/area', { shopId: SHOP.noodles, ...place }, buyer)).data
  const tomorrow = days.find(({ name }: { name: string }) => name === '明天')
  const slot = tomorrow.data.find((text: string) => text.includes('10:00-'))

  const body = { buyList: [{ skuId: sku.id, num: 2 }], receiverInfo: { confirm_id: home.id }, reserveDeliveryTime: tomorrow.name + slot }
  const { usableCoupon } = (await call('POST /takeout/order/buy', { ...body, submit: 0 }, buyer)).data
  const wanted = { ...body, couponId: usableCoupon[0].id }
  const quote = (await call('POST /takeout/order/buy', { ...wanted, submit: 0 }, buyer)).data
  expect(Number(quote.actualPay)).toBeCloseTo(
    2 * sku.price + Number(quote.packFee) + Number(quote.freight) - Number(usableCoupon[0].value),
    2,
  )
  expect(quote.freight).toBe(tomorrow.fee[0])

  // A double tap creates only one order.
  const created = await Promise.all([1, 2].map(() => call('POST /takeout/order/buy', { ...wanted, submit: 1 }, buyer)))
  const [{ orderNumber, actualPay }] = created.map(({ data }) => data)
  expect(created[1]!.data.orderNumber).toBe(orderNumber)
  expect(actualPay).toBe(quote.actualPay)
  expect((await call('POST /takeout/basket/list', { shopId: SHOP.noodles }, buyer)).data).toEqual([])

  await payFor(orderNumber)
  platform.schedule.advance(2 * 3600_000)
  const { id, orderChildList, qmOrderInfo, couponValue } = await orderBy(orderNumber)
  // The amounts that the buyer sees add up.
  const goods = orderChildList.reduce(
    (sum: number, line: Record<string, string>) => sum + Number(line.actualSkuPrice) * Number(line.skuNum),
    0,
  )
  expect(goods + Number(qmOrderInfo.packFee) + Number(qmOrderInfo.deliveryFee) - couponValue).toBeCloseTo(Number(actualPay), 2)
  expect(await getOrder(id)).toMatchObject({
    payStatus: 2,
    payType: '2',
    orderStatus: 2,
    actualPay,
    qmOrderInfo: { reserveDeliveryTime: slot },
  })
  platform.schedule.advance(NOW + DAY - 5 * 3600_000 + 30_000 - platform.schedule.now())
  expect((await getOrder(id)).qmOrderInfo).toMatchObject({ orderStatus: 4, riderLongitude: expect.any(Number) })
  platform.schedule.advance(5 * MINUTE)
  expect(await getOrder(id)).toMatchObject({
    orderStatus: 6,
    isComment: 0,
    qmOrderInfo: { arriveTime: expect.stringMatching(/^2026-05-02 10:0/) },
  })

  const review = {
    business: { orderItemId: id, totalScore: 1, content: '凉了', pics: '', isAnonymous: 0 },
    list: [],
    rider: { riderScore: 1 },
  }
  expect((await call('POST /takeout/product/comm/add', review, buyer)).code).toBe(200)
  expect((await call('POST /takeout/product/comm/1/5', { storeId: SHOP.noodles, evaluate: 2 })).rows[0]).toMatchObject({ content: '凉了' })
})

test('a buyer collects an order with its code at a shop with an owner', async () => {
  const seller = await enterConsole()
  const { id, orderNumber } = await order(SHOP.kitchen, {
    receiverInfo: { confirm_id: '' },
    selfTake: 1,
    selfTakeTime: '15:20',
    selfTakePhone: '13800000002',
  })
  await payFor(orderNumber)
  platform.schedule.advance(10 * MINUTE)
  expect(await getOrder(id)).toMatchObject({ orderStatus: 1, qmOrderInfo: { transType: '3', deliveryFee: '0.00' } })

  const { code, qrCode } = (await call('POST /takeout/order/qrcode', { orderNumber, sort: 'selfTakeout' }, buyer)).data
  expect(Buffer.from(qrCode, 'base64').subarray(1, 4).toString()).toBe('PNG')
  const act = (path: string, body: object) => store(`POST /wmstore/takeout/order/${path}`, { orderId: id, ...body }, seller)
  expect((await act('pickNoOrder', { pickNo: code })).code).toBe(500)
  expect((await act('receivingOrder', { transType: '3' })).code).toBe(200)
  expect((await act('diningOut', { transType: '3' })).code).toBe(200)
  expect((await store('POST /wmstore/takeout/order/pickNoOrder', { pickNo: code }, seller)).data.id).toBe(id)
  expect(await getOrder(id)).toMatchObject({ orderStatus: 23 })
  expect((await act('pickNoOrder', { pickNo: code })).code).toBe(200)
  expect(await getOrder(id)).toMatchObject({ orderStatus: 6 })
})

test('open orders of a shop never share a pickup number', async () => {
  const orders = platform.db(takeoutOrders)
  const model = { ...orders.list()[0]!, shopId: SHOP.noodles, pay: 'paid' } as const
  orders.add({ ...model, id: 900, status: 2, pickNo: '042' })
  orders.add({ ...model, id: 901, status: 6, pickNo: '041' })
  const { id } = await order(SHOP.noodles)
  expect(orders.get(id)!.pickNo).toBe('043')
})

test('repeating a purchase with another remark replaces the unpaid order', async () => {
  const first = await order(SHOP.noodles, { remark: '' })
  const second = await order(SHOP.noodles, { remark: '不要香菜' })
  expect([await getOrder(first.id), await getOrder(second.id)]).toMatchObject([
    { payStatus: 3 },
    { payStatus: 1, qmOrderInfo: { remark: '不要香菜' } },
  ])
})

test('orders from three shops are paid together', async () => {
  const shopIds = [2, 4, 5]
  const { id } = await homeOf(shopIds.join())
  const buyInfos = await Promise.all(
    shopIds.map(async (shopId) => ({
      buyList: [{ skuId: (await menuOf(shopId)).find(({ price }) => price > 15).skuList[0].id, num: 2 }],
      receiverInfo: { confirm_id: id },
    })),
  )
  const quote = (await call('POST /takeout/order/buyV2', { submit: 0, buyInfos }, buyer)).data
  expect(quote.orders).toHaveLength(3)
  const { orderNumber, actualPay } = (await call('POST /takeout/order/buyV2', { submit: 1, buyInfos }, buyer)).data
  const sum = quote.orders.reduce((total: number, part: { actualPay: string }) => total + Math.round(Number(part.actualPay) * 100), 0)
  expect([actualPay, Number(actualPay) * 100]).toEqual([quote.actualPay, expect.closeTo(sum, 5)])
  await payFor(orderNumber)
  const { rows } = await call('POST /takeout/order/list', { pageNum: 1, pageSize: 3 }, buyer)
  expect(rows.map(({ storeId, payStatus }: { storeId: number; payStatus: number }) => [storeId, payStatus]).sort()).toEqual(
    shopIds.map((shopId) => [shopId, 2]),
  )
})

test('a prescription medicine can only be paid once its user and the illnesses are known', async () => {
  const { orderNumber } = await order(SHOP.pharmacy, {}, ((goods: { medicineType: string }) => goods.medicineType === '1') as never)
  const refused = await call('POST /takeout/order/pay/ali', { orderNumber }, buyer)
  expect(refused).toMatchObject({ code: 500, msg: '请先填写处方信息' })

  const [item] = (await call('POST /takeout/order/disease/update', { orderNumber, submit: '0' }, buyer)).data
  expect(item.flag).toBe(false)
  const person = { name: '陈建国', idCard: '330106195001010017', phone: '13912345678', relation: 2 }
  expect((await call('POST /takeout/medicine/person/add', person, buyer)).code).toBe(200)
  const { id, gender, age } = (await call('POST /takeout/medicine/list/1/99', {}, buyer)).rows.at(-1)
  expect([gender, age]).toEqual(['男', '76'])
  const fill = async (illness: string) => {
    const disease = [{ prodId: item.product.id, disease: [illness] }]
    const body = { orderNumber, submit: '1', receiverInfo: { medicine_person_id: id, disease } }
    return (await call('POST /takeout/order/disease/update', body, buyer)).data[0].flag
  }
  expect(await fill('没有这种病')).toBe(false)
  expect(await fill(JSON.parse(item.product.indicationTags)[0])).toBe(true)
  await payFor(orderNumber)
  expect(await orderBy(orderNumber)).toMatchObject({ payStatus: 2 })
})

test("a partial refund returns what was paid, even when the shop's wallet is empty", async () => {
  const seller = await enterConsole()
  const { id, orderNumber, orderChildList } = await order(SHOP.kitchen)
  const [line] = orderChildList
  await call('POST /takeout/order/pay/balance', { orderNumber }, buyer)
  for (const [path, transType] of [
    ['receivingOrder', 2],
    ['diningOut', 2],
    ['storeDelivery', ''],
    ['storeArrive', ''],
  ])
    await store(`POST /wmstore/takeout/order/${path}`, { orderId: id, transType }, seller)
  adjustBalance(platform, demoUser.seller, -balanceOf(platform, demoUser.seller), 7, '提现')
  const balance = async () => (await call('GET /user/getBalance', undefined, buyer)).data.number
  const before = await balance()

  const apply = (goodsNum: number) =>
    call(
      'POST /takeout/order/serveOrder',
      { list: [{ childOrderId: line.id, goodsNum, applyReason: '商品漏送', supplement: '少一份', price: 9999 }] },
      buyer,
    )
  expect((await apply(3)).code).toBe(500)
  expect((await apply(1)).code).toBe(200)
  platform.schedule.advance(MINUTE)
  const { serveOrderList } = (await store(`GET /wmstore/takeout/serveOrder/${id}`, undefined, seller)).data
  expect(serveOrderList).toMatchObject([{ onlyReturnSchedule: 2, price: line.actualSkuPrice }])
  await store('POST /wmstore/takeout/serveOrder/agreeRefund', { serveOrderIds: String(serveOrderList[0].id), reason: '', pic: '' }, seller)
  platform.schedule.advance(MINUTE)
  expect(await balance()).toBeCloseTo(before + Number(line.actualSkuPrice), 2)
  expect((await getOrder(id)).qmServeOrderList[0]).toMatchObject({ onlyReturnSchedule: 5 })
  expect((await apply(2)).code).toBe(500)
})

test.each<[story: string, steps: string, cases: number]>([
  ['nothing is refunded', 'make', 0],
  ['one item is refunded before the delivery and one after it', 'refund make refund', 2],
  ['all items are refunded one by one after the delivery', 'make refund refund refund', 3],
  ['one item is refunded and the rest of the order is cancelled', 'refund cancel', 2],
  [
    'the shop refuses a cancellation and delivers the order, and the platform then approves the cancellation',
    'refuse:cancel make interfere',
    1,
  ],
  [
    'a refused refund is approved on a second request, and the buyer still appeals to the platform',
    'make refuse:refund refund interfere',
    1,
  ],
  ['the shop refuses one refund and approves another, and the platform then approves the first', 'make refuse:refund other interfere', 2],
  ['the shop refuses a refund and then rejects the order, and the buyer appeals to the platform', 'refuse:refund drop interfere', 1],
])("the buyer's cost, the shop's income and the displayed total agree when %s", async (_, steps, cases) => {
  const seller = await enterConsole()
  const wallets = () => [demoUser.buyer, demoUser.seller].map((userId) => balanceOf(platform, userId))
  const [buyerHad, shopHad] = wallets()
  const goods = (await menuOf(SHOP.kitchen)).filter(({ price }) => Number(price) > 14)
  const buyList = [goods[0], goods[1]].map(({ skuList }, at) => ({ skuId: skuList[0].id, num: 2 - at }))
  const { id: home } = await homeOf(SHOP.kitchen)
  const { data } = await call('POST /takeout/order/buy', { buyList, receiverInfo: { confirm_id: home }, submit: 1 }, buyer)
  const { id, orderNumber, orderChildList } = await orderBy(data.orderNumber)
  await call('POST /takeout/order/pay/balance', { orderNumber }, buyer)

  const act = (path: string, body: object) => store(`POST /wmstore/takeout/${path}`, body, seller)
  const wanted = [orderChildList[0], orderChildList[0], orderChildList[1]]
  async function ask(kind: string, isRefused: boolean) {
    const { id: childOrderId } = kind === 'other' ? wanted.pop() : isRefused ? wanted[0] : wanted.shift()
    const list = [{ childOrderId, goodsNum: 1, applyReason: '商品漏送' }]
    if (kind === 'cancel') expect((await call('POST /takeout/order/cancel', { orderId: id, reason: '其他原因' }, buyer)).code).toBe(200)
    else expect((await call('POST /takeout/order/serveOrder', { list }, buyer)).code).toBe(200)
    platform.schedule.advance(MINUTE)
    const { serveOrderList } = (await store(`GET /wmstore/takeout/serveOrder/${id}`, undefined, seller)).data
    await act(`serveOrder/${isRefused ? 'refuse' : 'agree'}Refund`, { serveOrderIds: `${serveOrderList[0].id}`, reason: '已送达' })
  }
  for (const step of steps.split(' ')) {
    if (step === 'make') {
      await act('order/receivingOrder', { orderId: id, transType: 2 })
      for (const path of ['diningOut', 'storeDelivery', 'storeArrive']) await act(`order/${path}`, { orderId: id })
      expect((await getOrder(id)).orderStatus).toBe(6)
    } else if (step === 'drop') {
      expect((await act('order/cancelOrder', { orderId: id })).code).toBe(200)
    } else if (step === 'interfere') {
      const ids = (await getOrder(id)).qmServeOrderList.map((serve: { id: number }) => serve.id)
      await call(`POST /takeout/order/serveOrder/interfere/${ids}`, undefined, buyer)
    } else await ask(step.replace('refuse:', ''), step.startsWith('refuse:'))
    platform.schedule.advance(MINUTE)
  }

  const { totalPrice } = (await store(`GET /wmstore/takeout/order/${id}`, undefined, seller)).data
  const income = Math.round(Number(totalPrice) * 100)
  expect(wallets()).toEqual([buyerHad! - income, shopHad! + income])
  const refunds = platform.db(walletTransactions).list({ userId: demoUser.buyer, info: `订单${orderNumber}退款` })
  expect(refunds).toHaveLength(cases)
  const { lines } = platform.db(takeoutOrders).need(id, '')
  expect(lines.filter(({ num, returned }) => returned > num)).toEqual([])
})

test('a new order comes after those that have waited longer', async () => {
  const seller = await enterConsole()
  const waiting = async () => {
    const { rows } = await store('GET /wmstore/takeout/order/list?status=1&pageNum=1&pageSize=50', undefined, seller)
    return rows.map(({ orderNumber }: { orderNumber: string }) => orderNumber)
  }
  const before = await waiting()
  const { orderNumber } = await order(SHOP.kitchen)
  await payFor(orderNumber)
  expect(await waiting()).toEqual([...before, orderNumber])
})

test('an order at a simulated shop brings nobody an income', async () => {
  const { id, orderNumber } = await order(SHOP.noodles)
  await payFor(orderNumber)
  const count = platform.db(walletTransactions).count()
  platform.schedule.advance(15 * MINUTE)
  expect([(await getOrder(id)).orderStatus, platform.db(walletTransactions).count()]).toEqual([6, count])
})

test('a withdrawn refund is not paid, even if the customer had appealed to the platform', async () => {
  const { rows } = await call('POST /takeout/order/list', { pageNum: 1, pageSize: 50, orderStatus: 4 }, buyer)
  const [{ id, qmServeOrderList }] = rows
  const [{ id: serveId, serveStatus }] = qmServeOrderList
  expect(serveStatus).toBe(4)
  expect((await call(`POST /takeout/order/serveOrder/interfere/${serveId}`, undefined, buyer)).code).toBe(200)
  expect((await call(`DELETE /takeout/order/serveOrder/${serveId}`, undefined, buyer)).code).toBe(200)
  platform.schedule.advance(MINUTE)
  expect(await getOrder(id)).toMatchObject({ isServe: '0', orderChildList: [{ returnedNum: 0 }, { returnedNum: 0 }] })
})

test("a paid order can only be cancelled with the shop's consent", async () => {
  const cancel = (orderId: number, reason?: string) => call('POST /takeout/order/cancel', { orderId, reason }, buyer)
  const unpaid = await order(SHOP.noodles)
  await cancel(unpaid.id)
  expect(await getOrder(unpaid.id)).toMatchObject({ payStatus: 3 })

  const paid = await order(SHOP.noodles, { remark: '快一点' })
  await payFor(paid.orderNumber)
  expect((await cancel(paid.id, '拒绝一下')).code).toBe(200)
  platform.schedule.advance(20_000)
  // The shop has refused the cancellation, so the order continues.
  expect(await getOrder(paid.id)).toMatchObject({ cancelStatus: 1, qmServeOrderList: [{ cancelSchedule: 3 }] })
  platform.schedule.advance(15 * MINUTE)
  expect(await getOrder(paid.id)).toMatchObject({ orderStatus: 6, isServe: '0' })
  expect((await cancel(paid.id, '其他原因')).code).toBe(500)

  const late = await order(SHOP.noodles, { remark: '等等' })
  platform.schedule.advance(16 * MINUTE)
  expect(await getOrder(late.id)).toMatchObject({ payStatus: 5 })
})

test("users cannot read or change other people's records", async () => {
  const { id, orderNumber, orderChildList } = await order(SHOP.noodles)
  const stranger = await signIn(platform, '13800000003')
  const { id: home } = await homeOf(SHOP.noodles)
  const { data: baskets } = await call('POST /takeout/medicine/list/1/9', {}, buyer).then(({ rows }) => ({ data: rows }))
  const seller = await enterConsole()
  const attempts: [address: string, body?: object][] = [
    [`GET /takeout/order/get/${id}`],
    ['POST /takeout/order/cancel', { orderId: id }],
    ['POST /takeout/order/pay/balance', { orderNumber }],
    ['POST /takeout/order/disease/update', { orderNumber, submit: '0' }],
    ['POST /takeout/order/serveOrder', { list: [{ childOrderId: orderChildList[0].id, goodsNum: 1, applyReason: '其他' }] }],
    ['POST /takeout/medicine/person/delete', { id: baskets[0].id }],
    ['POST /takeout/order/buy', { buyList: [], receiverInfo: { confirm_id: home }, submit: 0 }],
  ]
  for (const [address, body] of attempts) {
    expect([address, (await call(address, body, stranger)).code]).toEqual([address, 500])
    expect([address, (await call(address, body)).code]).toEqual([address, 401])
  }
  // The same for another shop's merchant, and for a buyer in the console.
  expect((await store(`GET /wmstore/takeout/order/${id}`, undefined, seller)).code).toBe(500)
  expect((await store('GET /wmstore/takeout/order/list', undefined, buyer)).code).toBe(401)
  expect((await store('GET /wmstore/takeout/business/list?userId=1', undefined, buyer)).rows).toEqual([])
})

test('there are several pages of shops near every place', async () => {
  const near = async (filter: object, page = 1) =>
    (await call(`POST /takeout/product/listV2/${page}/10`, { dis: '5km', avg: [0, 100], ...filter })).data
  for (const place of [
    { longitude: 120.13, latitude: 30.26 },
    { longitude: '110.3071', latitude: '25.35478' },
    { longitude: 13.4, latitude: 52.5 },
  ])
    expect(await near(place, 3)).toHaveLength(10)
  const [shop] = await near({ longitude: 110.3071, latitude: 25.35478, keywords: '片儿川' })
  const detail = (await call('POST /takeout/business', { id: shop.businessId, longitude: 110.3071, latitude: 25.35478 })).data
  expect([detail.dis, detail.address]).toEqual([shop.distance, expect.stringContaining('桂林市')])
  const seenFromAfar = (await call('POST /takeout/business', { id: shop.businessId, longitude: 120.13, latitude: 30.26 })).data
  expect(seenFromAfar).toMatchObject({ address: detail.address, longitude: detail.longitude, dis: expect.stringMatching(/^\d{3,}/) })
  expect(await menuOf(SHOP.stall)).toHaveLength(300)
  const pictures = new Set(
    platform
      .db(takeoutGoods)
      .list()
      .map(({ pic }) => pic),
  )
  expect([...pictures].filter((picture) => !existsSync(`public${picture}`))).toEqual([])
  expect(await near({ longitude: 120.13, latitude: 30.26, categoryId: '4' })).not.toHaveLength(0)
})

test('a search for goods is sorted by the goods that it shows', async () => {
  const find = async (order: object): Promise<{ prods: { price: number; soldNum: number }[] }[]> =>
    (await call('POST /takeout/product/listV2/1/10', { longitude: 120.13, latitude: 30.26, keywords: '面', type: '2', ...order })).data
  const prices = (await find({ priceSort: 'desc' })).map(({ prods }) => prods[0]!.price)
  expect(prices).toEqual(prices.toSorted((a, b) => b - a))
  const sales = (await find({ soldNum: 'desc' })).map(({ prods }) => prods[0]!.soldNum)
  expect(sales).toEqual(sales.toSorted((a, b) => b - a))
})

test("buyers read a medicine's leaflet, even if its merchant has left the same row of the details empty", async () => {
  const { id } = platform.db(takeoutGoods).find({ shopId: SHOP.pharmacy })!
  Object.assign(platform.db(takeoutGoods).get(id)!, {
    insert: undefined,
    details: [{ title: '主治功能', description: '' }],
    content: JSON.stringify([{ title: '功能主治', description: '用于感冒' }]),
  })
  expect((await call(`GET /takeout/product/${id}`)).data.indications).toBe('用于感冒')
})

test('a merchant opens a shop and sells a dish', async () => {
  const form = {
    businessName: '陈默的面摊',
    businessType: 1,
    address: '西湖区文苑路1号',
    longitude: 120.13,
    latitude: 30.26,
    phone: '13800000002',
  }
  const states = async () =>
    (await store('GET /wmstore/takeout/business/list', undefined, buyer)).rows.map(({ isAuditing }: { isAuditing: number }) => isAuditing)
  await store('POST /wmstore/takeout/business', { ...form, businessName: '拒绝面摊' }, buyer)
  platform.schedule.advance(MINUTE)
  await store('POST /wmstore/takeout/business', form, buyer)
  expect(await states()).toEqual([3, 1])
  platform.schedule.advance(MINUTE)
  expect(await states()).toEqual([3, 2])

  const seller = (await store('POST /wmstore/takeout/login', { token: buyer })).data
  const shopId = seller.QmBusiness.id
  const act = (address: string, body?: object) => store(address.replace(' ', ' /wmstore/takeout/'), body, seller.access_token)
  await act('POST shopProdCategory/add', { sort: 1, shopCategoryName: '拌面' })
  await act('POST prodProp', { propName: '份量', sort: 1, prodPropValueList: [{ propValue: '大份' }] })
  platform.schedule.advance(MINUTE)
  const [{ shopCategoryId }] = (await act('GET shopProdCategory/list?status=4')).rows
  const [{ propId, prodPropValueList }] = (await act('GET prodProp/list')).rows
  const sku = { properties: `${propId}:${prodPropValueList[0].valueId};`, skuName: '大份', price: '12.5', actualStocks: '9', skuId: '' }
  const dish = {
    prodName: '葱油拌面',
    shopCategoryIds: shopCategoryId,
    imgs: '/static/logo.png',
    price: '12.5',
    totalStocks: '9',
    packFee: '1',
    skuList: [sku],
    status: 3,
  }
  expect((await act('POST prod', { ...dish, skuList: [] })).code).toBe(500)
  expect((await act('POST prod', dish)).code).toBe(200)
  expect(await menuOf(shopId)).toEqual([])
  expect((await act('GET prod/list?status=0')).rows).toMatchObject([{ status: 3 }])
  platform.schedule.advance(MINUTE)
  expect(await menuOf(shopId)).toMatchObject([{ prodName: '葱油拌面', skuTree: [{ name: '份量', children: [{ name: '大份' }] }] }])
  expect((await act(`DELETE prodProp/${propId}`)).code).toBe(500)
  const { skuList } = (await menuOf(shopId))[0]
  const { id } = await homeOf(shopId)
  const tooMany = { buyList: [{ skuId: skuList[0].id, num: 10 }], receiverInfo: { confirm_id: id }, submit: 1 }
  expect((await call('POST /takeout/order/buy', tooMany, buyer)).msg).toContain('库存不足')
})
