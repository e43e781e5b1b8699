/** The states of an order's tickets, and the actions they allow. */
import type { CityOrder, ServiceTicket } from '@/api/lifeServicesOrders'
import { isSameId } from '@/core/request'

/** A refund or an after-sales case was requested. */
export const hasAfterSales = ({ isServe }: ServiceTicket) => Number(isServe) === 1
/** The service is a home visit. All other tickets are used at the shop. */
export const isHomeVisit = ({ serviceType }: ServiceTicket) => Number(serviceType) === 2

const hasStatus = ({ status }: ServiceTicket, ...statuses: number[]) => statuses.includes(Number(status))
/** Used tickets are refunded through after-sales, which the shop has to approve. */
export const isUsed = (ticket: ServiceTicket) => hasStatus(ticket, 4, 5)
const hasActiveStatus = (ticket: ServiceTicket, ...statuses: number[]) => !hasAfterSales(ticket) && hasStatus(ticket, ...statuses)
const isRefunded = (ticket: ServiceTicket) => hasAfterSales(ticket) && Number(ticket.serveStatus) === 3

const statusTexts = ['', '已预约', '已取消', '未预约', '已完成', '已核销', '已分配', '商家已取消']
const shopTexts: Record<number, string> = { 3: '待使用', 4: '已核销' }
const afterSalesTexts = ['', '退款中', '退款中', '退款完成', '退款失败']

export const osaStatusText = (ticket: ServiceTicket): string =>
  (hasAfterSales(ticket) ? afterSalesTexts[Number(ticket.serveStatus)] : statusTexts[Number(ticket.status)]) ?? ''

/** Like `osaStatusText`, with different words for services at the shop. */
export const osaStatusTextByType = (ticket: ServiceTicket): string =>
  (!hasAfterSales(ticket) && !isHomeVisit(ticket) && shopTexts[Number(ticket.status)]) || osaStatusText(ticket)

export const canAskForRefund = (ticket: ServiceTicket) => !hasAfterSales(ticket) && !hasStatus(ticket, 1, 4)
/** Why a listed ticket cannot be refunded; undefined if it can. */
export const refundHint = (ticket: ServiceTicket) => {
  if (isUsable(ticket)) return undefined
  return isUsed(ticket) ? '已使用，请申请售后' : hasStatus(ticket, 6) ? '请先取消预约，再申请退款' : '请联系商家退款'
}
export const canAskForAfterSale = (ticket: ServiceTicket) => hasActiveStatus(ticket, 4, 5) && Number(ticket.canServe) === 1

export const isUsable = (ticket: ServiceTicket) => hasActiveStatus(ticket, 2, 3)
/** Not finished yet: unused, booked, or redeemed but not confirmed. */
export const isUnfinished = (ticket: ServiceTicket) => hasActiveStatus(ticket, 1, 2, 3, 5, 6)

/** The code can no longer be used. */
export const isSpent = (ticket: ServiceTicket) => hasAfterSales(ticket) || hasStatus(ticket, 4, 5, 7)

/** Expiry date of an unused ticket. `endTime` may belong to a cancelled appointment. */
export const validUntil = (ticket: ServiceTicket) => (hasStatus(ticket, 2, 3) && (ticket.validUntil || ticket.endTime)) || ''

/** Every ticket is completed or refunded, and at least one was used. */
export const canReview = ({ isComment, qmOrderOsa }: CityOrder) =>
  !Number(isComment) && qmOrderOsa.every((ticket) => hasActiveStatus(ticket, 4) || isRefunded(ticket)) && qmOrderOsa.some(isUsed)

const actions = {
  预约上门时间: (ticket: ServiceTicket) => isHomeVisit(ticket) && hasActiveStatus(ticket, 3),
  重新预约上门时间: (ticket: ServiceTicket) => isHomeVisit(ticket) && hasActiveStatus(ticket, 2),
  取消预约: (ticket: ServiceTicket) => isHomeVisit(ticket) && hasActiveStatus(ticket, 1, 6),
  修改预约: (ticket: ServiceTicket) => isHomeVisit(ticket) && hasActiveStatus(ticket, 1, 6),
  申请售后: (ticket: ServiceTicket) =>
    hasActiveStatus(ticket, 5) ||
    (isHomeVisit(ticket) ? hasActiveStatus(ticket, 4) && Number(ticket.canServe) === 1 : hasActiveStatus(ticket, 1, 4)),
  确认完成: (ticket: ServiceTicket) =>
    hasActiveStatus(ticket, 5) || hasActiveStatus(ticket, 1) || (isHomeVisit(ticket) && hasActiveStatus(ticket, 6)),
  申请退款: isUsable,
  再来一单: (ticket: ServiceTicket) => hasActiveStatus(ticket, 1, 4),
  售后详情: hasAfterSales,
}
export type TicketAction = keyof typeof actions

/** Returns those of the `candidates` actions that the ticket allows now. */
export const allowedActions = (ticket: ServiceTicket, ...candidates: TicketAction[]) =>
  candidates.filter((action) => actions[action](ticket))

/** The latest refund or after-sales request for a ticket. */
export const afterSalesCaseOf = ({ qmServeOrderList }: CityOrder, ticket: ServiceTicket) =>
  qmServeOrderList?.find(({ orderOsaId }) => isSameId(orderOsaId, ticket.id))
