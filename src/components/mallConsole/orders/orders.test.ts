import { expect, test } from 'vitest'
import {
  mallDetailButtons,
  mallDetailLineButtons,
  mallLineButtons,
  warehouseOrderButtons,
  warehouseAfterSalesButtons,
} from './consoleButtons'
import { readConsoleOrder, type ConsoleOrder, type AfterSalesRecord } from './consoleOrder'
import { deriveListedStatus, deriveOpenStatus } from './consoleStatus'
import { deliveriesOf, destinationsOf, nextIds, waitingIds } from './deliveries'
import { orderCard, afterSalesCard } from './listCards'
import { mallOrders, afterSalesStatusText, warehouseOrders } from './orderSides'

const orderOf = (lines: object[], more: object = {}): ConsoleOrder =>
  readConsoleOrder({
    id: 1,
    orderNumber: 'M1',
    orderStatus: '8',
    childOrderList: lines.map((line, at) => ({ id: 11 + at, ...line })),
    ...more,
  } as never)

const plain = (orderStatus: unknown) => ({ orderStatus })
const open = (orderStatus: string) => ({ orderStatus, isServe: '1', serveStatus: 2, serveSum: 1 })
const done = (orderStatus: string) => ({ orderStatus, isServe: '1', serveStatus: '3', serveSum: 0, serveFinishSum: 1 })
/** The list counts a refused application as a finished one. */
const refused = { orderStatus: '2', isServe: '1', serveStatus: 4, serveSum: 0, serveFinishSum: 1 }

test.each<[lines: object[], listed: string, detailed: string]>([
  [[plain('3'), plain('2')], '2', '2'],
  [[plain(2), plain('1')], '1', '1'],
  [[plain('1'), plain('6')], '6', '6'],
  [[plain('8')], '8', '8'],
  [[plain('4'), plain(4)], '4', '4'],
  [[], '4', '4'],
  // Goods in after-sales do not hold up the others.
  [[plain('1'), open('1')], '12', '1'],
  [[open('1'), open('2')], '9', '9'],
  [[open('1'), done('5')], '12', '9'],
  [[done('5')], '10', '10'],
  [[done('5'), plain('2')], '13', '2'],
  [[done('3'), plain('3')], '14', '3'],
  [[refused], '2', '2'],
  // A partial refund for goods that are still to be sent.
  [[done('1')], '1', '1'],
  [[{ orderStatus: '1', isServe: '1', serveStatus: '1', serveSum: 0 }], '9', '9'],
])('an order with the lines %j has status %s in the list and %s on its own page', (lines, listed, detailed) => {
  expect([deriveListedStatus(orderOf(lines)).orderStatus, deriveOpenStatus(orderOf(lines)).orderStatus]).toEqual([listed, detailed])
})

test('the seller’s buttons depend on the derived status', () => {
  const buttonsOf = (order: ConsoleOrder) => order.childOrderList.map((line) => mallLineButtons(line).join(' '))
  expect(buttonsOf(deriveListedStatus(orderOf([plain('1'), open('1'), plain('2')])))).toEqual([
    '修改地址 查看详情 去发货',
    '查看详情',
    '查看详情 查看物流',
  ])
  expect(mallDetailButtons(deriveOpenStatus(orderOf([refused])))).toEqual(['联系买家', '查看物流', '添加物流'])
  expect(mallDetailButtons(orderOf([plain('1'), plain('1')], { orderStatus: '1' }))).toEqual(['联系买家', '一键全发'])
  const order = deriveOpenStatus(orderOf([plain('1'), open('1'), plain('2')]))
  expect(order.childOrderList.map((line) => mallDetailLineButtons(order, line).join(' '))).toEqual([
    '修改地址 确认发货',
    '售后详情',
    '查看物流 添加物流',
  ])
  expect(nextIds(order)).toBe('11')
})

test('a warehouse has buttons for whole orders, and for after-sales records by type and progress', () => {
  const ofStatus = (orderStatus?: unknown) => warehouseOrderButtons({ orderStatus } as ConsoleOrder).at(-1)
  expect([undefined, '1', 2, '5', '7', '8', 12].map(ofStatus)).toEqual([
    '查看详情',
    '一键备货',
    '一键自提',
    '查看详情',
    '查看详情',
    '查看详情',
    '查看详情',
  ])
  const ofCase = (serveType: number, serveStatus: number, returnsAndRefundsSchedule?: number) =>
    warehouseAfterSalesButtons({ serveType, serveStatus, returnsAndRefundsSchedule } as AfterSalesRecord)
      .slice(1)
      .join(' ')
  expect([ofCase(1, 1), ofCase(3, 1), ofCase(2, 1), ofCase(2, 2, 2), ofCase(2, 2, 3), ofCase(1, 2, 2)]).toEqual([
    '拒绝退款 确认退款', '拒绝退款 确认退款', '拒绝退货 同意退货', '确认收货', '', '',
  ]) // prettier-ignore
})

