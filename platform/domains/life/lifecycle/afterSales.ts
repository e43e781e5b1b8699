/*
 * Carries refund and after-sales cases of tickets from application to payout, refusal or
 * withdrawal. Customer applications, shop cancellations, expiry and abnormal appointments can all
 * open a case on a ticket, and continueServe then passes the scheduler the callbacks that answer
 * or pay it. The shared state lives on the ticket, in `serves`, `status` and `arbitration`. It can
 * change while a timer runs, so the expiry and abnormal-appointment callbacks test it again before
 * they refund. An agreed case leads to payRefund, which returns the money and updates the order
 * line.
 */
import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { senderTypes } from '../../../sockets'
import { localCoupons } from '../../localShops/coupons'
import { refundMoney, restock } from '../../localShops/orders'
import {
  ANSWER_DELAY,
  closeRefused,
  DECISION_DELAY,
  startAppeal,
  shouldRefuse,
  isServeOpen,
  scheduleServeStep,
  newServe,
  PAYOUT_DELAY,
} from '../../localShops/afterSales'
import { deliver } from '../../messages/chat'
import { toYuan } from '../../money/cents'
import { life } from '../family'
import type { OrderTicket, LifeOrder } from '../records/orders'
import { nextPartId, type AfterSalesCase, type Ticket } from '../records/tickets'
import { canServe, currentServe, changeStatus, scheduleNextStep, isSimulated, settle, reclaimIncome } from './ticketLife'

const DAY = 24 * 3600_000

type Application = Pick<AfterSalesCase, 'kind' | 'reason'> & Partial<Pick<AfterSalesCase, 'step' | 'supplement' | 'supplementPic'>>

/**
 * Opens one case for one ticket. The spread order matters: `application` overrides the defaults
 * from newServe, so a `step` of 'agreed' replaces the initial one, while the id and amount come
 * last and can't be overridden. The amount is what was paid for this ticket, not for the order.
 */
function openCase(platform: Platform, { order, ticket }: OrderTicket, application: Application) {
  const serve: AfterSalesCase = { ...newServe(platform), ...application, id: nextPartId(ticket, ticket.serves), amount: ticket.paid }
  ticket.serves.push(serve)
  continueServe(platform, { order, ticket }, serve)
}

function needNoOpenCase(tickets: Ticket[]) {
  if (tickets.some(currentServe)) throw refuse('所选的券已经申请过退款或售后，请勿重复提交')
}

/** Unused tickets are refunded without the shop's consent. */
export function applyForRefund(platform: Platform, order: LifeOrder, tickets: Ticket[], reason: string) {
  needNoOpenCase(tickets)
  // All tickets are checked before the first case is opened. A selection with statuses 2, 3 and 6
  // is refused as a whole, and the first two tickets stay untouched.
  if (tickets.some((ticket) => ![2, 3].includes(ticket.status))) throw refuse('已预约或已使用的券不能退款，请先取消预约')
  for (const ticket of tickets) openCase(platform, { order, ticket }, { kind: 'refund', reason })
}

export function applyForAfterSale(
  platform: Platform,
  order: LifeOrder,
  tickets: Ticket[],
  application: Pick<AfterSalesCase, 'reason' | 'supplement' | 'supplementPic'>,
) {
  needNoOpenCase(tickets)
  if (tickets.some((ticket) => !canServe(ticket, platform.schedule.now()))) throw refuse('所选的券不能申请售后')
  for (const ticket of tickets) openCase(platform, { order, ticket }, { ...application, kind: 'afterSale' })
}

/** Refunds a ticket without a review. */
const refundNow = (platform: Platform, found: OrderTicket, reason: string) =>
  openCase(platform, found, { kind: 'refund', step: 'agreed', reason })

/** Refunds the ticket without a review, and tells the customer in the chat. */
export function cancelByShop(platform: Platform, found: OrderTicket) {
  const { order, ticket } = found
  changeStatus(platform, found, 7)
  refundNow(platform, found, '商家取消预约')
  // The ticket must have a booking. Without one this line throws when the status has already
  // changed and the refund case is open.
  const { date, start } = ticket.booking!
  const message = `很抱歉，本店取消了您${date} ${start.slice(0, 5)}的预约，￥${toYuan(ticket.paid)}将原路退回。订单${order.orderNumber}`
  deliver(platform, { type: senderTypes.lifeSeller, id: order.shopId }, { type: senderTypes.user, id: order.userId }, 1, message)
}

/** Refunds a ticket that expires unused. */
export function refundOnExpiry(platform: Platform, found: OrderTicket) {
  const { ticket } = found
  // The ticket can be booked, used or refunded before `endsAt`, so its state is tested when the
  // timer fires and not when it is set.
  platform.schedule.after(ticket.endsAt - platform.schedule.now(), () => {
    if ([2, 3].includes(ticket.status) && !currentServe(ticket)) refundNow(platform, found, '过期未使用，自动退款')
  })
}

/**
 * A refund in step 'reviewed' is waiting for its payout, not for the shop, so the kind has to be
 * tested too.
 */
export const awaitsShop = ({ kind, step }: AfterSalesCase) => kind === 'afterSale' && step === 'reviewed'

export function agreeToServe(platform: Platform, found: OrderTicket, serve: AfterSalesCase) {
  Object.assign(serve, { step: 'agreed', answeredAt: platform.schedule.now() })
  continueServe(platform, found, serve)
}

