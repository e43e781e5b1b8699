import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import type { BasketItem } from '@/api/basket'
import { nav } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { warehouseProducts } from '~platform/domains/mall/records/goods'
import { basketRows } from '~platform/domains/mall/records/orders'
import { demoUser } from '~platform/domains/people/records'
import type { SentRequest } from '~test/network'
import { openPage } from '~test/page'

/** Opens warehouse goods, with these rows in the warehouse's basket. */
async function openGoods(...pieces: [id: number, prodId: number, count: number, price: number, stock: number][]) {
  let rows = pieces.map(([basketId, prodId, basketCount, price, actualStocks]): BasketItem => {
    const sku = { id: basketId * 10, properties: '', skuName: `规格${basketId}`, prodName: `商品${basketId}`, price, pic: '', actualStocks }
    return { basketId, prodId, basketCount, skuId: sku.id, sku }
  })
  const update = ({ body }: SentRequest) => {
    rows = rows.map((row) => (row.basketId === body.basketId ? { ...row, basketCount: body.basketCount } : row))
    return { code: 200 }
  }
  const screen = await openPage('/pages/commodity/index?ids=100001&type=wareHouse', {
    before: ({ reply }) => {
      reply('/warehouse/basket/list', () => ({
        code: 200,
        data: rows.length ? [{ shop: { id: 901, businessName: '西湖自云仓' }, baskets: rows }] : [],
      }))
      reply('/warehouse/basket/update', update)
      reply('/warehouse/basket/del', ({ body }) => {
        rows = rows.filter(({ basketId }) => !body.ids.includes(basketId))
        return { code: 200 }
      })
    },
  })
  return Object.assign(screen, { update, empty: () => (rows = []) })
}

test('shows the total and count of the whole basket in the bar, and the count of these goods on the page', async () => {
  const screen = await openGoods([1, 100001, 2, 9.9, 5], [2, 100001, 3, 0.1, 5], [3, 4, 1, 0.1, 5])
  await screen.see('¥20.20')
  expect([screen.query('.icon b')?.textContent, screen.query('.choose b')?.textContent]).toEqual(['6', '5'])
})

test('limits a quantity to the stock, and asks before it removes a row', async () => {
  const screen = await openGoods([1, 100001, 4, 9.9, 5])
  await screen.tap('已选商品')
  await screen.tap('增加')
  await screen.see('¥49.50')
  await screen.tap('增加')
  expect(screen.toasts()).toEqual(['最多购买5件哦'])
  expect(screen.sent.to('/warehouse/basket/update').map(({ body }) => body)).toEqual([{ basketId: 1, basketCount: 5, skuId: 10 }])

  for (let time = 0; time < 5; time++) await screen.tap('减少')
  await screen.tap('取消')
  expect(screen.sent.to('/warehouse/basket/del')).toEqual([])
  await screen.tap('减少')
  // Removed goods cannot be ordered, even while the new list is still loading.
  screen.hold('/warehouse/basket/list')
  await screen.tap('确定')
  expect(screen.toasts()).toContain('删除成功')
  await screen.see('请选购')
})

test('goods that are no longer sold can be removed, even several pieces', async () => {
  const platform = createPlatform()
  const goods = platform.db(warehouseProducts).need(100002, '')
  goods.status = 0
  const [sku] = goods.skuList
  platform.db(basketRows).add({
    kind: 'warehouse',
    userId: demoUser.buyer,
    prodId: goods.id,
    skuId: sku!.id,
    count: 2,
    isChecked: false,
  })
  const screen = await openPage('/pages/commodity/index?ids=100001&type=wareHouse', { platform })
  await screen.tap('已选商品')
  await screen.tap('减少')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['删除成功'])
  await screen.see('请选购')
})

test('restores the quantity if the server refuses the change', async () => {
  const screen = await openGoods([1, 100001, 2, 10, 5])
  await screen.tap('已选商品')
  const arrive = screen.hold('/warehouse/basket/update', { code: 500, msg: '库存不足' })
  const drawn = () => screen.queryAll('strong').map(({ textContent }) => textContent)
  screen.query('[aria-label=增加]')!.click()
  await nextTick()
  expect(drawn()).toEqual(['¥30.00', '¥30.00'])
  await arrive()
  expect(drawn()).toEqual(['¥20.00', '¥20.00'])
})

test('ignores a basket that arrives while a quantity is being saved', async () => {
  const screen = await openGoods([1, 100001, 2, 10, 5], [2, 100001, 1, 10, 5])
  await screen.tap('已选商品')
  const arrive = screen.hold('/warehouse/basket/update', screen.update)
  await screen.tap('增加', { near: '规格1' })
  await screen.tap('减少', { near: '规格2' })
  await screen.tap('确定')
  const drawn = () => [screen.query('strong')?.textContent, screen.query('.choose b')?.textContent]
  expect(drawn()).toEqual(['¥30.00', '3'])
  await arrive()
  expect(drawn()).toEqual(['¥30.00', '3'])
})

test('shows an empty basket after an order, even if a quantity change is still pending', async () => {
  const screen = await openGoods([1, 100001, 2, 10, 5])
  await screen.tap('已选商品')
  screen.hold('/warehouse/basket/update')
  await screen.tap('增加')
  nav.push('/pagesA/warehouse/payMent')
  await screen.settle()
  screen.empty()
  await screen.back()
  await screen.see('请选购')
})

test('the checkout includes goods added just before, and does not open once the user has moved on', async () => {
  const screen = await openGoods([1, 100001, 2, 10, 5])
  const arrive = screen.hold('/warehouse/basket/add', () => screen.update({ body: { basketId: 1, basketCount: 3 } } as SentRequest))
  await screen.tap('选规格')
  await screen.tap('加入购物车')
  await screen.tap('去结算')
  await arrive()
  await screen.see('确认订单')
  expect(screen.text()).toContain('¥30.00')

  await screen.back()
  const late = screen.hold('/warehouse/basket/list')
  await screen.tap('去结算')
  nav.push('/pagesA/mine/receivAddress')
  await late()
  expect(screen.route().path).toBe('/pagesA/mine/receivAddress')
})

test('opens the checkout, unless the basket has been emptied meanwhile', async () => {
  const screen = await openGoods([1, 100001, 2, 10, 5])
  screen.empty()
  await screen.tap('去结算')
  expect(screen.toasts()).toEqual(['请选择商品'])

  const other = await openGoods([1, 100001, 2, 10, 5])
  await other.tap('去结算')
  expect(other.route().path).toBe('/pagesA/warehouse/payMent')
})

test('adds the chosen specification to the basket of its warehouse', async () => {
  const screen = await openPage('/pages/commodity/index?ids=100001&type=wareHouse')
  await screen.see('请选购')
  await screen.tap('选规格')
  await screen.tap('增加')
  await screen.tap('加入购物车')
  expect(screen.toasts()).toEqual(['添加购物车成功'])
  const { skuId } = screen.sent.last('/warehouse/basket/add')!.body
  expect(screen.platform.db(basketRows).list({ kind: 'warehouse', userId: demoUser.buyer })).toEqual([
    expect.objectContaining({ prodId: 100001, skuId, count: 2 }),
  ])
  await screen.see('去结算')
  expect(screen.query('.choose b')?.textContent).toBe('2')
  await screen.tap('已选商品')
  await screen.see('西湖自云仓')
})
