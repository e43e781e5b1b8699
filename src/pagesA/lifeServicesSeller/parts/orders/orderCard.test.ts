import { expect, test } from 'vitest'
import type { StoreOrder, StoreRefund, StoreTicket } from '@/api/lifeStoreOrders'
import { activeOf, dueTime, readOrder, readRefund } from './deskOrder'
import { readCard, ticketText } from './orderCard'

type TicketStatus = StoreTicket['status']

/** Vouchers by their codes: "door" or "shop", and the status. */
function makeOrder(tickets: Record<string, ['door' | 'shop', TicketStatus]>, more: object = {}) {
  const entries = Object.entries(tickets)
  return {
    id: 7,
    payStatus: 2,
    childOrderList: entries.map(([code, [kind]]) => ({
      id: `c${code}`,
      serviceType: kind === 'shop' ? '1' : 2,
      goodsInfo: '{"prodName":"擦玻璃","employeeNum":"2"}',
      userIndexList: [{ id: 3, userName: '陈默' }],
    })),
    qmOrderOsaList: entries.map(([code, [, status]]) => ({
      id: code,
      childOrderId: `c${code}`,
      code,
      status,
      osaUser: '{"userName":"林',
      employeeAppointmentList: [],
    })),
    ...more,
  } as unknown as StoreOrder
}

test.each<[name: string, order: StoreOrder, active: string | undefined, card: object]>([
  [
    'the first in list order',
    makeOrder({ A: ['door', 6], B: ['shop', 3] }),
    'A',
    { state: '待服务', isBooked: true, buttons: ['取消订单'] },
  ],
  ['in the shop whatever its code', makeOrder({ A: ['door', 2], B: ['shop', 3] }), 'B', { state: '', isBooked: true }],
  ['for the shop, and with staff', makeOrder({ A: ['shop', 6] }), 'A', { buttons: [] }],
  ['cancelled at the door', makeOrder({ A: ['door', 2] }), undefined, { isBooked: true, staff: [], payText: '', buttons: [] }],
  ['not booked yet', makeOrder({ A: ['door', 3] }), undefined, { isBooked: false, payText: '未预约' }],
  ['without vouchers', makeOrder({}), undefined, { isBooked: false, payText: '未预约' }],
  ['not paid', makeOrder({ A: ['door', 1] }, { payStatus: '1' }), 'A', { isBooked: false, payText: '待支付', buttons: [] }],
  ['waiting for staff', makeOrder({ A: ['door', 1] }), 'A', { buttons: ['取消订单', '处理'], staff: [] }],
])('the card of an order: %s', (_, order, active, card) => {
  const read = readOrder(order)
  expect(activeOf(read)?.code).toBe(active)
  expect(readCard(read, 'desk', 1)).toMatchObject(card)
})

test('the pages differ in what they tell of the same order', () => {
  const served = readOrder(makeOrder({ A: ['door', 5] }, { serveStatus: 2 }))
  const broken = readOrder(makeOrder({ A: ['door', 9] }))
  const places = ['desk', 'search', 'day'] as const
  expect(places.map((place) => readCard(served, place, 3).staff.length)).toEqual([1, 0, 0])
  expect(places.map((place) => readCard(served, place, 3).buttons)).toEqual([[], [], ['拒绝退款', '同意退款']])
  expect(places.map((place) => readCard(broken, place, 6).buttons)).toEqual([['申请仲裁'], ['申请仲裁'], []])
  expect(places.map((place) => ticketText(broken.appointments[0]!, place))).toEqual(['异常', '异常', ''])
  expect(readCard(broken, 'desk', 5).buttons).toEqual([])
})

test('a damaged contact of an application empties its own fields', () => {
  const { qmOrderOsaList: [qmOrderOsa], childOrderList: [qmChildOrder] } = makeOrder({ A: ['door', 4] }) // prettier-ignore
  const refund = readRefund({ id: 9, serveStatus: 2, qmOrderOsa, qmChildOrder, qmOrder: { id: 7, orderNumber: 'L7' } } as StoreRefund)
  expect(refund).toMatchObject({
    id: 9,
    orderId: 7,
    orderNumber: 'L7',
    customer: { consignee: '', phone: '' },
    appointments: [{ code: 'A', child: { prodName: '擦玻璃' } }],
  })
})

test('staff are late from the start on, and the work from its end on', () => {
  const at = (status: TicketStatus, reports: object[] = [], onSiteAppointment = { start: '09:00', end: '10:30' }) => {
    const [ticket] = readOrder(makeOrder({ A: ['door', status] })).appointments
    return dueTime({ ...ticket!, reports, onSiteAppointment })
  }
  expect([at(1), at(6), at(5), at(5, [{ endServiceTime: '2026-05-01 10:00:00' }]), at(4)]).toEqual([
    '09:00',
    '09:00',
    '10:30',
    undefined,
    undefined,
  ])
  expect(at(6, [], { start: '00:00', end: '23:59' })).toBe('23:59')
})