export function refuseServe(platform: Platform, found: OrderTicket, serve: AfterSalesCase, rejectReason: string, rejectPic = '') {
  Object.assign(serve, { step: 'refused', rejectReason, rejectPic, answeredAt: platform.schedule.now() })
  closeRefusedLater(platform, found, serve)
}

/**
 * Shared by a shop's refusal and a rejected appeal, so both close the case in the same way and
 * then let the ticket's own schedule go on.
 */
const closeRefusedLater = (platform: Platform, found: OrderTicket, serve: AfterSalesCase) =>
  closeRefused(platform, serve, () => scheduleNextStep(platform, found))

export function withdraw(platform: Platform, found: OrderTicket, serve: AfterSalesCase) {
  // Refused cases are let through by name, so a customer can still drop a case after the shop has
  // said no.
  if (!isServeOpen(serve) && serve.step !== 'refused') throw refuse('售后已经完成，不能撤销')
  if (serve.step === 'agreed') throw refuse('退款正在到账，不能撤销')
  serve.step = 'withdrawn'
  scheduleNextStep(platform, found)
}

/**
 * Both kinds of case return the money and count in the line's `refunded` and `returned`. Only a
 * refund also puts one unit back in stock and may release the coupon. The ticket's line must exist
 * in the order.
 */
function payRefund(platform: Platform, { order, ticket }: OrderTicket, serve: AfterSalesCase) {
  const line = order.lines.find(({ id }) => id === ticket.lineId)!
  reclaimIncome(platform, { order, ticket })
  refundMoney(platform, order, serve.amount)
  line.refunded += serve.amount
  line.returned += 1
  Object.assign(serve, { step: 'paid', paidAt: platform.schedule.now() })
  if (serve.kind === 'afterSale') return
  restock(platform, life, line, 1)
  const coupon = platform.db(localCoupons).get(order.couponId)
  // The coupon is released only when every ticket of the order has a paid refund. With three
  // tickets, the first two payouts leave it used and the third releases it. The test counts the
  // present case because its step was set to 'paid' above.
  if (coupon && order.tickets.every((one) => currentServe(one)?.kind === 'refund' && currentServe(one)?.step === 'paid'))
    coupon.isUsed = false
}

/**
 * Schedules the next step of a case. An after-sales case waits for the shop's owner; without an owner it is answered
 * automatically.
 */
function continueServe(platform: Platform, found: OrderTicket, serve: AfterSalesCase) {
  const payNow = () => payRefund(platform, found, serve)
  const answer = () => {
    if (shouldRefuse(serve)) refuseServe(platform, found, serve, '经核实，服务没有您所说的问题')
    else agreeToServe(platform, found, serve)
  }
  const hasNoOwner = isSimulated(platform, found.order)
  // In step 'reviewed' a refund is paid after PAYOUT_DELAY. An after-sales case of a simulated
  // shop is answered after ANSWER_DELAY, and for a real owner the entry is undefined, so
  // agreeToServe or refuseServe must be called to move it on.
  scheduleServeStep(platform, serve, {
    reviewed: serve.kind === 'refund' ? [PAYOUT_DELAY, payNow] : hasNoOwner ? [ANSWER_DELAY, answer] : undefined,
    pay: payNow,
  })
}

/** The customer appeals to the platform against the shop's refusal. */
export const appealToPlatform = (platform: Platform, found: OrderTicket, serve: AfterSalesCase) =>
  startAppeal(platform, serve, {
    onGranted: () => agreeToServe(platform, found, serve),
    onRejected: () => closeRefusedLater(platform, found, serve),
  })

/** The platform decides whether the shop or the customer gets the money for an abnormal appointment. */
function arbitrate(platform: Platform, found: OrderTicket) {
  const { ticket } = found
  // One job whose abnormal text contains '拒绝' is enough to decide for the customer.
  const isForCustomer = ticket.jobs.some(({ abnormal }) => abnormal?.text.includes('拒绝'))
  ticket.arbitration = isForCustomer ? 2 : 1
  if (isForCustomer) return refundNow(platform, found, '平台仲裁退款')
  ticket.completedAt = platform.schedule.now()
  settle(platform, found)
}

export function askForArbitration(platform: Platform, found: OrderTicket) {
  const { ticket } = found
  // The comparison is with undefined because 0 already means a pending request. After the decision
  // the value is 1 for the shop or 2 for the customer, so a ticket gets one arbitration.
  if (ticket.status !== 9 || ticket.arbitration !== undefined || currentServe(ticket)) throw refuse('当前订单不能申请仲裁')
  // Set before the delay starts, so that the timer of reportAbnormal sees the request and doesn't
  // refund while the decision is pending.
  ticket.arbitration = 0
  platform.schedule.after(DECISION_DELAY, () => arbitrate(platform, found))
}

/** Marks an appointment as abnormal. Unless the shop asks for arbitration, the customer is refunded after a day. */
export function reportAbnormal(platform: Platform, found: OrderTicket) {
  const { ticket } = found
  changeStatus(platform, found, 9)
  platform.schedule.after(DAY, () => {
    if (ticket.status === 9 && ticket.arbitration === undefined && !currentServe(ticket)) refundNow(platform, found, '服务异常，自动退款')
  })
}
