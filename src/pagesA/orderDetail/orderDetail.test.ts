import { expect, test, vi } from 'vitest'
import type { MallOrder } from '@/api/orders'
import { nav } from '@/kit/nav'
import { markReceived, markShipped } from '~platform/domains/mall/lifecycle/orderLife'
import { orders } from '~platform/domains/mall/records/orders'
import { userAddresses } from '~platform/domains/places/addressBook'
import { openPage } from '~test/page'
import { detailStatusText, lineButtons, orderDetailButtons, readDetailOrder } from './parts/detailOrder'

const PAGE = '/pagesA/orderDetail/index'

/** "2" is a line with status 2, "5:3" one with an after-sales case at status 3, and "3+" one with a review. */
const readLine = (line: string) => {
  const [orderStatus, serveStatus] = line.replace('+', '').split(':')
  return { orderStatus, isServe: serveStatus ? '1' : '0', serveStatus, isComment: line.endsWith('+') ? '1' : '0', goodsInfo: '{}' }
}
const orderOf = (orderStatus: string, lines: string[]) =>
  readDetailOrder({ orderStatus, orderChildList: lines.map(readLine) } as never as MallOrder)

test.each<[server: string, lines: string[], text: string, buttons: string]>([
  ['6', ['6'], '待支付', '取消订单 联系商家 支付'],
  ['1', ['1', '1'], '待发货', '联系商家 催发货'],
  // Only one of two lines is in after-sales, which does not change the order.
  ['1', ['1', '1:2'], '待发货', '联系商家 催发货'],
  ['2', ['2:1'], '售后处理中', ''],
  // Partly refunded, while the goods are still being delivered.
  ['2', ['2:1', '2:3'], '待收货', '确认收货'],
  ['2', ['2:1', '5:3'], '售后处理中', ''],
  ['5', ['5:3'], '售后完成已退款', ''],
  ['5', ['5:4', '5'], '已退款', '删除订单'],
  ['2', ['2'], '待收货', '查看物流 确认收货'],
  ['8', ['3', '3'], '待评价', '去评价'],
  ['8', ['3', '3+'], '待评价', '去评价'],
  ['3', ['3'], '待评价', '查看物流 去评价 再买一单'],
  ['3', ['3+'], '已评价', '查看物流 再买一单'],
  ['8', ['3:3'], '售后完成', '查看物流 去评价 再买一单'],
  ['4', ['4'], '已取消', '删除订单 再买一单'],
  ['7', ['7'], '已取消', ''],
])('an order with status %s and the lines %j shows "%s" and the buttons "%s"', (server, lines, text, buttons) => {
  const order = orderOf(server, lines)
  expect([detailStatusText(order), orderDetailButtons(order).join(' ')]).toEqual([text, buttons])
})

test.each<[server: string, line: string, buttons: string]>([
  ['6', '6', ''],
  ['1', '1', '再买一单 申请售后'],
  ['2', '2', '查看物流 再买一单 申请售后'],
  ['2', '2:2', '再买一单 售后详情'],
  ['2', '2:4', '查看物流 再买一单 售后详情 申请售后'],
  ['4', '4', '再买一单'],
  ['5', '5', '再买一单'],
  ['7', '7', '再买一单'],
])('in an order with status %s, goods with status %s have the buttons "%s"', (server, line, buttons) => {
  const order = orderOf(server, [line])
  expect(lineButtons(order, order.orderChildList[0]!).join(' ')).toBe(buttons)
})

test('pays an order by its own number, and then shows it as waiting for shipment', async () => {
  const screen = await openPage(`${PAGE}?ids=1002`)
  await screen.see('待支付')
  expect(screen.text()).toContain('修改地址')
  await screen.tap('展开更多')
  await screen.see('创建时间')
  await screen.tap('支付')
  await screen.tap('可用余额')
  await screen.tap(screen.query('button.pay')!)
  expect(screen.sent.last('/order/pay/balance')!.body).toEqual({ orderId: '', orderNumber: expect.stringMatching(/^M\d+1002$/) })
  expect(screen.toasts()).toEqual(['支付成功'])
  await screen.see('待发货')
  await screen.see('展开更多')
  expect(screen.text()).toContain('修改地址')
})

test('the back key leaves the page once the SKU popup has closed', async () => {
  const screen = await openPage('/pages/mine/index')
  nav.push(PAGE, { ids: 1010 })
  await screen.settle()
  await screen.tap('再买一单')
  await screen.see('加入购物车')
  await screen.back()
  await screen.gone('加入购物车')
  expect(screen.route().path).toBe(PAGE)
  await screen.tap('再买一单')
  await screen.tap('关闭')
  await screen.gone('加入购物车')
  await screen.back()
  expect(screen.route().path).toBe('/pages/mine/index')
})

test('shows why a cancellation was refused, and changes nothing', async () => {
  const screen = await openPage(`${PAGE}?ids=1002`)
  screen.reply('/order/cancel', { code: 900, msg: '订单正在支付中' })
  await screen.tap('取消订单')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['订单正在支付中'])
  expect(screen.text()).toContain('待支付')
  expect(screen.sent.to('/order/list')).toHaveLength(1)
})

