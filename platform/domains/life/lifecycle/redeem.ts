/*
 * Redeems a ticket by its code: it looks the code up among the shop's own orders, checks that the
 * ticket's status allows use, and moves it to status 5.
 */
import type { Platform } from '../../../platform'
import { refuse, warn } from '../../../replies'
import type { OrderTicket } from '../records/orders'
import { lifeOrders } from '../records/orders'
import { changeStatus, needStatus } from './ticketLife'

/** Redeems the code that a customer shows. An unknown code is only a warning, which the page handles itself. */
export function redeem(platform: Platform, shopId: number, code: string, isMine: (found: OrderTicket) => boolean = () => true) {
  const order = platform
    .db(lifeOrders)
    .find(({ shopId: owner, tickets }) => owner === shopId && tickets.some((ticket) => ticket.code === code))
  const ticket = order?.tickets.find((one) => one.code === code)
  if (!order || !ticket) throw warn('验券码输入错误')
  const found = { order, ticket }
  // Service type 1 is redeemed straight from status 3. Other types need status 6, and the earlier
  // statuses get their own messages.
  if (ticket.serviceType === 1) needStatus(ticket, [3], '该券已核销或已失效')
  else if (ticket.status === 1) throw refuse('请先分配服务人员')
  else needStatus(ticket, [6], [2, 3].includes(ticket.status) ? '顾客还没有预约上门时间' : '该券已核销或已失效')
  if (!isMine(found)) throw refuse('该预约没有分配给您')
  changeStatus(platform, found, 5)
}
