/*
 * Exercises the goods endpoints through a test caller, against a new platform for each test. A
 * test starts with `open`, which puts the platform into the shared variable that `afterEach`
 * closes. Expected counts, ids and prices depend on the records a new platform starts with, so
 * editing those can break these tests.
 */
import { afterEach, expect, test } from 'vitest'
import { createPlatform, type Platform } from '../../../index'
import { testCaller } from '../../../testCaller'

let platform: Platform
afterEach(() => platform.close())
const open = () => {
  platform = createPlatform()
  return testCaller(platform)
}

test('finds the warehouses near a place, also by the names of their goods', async () => {
  const call = open()
  // `filter` is spread last, so a test can replace the default coordinates as well as add
  // keywords.
  const near = async (filter: object) => {
    const { data } = await call('POST /warehouse/product/listV2/1/10', { longitude: 120.13, latitude: 30.26, dis: '200', ...filter })
    // A warehouse's phone may be its owner's private number.
    expect(JSON.stringify(data)).not.toContain('phone')
    return data.data.map((shop: { businessName: string }) => shop.businessName)
  }
  const all = await near({})
  expect(all).toHaveLength(4)
  // Same `dis`, but a place more than nine degrees further north: the answer is an empty list, not
  // an error.
  expect(await near({ longitude: 116.4, latitude: 39.9 })).toEqual([])
  const withBeer = await near({ keywords: '精酿小麦啤酒' })
  // The two bounds together prove that the keyword finds something and also leaves something out.
  expect(withBeer.length).toBeGreaterThan(0)
  expect(withBeer.length).toBeLessThan(all.length)
})

test('warehouse goods are separate from those of the mall', async () => {
  const call = open()
  const { data } = await call('POST /warehouse/product/list/1/50', { shopId: 901, price: 'asc', priceRange: '0,10000000' })
  const [cheapest] = data.data
  expect(new Set(data.data.map(({ shopId }: { shopId: number }) => shopId))).toEqual(new Set([901]))
  const { data: detail } = await call(`GET /warehouse/product/${cheapest.id}`)
  expect(detail).toMatchObject({ prodName: cheapest.prodName, shopName: '西湖自云仓' })
  // The id just opened as a warehouse product must not open anything among the mall's goods.
  expect((await call(`GET /product/${cheapest.id}`)).code).toBe(500)
})

test('agents see the same SKUs at lower prices', async () => {
  const call = open()
  const [mall, agency] = [(await call('GET /product/1')).data, (await call('GET /dealer/region/product/1')).data]
  expect(agency.skuList.map(({ id }: { id: number }) => id)).toEqual(mall.skuList.map(({ id }: { id: number }) => id))
  // The agency price is 85% of the mall's: 2999 × 0.85 = 2549.15. The mall price stays visible as
  // `oriPrice`.
  expect([mall.skuList[0].price, agency.skuList[0].price, agency.skuList[0].oriPrice]).toEqual([2999, 2549.15, 2999])
})

test('goods can be found by category name, and each colour has its own picture', async () => {
  const call = open()
  const { data } = await call('POST /product/list/1/50', { keywords: '运动鞋' })
  // This name doesn't contain the keyword, so the match can only come from the category names in
  // the search text.
  expect(data.data.map(({ prodName }: { prodName: string }) => prodName)).toContain('步云 缓震跑步鞋 透气网面')

  const { data: shirt } = await call('GET /product/5')
  // The first word of a SKU name is the key, so SKUs that share it collapse into one entry. Three
  // keys with three distinct pictures show that no two colours share one.
  const pictureOf = new Map<string, string>(shirt.skuList.map(({ skuName, pic }: Record<string, string>) => [skuName!.split(' ')[0], pic]))
  expect(pictureOf.size).toBe(3)
  expect(new Set(pictureOf.values()).size).toBe(3)
})
