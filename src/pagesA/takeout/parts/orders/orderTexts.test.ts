import { expect, test } from 'vitest'
import type { LocalOrder } from '@/api/localOrders'
import { interventionText } from '@/components/localShops/orders/orderTexts'
import { expectedText } from './deliveryMap'
import { orderPage } from './orderPages'
import { cancelProgress, cardButtons, cardHeader, mapTip, orderFacts, orderOperations, orderTitle, refundProgress } from './orderTexts'

/** The server sends codes as numbers or as strings. */
function makeOrder(payStatus: unknown, orderStatus: unknown, more: object = {}, info: object = {}) {
  const qmOrderInfo = { transType: '1', orderStatus, ...info }
  return {
    id: 7,
    payStatus,
    orderStatus,
    isServe: '0',
    isComment: 0,
    orderChildList: [{ skuNum: 1 }],
    qmOrderInfo,
    ...more,
  } as unknown as LocalOrder
}

test.each<[page: string, order: LocalOrder]>([
  ['cancelOrder/detail', makeOrder(2, 2, { cancelStatus: 1, isServe: '1' })],
  ['cancelOrder/detail', makeOrder(1, 1, { cancelStatus: true })],
  ['serveOrder/detail', makeOrder(2, 6, { cancelStatus: 0, isServe: '1' })],
  ['detail', makeOrder(2, 2, { cancelStatus: 1, isServe: '1', qmServeOrderList: [{ cancelSchedule: '3' }] }, { transType: '3' })],
  ['cancelOrder/detail', makeOrder(2, 7, { cancelStatus: 1, isServe: '1', qmServeOrderList: [{ cancelSchedule: 4 }] })],
  ['serveOrder/detail', makeOrder(2, 6, { isServe: '1', qmServeOrderList: [{ onlyReturnSchedule: 3 }] })],
  ['detail', makeOrder(2, 6, { isServe: '1', qmServeOrderList: [{ onlyReturnSchedule: '5' }] })],
  ['detailWaitPay/index', makeOrder('1', 1)],
  ['detail', makeOrder(2, 2, {}, { transType: '3' })],
  ['../map/map', makeOrder('2', 3)],
  ['detail', makeOrder(2, 3, {}, { transType: 1 })],
  ['detail', makeOrder(2, 3, {}, { transType: '2' })],
  ['detail', makeOrder(2, 6)],
  ['detail', makeOrder(5, 1)],
])('opens the page %s, depending on the state of the order', (page, order) => {
  expect(orderPage(order)).toBe(new URL(page, 'http://x/pagesA/takeout/order/').pathname)
})

test.each<[codes: [pay: unknown, order: unknown], head: string, buttons: string, title: string, tip: string, operations: string]>([
  [[1, 1], '待付款', '立即支付', '', '', ''],
  [['3', 1], '已取消', '再来一单', '订单已取消', '你的订单已取消，期待你的再次光临', '联系商家 再来一单'],
  [[5, 1], '已取消', '再来一单', '订单已取消', '你的订单已超过支付时间，期待你的再次光临', '联系商家 再来一单'],
  [[4, 6], '', '', '', '', ''],
  [[2, 1], '进行中', '取消订单', '订单进行中', '商家未接单', '修改地址 联系商家 取消订单'],
  [[2, '2'], '进行中', '取消订单 催单', '订单进行中', '商家已接单', '修改地址 联系商家 取消订单'],
  [[2, 3], '进行中', '申请售后 催单', '订单进行中', '骑手前往商家', '联系商家 联系骑士 申请售后'],
  [[2, 4], '进行中', '申请售后 催单', '订单进行中', '骑手正在送餐', '联系商家 联系骑士 申请售后'],
  [[2, 5], '进行中', '申请售后 催单', '订单进行中', '订单已送达', '联系商家 联系骑士 申请售后'],
  [[2, 6], '已完成', '申请售后 再来一单 去评价', '订单已完成', '你的订单已完成，期待你的再次光临', '联系商家 申请售后 再来一单'],
  [[2, 7], '', '', '', '', ''],
  [[2, 8], '配送异常', '申请售后', '订单进行中', '配送异常', '联系商家 申请售后'],
  [[2, 21], '出餐完成', '申请售后', '订单进行中', '出餐完成', '联系商家 修改地址 申请售后'],
  [[2, 22], '商家配送中', '申请售后', '订单进行中', '商家配送中', '联系商家 申请售后'],
  [[2, 23], '待核销', '申请售后 再来一单', '订单进行中', '待核销', '联系商家 申请售后'],
])('shows an order with the codes %j as "%s"', (codes, head, buttons, title, tip, operations) => {
  const order = makeOrder(...codes)
  expect(cardHeader(order)?.text ?? '').toBe(head)
  expect(cardButtons(order).join(' ')).toBe(buttons)
  expect(orderTitle(order) ?? ['', '']).toEqual([title, tip])
  expect(orderOperations(order).join(' ')).toBe(operations)
})

