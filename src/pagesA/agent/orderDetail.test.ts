import { expect, test } from 'vitest'
import { orders } from '~platform/domains/mall/records/orders'
import { statusOf } from '~platform/domains/mall/lifecycle/orderLife'
import { createPlatform } from '~platform/index'
import { openPage } from '~test/page'
import { dealerLineButtons, dealerOrderButtons, dealerStatusText, linesOf, readDealerOrder } from './parts/dealerOrder'

/**
 * Reads a line from its shorthand: "2" has status 2, "5:3" has status 5 and an after-sales case at status 3, "3+" has status 3
 * and a review.
 */
const readLine = (line: string) => {
  const [orderStatus, serveStatus] = line.replace('+', '').split(':')
  return { orderStatus, isServe: serveStatus ? '1' : '0', serveStatus, isComment: line.endsWith('+') ? 1 : 0 }
}
const orderOf = (orderStatus: string, lines: string[]) =>
  readDealerOrder({
    orderStatus,
    region: [
      { id: 1, goodsList: null },
      { id: 2, goodsList: lines.map(readLine) },
    ],
  } as never)

test.each<[server: string, lines: string[], text: string, buttons: string]>([
  ['6', ['6'], '待付款', '取消订单 支付'],
  ['1', ['1'], '待发货', '催发货'],
  ['2', ['2', '2:1'], '待收货', '确认收货'],
  ['2', ['2:1', '2:2'], '售后处理中', ''],
  ['3', ['3', '3:1'], '售后处理中', '去评价'],
  ['2', ['5:3', '2:3'], '待收货', '确认收货'],
  ['5', ['5:3'], '售后完成已退款', ''],
  ['3', ['3:3'], '售后完成', ''],
  ['8', ['3', '3+'], '待评价', '去评价'],
  ['3', ['3+', '3'], '待评价', ''],
  ['7', ['7'], '无法配送', ''],
  ['4', ['4'], '已取消', '删除订单'],
  ['999', ['4'], '已删除', ''],
])('an order with status %s and lines %j shows "%s" and the buttons "%s"', (server, lines, text, buttons) => {
  const order = orderOf(server, lines)
  expect([dealerStatusText(order), dealerOrderButtons(order).join(' ')]).toEqual([text, buttons])
})

test.each<[server: string, line: string, buttons: string]>([
  ['6', '6', '联系卖家'],
  ['1', '1', '申请售后 联系卖家'],
  ['2', '2', '查看物流 申请售后 联系卖家'],
  ['2', '2:1', '售后详情 联系卖家'],
  ['4', '4', '联系卖家'],
  ['999', '4', '联系卖家'],
])('in an order with status %s, a line with status %s has the buttons "%s"', (server, line, buttons) => {
  const order = orderOf(server, [line])
  expect(dealerLineButtons(order, linesOf(order)[0]!).join(' ')).toBe(buttons)
})

/** Opens the demo agent's first agency order with this status. */
function openOrder(status: number) {
  const platform = createPlatform()
  const order = platform.db(orders).find((one) => one.kind === 'dealer' && one.userId === 1 && statusOf(one) === status)!
  return openPage(`/pagesA/agent/orderDetail?orderNumber=${order.orderNumber}`, { as: 'seller', platform }).then((screen) => ({
    screen,
    order,
  }))
}

test('an unpaid order is paid from the balance', async () => {
  const { screen, order } = await openOrder(6)
  await screen.tap('支付')
  await screen.tap('可用余额')
  await screen.tap(screen.query('button.pay')!)
  expect(screen.sent.last('/dealer/order/pay/balance')!.body).toEqual({ orderId: '', orderNumber: order.orderNumber })
  await screen.see('待发货')
})

test('shows the customer of each line, whatever its status', async () => {
  const platform = createPlatform()
  const order = platform.db(orders).find((one) => one.kind === 'dealer' && one.userId === 1 && one.lines.length === 1)!
  const [line] = order.lines
  const at = (status: 1 | 2 | 5, confirm_person: string, id: number) => ({
    ...line!,
    id: line!.id + id,
    status,
    receiver: { ...order.receiver, confirm_person },
  })
  order.lines = [at(1, '何女士', 0), at(2, '周先生', 1), at(5, '沈老师', 2)]
  const screen = await openPage(`/pagesA/agent/orderDetail?orderNumber=${order.orderNumber}`, { as: 'seller', platform })
  expect(screen.queryAll('article').map(({ textContent }) => /何女士|周先生|沈老师/.exec(textContent!)?.[0])).toEqual([
    '何女士',
    '周先生',
    '沈老师',
  ])
})

test('a cancelled order can be deleted, and is then shown as deleted', async () => {
  const { screen } = await openOrder(6)
  await screen.tap('取消订单')
  await screen.tap('确定')
  await screen.see('已取消')
  await screen.tap('删除订单')
  await screen.tap('确定')
  await screen.see('已删除')
  expect(screen.query('footer')).toBeNull()
})

test('an agent can ask the seller about a shipped order, track its parcel and confirm its arrival', async () => {
  const { screen, order } = await openOrder(2)
  await screen.tap('联系卖家')
  const { query } = screen.route()
  expect(query).toMatchObject({ receiver: String(order.storeId), receiverType: '2', isNormalOrder: 'false', isAgentOrder: 'true' })
  expect(JSON.parse(query.orderList!)).toEqual([
    expect.objectContaining({ skuName: expect.stringMatching(/^\[代理订单\]/), orderNumber: order.orderNumber, orderId: order.id }),
  ])
  await screen.back()
  await screen.tap('查看物流')
  expect(screen.route()).toMatchObject({ path: '/pagesA/orderLogistics/index', query: { id: order.orderNumber, isAgent: 'true' } })
  await screen.gone('没有找到这个包裹')
  await screen.back()
  await screen.tap('确认收货')
  await screen.tap('确定')
  expect(screen.route()).toEqual({ path: '/pagesA/productReceiptSuccess/index', query: { type: 'dealer', id: String(order.id) } })
})
