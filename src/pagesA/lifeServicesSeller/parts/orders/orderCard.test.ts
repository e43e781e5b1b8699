import { expect, test } from 'vitest'
import type { StoreOrder, StoreRefund, StoreTicket } from '@/api/lifeStoreOrders'
import { activeOf, dueTime, readOrder, readRefund } from './deskOrder'
import { toOrderCard, ticketText } from './orderCard'

type TicketStatus = StoreTicket['status']

/** `tickets` gives the place and status of every ticket by its code. */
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
    'its first ticket is booked',
    makeOrder({ A: ['door', 6], B: ['shop', 3] }),
    'A',
    { state: '待服务', isBooked: true, buttons: ['取消订单'] },
  ],
  ['its first ticket is cancelled', makeOrder({ A: ['door', 2], B: ['shop', 3] }), 'B', { state: '', isBooked: true }],
  ['a service at the shop, with staff assigned', makeOrder({ A: ['shop', 6] }), 'A', { buttons: [] }],
  ['a cancelled home visit', makeOrder({ A: ['door', 2] }), undefined, { isBooked: true, staff: [], payText: '', buttons: [] }],
  ['no appointment yet', makeOrder({ A: ['door', 3] }), undefined, { isBooked: false, payText: '未预约' }],
  ['no tickets', makeOrder({}), undefined, { isBooked: false, payText: '未预约' }],
  ['not paid', makeOrder({ A: ['door', 1] }, { payStatus: '1' }), 'A', { isBooked: false, payText: '待支付', buttons: [] }],
  ['no staff assigned yet', makeOrder({ A: ['door', 1] }), 'A', { buttons: ['取消订单', '处理'], staff: [] }],
])('selects the ticket and the buttons for the card of an order: %s', (_, order, active, card) => {
  const read = readOrder(order)
  expect(activeOf(read)?.code).toBe(active)
  expect(toOrderCard(read, 'desk', 1)).toMatchObject(card)
})

test('shows different staff, buttons and texts for the same order on each page', () => {
  const served = readOrder(makeOrder({ A: ['door', 5] }, { serveStatus: 2 }))
  const broken = readOrder(makeOrder({ A: ['door', 9] }))
  const places = ['desk', 'search', 'day'] as const
  expect(places.map((place) => toOrderCard(served, place, 3).staff.length)).toEqual([1, 0, 0])
  expect(places.map((place) => toOrderCard(served, place, 3).buttons)).toEqual([[], [], ['拒绝退款', '同意退款']])
  expect(places.map((place) => toOrderCard(broken, place, 6).buttons)).toEqual([['申请仲裁'], ['申请仲裁'], []])
  expect(places.map((place) => ticketText(broken.appointments[0]!, place))).toEqual(['异常', '异常', ''])
  expect(toOrderCard(broken, 'desk', 5).buttons).toEqual([])
})

test("a damaged contact of a refund application only empties the contact's own fields", () => {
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

test('staff are due at the start of a visit, and their work at its end', () => {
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
