import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { localCoupons } from '../../localShops/coupons'
import { payBack, restock } from '../../localShops/orders'
import { life } from '../family'
import type { Found, LifeOrder } from '../records/orders'
import { nextPartId, type ServeCase, type Ticket } from '../records/tickets'
import { canServe, currentServe, enter, goOn, isPlayed, isServeOpen, settle, takeBack } from './ticketLife'

const REVIEW_AFTER = 4000
const ANSWER_AFTER = 8000
const PAY_AFTER = 5000
const DECIDE_AFTER = 10_000
const DAY = 24 * 3600_000
/** A refused application stands so long, then the ticket goes its way again. */
const REFUSED_STANDS = 10 * 60_000

type Wish = Pick<ServeCase, 'kind' | 'reason'> & Partial<Pick<ServeCase, 'step' | 'supplement' | 'supplementPic'>>

function open(platform: Platform, { order, ticket }: Found, wish: Wish) {
  const now = platform.schedule.now()
  const serve: ServeCase = {
    step: 'applied',
    supplement: '',
    supplementPic: '',
    ...wish,
    id: nextPartId(ticket, ticket.serves),
    amount: ticket.paid,
    rejectReason: '',
    rejectPic: '',
    appliedAt: now,
    reviewedAt: 0,
    answeredAt: 0,
    paidAt: 0,
  }
  ticket.serves.push(serve)
  serveSoon(platform, { order, ticket }, serve)
}

/** Tickets that were not used go back without the shop's consent. */
export function applyForRefund(platform: Platform, order: LifeOrder, tickets: Ticket[], reason: string) {
  if (tickets.some((ticket) => ![2, 3].includes(ticket.status) || currentServe(ticket))) throw refuse('已预约或已使用的券不能退款，请先取消预约')
  for (const ticket of tickets) open(platform, { order, ticket }, { kind: 'refund', reason })
}

export function applyForAfterSale(platform: Platform, order: LifeOrder, tickets: Ticket[], wish: Pick<ServeCase, 'reason' | 'supplement' | 'supplementPic'>) {
  if (tickets.some((ticket) => !canServe(ticket, platform.schedule.now()))) throw refuse('所选的券不能申请售后')
  for (const ticket of tickets) open(platform, { order, ticket }, { ...wish, kind: 'afterSale' })
}

/** Gives the money back without asking anyone. */
const refundNow = (platform: Platform, found: Found, reason: string) => open(platform, found, { kind: 'refund', step: 'agreed', reason })

export function cancelByShop(platform: Platform, found: Found) {
  enter(platform, found, 7)
  refundNow(platform, found, '商家取消预约')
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
  closeRefused(platform, found, serve)
}

const closeRefused = (platform: Platform, found: Found, serve: ServeCase) =>
  platform.schedule.after(REFUSED_STANDS, () => {
    // While the platform looks into it, it stays.
    if (serve.step === 'refused' && serve.interfere?.status !== 0) close(platform, found, serve)
  })

function close(platform: Platform, found: Found, serve: ServeCase) {
  serve.step = 'withdrawn'
  goOn(platform, found)
}

export function withdraw(platform: Platform, found: Found, serve: ServeCase) {
  if (!isServeOpen(serve) && serve.step !== 'refused') throw refuse('售后已经完成，不能撤销')
  if (serve.step === 'agreed') throw refuse('退款正在到账，不能撤销')
  close(platform, found, serve)
}

const isHopeless = ({ reason, supplement }: ServeCase) => `${reason}${supplement}`.includes('拒绝')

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
  if (coupon && order.tickets.every((one) => currentServe(one)?.kind === 'refund' && currentServe(one)?.step === 'paid')) coupon.isUsed = false
}

/** Goes on with a case for as long as it is not the turn of a shop that somebody runs. */
export function serveSoon(platform: Platform, found: Found, serve: ServeCase) {
  const { schedule } = platform
  const isRefund = serve.kind === 'refund'
  const moves: Partial<Record<ServeCase['step'], [ms: number, move: () => void]>> = {
    applied: [
      REVIEW_AFTER,
      () => {
        Object.assign(serve, { step: 'reviewed', reviewedAt: schedule.now() })
        serveSoon(platform, found, serve)
      },
    ],
    ...((isRefund || isPlayed(platform, found.order)) && {
      reviewed: [
        isRefund ? PAY_AFTER : ANSWER_AFTER,
        () => {
          if (isRefund) pay(platform, found, serve)
          else if (isHopeless(serve)) refuseServe(platform, found, serve, '经核实，服务没有您所说的问题')
          else agreeToServe(platform, found, serve)
        },
      ],
    }),
    agreed: [PAY_AFTER, () => pay(platform, found, serve)],
  }
  const next = moves[serve.step]
  if (!next) return
  const { step } = serve
  schedule.after(next[0], () => {
    if (serve.step === step) next[1]()
  })
}

/** The customer calls the platform against the shop's answer. */
export function interfere(platform: Platform, found: Found, serve: ServeCase) {
  const { schedule } = platform
  if (serve.step !== 'refused' || serve.interfere) throw refuse('当前售后不能申请平台介入')
  const request: NonNullable<ServeCase['interfere']> = { status: 0, reason: '', at: schedule.now() }
  serve.interfere = request
  schedule.after(DECIDE_AFTER, () => {
    if (isHopeless(serve)) {
      Object.assign(request, { status: 2, reason: '凭证不足，维持商家的处理结果' })
      return void closeRefused(platform, found, serve)
    }
    Object.assign(request, { status: 1, reason: '平台核实后支持您的申请，退款将原路退回' })
    agreeToServe(platform, found, serve)
  })
}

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
