import { expect, test } from 'vitest'
import type { CityOrder, ServiceTicket } from '@/api/lifeServicesOrders'
import { orderPage } from './orderPages'
import { cardOf } from './orderTexts'
import { canReview, isSpent, isUsable, allowedActions, osaStatusText, osaStatusTextByType, validUntil, type TicketAction } from './tickets'
import { appointmentActions, appointmentLine, stateActions, ticketState } from './ticketStates'

type Way = 'shop' | 'door'

/** The server sends codes as numbers or as strings. */
const makeTicket = (way: Way, status: unknown, more: object = {}) =>
  ({ id: 1, status, serviceType: way === 'shop' ? '1' : 2, isServe: '0', endTime: '2027-01-21', ...more }) as ServiceTicket

const links: TicketAction[] = ['预约上门时间', '重新预约上门时间', '申请退款', '再来一单', '售后详情']

test.each<[way: Way, status: unknown, more: object, inList: string, alone: string, state: string, line: string, actions: string]>([
  ['shop', '3', {}, '未预约', '待使用', '待使用', '', '申请退款'],
  ['shop', 1, {}, '已预约', '已预约', '服务中', '', '申请售后 确认完成 再来一单'],
  ['shop', 5, {}, '已核销', '已核销', '已核销', '', '申请售后 确认完成'],
  ['shop', 4, { canServe: 0 }, '已完成', '已核销', '服务已完成', '', '申请售后 再来一单'],
  ['door', 3, {}, '未预约', '未预约', '待预约', '', '预约上门时间 申请退款'],
  ['door', 2, {}, '已取消', '已取消', '待预约', '预约已取消，您可重新预约', '重新预约上门时间 申请退款'],
  ['door', '1', {}, '已预约', '已预约', '服务中', '已接单，等待上门服务', '取消预约 修改预约 确认完成 再来一单'],
  ['door', 6, {}, '已分配', '已分配', '服务人员已分配', '已为您分配服务人员，请耐心等待', '取消预约 修改预约 确认完成'],
  ['door', 5, {}, '已核销', '已核销', '已核销', '券码已核销', '申请售后 确认完成 确认完成'],
  ['door', 4, { canServe: 1 }, '已完成', '已完成', '服务已完成', '服务已结束，期待您的评价', '申请售后 再来一单'],
  ['door', 4, { canServe: 0 }, '已完成', '已完成', '服务已完成', '服务已结束，期待您的评价', '再来一单'],
  ['door', 7, {}, '商家已取消', '商家已取消', '商家已取消', '商家已取消预约', ''],
  ['door', 9, {}, '', '', '', '', ''],
  ['door', 3, { isServe: '1', serveStatus: '2' }, '退款中', '退款中', '退款中', '预约已取消，商品退款中', '售后详情'],
  ['shop', 4, { isServe: 1, serveStatus: 3 }, '退款完成', '退款完成', '退款成功', '预约已取消，商品已退款', '售后详情'],
  ['shop', 4, { isServe: '1', serveStatus: 4 }, '退款失败', '退款失败', '退款失败', '', '售后详情'],
  ['shop', 4, { isServe: '1', serveStatus: 5 }, '', '', '', '', '售后详情'],
])('shows the texts and actions of a %s ticket in state %s with %j', (way, status, more, inList, alone, state, line, actions) => {
  const ticket = makeTicket(way, status, more)
  expect([osaStatusText(ticket), osaStatusTextByType(ticket), ticketState(ticket)?.text ?? '']).toEqual([inList, alone, state])
  if (way === 'door') expect(appointmentLine(ticket)).toBe(line)
  const shown = [...stateActions(ticket), ...(way === 'door' ? appointmentActions(ticket) : []), ...allowedActions(ticket, ...links)]
  expect(shown.join(' ')).toBe(actions)
})

