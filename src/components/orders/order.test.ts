import { expect, test } from 'vitest'
import type { MallOrder, MallOrderStatus } from '@/api/orders'
import { orderButtons, type CardContext } from './orderButtons'
import { readListedOrder, type OrderKind } from './orderRecord'
import { orderStatusText } from './orderTexts'

/** Reads "2" as a line with status 2, and "5:3" as a line with status 5 and after-sales status 3. */
const readLine = (line: string) => {
  const [orderStatus, serveStatus] = line.split(':')
  return { orderStatus, isServe: serveStatus ? '1' : '0', serveStatus, isComment: 0, goodsInfo: '{}' }
}
const orderOf = (kind: OrderKind, orderStatus: unknown, lines: string[], more: object = {}) =>
  readListedOrder(kind, { orderStatus, isServe: '0', orderChildList: lines.map(readLine), ...more } as never as MallOrder)

test.each<[server: MallOrderStatus, lines: string[], order: MallOrderStatus, derived: string[]]>([
  ['1', ['1:2'], '9', ['9']],
  ['2', ['2', '2:1'], '12', ['2', '9']],
  ['3', ['3', '5:3'], '13', ['3', '10']],
  ['3', ['3:3', '3:3'], '11', ['11', '11']],
  ['3', ['3:3', '3'], '14', ['11', '3']],
  ['5', ['5:3'], '10', ['10']],
  ['5', ['5:4'], '5', ['5']],
  ['1', ['1', '6'], '6', ['1', '6']],
  ['8', ['3', '2'], '2', ['3', '2']],
  ['7', ['7', '7'], '7', ['7', '7']],
  ['1', ['1:4'], '1', ['1']],
  ['3', ['3:2', '5:3'], '12', ['9', '10']],
  ['3', ['3:3', '5:3'], '13', ['11', '10']],
  // Partly refunded goods that are still to be delivered.
  ['2', ['2:3'], '2', ['2']],
])('an order with status %s and the lines %j is shown with status %s', (server, lines, order, derived) => {
  const listed = orderOf('mall', server, lines)
  expect([listed.orderStatus, listed.orderChildList.map(({ orderStatus }) => orderStatus)]).toEqual([order, derived])
})

test.each([
  ['2', ['2', '1'], 1],
  ['2', ['2:1', '2'], 2],
  ['2', ['5:3', '2'], 2],
  ['2', ['3', '2:1'], 9],
  ['5', ['5:3'], 5],
  ['3', ['3', '5:3'], 3],
])('a cloud-warehouse order with status %s and the lines %j is shown with status %i', (server, lines, order) => {
  expect(Number(orderOf('warehouse', server, lines).orderStatus)).toBe(order)
})

test('ignores the after-sales status of a line without the isServe flag', () => {
  const line = { orderStatus: '3', isServe: '0', serveStatus: '3', goodsInfo: '{}' }
  expect(readListedOrder('mall', { orderStatus: '3', orderChildList: [line] } as never).orderStatus).toBe('3')
})

test('an unconfirmed agency order can only be deleted', () => {
  const order = readListedOrder('dealer', { orderStatus: null, orderChildList: null } as never)
  expect([orderStatusText(order), orderButtons(order)]).toEqual(['订单待确认', ['删除订单']])
})

const withAfterSales = { isServe: '1' }
test.each<[kind: OrderKind, status: number, lines: string[], buttons: string, more?: object, context?: CardContext]>([
  ['mall', 1, ['1'], '申请退款 催发货'],
  // A refused case keeps the order's status, but removes "催发货".
  ['mall', 1, ['1:4'], '售后详情', withAfterSales],
  ['mall', 2, ['2'], '申请售后 查看物流 确认收货'],
  ['mall', 8, ['3'], '删除订单 去评价 再买一单'],
  ['mall', 8, ['8'], '删除订单 去评价 再买一单'],
  ['mall', 4, ['4', '4'], '删除订单', { payStatus: 1 }],
  ['mall', 4, ['4'], '删除订单 退款成功 再买一单', { payStatus: '2' }],
  ['mall', 1, ['1:1'], '售后详情 联系商家', withAfterSales],
  ['mall', 1, ['1:1'], '售后详情 去评价 联系商家', withAfterSales, { isReviewTab: true }],
  ['mall', 2, ['2:1', '2'], '申请售后 售后详情 确认收货', withAfterSales],
  ['mall', 2, ['2:1', '1'], '申请售后 售后详情 催发货', withAfterSales],
  ['mall', 2, ['3:1', '2:4'], '售后详情 确认收货', withAfterSales],
  ['mall', 3, ['3:3', '3'], '申请售后 售后详情 去评价', withAfterSales],
  ['mall', 3, ['3:3', '3'], '申请售后 售后详情', withAfterSales, { isSearch: true }],
  ['warehouse', 2, ['2:4'], '修改提货人 售后详情 确认收货', withAfterSales],
  ['warehouse', 2, ['2'], '申请售后 确认收货', {}, { isSearch: true }],
  ['warehouse', 2, ['2:1', '2'], '修改提货人 申请售后 售后详情 确认收货', withAfterSales],
  ['warehouse', 2, ['2:1'], '售后详情 电话联系', withAfterSales],
  ['mall', 1, ['1:3'], '售后详情 催发货', withAfterSales],
  ['dealer', 6, ['6'], '取消订单 支付'],
  ['dealer', 7, ['7'], '申请退款'],
  ['mall', 1, ['1'], '申请退款 修改地址 催发货', {}, { isProxy: true }],
  ['mall', 6, ['6'], '取消订单 修改地址 支付', {}, { isProxy: true }],
  ['mall', 7, ['7'], '删除订单 查看物流 申请售后 去评价 再买一单', {}, { isProxy: true }],
])('a %s order with status %i and the lines %j has the buttons %s', (kind, status, lines, buttons, more, context) => {
  expect(orderButtons(orderOf(kind, status, lines, more), context).join(' ')).toBe(buttons)
})
