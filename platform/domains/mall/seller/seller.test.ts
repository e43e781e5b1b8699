import { afterEach, beforeEach, expect, test } from 'vitest'
import type { MallOrder } from '@/api/orders'
import type { RegionIncomeOrder } from '@/api/regionIncome'
import type { ProdProp, SellerGoods, SellerGoodsRow } from '@/api/storeGoods'
import type { StoreOrder } from '@/api/storeOrders'
import { createPlatform, type Platform } from '../../../index'
import { signIn, testCaller } from '../../../testCaller'
import { templateFreight } from '../lifecycle/freight'
import { products, type Sku } from '../records/goods'
import { orders } from '../records/orders'
import { freightTemplates } from '../records/shopSettings'
import { warehouseStores } from '../records/stores'

const SECOND = 1000

let platform: Platform
let call: ReturnType<typeof testCaller>
let storeCall: ReturnType<typeof testCaller>
beforeEach(() => {
  platform = createPlatform({ now: Date.UTC(2026, 4, 1, 4) })
  call = testCaller(platform)
  storeCall = testCaller(platform, '/store-api')
})
afterEach(() => platform.close())

const later = (seconds: number) => platform.schedule.advance(seconds * SECOND)
const cents = (amount: unknown) => Math.round(Number(amount) * 100)

const application = {
  businessTypeId: '1', storeOwer: '陈默', storeOwerCard: '33010619900307002X', phone: '13800000002', licenseLegalIdcardImageId: '/a.png',
  licenseLegalIdcardImage2Id: '/b.png', licenseImageId: '', businessName: '陈默的茶铺', storeType: '2', businessNature: '', licenseBusinessScope: '110000',
  licenseCAddress: '浙江省杭州市西湖区', provinceId: 330000, cityId: 330100, areaId: 330106, regionId: 330106, licenseAddress: '1号', bankName: '招商银行',
  bankAccountName: '陈默', bankCAccount: '6225880100005678', bankAccountPermit: '',
} // prettier-ignore

/** Opens a shop for the demo buyer, and returns its token. */
async function openShop() {
  const owner = await signIn(platform)
  expect((await call('GET /business/businessInfo', undefined, owner)).status).toBe(0)
  expect((await call('POST /business/add', application, owner)).code).toBe(200)
  expect((await call('GET /business/businessInfo', undefined, owner)).data.isAuditing).toBe(1)
  later(6)
  const { data } = await call('POST /business/token', undefined, owner)
  return data as string
}

const forSale = {
  prodName: '狮峰雨前绿茶 礼盒装',
  categoryId: 0,
  price: '88',
  totalStocks: 60,
  commissionRatio: 5,
  content: '<ul></ul>',
  pic: '/t.png',
  imgs: '/t.png,',
  status: 3,
}

async function addSpecification(store: string, propName: string, values: string[]): Promise<ProdProp> {
  await storeCall('POST /store/goods/prodProp', { propName, sort: 1, propType: 1, prodPropValueList: [] }, store)
  const find = async () =>
    ((await storeCall('GET /store/goods/prodProp/list', undefined, store)).rows as ProdProp[]).find((prop) => prop.propName === propName)!
  const added = await find()
  await storeCall(
    'PUT /store/goods/prodProp',
    { ...added, prodPropValueList: values.map((propValue) => ({ propValue, pic: '', sort: '' })) },
    store,
  )
  return find()
}

const leafCategory = async (store: string) => {
  let [row] = (await storeCall('GET /store/goods/category/categoryList', undefined, store)).rows
  for (let below = [row]; below.length;) {
    row = below[0]
    below = (await storeCall(`GET /store/goods/category/childCategoryList?parentId=${row.categoryId}`, undefined, store)).rows
  }
  return row.categoryId as number
}

const listGoods = async (store: string, prodStatus: string): Promise<SellerGoodsRow[]> =>
  (await storeCall(`GET /store/goods/prod/list?pageNum=1&pageSize=100&prodStatus=${prodStatus}`, undefined, store)).list

