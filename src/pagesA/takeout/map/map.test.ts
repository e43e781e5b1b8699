import { expect, test } from 'vitest'
import { takeoutOrders, type TakeoutOrder } from '~platform/domains/takeout/records/orders'
import { openPage, type Screen } from '~test/page'

const MINUTE = 60_000
/** Changes the buyer's order 3, which is on its way again. */
const change = ({ platform }: Pick<Screen, 'platform'>, changes: Partial<TakeoutOrder>) =>
  Object.assign(platform.db(takeoutOrders).get(3)!, { transType: 1, arrivedAt: 0, expectAt: Date.now() + 9 * MINUTE, ...changes })

test("opens the map with the rider from an order's card, urges the rider, and shows the completed order after a refresh", async () => {
  const screen = await openPage('/pagesA/takeout/order/index', { before: (network) => change(network, { status: 4, leftAt: Date.now() }) })
  await screen.tap('共3件', { near: '安心大药房' })
  expect(screen.route()).toEqual({ path: '/pagesA/takeout/map/map', query: { orderId: '3' } })
  await screen.see(/预计\d\d:\d\d送达\s*骑手正在送餐\(如遇极端天气配送时间可能延长\)/)
  expect(screen.queryAll('.leaflet-marker-icon')).toHaveLength(3)
  await screen.tap('催单')
  expect(screen.toasts()).toEqual(['已催促骑手，请耐心等待'])

  change(screen, { status: 6, arrivedAt: Date.now() })
  await screen.tap('刷新')
  await screen.see('订单已完成')
  expect(screen.queryAll('.leaflet-marker-icon')).toHaveLength(2)
  expect(screen.text()).not.toContain('催单')
  await screen.tap('返回')
  expect(screen.route().path).toBe('/pagesA/takeout/order/index')
})

test.each<[changes: Partial<TakeoutOrder>, operations: string, canUrge: boolean]>([
  [{ status: 1 }, '修改地址 联系商家 取消订单 催单', false],
  [{ status: 2, expectAt: 1 }, '联系商家 取消订单 申请售后 催单', true],
  [{ status: 3, expectAt: 1 }, '联系商家 联系骑士 申请售后 催单', true],
])('an order with %j offers %s', async (changes, operations, canUrge) => {
  const screen = await openPage('/pagesA/takeout/map/map?orderId=3', { before: (network) => change(network, changes) })
  const buttons = screen.queryAll<HTMLButtonElement>('.operations button')
  expect(buttons.map(({ textContent }) => textContent).join(' ')).toBe(operations)
  expect(buttons.at(-1)!.disabled).toBe(!canUrge)
  expect(screen.text().includes('已超时（原预计')).toBe('expectAt' in changes)
})
