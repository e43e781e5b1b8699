import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { nav } from '@/kit/nav'
import { basketRows } from '~platform/domains/mall/records/orders'
import { dealers } from '~platform/domains/mall/records/stores'
import { demoUser } from '~platform/domains/people/records'
import { createAgencyBasket } from '~test/cart'
import { openPage } from '~test/page'
import { maxNumOf } from './parts/agencyCart'

const TAB = '/pagesA/agent/index'
const goodsOf = (count: number, from = 1) =>
  Array.from({ length: count }, (_, at) => ({ id: from + at, prodName: `商品${from + at}`, pic: '', price: 10 }))
const pageOf = (count: number, from?: number) => ({ code: 200, rows: goodsOf(count, from), total: count })

test.each([
  [3000, 5000, 3333],
  [0.5, 5000, 5000],
  [0, 12, 12],
  [2500, 10_000, 4000],
])('at %d yuan each and %d in stock, at most %d can be ordered', (price, actualStocks, most) => {
  expect(maxNumOf({ price, actualStocks })).toBe(most)
})

test('loads goods until a page is empty, and ignores a late reply for the previous price band', async () => {
  const screen = await openPage(TAB, {
    as: 'seller',
    before: ({ reply }) => reply('/dealer/region/product/list/*', ({ path }) => pageOf(path.endsWith('/1/10') ? 7 : 0)),
  })
  await screen.see('商品7')
  await screen.scrollToEnd()
  await screen.see('没有更多了')
  expect(screen.sent.last('/dealer/region/product/list/*')).toMatchObject({
    path: '/dealer/region/product/list/2/10',
    body: { regionId: 1, status: 1 },
  })

  const arrive = screen.hold('/dealer/region/product/list/*', pageOf(1, 50))
  await screen.type('关键字搜索', '慢', { enter: true })
  screen.reply('/dealer/region/product/list/*', pageOf(0))
  await screen.tap('千元区')
  await screen.see('暂无相关商品')
  await arrive()
  expect(screen.text()).not.toContain('商品50')
  expect(screen.sent.last('/dealer/region/product/list/*')?.body).toEqual({ regionId: 2, status: 1, prodName: '慢' })
})

test('a search typed before the price bands have loaded runs as soon as they have', async () => {
  const screen = await openPage(TAB, {
    as: 'seller',
    before: ({ reply }) => reply('/dealer/region', { code: 500, msg: '系统繁忙' }, { once: true }),
  })
  await screen.type('关键字搜索', '礼盒', { enter: true })
  await screen.tap(screen.query('.state > button')!)
  expect(screen.sent.to('/dealer/region/product/list/*').map(({ body }) => body)).toEqual([{ regionId: 1, status: 1, prodName: '礼盒' }])
})

test.each([
  [999, '/pagesA/agent/agentIntroduce'],
  [2, '/pagesA/agent/agentApplyResult'],
  [0, '/pagesA/agent/agentApplyResult'],
])('with agent status %d the goods can be browsed, and "确定" leads to %s even when they are out of stock', async (status, path) => {
  const platform = createAgencyBasket([{ prodId: 1, price: 60, stock: 0 }])
  if (status !== 999) platform.db(dealers).add({ id: demoUser.newcomer, status, name: '王小明', cardType: '身份证', card: '1' } as never)
  const screen = await openPage(TAB, { as: 'new', platform })
  expect(screen.query<HTMLButtonElement>('button.settle')!.disabled).toBe(true)
  await screen.tap(screen.query('button.add')!)
  await screen.tap('确定')
  expect(screen.route().path).toBe(path)
  await screen.back()
  expect(screen.route().path).toBe(TAB)
})

test.each([
  [TAB, ['查看明细', '增加']],
  ['/pagesA/agent/basket', ['增加']],
])('%s: leaving while a quantity is being saved opens no further page', async (page, steps) => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/mine/integralSend', {
    as: 'seller',
    platform: createAgencyBasket([{ prodId: 7, price: 40, isSelected: true }]),
  })
  nav.push(page)
  await screen.settle()
  for (const step of steps) await screen.tap(step)
  await screen.tap('结算')
  nav.push('/pagesA/mine/editorAddress')
  await screen.wait(500)
  expect(screen.sent.to('/dealer/basket/update')).toHaveLength(1)
  expect(screen.route().path).toBe('/pagesA/mine/editorAddress')
})

test('an agent adds goods, changes quantities quickly in the drawer, and checks out without losing a change', async () => {
  const screen = await openPage(TAB, {
    as: 'seller',
    platform: createAgencyBasket([
      { prodId: 7, price: 40, count: 4 },
      { prodId: 14, price: 60, isSelected: true },
    ]),
  })
  await screen.tap(screen.query('button.add')!)
  await screen.tap('增加')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['已加入已选商品'])
  const { skuId } = screen.sent.last('/dealer/basket/add')!.body
  expect(screen.platform.db(basketRows).find({ kind: 'dealer', skuId })).toMatchObject({ count: 2, isChecked: true })
  await screen.see('查看明细')
  await screen.tap('查看明细')
  await screen.see('百元区')

  const [first, second] = screen.queryAll('[aria-label=增加]')
  // Direct clicks, because `tap` waits for replies.
  for (const button of [first!, first!, second!]) {
    button.click()
    await nextTick()
  }
  await screen.tap(screen.queryAll('button.settle').at(-1)!)
  await vi.waitFor(() => expect(screen.route().path).toBe('/pagesA/agent/basket'))
  const updates = screen.sent.to('/dealer/basket/update').map(({ body }) => body.basketCount)
  expect(updates).toEqual([3, 5])
  await screen.settle()

  await screen.tap('管理')
  await screen.tap('退出管理')
  await screen.tap('结算')
  await vi.waitFor(() => expect(screen.route().path).toBe('/pagesA/agent/orderCheck'))
})

test('manage mode deletes the selected lines, and reducing a quantity of one asks before deleting', async () => {
  const screen = await openPage('/pagesA/agent/basket', {
    as: 'seller',
    platform: createAgencyBasket([
      { prodId: 7, price: 40 },
      { prodId: 14, price: 60, isSelected: true },
    ]),
  })
  await screen.tap(screen.queryAll('[aria-label=减少]')[0]!)
  await screen.see('确定删除该商品吗？')
  await screen.back()
  await screen.gone('确定删除该商品吗？')
  await screen.tap('管理')
  const remove = screen.query('button.act')!
  await screen.tap(remove)
  expect(screen.queryAll('.line')).toHaveLength(1)
  await screen.tap(remove)
  expect(screen.toasts()).toEqual(['删除成功', '您还没有选择商品哦'])

  // The quantity is limited to the stock.
  await screen.tap('退出管理')
  const count = screen.query('.line [aria-live]')!
  await screen.tap(count)
  screen.query<HTMLInputElement>('[role=dialog] input')!.setAttribute('aria-label', '购买数量')
  await screen.type('购买数量', '50')
  await screen.tap('确定')
  expect(count.textContent).toBe('9')
})