test('after a refusal, buyers see the business licence of the approved application', async () => {
  const owner = await signIn(platform)
  const apply = async (businessName: string, licenseImageId: string) => {
    const company = { ...application, businessTypeId: '2', bankAccountPermit: '/permit.png', businessName, licenseImageId }
    await call('POST /business/add', company, owner)
    later(6)
    return (await call('GET /business/businessInfo', undefined, owner)).data
  }
  expect(await apply('拒绝茶铺', '/blurred.png')).toMatchObject({ isAuditing: 3 })
  const { id, isAuditing } = await apply('青禾茶铺', '/sharp.png')
  expect(isAuditing).toBe(2)
  expect((await call(`GET /business/${id}`)).data).toMatchObject({ businessName: '青禾茶铺', licenseImageId: '/sharp.png' })
})

test('a new shop can sell, from the application to two parcels, a return and the settlement', async () => {
  const store = await openShop()
  const [taste, size] = [
    await addSpecification(store, '口味', ['清香', '浓香']),
    await addSpecification(store, '规格', ['50克', '100克', '250克']),
  ]
  const valueOf = ({ propId, prodPropValueList }: ProdProp, at: number) => `${propId}:${prodPropValueList[at]!.valueId};`
  const skuList = [0, 1].flatMap((one) =>
    [0, 1, 2].map((two) => ({
      skuId: '',
      properties: valueOf(size, two) + valueOf(taste, one),
      skuName: '',
      price: 88 + two,
      actualStocks: '10',
      changeNum: '10',
      earlyWarningNum: '1',
    })),
  )
  // The buyer pays the freight by the shop's template.
  const fee = { transWeight: 1, transFee: 6, transAddWeight: 1, transAddFee: 1.5 }
  const everywhere = { cityId: -1, cityName: '全国', ...fee }
  const template = {
    transName: '快递',
    transType: 1,
    freePostage: '',
    freePostageStatus: 0,
    transExpressStatus: 1,
    transExpressInfo: JSON.stringify([everywhere]),
    transMailInfo: '',
    transEmsInfo: '',
  }
  expect((await storeCall('POST /store/store/transport', template, store)).code).toBe(200)
  const [{ id: deliveryTemplateId }] = (await storeCall('GET /store/store/transport/list', undefined, store)).rows
  const goods = { ...forSale, categoryId: await leafCategory(store), skuList, freightConfig: 2, deliveryTemplateId }
  expect((await storeCall('POST /store/goods/prod', goods, store)).code).toBe(200)

  const buyer = await signIn(platform, '13800000001')
  const search = async () => (await call('POST /product/list/1/10', { keywords: '狮峰雨前' }, buyer)).data
  expect((await search()).total).toBe(0)
  expect((await listGoods(store, '2'))[0]).toMatchObject({ status: 3, totalStocks: 60 })
  later(6)
  const [{ id: prodId }] = (await search()).data
  const { data: detail } = await call(`GET /product/${prodId}`, undefined, buyer)
  expect(detail.skuTree.map(({ name, children }: { name: string; children: object[] }) => [name, children.length])).toEqual([
    ['口味', 2],
    ['规格', 3],
  ])
  expect(detail.skuList[5]).toMatchObject({
    properties: valueOf(taste, 1) + valueOf(size, 2),
    skuName: '浓香250克',
    price: 90,
    actualStocks: 10,
  })
  expect(detail).not.toHaveProperty('terms')

  // A buyer orders three of one SKU and two of another: 264 + 180, plus 6 + 4 × 1.5 of freight.
  const [address] = (await call('GET /user/getAddress', undefined, buyer)).rows
  const buyList = [
    { skuId: detail.skuList[0].id, num: 3 },
    { skuId: detail.skuList[5].id, num: 2 },
  ]
  const { data: bought } = await call(
    'POST /order/buy',
    { buyList, receiverInfo: { confirm_id: address.id }, couponId: '', submit: 1 },
    buyer,
  )
  expect(bought).toMatchObject({ freight: '12.00', actualPay: '456.00' })
  const balance = async () => cents((await call('GET /user/getBalance', undefined, buyer)).data.number)
  const before = await balance()
  expect((await call('POST /order/pay/balance', { orderNumber: bought.orderNumber }, buyer)).code).toBe(200)
  expect(await listGoods(store, '1')).toMatchObject([{ prodId, totalStocks: 55 }])

  // Nothing is sent until the seller does so, here in two parcels.
  later(600)
  const ordersOfStore = async (): Promise<StoreOrder[]> =>
    (await storeCall('GET /store/order/order/list?pageNum=1&pageSize=10&orderStatus=1', undefined, store)).rows
  const [order] = await ordersOfStore()
  const [first, second] = order!.childOrderList
  expect(order).toMatchObject({ actualPay: '456.00', user: { userName: '林夏' } })
  const shipment = (childOrderIds: unknown, logisticsNo: string) => ({
    orderNumber: order!.orderNumber,
    childOrderIds,
    deliveryCode: 'shunfeng',
    logisticsNo,
    shippingInfo: {},
  })
  expect((await storeCall('POST /store/order/order/verifyDelivery', shipment(first!.id, 'SF000001'), store)).code).toBe(200)
  expect(await ordersOfStore()).toHaveLength(1)
  expect((await storeCall('POST /store/order/order/verifyDelivery', shipment(second!.id, 'SF000002'), store)).code).toBe(200)
  const buyersView = async (): Promise<MallOrder> => (await call('POST /order/list', { id: order!.id }, buyer)).rows[0]
  expect((await buyersView()).orderChildList!.map(({ logisticsNo }) => logisticsNo)).toEqual(['SF000001', 'SF000002'])
  const trace = await storeCall(
    `GET /store/order/logistics/selectLogistics?orderId=${order!.id}&logisticsNo=SF000002&deliveryCode=shunfeng`,
    undefined,
    store,
  )
  expect(trace.data[0].status).toBe('已揽收')
  await call('POST /order/confirm', { idList: [first!.id, second!.id] }, buyer)

  // The buyer returns one line.
  await call('POST /order/serveOrder', { list: [{ orderId: second!.id, serveType: 2, applyReason: '不想要了', price: 180 }] }, buyer)
  later(600)
  const [record] = (await storeCall('GET /store/order/serveOrder/list?pageNum=1&pageSize=10', undefined, store)).rows
  expect(record).toMatchObject({ serveStatus: 1, price: '180.00' })
  expect((await storeCall('POST /store/order/serveOrder/confirmServeOrder?serveOrderId=' + record.id, undefined, store)).code).toBe(500)
  const decide = (revieweStatus: number) =>
    storeCall('POST /store/order/serveOrder/reviewServeOrder', { id: record.id, revieweStatus, rejectReason: '不同意' }, store)
  expect([(await decide(1)).code, (await decide(2)).code]).toEqual([200, 500])
  await call('POST /order/serveOrder/addTransNo', { id: record.id, logisticsNo: 'YT123456', deliveryCode: 'yuantong' }, buyer)
  later(600)
  expect((await storeCall('POST /store/order/serveOrder/confirmServeOrder?serveOrderId=' + record.id, undefined, store)).code).toBe(200)
  expect((await listGoods(store, '1'))[0]!.totalStocks).toBe(57)
  later(5)
  expect((await call(`GET /order/serveOrder/info/${record.id}`, undefined, buyer)).data).toMatchObject({
    serveStatus: 3,
    returnsAndRefundsSchedule: 5,
  })
  expect(await balance()).toBe(before - 45600 + 18000)

  // The rest and the freight are settled once: 95% of 276.
  const date = new Date(platform.schedule.now()).toLocaleDateString('sv-SE')
  expect((await storeCall('POST /store/order/payoffLog/payoffCommission', { date }, store)).code).toBe(200)
  expect((await storeCall('POST /store/order/payoffLog/payoffCommission', { date }, store)).code).toBe(500)
  later(15)
  const [settlement] = (await storeCall('GET /store/order/payoffLog/commissionApply/list?status=1', undefined, store)).rows
  expect(settlement.total).toBe('262.20')
  const readBill = async () =>
    (await storeCall(`GET /store/order/payoffLog/commissionApply/info?id=${settlement.id}`, undefined, store)).data.commissionList
  const bill: RegionIncomeOrder[] = await readBill()
  expect(bill.reduce((sum, { regionAmount }) => sum + cents(regionAmount), 0)).toBe(26220)

  // A later refund does not change that settlement.
  await call('POST /order/serveOrder', { list: [{ orderId: first!.id, serveType: 1, applyReason: '有瑕疵', price: 264 }] }, buyer)
  const [late] = (await storeCall('GET /store/order/serveOrder/list?pageNum=1&pageSize=10', undefined, store)).rows
  await storeCall('POST /store/order/serveOrder/reviewServeOrder', { id: late.id, revieweStatus: 1 }, store)
  later(10)
  expect(await balance()).toBe(before - 1200)
  expect(await readBill()).toEqual(bill)
})

