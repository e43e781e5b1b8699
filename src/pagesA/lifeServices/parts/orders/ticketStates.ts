/** The state of the selected ticket, as the order's page shows it. */
import type { ServiceTicket } from '@/api/lifeServicesOrders'
import { isHomeVisit, hasAfterSales, allowedActions, type TicketAction } from './tickets'

export interface TicketState {
  /** Number in the icon's file name. */
  picture: 1 | 2 | 3 | 4
  text: string
  tip?: string
  /** A refund is in progress or completed. */
  isRefund?: boolean
}

const working: TicketState = { picture: 1, text: '服务中' }
const complete: TicketState = { picture: 3, text: '服务已完成' }
const redeemed: TicketState = { picture: 3, text: '已核销' }

const visitStates: Record<number, TicketState> = {
  1: working,
  2: { picture: 2, text: '待预约' },
  3: { picture: 2, text: '待预约' },
  4: complete,
  5: redeemed,
  6: { picture: 3, text: '服务人员已分配' },
  7: { picture: 3, text: '商家已取消' },
}
const shopStates: Record<number, TicketState> = {
  1: { ...working, tip: '服务进行中，完成后点“确认完成”将结算款项' },
  3: { picture: 2, text: '待使用' },
  4: { ...complete, tip: '你的订单已完成，期待你的再次光临' },
  5: redeemed,
}
const refunding: TicketState = { picture: 4, text: '退款中', isRefund: true }
const afterSalesStates: Record<number, TicketState> = {
  1: refunding,
  2: refunding,
  3: { picture: 3, text: '退款成功', isRefund: true },
  4: { picture: 4, text: '退款失败', tip: '点“售后详情”可查看原因' },
}

export function ticketState(ticket: ServiceTicket): TicketState | undefined {
  if (hasAfterSales(ticket)) return afterSalesStates[Number(ticket.serveStatus)]
  return (isHomeVisit(ticket) ? visitStates : shopStates)[Number(ticket.status)]
}

const isRedeemed = ({ status }: ServiceTicket) => Number(status) === 5

/** Actions next to the ticket's state. For a booked home visit, they are next to the appointment instead. */
export const stateActions = (ticket: ServiceTicket): TicketAction[] =>
  isHomeVisit(ticket) && !isRedeemed(ticket) ? [] : allowedActions(ticket, '申请售后', '确认完成')

export const appointmentActions = (ticket: ServiceTicket): TicketAction[] =>
  isRedeemed(ticket) ? allowedActions(ticket, '确认完成') : allowedActions(ticket, '取消预约', '修改预约', '确认完成', '申请售后')

const appointmentLines: Record<number, string> = {
  1: '已接单，等待上门服务',
  2: '预约已取消，您可重新预约',
  4: '服务已结束，期待您的评价',
  5: '券码已核销',
  6: '已为您分配服务人员，请耐心等待',
  7: '商家已取消预约',
}
const afterSalesLines = ['', '预约已取消，商品退款中', '预约已取消，商品退款中', '预约已取消，商品已退款']

export const appointmentLine = (ticket: ServiceTicket): string =>
  (hasAfterSales(ticket) ? afterSalesLines[Number(ticket.serveStatus)] : appointmentLines[Number(ticket.status)]) ?? ''

export const hasAppointment = (ticket: ServiceTicket) => isHomeVisit(ticket) && Number(ticket.status) !== 3

export const appointmentTime = ({ date, startTime, endTime }: ServiceTicket) =>
  [date, [startTime, endTime].filter(Boolean).join(' - ')].filter(Boolean).join(' ')