test('if the order has changed on the server, a refused action closes its sheet and shows the new status', async () => {
  const screen = await openPage(`${PAGE}?ids=1004`)
  const order = screen.platform.db(orders).need(1004, '')
  const { receiver } = order
  await screen.tap('修改地址')
  await screen.tap('公司')
  markShipped(screen.platform, order.lines, { logisticsNo: 'SF1234567', deliveryCode: 'shunfeng', trace: [], isSigned: false })
  await screen.tap('确定')
  expect([screen.toasts(), order.receiver]).toEqual([['商品已发货，不能修改地址'], receiver])
  await screen.gone('新增地址')
  await screen.see('待收货')

  await screen.tap('确认收货')
  for (const line of order.lines) markReceived(screen.platform, order, line)
  await screen.tap('确定')
  expect(screen.toasts()).toContain('没有可以确认收货的商品')
  await screen.gone('确认收到货了吗')
  await screen.see('待评价')
})

/** Changes the receiver in the address sheet of a paid order. The addresses reload only when `showAddresses` is called. */
async function editReceiver() {
  const screen = await openPage(`${PAGE}?ids=1004`)
  await screen.tap('修改地址')
  await screen.tap('修改')
  await screen.type('收件人', '林阿姨')
  const showAddresses = screen.hold('/user/getAddress')
  await screen.tap('保存')
  return { screen, showAddresses }
}

test('a paid order gets the receiver as edited, even while the addresses are still reloading', async () => {
  const { screen, showAddresses } = await editReceiver()
  await screen.tap('确定')
  expect(screen.sent.to('/order/updateAddress')).toEqual([])
  await showAddresses()
  expect(screen.sent.last('/order/updateAddress')!.body.receiverInfo.confirm_person).toBe('林阿姨')
})

test('editing an address again right after saving it keeps the first edit', async () => {
  const { screen, showAddresses } = await editReceiver()
  await screen.tap('修改')
  await showAddresses()
  await screen.type('详细地址', '东风路7号')
  await screen.tap('保存')
  expect(screen.platform.db(userAddresses).find({ info: '东风路7号' })?.consignee).toBe('林阿姨')
})

test('the address can be changed until the first goods are on their way', async () => {
  const screen = await openPage(`${PAGE}?ids=1004`)
  await screen.see('修改地址')
  const [first] = screen.platform.db(orders).need(1004, '').lines
  markShipped(screen.platform, [first!], { logisticsNo: 'SF1234567', deliveryCode: 'shunfeng', trace: [], isSigned: false })
  const later = await openPage(`${PAGE}?ids=1004`, { platform: screen.platform })
  await later.see('待发货')
  expect(later.text()).not.toContain('修改地址')
})

test('shows a cancelled order as cancelled even if it fails to reload', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(`${PAGE}?ids=1002`)
  screen.fail('/order/list', { once: true })
  await screen.tap('取消订单')
  await screen.tap('确定')
  await screen.see('已取消')
  await screen.see('删除订单')
})

test('asks for a review after the goods have been received', async () => {
  const screen = await openPage(`${PAGE}?ids=1006`)
  await screen.tap('确认收货')
  await screen.tap('确定')
  expect(screen.route()).toEqual({ path: '/pagesA/productReceiptSuccess/index', query: { id: '1006' } })
  await screen.back()
  await screen.see('待评价')
  await screen.tap('去评价')
  expect(screen.route()).toEqual({ path: '/pagesA/orderComment/index', query: { id: '1006' } })
})

test('the chat after a reminder gets the goods as cards, and going back shows the reminder again', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`${PAGE}?ids=1004`)
  await screen.wait(100)
  await screen.tap('催发货')
  await screen.see('提醒发货成功')
  await screen.tap('联系卖家')
  const { path, query } = screen.route()
  expect(path).toBe('/pagesA/message/chatPage')
  expect(JSON.parse(query.orderList!)).toEqual([expect.objectContaining({ orderId: 1004 }), expect.objectContaining({ orderId: 1004 })])
  await screen.back()
  await screen.see('提醒发货成功')
})

test('shows a deleted order as deleted for a moment, and then closes the page', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`${PAGE}?ids=1014`)
  await screen.tap('删除订单')
  await screen.tap('确定')
  await screen.see('已删除')
  expect(screen.query('footer')).toBeNull()
  await screen.wait(2000)
  expect(screen.route().path).not.toBe(PAGE)
})

test('an automatic refund is shown on the page of its order', async () => {
  const screen = await openPage('/pagesA/orderList/index')
  while (!screen.text().includes('没有更多了')) await screen.scrollToEnd()
  await screen.tap('退款成功', { near: '库存不足取消' })
  expect(screen.route()).toMatchObject({ path: PAGE, query: { ids: '1021' } })
  expect(screen.text()).toMatch(/退回支付账户\s*¥49\.00/)
})

test('never shows a different order than the requested one', async () => {
  const screen = await openPage(`${PAGE}?ids=7`, {
    before: ({ reply }) => reply('/order/list', { code: 200, rows: [{ id: 8, storeName: '别家', orderChildList: [] }] }),
  })
  await screen.see('没有找到这个订单')
  expect(screen.text()).not.toContain('别家')
})
