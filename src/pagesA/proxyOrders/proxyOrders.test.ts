import { expect, test } from 'vitest'
import { openPage } from '~test/page'

const PAGE = '/pagesA/proxyOrders/index'

test('lists the orders of a tab, with the actions for each', async () => {
  const screen = await openPage(PAGE)
  expect(screen.sent.last('/order/list')).toMatchObject({ query: { pageNum: '1' }, body: {} })
  await screen.tap('待收货')
  expect(screen.sent.last('/order/list')!.body).toEqual({ orderStatus: 2 })
  await screen.tap('确认收货')
  expect(screen.sent.to('/order/confirm')).toEqual([])
  await screen.tap('确定')
  expect(screen.sent.to('/order/confirm')).toHaveLength(1)
  await screen.see('收货成功')
  await screen.back()
  await screen.see('已完成')
})