async function demoStore() {
  const owner = await signIn(platform, '13800000001')
  const store = (await call('POST /business/token', undefined, owner)).data as string
  const [warehouse] = Object.values(JSON.parse((await call('POST /warehouse/token', undefined, owner)).data)[0]) as [{ token: string }]
  return { owner, store, warehouse: warehouse.token }
}

test('editing goods keeps the sales made meanwhile, and does not reuse the ids of deleted SKUs', async () => {
  const { store } = await demoStore()
  const [{ prodId }] = (await listGoods(store, '1')) as [SellerGoodsRow]
  const { data } = await storeCall(`GET /store/goods/prod/${prodId}`, undefined, store)
  const read = data as SellerGoods
  const product = platform.db(products).need(prodId, '')
  const [first, ...others] = product.skuList as [Sku, ...Sku[]]
  const [stock, otherStock] = [first.actualStocks, others[0]!.actualStocks]
  first.actualStocks -= 2
  const skuList = read.skuList.map((sku, at) => ({ ...sku, changeNum: '', actualStocks: at === 0 ? stock + 5 : sku.actualStocks }))
  const save = (change: object) => storeCall('PUT /store/goods/prod', { ...read, status: 0, ...change }, store)
  expect((await save({ skuList })).code).toBe(200)
  expect(product.skuList.slice(0, 2)).toMatchObject([
    { id: first.id, actualStocks: stock + 3 },
    { id: others[0]!.id, actualStocks: otherStock },
  ])

  // A SKU that was deleted and added again gets a new id.
  const last = product.skuList.at(-1)!.id
  await save({ skuList: skuList.slice(0, -1) })
  await save({ skuList })
  expect(product.skuList.at(-1)!.id).toBe(last + 1)
  expect((await save({ skuList: [...skuList, skuList[0]] })).msg).toBe('商品规格重复')
  expect((await save({ prodName: '两字' })).msg).toContain('3-50')
})

