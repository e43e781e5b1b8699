import { expect, test } from 'vitest'
import type { TakeoutSellerOrder, TakeoutSellerRefundRow } from '@/api/takeoutSellerOrders'
import { dueText, goodsSummaryText, mealTimeText, readRefund, stepsOf, takeoutSellerStatusText } from './wording'

const makeOrder = (info: object, payStatus = 2) => ({ payStatus, qmOrderInfo: { transType: '2', ...info } }) as TakeoutSellerOrder
const ready = { diningOutTime: '2026-05-01 12:10:00', receivingOrderTime: '2026-05-01 12:00:00' }

test.each([
  [2, '21', '出餐完成', '出餐完成'],
  [2, 22, '商家配送中', undefined],
  [2, 23, '待核销', undefined],
  [2, 1, '待接单', '商家未接单'],
  [1, 1, '待付款', '待付款'],
  [4, 6, '已退款', '已退款'],
  [5, 1, undefined, undefined],
])('payment %s, status %s: "%s" on the desk, "%s" on its own page', (payStatus, orderStatus, desk, detail) => {
  const order = makeOrder({ orderStatus }, payStatus)
  expect([takeoutSellerStatusText(order, 'desk'), takeoutSellerStatusText(order, 'detail')]).toEqual([desk, detail])
})

test.each([
  ['a new order', { orderStatus: 1, ...ready }, []],
  ['an order that is being prepared', { orderStatus: 2 }, ['出餐完成']],
  ['a ready order that the shop delivers', { orderStatus: 21, ...ready }, ['开始配送']],
  ['an order on its way', { orderStatus: '22', ...ready }, ['完成送餐']],
  ['a pick-up order that is ready', { orderStatus: 23, transType: 3, ...ready }, ['核销完成']],
  ['a pick-up order that is not ready', { orderStatus: 23, transType: '3' }, ['出餐完成']],
  ['an order that a rider delivers', { orderStatus: 21, transType: '1', ...ready }, []],
])('offers the next steps for %s', (_, info, buttons) => {
  expect(stepsOf(makeOrder(info)).flatMap(({ next }) => next?.[0] ?? [])).toEqual(buttons)
})

test.each([
  [{ serveType: 1, onlyReturnSchedule: 1 }, undefined],
  [{ serveType: 1, onlyReturnSchedule: 2 }, 'open'],
  [{ serveType: 4, cancelSchedule: 1 }, 'open'],
  [{ serveType: '4', cancelSchedule: '3' }, 'refused'],
  [{ serveType: 1, onlyReturnSchedule: 5 }, 'refunded'],
  [{ serveType: 2, onlyReturnSchedule: 2 }, undefined],
])('the refund %j is %s', (serve, state) =>
  expect(readRefund({ serveOrderList: [serve] } as unknown as TakeoutSellerRefundRow).state).toBe(state),
)

test.each([
  [{ orderStatus: 1 }, 1, '立即送达'],
  [{ orderStatus: 1, reserveDeliveryTime: '12月25日 10:00-10:30' }, 2, '预约 12月25日 10:00-10:30 送达'],
  [{ orderStatus: 2, transType: 3, selfTakeTime: '12月25日 10:00-10:30' }, 2, '12月25日 10:00-10:30 自取'],
  [{ orderStatus: 6 }, 2, ''],
  [{ orderStatus: 1 }, 3, ''],
])('tells when an order with %j and payment status %s is due', (info, payStatus, text) =>
  expect(dueText(makeOrder(info, payStatus))).toBe(text),
)

test('tells how long a meal took, and sums up its goods', () => {
  const from = '2026-05-01 12:00:00'
  expect([mealTimeText(from, '2026-05-01 12:01:30'), mealTimeText(from, '2026-05-01 12:01:29'), mealTimeText(from)]).toEqual([
    '2分钟',
    '1分钟',
    '',
  ])
  expect(goodsSummaryText([{ id: 1, goodsInfo: '{"skuNum":3,"skuPrice":"2"}' }, { id: 2 }])).toBe('2种商品，共3件')
  expect(goodsSummaryText()).toBe('')
})
