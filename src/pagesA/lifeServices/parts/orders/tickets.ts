/** What a buyer reads about the tickets of an order, and can do with them. */
import type { CityOrder, ServiceTicket } from '@/api/lifeServicesOrders'
import { isSameId } from '@/core/request'

/** A refund or an after-sale was asked for. */
export const isInServe = ({ isServe }: ServiceTicket) => Number(isServe) === 1
/** Served at the buyer's door; the others are used at the shop. */
export const isForDoor = ({ serviceType }: ServiceTicket) => Number(serviceType) === 2

const isAt = ({ status }: ServiceTicket, ...statuses: number[]) => statuses.includes(Number(status))
/** Its money comes back by an after-sale, in which the shop has a say. */
export const isUsed = (ticket: ServiceTicket) => isAt(ticket, 4, 5)
const isOpen = (ticket: ServiceTicket, ...statuses: number[]) => !isInServe(ticket) && isAt(ticket, ...statuses)
const isRefunded = (ticket: ServiceTicket) => isInServe(ticket) && Number(ticket.serveStatus) === 3

const statusTexts = ['', '已预约', '已取消', '未预约', '已完成', '已核销', '已分配', '商家已取消']
const shopTexts: Record<number, string> = { 3: '待使用', 4: '已核销' }
const serveTexts = ['', '退款中', '退款中', '退款完成', '退款失败']

/** In a list of tickets. */
export const osaStatusText = (ticket: ServiceTicket): string =>
  (isInServe(ticket) ? serveTexts[Number(ticket.serveStatus)] : statusTexts[Number(ticket.status)]) ?? ''

/** Of a ticket that stands alone. */
export const osaStatusTextByType = (ticket: ServiceTicket): string =>
  (!isInServe(ticket) && !isForDoor(ticket) && shopTexts[Number(ticket.status)]) || osaStatusText(ticket)

export const canAskForRefund = (ticket: ServiceTicket) => !isInServe(ticket) && !isAt(ticket, 1, 4)
/** Some of them are in use already: the platform refuses these. */
export const refundHint = (ticket: ServiceTicket) => {
  if (isUsable(ticket)) return undefined
  return isUsed(ticket) ? '已使用，请申请售后' : isAt(ticket, 6) ? '请先取消预约，再申请退款' : '请联系商家退款'
}
export const canAskForAfterSale = (ticket: ServiceTicket) => isOpen(ticket, 4, 5) && Number(ticket.canServe) === 1

export const isUsable = (ticket: ServiceTicket) => isOpen(ticket, 2, 3)
/** To be used, booked or under way. */
export const isAhead = (ticket: ServiceTicket) => isOpen(ticket, 1, 2, 3, 5, 6)

/** Its code is worth nothing any more. */
export const isSpent = (ticket: ServiceTicket) => isInServe(ticket) || isAt(ticket, 4, 5, 7)

/** Until when an unused ticket holds. `endTime` may be that of a cancelled appointment. */
export const validUntil = (ticket: ServiceTicket) => (isAt(ticket, 2, 3) && (ticket.validUntil || ticket.endTime)) || ''

/** Every ticket has come to its end, and not all of them unused. */
export const canEvaluate = ({ isComment, qmOrderOsa }: CityOrder) =>
  !Number(isComment) && qmOrderOsa.every((ticket) => isOpen(ticket, 4) || isRefunded(ticket)) && qmOrderOsa.some(isUsed)

const actions = {
  预约上门时间: (ticket: ServiceTicket) => isForDoor(ticket) && isOpen(ticket, 3),
  重新预约上门时间: (ticket: ServiceTicket) => isForDoor(ticket) && isOpen(ticket, 2),
  取消预约: (ticket: ServiceTicket) => isForDoor(ticket) && isOpen(ticket, 1, 6),
  修改预约: (ticket: ServiceTicket) => isForDoor(ticket) && isOpen(ticket, 1, 6),
  申请售后: (ticket: ServiceTicket) =>
    isOpen(ticket, 5) || (isForDoor(ticket) ? isOpen(ticket, 4) && Number(ticket.canServe) === 1 : isOpen(ticket, 1, 4)),
  确认完成: (ticket: ServiceTicket) => isOpen(ticket, 5) || isOpen(ticket, 1) || (isForDoor(ticket) && isOpen(ticket, 6)),
  申请退款: isUsable,
  再来一单: (ticket: ServiceTicket) => isOpen(ticket, 1, 4),
  售后详情: isInServe,
}
export type TicketAction = keyof typeof actions

/** Which of these the buyer can do with the ticket now. */
export const offered = (ticket: ServiceTicket, ...wanted: TicketAction[]) => wanted.filter((action) => actions[action](ticket))

/** The latest request for a ticket. */
export const serveOrderOf = ({ qmServeOrderList }: CityOrder, ticket: ServiceTicket) =>
  qmServeOrderList?.find(({ orderOsaId }) => isSameId(orderOsaId, ticket.id))