test.each([
  [
    'a shop',
    async () => {
      const owner = await signIn(platform)
      await call('POST /business/add', { ...application, businessName: '拒绝小店' }, owner)
      later(6)
      const { data } = await call('GET /business/businessInfo', undefined, owner)
      expect((await call('POST /business/token', undefined, owner)).data).toBe('')
      return [data.isAuditing, data.reason]
    },
    3,
  ],
  [
    'goods',
    async () => {
      const { store } = await demoStore()
      const [{ prodId }] = (await listGoods(store, '1')) as [SellerGoodsRow]
      const { data } = await storeCall(`GET /store/goods/prod/${prodId}`, undefined, store)
      expect((await storeCall('PUT /store/goods/prod', { ...data, prodName: '拒绝出售的商品', status: 3 }, store)).code).toBe(200)
      later(6)
      const { data: seen } = await storeCall(`GET /store/goods/prod/${prodId}`, undefined, store)
      return [seen.status, seen.reason]
    },
    2,
  ],
  [
    'a warehouse',
    async () => {
      const owner = await signIn(platform)
      const region = {
        province_id: 330000,
        province_name: '浙江省',
        city_id: 330100,
        city_name: '杭州市',
        area_id: 330106,
        area_name: '西湖区',
        street_id: '',
        street_name: '',
        info: '1号',
      }
      const item = {
        area: '50',
        addressInfo: region,
        longitude: '',
        latitude: '',
        regionSelectIndex: 2,
        regionId: 330106,
        ownership: '/a.png',
        storeBannerId: '/b.png',
        images: '/c.png',
      }
      const form = { name: '陈默', idNumber: '1', mobile: '13800000002', phoneCode: '+86', idCard: '/a.png', idCard2: '/b.png' }
      await call(
        'POST /warehouse/apply',
        {
          ...form,
          warehouses: [
            { ...item, businessName: '甲仓' },
            { ...item, businessName: '拒绝仓' },
          ],
        },
        owner,
      )
      later(6)
      const { data } = await call('POST /warehouse/getApply', {}, owner)
      expect(data.warehouses).toMatchObject([{ isAuditing: '0' }, { isAuditing: '2', reason: '' }])
      expect(JSON.parse((await call('POST /warehouse/token', undefined, owner)).data)).toHaveLength(1)
      // The new warehouse has not replaced an existing one.
      expect(platform.db(warehouseStores).list()).toHaveLength(5)
      return [data.warehouses[0].isAuditing, data.warehouses[0].reason]
    },
    '0',
  ],
  [
    'an agent',
    async () => {
      const owner = await signIn(platform)
      await call('POST /dealer/apply', { name: '拒绝', card: '1', cardType: '身份证', area: '中国大陆', phone: '1' }, owner)
      expect((await call('GET /dealer/getDealer', undefined, owner)).data.status).toBe(2)
      later(6)
      return [(await call('GET /dealer/getDealer', undefined, owner)).data.status, 'refused']
    },
    0,
  ],
] as const)('the operator refuses %s whose name contains 拒绝', async (_, apply, state) => {
  const [found, reason] = await apply()
  expect(found).toBe(state)
  expect(reason).toBeTruthy()
})

