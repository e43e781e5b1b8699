import { expect, test } from 'vitest'
import { openPage } from '~test/page'

const chosen = (screen: Awaited<ReturnType<typeof openPage>>) =>
  screen.queryAll('[aria-selected=true]').map(({ textContent }) => textContent)

test('a store settles each source of its income separately', async () => {
  const screen = await openPage('/pagesA/myStore/orderApply', { as: 'seller' })
  expect(screen.sent.last('/store/order/payoffLog/commission/list')!.query).toEqual({ pageNum: '1', pageSize: '10' })
  await screen.tap('代理')
  await screen.tap('申请结算')
  expect(screen.toasts()).toEqual(['申请结算成功！'])
  expect(screen.sent.last('/store/order/payoffLogDetail/payoffCommission')!.body).toEqual({
    date: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
  })

  await screen.tap('结算记录')
  expect([chosen(screen), screen.query('footer')]).toEqual([['结算记录', '结算中', '平台'], null])
  await screen.tap('代理')
  await screen.tap('已结算')
  await screen.see(/状态：已结算\s*收款账户：招商银行（尾号1234）/)
  expect(screen.sent.last('/store/order/payoffLogDetail/commissionApply/list')!.query).toMatchObject({ status: '1' })
  await screen.tap('查看详情')
  expect(screen.route()).toEqual({ path: '/pagesA/myStore/orderApplyDetail', query: { id: expect.any(String), applyType: '1' } })
  expect(screen.sent.to('/store/order/payoffLogDetail/commissionApply/info')).toHaveLength(1)
  await screen.see(/已结算.*收益/s)
})

test('confirming while the date wheels still turn settles up to the day where they stop', async () => {
  const screen = await openPage('/pagesA/myStore/orderApply', { as: 'seller' })
  await screen.tap('截止日期：')
  const [years] = screen.queryAll('.van-picker-column')
  const touch = (type: string, clientY: number) =>
    years!.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches: [{ clientX: 0, clientY }] }))
  touch('touchstart', 0)
  touch('touchmove', 50)
  touch('touchend', 50)
  await screen.tap('确认选择')
  expect(screen.query('footer')!.textContent).toMatch(/截止日期：\d{4}-/)
  expect(screen.query('footer')!.textContent).not.toContain(String(new Date().getFullYear()))
})

test('shows amounts of a warehouse with two decimals, also for unknown goods', async () => {
  const row = { id: 1, status: '1', totalAmount: 12.5, businessAmount: 12, childOrderId: 7, createTime: '' }
  const screen = await openPage('/pagesA/warehouse/myStore/orderApply', {
    as: 'seller',
    before: ({ reply }) => reply('/warehousestore/order/payoffLog/commission/list', { code: 200, rows: [row], total: 1 }),
  })
  await screen.see(/订单金额\s*12\.50\s*结算金额\s*12\.00/)
  expect(screen.text()).not.toContain('没有更多了') // A list that fits on the screen needs no note at its end.
  await screen.tap('结算记录')
  expect(chosen(screen)).toEqual(['结算记录', '结算中'])
  await screen.tap('查看详情')
  expect(screen.route()).toEqual({ path: '/pagesA/warehouse/myStore/orderApplyDetail', query: { id: expect.any(String) } })
  await screen.see(/结算中.*收益/s)
})
