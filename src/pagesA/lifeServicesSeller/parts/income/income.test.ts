import { expect, test } from 'vitest'
import { openPage } from '~test/page'
import { shortTime } from './month'
import { redemptionText } from './redemptions'

const SALES = '/city-store/order/saleList'
const FIGURES = '/city-store/order/saleStatistics'

test.each([
  [[], '待核销'],
  [[1], '待核销'],
  [[3, 5], '已核销'],
  [[5, 9], ''],
  [[7], '已退款'],
  [[2], ''],
])('shows an item whose tickets have the states %j as "%s"', (states, text) => {
  const others = { childOrderId: 6, status: 4 }
  const qmOrderOsaList = [...states.map((status) => ({ childOrderId: '5', status })), others] as never
  expect(redemptionText({ qmOrderOsaList }, { id: 5 })).toBe(text)
})

test('shows no order time if its time of day is missing', () => {
  expect(['2026-05-01 08:30:59', '2026-05-01', '', undefined].map(shortTime)).toEqual(['05-01 08:30', '', '', ''])
})

test("does not show the previous month's figures when those of another month fail to load", async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/sale', { as: 'seller' })
  const earned = () =>
    screen
      .text()
      .match(/总收益\s*([\d.]*)[^]*收益 ¥([\d.]*)/)
      ?.slice(1)
  const [ever, before] = earned()!
  expect(Number(before)).toBeGreaterThan(0)

  screen.fail(FIGURES)
  await screen.tap(screen.query('.month button')!)
  await screen.tap('2025年')
  await screen.tap('确定')
  expect(screen.sent.last(SALES)!.query).toEqual({ status: '', pageNum: '1', pageSize: '10', date: '2025-01' })
  expect(earned()).toEqual([ever, ''])
})

test('shows an income of 0 for a shop without sales, even if the server has no record of it', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/sale', {
    as: 'seller',
    before: ({ reply }) => reply(FIGURES, { code: 200, data: null }),
  })
  expect(screen.text()).toMatch(/总收益\s*0[^]*收益 ¥0/)
  expect(screen.text()).not.toContain('加载失败')
})

test('does not select a sold ticket that has no appointment yet', async () => {
  const osaUser = JSON.stringify({ address: '古墩路56号', distance: 2.2 })
  const ticket = (id: number, status: number) => ({
    id,
    code: `K${id}`,
    status,
    childOrderId: id,
    osaUser,
    date: `2026-05-0${id} 09:00:00`,
    onSiteAppointment: { start: '09:00', end: '10:00' },
  })
  const data = {
    income: 88,
    orderNumber: 'L1',
    orderTime: '2026-05-01 08:30:59',
    childOrderList: [1, 2, 3].map((id) => ({ id, serviceType: 2, goodsInfo: `{"prodName":"服务${id}"}` })),
    qmOrderOsaList: [ticket(1, 3), ticket(2, 2), ticket(3, 6)],
  }
  const screen = await openPage('/pagesA/lifeServicesSeller/saleDetail?id=7', {
    as: 'seller',
    before: ({ reply }) => reply('/city-store/order/saleInfo', { code: 200, data }),
  })
  expect(screen.sent.last('/city-store/order/saleInfo')!.query).toEqual({ orderId: '7' })
  await screen.see('服务3')
  await screen.tap('K1')
  await screen.see('服务3')
  await screen.tap('K2')
  await screen.see('服务2')
  await screen.see('2026-05-02 09:00')
})