test('a seller cannot read or change the data of another shop', async () => {
  const { store, warehouse } = await demoStore()
  const stranger = await openShop()
  const order = platform
    .db(orders)
    .find(
      ({ kind, storeId, lines }) =>
        kind === 'mall' && storeId === 1 && lines.some(({ serves, status }) => serves[0]?.step === 'applied' && status === 1),
    )!
  const [line] = order.lines
  const [{ prodId }] = (await listGoods(store, '1')) as [SellerGoodsRow]
  const [prop] = (await storeCall('GET /store/goods/prodProp/list', undefined, store)).rows
  const receiverInfo = {
    confirm_person: '甲',
    confirm_phone: '1',
    address: '浙江省杭州市西湖区1号',
    province_id: 330000,
    city_id: 330100,
    area_id: 330106,
  }
  const attempts: [string, object?][] = [
    [`GET /store/goods/prod/${prodId}`],
    ['PUT /store/goods/prod', { ...forSale, prodId }],
    [`PUT /store/goods/prod/updateStatus/${prodId}?status=0`],
    [`POST /store/goods/prod/${prodId}`],
    [`GET /store/goods/prodProp/${prop.propId}`],
    [`POST /store/goods/prodProp/${prop.propId}`],
    [`POST /store/goods/prodPropValue/${prop.prodPropValueList[0].valueId}`],
    ['GET /store/store/deliveryAddress/1'],
    ['POST /store/store/deliveryAddress/1'],
    ['POST /store/store/transport/1'],
    [`GET /store/order/order/${order.id}`],
    [
      'POST /store/order/order/verifyDelivery',
      { orderNumber: order.orderNumber, childOrderIds: line!.id, deliveryCode: 'shunfeng', logisticsNo: 'SF00001' },
    ],
    ['POST /store/order/childOrder/editReceiverInfo', { orderNumber: order.orderNumber, childOrderId: [line!.id], receiverInfo }],
    [`GET /store/order/serveOrder/getServeOrderInfo?orderId=${line!.id}`],
    [`GET /store/order/serveOrder/${line!.serves[0]!.id}`],
    ['POST /store/order/serveOrder/reviewServeOrder', { id: line!.serves[0]!.id, revieweStatus: 1 }],
    ['GET /store/order/payoffLog/commissionApply/info?id=1'],
  ]
  for (const [address, body] of attempts) {
    expect(await storeCall(address, body, stranger), address).toMatchObject({ code: 500, msg: expect.stringContaining('不存在') })
    for (const token of [undefined, warehouse]) expect((await storeCall(address, body, token)).code, address).toBe(401)
  }
  for (const list of [
    'order/order/list',
    'order/serveOrder/list',
    'order/payoffLog/commission/list',
    'store/transport/list',
    'store/deliveryAddress/list?storeId=1',
  ])
    expect((await storeCall(`GET /store/${list}`, undefined, stranger)).rows, list).toEqual([])
})

test('a warehouse can prepare an order and hand it over', async () => {
  const { warehouse } = await demoStore()
  const waiting = platform
    .db(orders)
    .list(({ kind, lines }) => kind === 'warehouse' && lines.every(({ status, serves }) => status === 1 && !serves.length))
  const [order] = waiting
  const lines = { orderNumber: order!.orderNumber, childOrderIds: order!.lines.map(({ id }) => id).join() }
  expect((await storeCall('POST /warehousestore/order/order/userPickup', lines, warehouse)).code).toBe(500)
  expect(
    (
      await storeCall(
        'POST /warehousestore/order/order/verifyDelivery',
        { ...lines, deliveryCode: '', logisticsNo: '', shippingInfo: {} },
        warehouse,
      )
    ).code,
  ).toBe(200)
  expect((await storeCall('POST /warehousestore/order/order/userPickup', lines, warehouse)).code).toBe(200)
  expect((await storeCall(`GET /warehousestore/order/order/${order!.id}`, undefined, warehouse)).data.orderStatus).toBe('3')
})

