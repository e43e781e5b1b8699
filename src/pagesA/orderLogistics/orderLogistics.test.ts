import { expect, test } from 'vitest'
import { demoUser } from '~platform/domains/people/records'
import { orders } from '~platform/domains/mall/records/orders'
import { openPage } from '~test/page'
import { groupTrace } from './parts/parcelTrace'

const PAGE = '/pagesA/orderLogistics/index'

const entry = (statusCode: number | string, status: string, context = status) =>
  ({ time: '', ftime: '12-01', statusCode, status, context }) as never
const lineOf = (id: number, more: object = {}) => ({
  id,
  goodsInfo: JSON.stringify({ prodId: 3, prodName: `商品${id}`, skuName: '红色', skuPrice: 12.5, skuNum: 2 }),
  receiverInfo: JSON.stringify({ address: '文苑路8号', confirm_person: '陈默', confirm_phone: '13800000002' }),
  logisticsInfo: JSON.stringify([entry(5, '派件', '正在派件')]),
  deliveryCode: 'yuantong',
  logisticsNo: 'YT1',
  ...more,
})
const order = { id: 7, storeId: 4, storeName: '小店', orderStatus: '2' }

test('groups neighbouring entries with the same state', () => {
  const groups = groupTrace([entry(5, '派件'), entry('5', '派送中'), entry(0, '在途'), entry(5, '派件')])
  expect(groups.map(({ title, detailList }) => [title, detailList.length])).toEqual([
    ['派件', 2],
    ['在途', 1],
    ['派件', 1],
  ])
})

test('shows the courier, the number and the trace of one of several parcels', async () => {
  const transList = [
    { id: 91, deliveryCode: 'yuantong', logisticsNo: 'YT1', logisticsInfo: '[]' },
    { id: 92, deliveryCode: 'shunfeng', logisticsNo: 'SF2', logisticsInfo: JSON.stringify([entry(3, '签收', '已放门口')]) },
  ]
  const screen = await openPage(`${PAGE}?id=7&childId=71&transId=92`, {
    before: ({ reply }) =>
      reply('POST /order/list', {
        code: 200,
        rows: [{ ...order, orderStatus: '5', totalPrice: 30.5, orderChildList: [lineOf(70), lineOf(71, { transList })] }],
      }),
  })
  for (const text of ['顺丰速运 SF2', '已放门口', '送至 文苑路8号', '商品71', '退款：￥30.5', '极速退款成功']) await screen.see(text)
  expect(screen.text()).not.toContain('正在派件')
  await screen.tap('商品71')
  expect(screen.route()).toEqual({ path: '/pagesA/orderDetail/index', query: { ids: '7', orderStatus: '' } })
})

test.each(['', '71'])('finds the parcel for a caller that only knows the goods line, with the id "%s"', async (id) => {
  const screen = await openPage(`${PAGE}?id=${id}&childId=71`, {
    before: ({ reply }) => reply('POST /order/getOrder/by/71', { code: 200, data: { ...order, orderChildList: [lineOf(70), lineOf(71)] } }),
  })
  await screen.see('圆通速递 YT1')
})

test('opens the parcel of a notice, even if another one contains the same goods', async () => {
  const screen = await openPage('/pagesA/message/index')
  const lines = screen.platform
    .db(orders)
    .list({ userId: demoUser.buyer })
    .flatMap((one) => one.lines)
  const [, second] = lines.find(({ parcels }) => parcels.length > 1)!.parcels
  await screen.tap('物流')
  await screen.tap('在途')
  expect(screen.route().path).toBe(PAGE)
  await screen.see(second!.logisticsNo)
})

test.each([
  ['another order', [{ ...order, orderChildList: [lineOf(70)] }], ''],
  ['no order', [], ''],
  ['no parcel with this ID', [{ ...order, orderChildList: [lineOf(71, { transList: [] })] }], '&transId=92'],
])('shows no parcel if the reply contains %s', async (_, rows, more) => {
  const screen = await openPage(`${PAGE}?id=7&childId=71${more}`, { before: ({ reply }) => reply('POST /order/list', { code: 200, rows }) })
  await screen.see('没有找到这个包裹')
  expect(screen.text()).not.toContain('YT1')
})

test('the goods of an agency order are found in any of its price bands', async () => {
  const { id: childId, ...line } = lineOf(71, { prodName: '代理商品', price: 8, skuName: '红色', num: 2, storeName: '小店' })
  const screen = await openPage(`${PAGE}?id=D1&childId=71&transId=92&isAgent=true`, {
    before: ({ reply }) =>
      reply('GET /dealer/order/info/D1', {
        code: 200,
        data: { region: [{ goodsList: null }, { goodsList: [{ childId: 5 }] }, { goodsList: [{ ...line, childId }] }] },
      }),
  })
  for (const text of ['圆通速递 YT1', '正在派件', '代理商品', '小店']) await screen.see(text)
  await screen.tap('代理商品')
  expect(screen.route()).toEqual({ path: '/pagesA/agent/orderDetail', query: { orderNumber: 'D1' } })
})
