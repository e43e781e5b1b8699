import { expect, test } from 'vitest'
import { createCart } from '~test/cart'
import { readOrderDraft } from '@/core/orderDraft'
import { basketRows } from '~platform/domains/mall/records/orders'
import { openPage } from '~test/page'

const shop = '/pages/shop/product?shopId=2'

test('lists the shop’s cart lines and takes them to the checkout', async () => {
  const screen = await openPage(shop, {
    platform: createCart([
      { prodId: 7, price: 10, isSelected: true },
      { prodId: 14, price: 5 },
      { prodId: 16, price: 1, isSelected: true },
    ]),
  })
  expect(screen.sent.last('/product/basket/list')?.body).toEqual({ shopId: '2' })
  await screen.tap('购物车')
  await screen.see('已选商品(1)')
  await screen.tap('减少', { near: '双人床' })
  expect(screen.toasts()).toEqual(['商品数量不能再少了~'])
  await screen.tap('增加', { near: '双人床' })
  await screen.see('已选2件，合计：￥20.00')
  await screen.tap('结算')
  expect(screen.route().path).toBe('/pagesA/orderCheck/index')
  expect(readOrderDraft().map(({ prodId }) => prodId)).toEqual([7, 14])
})

test('merges two lines that get the same specification, and keeps both if that fails', async () => {
  const bags = [
    { prodId: 7, price: 10, count: 2 },
    { prodId: 7, unit: 1, price: 12, count: 3 },
  ]
  const screen = await openPage(shop, { platform: createCart(bags) })
  const changes = () => screen.sent.map(({ path }) => path.match(/basket\/(update|del)$/)?.[1]).filter(Boolean)
  const joinBlackOnes = async () => {
    await screen.tap(screen.queryAll('.unit')[0]!)
    await screen.tap('经典黑')
    await screen.tap('确定')
  }
  await screen.tap('购物车')
  screen.reply('/product/basket/update', { code: 500, msg: '系统繁忙' }, { once: true })
  await joinBlackOnes()
  expect([changes(), screen.queryAll('.line').length]).toEqual([['update'], 2])

  await joinBlackOnes()
  await screen.see('已选1件，合计：￥60.00')
  expect([changes(), screen.queryAll('.line').length]).toEqual([['update', 'update', 'del'], 1])
})

test('refuses an incomplete specification, and marks one that is sold out', async () => {
  const platform = createCart([
    { prodId: 7, price: 10, count: 2 },
    { prodId: 7, unit: 1, price: 12, stock: 0 },
  ])
  const screen = await openPage(shop, { platform })
  await screen.tap('购物车')
  await screen.tap(screen.queryAll('.unit')[0]!)
  await screen.tap(screen.queryAll('.values [aria-pressed=true]')[0]!)
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['未选择完整的规格'])
  await screen.tap(screen.queryAll('.values button')[1]!)
  await screen.see('暂无库存')
  await screen.tap(screen.queryAll('.values button')[2]!)
  await screen.tap('确定')
  await screen.see('奶油白')
  expect(screen.sent.last('/product/basket/update')?.body).toMatchObject({ basketCount: 2, skuId: 7002 })
})

test.each([
  [5, 0],
  [2, 2],
])('tells the buyer that another specification has reduced the quantity: %i pieces, and %i already in the cart', async (count, more) => {
  const platform = createCart([
    { prodId: 7, price: 10, count },
    { prodId: 7, unit: 1, price: 12, count: more, stock: 3 },
  ])
  platform.db(basketRows).removeAll({ count: 0 })
  const screen = await openPage(shop, { platform })
  await screen.tap('购物车')
  await screen.tap(screen.queryAll('.unit')[0]!)
  await screen.tap('经典黑')
  await screen.tap('确定')
  await screen.see('合计：￥36.00')
  expect(screen.toasts()).toEqual(['最多购买3件哦'])
})

test('sorts by sales and price in descending order first, and reverses on each tap', async () => {
  const screen = await openPage(shop)
  for (const entry of ['销量', '销量', '价格', '价格', '新品']) await screen.tap(entry)
  const orders = screen.sent.to('/product/list/1/10').map(({ body }) => `${body.soldNum}/${body.price}`)
  expect(orders).toEqual(['null/null', 'desc/', 'asc/', '/desc', '/asc', '/'])
})