test('tells whether a ticket can be used, is spent, and until when it is valid', () => {
  const validityOf = (ticket: ServiceTicket) => [isUsable(ticket), isSpent(ticket), validUntil(ticket)]
  expect(validityOf(makeTicket('shop', 3))).toEqual([true, false, '2027-01-21'])
  // The end of a cancelled appointment is not the end of the ticket.
  expect(validityOf(makeTicket('door', 2, { endTime: '10:30', validUntil: '2027-01-21' }))).toEqual([true, false, '2027-01-21'])
  expect(validityOf(makeTicket('door', 1))).toEqual([false, false, ''])
  expect(validityOf(makeTicket('door', 7))).toEqual([false, true, ''])
  expect(validityOf(makeTicket('shop', 3, { isServe: '1', serveStatus: 1 }))).toEqual([false, true, '2027-01-21'])
})

test('offers a review once all tickets are closed and at least one was used', () => {
  const complete = makeTicket('door', '4')
  const refunded = makeTicket('shop', 3, { isServe: '1', serveStatus: '3' })
  const isOffered = (isComment: unknown, ...qmOrderOsa: ServiceTicket[]) => canReview({ isComment, qmOrderOsa } as CityOrder)
  expect(isOffered('0', complete, refunded)).toBe(true)
  expect(isOffered(1, complete, refunded)).toBe(false)
  expect(isOffered(0, complete, makeTicket('shop', 5))).toBe(false)
  expect(isOffered(0, refunded)).toBe(false)
  expect(isOffered(0, makeTicket('shop', 5, { isServe: 1, serveStatus: 3 }))).toBe(true)
})

const detail = '/pagesA/lifeServices/order/detail'
const unpaid = '/pagesA/lifeServices/order/detailWaitPay/index'
/** An order with two tickets, one of them with a refund request. */
const partlyRefunded = (serveStatus: number | undefined, status: number) => ({
  payStatus: 2,
  orderStatus: status === 4 ? 3 : 1,
  isServe: '1',
  qmServeOrderList: [{ serveStatus }],
  qmOrderOsa: [makeTicket('door', 3, { isServe: '1', serveStatus }), makeTicket('door', status)],
})

test.each<[order: object, head: string | undefined, buttons: string, page: string | undefined]>([
  [{ payStatus: '1', orderStatus: 1 }, '待付款', '立即支付', unpaid],
  [{ payStatus: 3, orderStatus: 1 }, '已取消', '再来一单', unpaid],
  [{ payStatus: 5, orderStatus: 1 }, '已取消', '再来一单', unpaid],
  [{ payStatus: 2, orderStatus: '1' }, '待使用', '查看券码 再来一单', detail],
  [{ payStatus: '2', orderStatus: 2 }, '服务中', '查看券码 再来一单', detail],
  [{ payStatus: 2, orderStatus: 3 }, '已完成', '再来一单', detail],
  [{ payStatus: 4, orderStatus: 3 }, undefined, '', undefined],
  [{ payStatus: 4, isServe: '1', qmServeOrderList: [{ serveStatus: '4' }, { serveStatus: 3 }] }, '售后驳回', '再来一单', detail],
  [{ payStatus: 1, isServe: 1, qmServeOrderList: [{ serveStatus: 5 }] }, '售后已取消', '再来一单', detail],
  [partlyRefunded(2, 3), '售后处理中', '查看券码 再来一单', detail],
  [partlyRefunded(3, 3), '待使用', '查看券码 再来一单', detail],
  [partlyRefunded(undefined, 3), '待使用', '查看券码 再来一单', detail],
  [partlyRefunded(3, 4), '售后完成', '再来一单', detail],
])('shows the state, buttons and page of an order with %j', (fields, head, buttons, page) => {
  const order = { isServe: '0', ...fields } as CityOrder
  const card = cardOf(order)
  expect([card.header?.text, card.buttons.join(' '), orderPage(order)]).toEqual([head, buttons, page])
})