test('after-sales records are named in the words of mall stores or of warehouses', () => {
  const texts = ([serveType, serveStatus]: number[]) =>
    [mallOrders, warehouseOrders].map((side) => afterSalesStatusText(side, { serveType, serveStatus } as never))
  expect(
    [
      [2, 4],
      [3, 1],
      [4, 1],
      [1, 6],
    ].map(texts),
  ).toEqual([
    ['退货已驳回', '退款退货已驳回'],
    ['换货待审核', '退款待审核'],
    ['', ''],
    ['', ''],
  ])
})

test('a warehouse order has the status of its least advanced goods, and missing totals are calculated', () => {
  const order = orderOf([{ orderStatus: '2', goodsInfo: JSON.stringify({ skuPrice: '0.1', skuNum: 3 }) }, plain('1')])
  const card = orderCard(warehouseOrders, warehouseOrders.toListed(order))
  expect([card.status, card.lines[0]!.total]).toEqual(['待备货', 0.3])
  const record = { serveType: 2, serveStatus: 1, price: '5.00', goodsInfo: { skuPrice: 4, skuNum: 2 } } as AfterSalesRecord
  expect([afterSalesCard(warehouseOrders, record), afterSalesCard(mallOrders, record)].map(({ lines }) => lines[0]!.total)).toEqual([
    8,
    '5.00',
  ])
})

test('a warehouse order that is listed without a status gets that of its goods', () => {
  const order = warehouseOrders.toListed(orderOf([plain('5')], { orderStatus: undefined }))
  expect(orderCard(warehouseOrders, order)).toMatchObject({ status: '已退款', buttons: ['联系买家', '查看详情'] })
})

test('marks lines that are in after-sales or refunded, and shows partial refunds', () => {
  const notes = (...lines: object[]) => orderCard(warehouseOrders, warehouseOrders.toListed(orderOf(lines))).lines.map(({ note }) => note)
  expect(notes(plain('2'), open('2'), done('5'))).toEqual(['待自提', '售后处理中', '售后完成已退款'])
  expect(notes(plain('2'), plain('2'))).toEqual(['', ''])
  const asked = (price: string) =>
    afterSalesCard(warehouseOrders, { serveType: 1, serveStatus: 1, price, goodsInfo: { skuPrice: 169, skuNum: 1 } } as AfterSalesRecord)
  expect(['50.00', '169.00'].map((price) => asked(price).lines[0]!.note)).toEqual(['退款￥50.00', ''])
})

test('lists each receiver once with the lines still to be sent, and each parcel once', () => {
  const to = (receiver: object) => ({ receiverInfo: JSON.stringify(receiver) })
  const [home, sameHome, office] = [
    to({ address: '家', confirm_phone: '1' }),
    to({ confirm_phone: '1', address: '家' }),
    to({ address: '公司' }),
  ]
  const parcel = (id: number, context?: string) => ({
    id,
    logisticsNo: `SF${id}`,
    logisticsInfo: JSON.stringify(context ? [{ context }] : []),
  })
  const order = orderOf([
    { ...plain('1'), ...home },
    { ...plain('1'), ...sameHome },
    { ...plain('2'), ...office, orderTransList: [parcel(1, '在途'), parcel(2), parcel(3), { ...parcel(3), id: 5, deliveryCode: 'ems' }] },
    { ...plain('2'), ...office, orderTransList: [parcel(4, '在途')] },
    { ...plain('1'), ...home, serveSum: 1 },
  ])
  expect(destinationsOf(order).map(({ receiver, waitingIds }) => [receiver.address, waitingIds])).toEqual([
    ['家', '11,12'],
    ['公司', ''],
  ])
  expect(waitingIds(order)).toBe('11,12')
  expect(deliveriesOf(order).map(({ parcel, latestUpdate }) => [parcel.id, latestUpdate])).toEqual([
    [1, '在途'],
    [2, undefined],
    [3, undefined],
    [5, undefined],
  ])
})