test.each([
  ['mall', 'store', 'applied'],
  ['warehouse', 'warehousestore', 'agreed'],
] as const)('returns that await the seller come first, even the oldest: %s, %s, %s', async (kind, prefix, step) => {
  const tokens = await demoStore()
  const serves = platform
    .db(orders)
    .list({ kind, storeId: kind === 'mall' ? 1 : 901 })
    .flatMap(({ lines }) => lines.flatMap((line) => line.serves))
    .sort((a, b) => a.createdAt - b.createdAt)
  for (const serve of serves) serve.step = 'done'
  const oldest = serves.find(({ type }) => type === 2)!
  oldest.step = step
  const { rows } = await storeCall(`GET /${prefix}/order/serveOrder/list`, undefined, tokens[kind === 'mall' ? 'store' : 'warehouse'])
  expect(rows[0].id).toBe(oldest.id)
})

test('wallets still open after goods that have earned commissions were deleted', async () => {
  const { store } = await demoStore()
  // Makes the demo orders, but not yet their commissions.
  await storeCall('GET /store/store/business/homepage', undefined, store)
  const [{ prodId }] = (await listGoods(store, '1')) as [SellerGoodsRow]
  await storeCall(`PUT /store/goods/prod/updateStatus/${prodId}?status=0`, undefined, store)
  expect((await storeCall(`POST /store/goods/prod/${prodId}`, undefined, store)).code).toBe(200)
  expect((await call('GET /user/getBalance', undefined, await signIn(platform))).data?.number).toBeGreaterThan(1000)
})

test('the demo shops have records for every tab', async () => {
  const { store, warehouse, owner } = await demoStore()
  const count = async (address: string, token: string) => (await storeCall(address, undefined, token)).total as number
  for (const status of ['1', '2', '4']) expect(await count(`GET /store/goods/prod/list?prodStatus=${status}`, store)).toBeGreaterThan(10)
  for (const status of [6, 1, 2, 3, 4, 5])
    expect(await count(`GET /store/order/order/list?orderStatus=${status}`, store), `${status}`).toBeGreaterThan(0)
  expect(await count('GET /store/order/order/list', store)).toBeGreaterThan(100)
  expect(await count('GET /warehousestore/order/order/list', warehouse)).toBeGreaterThan(30)
  const { rows } = await storeCall('GET /store/order/serveOrder/list?pageSize=100', undefined, store)
  const steps = new Set(
    rows.map((row: Record<string, unknown>) =>
      [row.serveType, row.onlyReturnSchedule, row.returnsAndRefundsSchedule, row.exchangeSchedule].join(),
    ),
  )
  expect(steps.size).toBeGreaterThan(15)
  for (const address of ['/store/order/payoffLog', '/store/order/payoffLogDetail'])
    expect(await count(`GET ${address}/commissionApply/list?status=1`, store)).toBeGreaterThan(1)
  expect((await call('POST /qmRegion/apply/list/1/10', { status: 1 }, owner)).data.total).toBeGreaterThan(1)
  expect(Number((await call('POST /qmRegion/user/info', undefined, owner)).data.amount.total)).toBeGreaterThan(0)
})

test.each([
  [1, 330100, 1, 800],
  [4, 330100, 1, 1400],
  [1, 540100, 1, 2000],
  [2, 330100, 2, 800], // 2 × 0.9 kg
  [2, 310100, 2, 1400],
  [1, 330100, 3, 6000],
])('sending %i items to city %i by template %i costs %i cents', (num, cityId, templateId, freight) => {
  const product = platform.db(products).need(1, '')
  const sku = { ...product.skuList[0]!, weight: 0.9, volume: 0.01 }
  const template = platform.db(freightTemplates).need(templateId, '')
  expect(templateFreight(template, [{ product, sku, num, total: 9000 }], cityId)).toBe(freight)
  expect(templateFreight(template, [{ product, sku, num, total: 9900 }], cityId)).toBe(templateId === 1 ? 0 : freight)
})
