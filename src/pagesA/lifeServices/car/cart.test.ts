import { expect, test } from 'vitest'
import { createPlatform } from '~platform/index'
import { lifeServices } from '~platform/domains/life/records/services'
import { localBaskets } from '~platform/domains/localShops/records'
import { demoUser } from '~platform/domains/people/records'
import { openPage } from '~test/page'

const CART = '/pagesA/lifeServices/car/index'

/** Opens a cart that holds the first two services of each of two shops. */
async function openCart() {
  const platform = createPlatform()
  const rows = [1, 3].flatMap((shopId) =>
    platform
      .db(lifeServices)
      .list({ shopId })
      .slice(0, 2)
      .map(({ prodName, skuList }) => {
        const skuId = skuList[0]!.id
        const { id } = platform.db(localBaskets).add({ family: 'life', userId: demoUser.buyer, shopId, skuId, count: 1 })
        return { id, skuId, name: `选择${prodName}` }
      }),
  )
  const screen = await openPage(CART, { platform })
  return { screen, rows, bought: () => screen.sent.last('/city/order/buy')!.body.buyList }
}

test('checks out one shop at a time: choosing a row of another shop replaces the selection', async () => {
  const { screen, rows, bought } = await openCart()
  expect(bought()).toEqual([])
  expect(screen.toasts()).toEqual([])
  await screen.tap(rows[0]!.name)
  await screen.tap(rows[1]!.name)
  await screen.tap(rows[3]!.name)
  expect(bought()).toEqual([{ skuId: rows[3]!.skuId, num: 1 }])
  await screen.tap('全选')
  expect(bought()).toHaveLength(2)
  await screen.tap(rows[2]!.name)

  await screen.tap('一键结算')
  const { path, query } = screen.route()
  expect([path, query.shopId, JSON.parse(query.selectObj!)]).toEqual([
    '/pagesA/lifeServices/car/orderCheck',
    '3',
    { 1: [], 3: [rows[3]!.id] },
  ])
})

test('deletes rows of several shops together, and keeps only one shop selected after editing', async () => {
  const { screen, rows, bought } = await openCart()
  await screen.tap('编辑')
  await screen.tap('全选')
  await screen.tap('取消')
  expect(bought().map(({ skuId }: { skuId: number }) => skuId)).toEqual([rows[0]!.skuId, rows[1]!.skuId])

  await screen.tap('编辑')
  await screen.tap(rows[2]!.name)
  await screen.tap('删除', { near: '全选' })
  expect(screen.sent.last('/city/basket/del')!.body).toEqual({ ids: [rows[0]!.id, rows[1]!.id, rows[2]!.id] })
  expect(
    screen.platform
      .db(localBaskets)
      .list({ userId: demoUser.buyer })
      .map(({ id }) => id),
  ).toEqual([rows[3]!.id])
  expect(screen.toasts()).toEqual([])
})
