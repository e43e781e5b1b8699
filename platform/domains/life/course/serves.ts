import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { senderTypes } from '../../../sockets'
import { localCoupons } from '../../localShops/coupons'
import { payBack, restock } from '../../localShops/orders'
import {
  ANSWER_AFTER,
  closeRefused,
  DECIDE_AFTER,
  interfere,
  isHopeless,
  isServeOpen,
  moveOn,
  newServe,
  PAY_AFTER,
} from '../../localShops/serves'
import { deliver } from '../../messages/chat'
import { toYuan } from '../../money/cents'
import { life } from '../family'
import type { Found, LifeOrder } from '../records/orders'
import { nextPartId, type ServeCase, type Ticket } from '../records/tickets'
import { canServe, currentServe, enter, goOn, isPlayed, settle, takeBack } from './ticketLife'

const DAY = 24 * 3600_000

type Wish = Pick<ServeCase, 'kind' | 'reason'> & Partial<Pick<ServeCase, 'step' | 'supplement' | 'supplementPic'>>

function open(platform: Platform, { order, ticket }: Found, wish: Wish) {
  const serve: ServeCase = { ...newServe(platform), ...wish, id: nextPartId(ticket, ticket.serves), amount: ticket.paid }
  ticket.serves.push(serve)
  serveSoon(platform, { order, ticket }, serve)
}

function needNoOther(tickets: Ticket[]) {
  if (tickets.some(currentServe)) throw refuse('所选的券已经申请过退款或售后，请勿重复提交')
}

/** Tickets that were not used go back without the shop's consent. */
export function applyForRefund(platform: Platform, order: LifeOrder, tickets: Ticket[], reason: string) {
  needNoOther(tickets)
  if (tickets.some((ticket) => ![2, 3].includes(ticket.status))) throw refuse('已预约或已使用的券不能退款，请先取消预约')
  for (const ticket of tickets) open(platform, { order, ticket }, { kind: 'refund', reason })
}

export function applyForAfterSale(
  platform: Platform,
  order: LifeOrder,
  tickets: Ticket[],
  wish: Pick<ServeCase, 'reason' | 'supplement' | 'supplementPic'>,
) {
  needNoOther(tickets)
  if (tickets.some((ticket) => !canServe(ticket, platform.schedule.now()))) throw refuse('所选的券不能申请售后')
  for (const ticket of tickets) open(platform, { order, ticket }, { ...wish, kind: 'afterSale' })
}

/** Gives the money back without asking anyone. */
const refundNow = (platform: Platform, found: Found, reason: string) => open(platform, found, { kind: 'refund', step: 'agreed', reason })

/** The customer hears of it, and need not wait for anybody. */
export function cancelByShop(platform: Platform, found: Found) {
  const { order, ticket } = found
  enter(platform, found, 7)
  refundNow(platform, found, '商家取消预约')
  const { date, start } = ticket.booking!
  const words = `很抱歉，本店取消了您${date} ${start.slice(0, 5)}的预约，￥${toYuan(ticket.paid)}将原路退回。订单${order.orderNumber}`
  deliver(platform, { type: senderTypes.lifeSeller, id: order.shopId }, { type: senderTypes.user, id: order.userId }, 1, words)
}

/** A ticket that nobody has used gives its money back when it ends. */
export function watchEnd(platform: Platform, found: Found) {
  const { ticket } = found
  platform.schedule.after(ticket.endsAt - platform.schedule.now(), () => {
    if ([2, 3].includes(ticket.status) && !currentServe(ticket)) refundNow(platform, found, '过期未使用，自动退款')
  })
}

export const awaitsShop = ({ kind, step }: ServeCase) => kind === 'afterSale' && step === 'reviewed'

export function agreeToServe(platform: Platform, found: Found, serve: ServeCase) {
  Object.assign(serve, { step: 'agreed', answeredAt: platform.schedule.now() })
  serveSoon(platform, found, serve)
}

export function refuseServe(platform: Platform, found: Found, serve: ServeCase, rejectReason: string, rejectPic = '') {
  Object.assign(serve, { step: 'refused', rejectReason, rejectPic, answeredAt: platform.schedule.now() })
  leaveRefused(platform, found, serve)
}

const leaveRefused = (platform: Platform, found: Found, serve: ServeCase) => closeRefused(platform, serve, () => goOn(platform, found))

export function withdraw(platform: Platform, found: Found, serve: ServeCase) {
  if (!isServeOpen(serve) && serve.step !== 'refused') throw refuse('售后已经完成，不能撤销')
  if (serve.step === 'agreed') throw refuse('退款正在到账，不能撤销')
  serve.step = 'withdrawn'
  goOn(platform, found)
}

function pay(platform: Platform, { order, ticket }: Found, serve: ServeCase) {
  const line = order.lines.find(({ id }) => id === ticket.lineId)!
  takeBack(platform, { order, ticket })
  payBack(platform, order, serve.amount)
  line.refunded += serve.amount
  line.returned += 1
  Object.assign(serve, { step: 'paid', paidAt: platform.schedule.now() })
  if (serve.kind === 'afterSale') return
  restock(platform, life, line, 1)
  const coupon = platform.db(localCoupons).get(order.couponId)
  if (coupon && order.tickets.every((one) => currentServe(one)?.kind === 'refund' && currentServe(one)?.step === 'paid'))
    coupon.isUsed = false
}

/** Goes on with a case for as long as it is not the turn of a shop that somebody runs. */
function serveSoon(platform: Platform, found: Found, serve: ServeCase) {
  const payNow = () => pay(platform, found, serve)
  const answer = () => {
    if (isHopeless(serve)) refuseServe(platform, found, serve, '经核实，服务没有您所说的问题')
    else agreeToServe(platform, found, serve)
  }
  const isAnswered = isPlayed(platform, found.order)
  moveOn(platform, serve, {
    reviewed: serve.kind === 'refund' ? [PAY_AFTER, payNow] : isAnswered ? [ANSWER_AFTER, answer] : undefined,
    pay: payNow,
  })
}

/** The customer calls the platform against the shop's answer. */
export const callPlatform = (platform: Platform, found: Found, serve: ServeCase) =>
  interfere(platform, serve, { agree: () => agreeToServe(platform, found, serve), leave: () => leaveRefused(platform, found, serve) })

/** The platform says who is to have the money for an appointment that went wrong. */
function arbitrate(platform: Platform, found: Found) {
  const { ticket } = found
  const isForCustomer = ticket.jobs.some(({ abnormal }) => abnormal?.text.includes('拒绝'))
  ticket.arbitration = isForCustomer ? 2 : 1
  if (isForCustomer) return refundNow(platform, found, '平台仲裁退款')
  ticket.completedAt = platform.schedule.now()
  settle(platform, found)
}

export function askForArbitration(platform: Platform, found: Found) {
  const { ticket } = found
  if (ticket.status !== 9 || ticket.arbitration !== undefined || currentServe(ticket)) throw refuse('当前订单不能申请仲裁')
  ticket.arbitration = 0
  platform.schedule.after(DECIDE_AFTER, () => arbitrate(platform, found))
}

/** Where the shop does not ask for a decision, the customer has the money back after a day. */
export function reportAbnormal(platform: Platform, found: Found) {
  const { ticket } = found
  enter(platform, found, 9)
  platform.schedule.after(DAY, () => {
    if (ticket.status === 9 && ticket.arbitration === undefined && !currentServe(ticket)) refundNow(platform, found, '服务异常，自动退款')
  })
}