test('shows when an order on its way is expected, and above the map that the rider has arrived', () => {
  const expectTime = '2026-05-01 09:05:30'
  const expected = (info: object) => {
    const order = makeOrder(2, 3, {}, { isExpect: 0, ...info })
    return [cardHeader(order)?.expected, expectedText(order)]
  }
  expect(expected({ expectTime })).toEqual(['09:05左右', '预计09:05送达'])
  expect(expected({ expectTime, reserveDeliveryTime: '12月25日 10:00-10:30' })).toEqual([
    '12月25日 10:00-10:30',
    '预计12月25日 10:00-10:30送达',
  ])
  expect(expected({ expectTime, transType: '3', selfTakeTime: '08:40' })[0]).toBe('08:40左右')
  expect(expected({})).toEqual(['', ''])
  expect([4, 5, 8].map((status) => mapTip(makeOrder(2, status)))).toEqual(['骑手正在送餐', '骑手已送达', ''])
  expect(orderOperations(makeOrder(2, 4, {}, { transType: 2 }))).not.toContain('联系骑士')
})

test('after-sales take precedence over the state of the order', () => {
  const served = (isComment: unknown) => makeOrder(2, 6, { isServe: '1', isComment, qmServeOrderList: [{ serveStatus: '3' }] })
  expect(cardHeader(served(0))?.text).toBe('售后完成')
  expect(cardButtons(served('0'))).toEqual(['售后详情', '去评价', '再来一单'])
  expect(cardButtons(served(1))).toEqual(['售后详情', '再来一单'])
})

test('a refused application leaves the order open, with a link to the refusal', () => {
  const refused = { cancelStatus: 1, isServe: '1', qmServeOrderList: [{ serveStatus: 4, cancelSchedule: 3 }] }
  const waiting = makeOrder(2, 23, refused, { transType: '3' })
  expect(cardHeader(waiting)?.text).toBe('待核销')
  expect(cardButtons(waiting)).toEqual(['售后详情', '再来一单'])
  expect(orderOperations(waiting)).toContain('售后详情')
  const refund = { isServe: '1', qmServeOrderList: [{ serveStatus: 4, onlyReturnSchedule: 4 }] }
  expect(cardHeader(makeOrder(2, 6, refund))?.text).toBe('售后驳回')
  expect(cardButtons(makeOrder(2, 2, { isServe: '1', qmServeOrderList: [{ cancelSchedule: 1 }] }))).toEqual(['售后详情', '再来一单'])
})

test('allows no further application before one is decided, unless it was withdrawn', () => {
  const applied = (serveStatus: string) => makeOrder(2, 6, { isServe: '1', qmServeOrderList: [{ serveStatus, onlyReturnSchedule: 2 }] })
  expect(orderOperations(applied('2'))).not.toContain('申请售后')
  expect(orderOperations(applied('5'))).toContain('申请售后')
})

test('shows the details that are known of an order, some of them on demand', () => {
  const known = { orderNumber: 'T1', payTime: '12:00', payType: '2', riderName: '', invoiceInfo: undefined }
  const delivered = makeOrder(2, 6, known, { address: '文苑路88号', consignee: '陈默', phone: '138', selfTakePhone: '139' })
  const always = { 收货地址: '文苑路88号', 收货人信息: '陈默 138', 订单号码: 'T1', 下单时间: '12:00' }
  expect(orderFacts(delivered, false)).toEqual(always)
  expect(orderFacts(delivered, true)).toEqual({ ...always, 支付方式: '支付宝支付', 配送服务: 'Orvane快送' })
  const collected = makeOrder(2, 23, known, { transType: 3, address: '', phone: '139', selfTakePhone: '139', selfTakeTime: '18:30' })
  expect(Object.keys(orderFacts(collected, false))).toEqual(['自取预留电话', '自取预约时间', '订单号码', '下单时间'])
})

test('shows the progress of cancellations, refunds and appeals to the platform', () => {
  const read = (record: object) => [cancelProgress(record as never)?.title, refundProgress(record as never)?.title]
  expect(read({ cancelSchedule: '3' })).toEqual(['商家拒绝了退款申请', undefined])
  expect(read({ onlyReturnSchedule: 1 })).toEqual([undefined, '等待平台审核'])
  expect(read({ cancelSchedule: 4, onlyReturnSchedule: 6 })).toEqual(['退款成功', undefined])
  const asked = { isInterfere: '1', interfereReason: '证据不足' }
  expect(interventionText({ ...asked, interfereStatus: 0 } as never)).toEqual({ title: '您已申请平台介入', tip: '平台客服将尽快为您处理' })
  expect(interventionText({ ...asked, interfereStatus: 2 } as never)).toEqual({ title: '平台已拒绝您的申请', tip: '证据不足' })
  expect(interventionText({ isInterfere: 0, interfereStatus: 0 } as never)).toBeUndefined()
})
