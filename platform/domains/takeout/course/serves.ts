import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { paidFor, payBack, restock, toPay } from '../../localShops/orders'
import { sumOf, type Cents } from '../../money/cents'
import { localCoupons } from '../../localShops/coupons'
import type { ServeCase, TakeoutOrder } from '../records/orders'
import { takeout } from '../family'
import { enter, goOn, isPlayed } from './orderLife'

const REVIEW_AFTER = 4000
const ANSWER_AFTER = 8000
const PAY_AFTER = 5000
const DECIDE_AFTER = 10_000
/** A refused application stands so long, then the order goes its way again. */
const REFUSED_STANDS = 10 * 60_000

export const isServeOpen = ({ step }: ServeCase) => ['applied', 'reviewed', 'agreed'].includes(step)

/** The applications that still count, the latest first. */
export const standingServes = ({ serves }: TakeoutOrder) => serves.filter(({ step }) => step !== 'withdrawn').reverse()

type Application = Pick<ServeCase, 'kind' | 'lines' | 'amount' | 'reason'> & Partial<Pick<ServeCase, 'supplement' | 'supplementPic'>>

function open(platform: Platform, order: TakeoutOrder, application: Application) {
  const serve: ServeCase = {
    supplement: '',
    supplementPic: '',
    ...application,
    id: order.id * 100 + order.serves.length,
    // A cancellation goes to the shop at once.
    step: application.kind === 'cancel' ? 'reviewed' : 'applied',
    rejectReason: '',
    rejectPic: '',
    appliedAt: platform.schedule.now(),
    reviewedAt: 0,
    answeredAt: 0,
    paidAt: 0,
  }
  order.serves.push(serve)
  serveSoon(platform, order, serve)
}

function needNoOther({ serves }: TakeoutOrder) {
  if (serves.some(isServeOpen)) throw refuse('订单正在售后处理中')
}

/** The buyer does not want the order any more; everything that was paid comes back. */
export function applyForCancellation(platform: Platform, order: TakeoutOrder, reason: string) {
  needNoOther(order)
  if (order.pay !== 'paid' || order.status > 2) throw refuse('商家已经开始配送，请申请售后')
  const lines = order.lines.map((line) => ({ lineId: line.id, num: line.num, amount: paidFor(line) }))
  open(platform, order, { kind: 'cancel', lines, amount: toPay(order), reason })
}

/** What comes back for some of a line's goods. The parts of a line add up to what was paid for it. */
function shareOf(order: TakeoutOrder, lineId: number, num: number): Cents {
  const line = order.lines.find(({ id }) => id === lineId)
  if (!line) throw refuse('订单中没有此商品')
  if (!Number.isInteger(num) || num < 1 || num > line.num - line.returned) throw refuse('退款数量已达上限')
  return Math.round((paidFor(line) * (line.returned + num)) / line.num) - line.refunded
}

export interface RefundWish extends Pick<ServeCase, 'reason' | 'supplement' | 'supplementPic'> {
  lines: { lineId: number; num: number }[]
}

export function applyForRefund(platform: Platform, order: TakeoutOrder, { lines, ...application }: RefundWish) {
  needNoOther(order)
  if (order.pay !== 'paid' || order.status === 7) throw refuse('订单不能申请售后')
  if (!lines.length) throw refuse('请至少选择一项申请售后的商品')
  if (new Set(lines.map(({ lineId }) => lineId)).size < lines.length) throw refuse('商品重复')
  const shares = lines.map(({ lineId, num }) => ({ lineId, num, amount: shareOf(order, lineId, num) }))
  open(platform, order, { ...application, kind: 'refund', lines: shares, amount: sumOf(shares, ({ amount }) => amount) })
}

export function agreeToServe(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  const now = platform.schedule.now()
  Object.assign(serve, { step: 'agreed', reviewedAt: serve.reviewedAt || now, answeredAt: now })
  serveSoon(platform, order, serve)
}

export function refuseServe(platform: Platform, order: TakeoutOrder, serve: ServeCase, rejectReason: string, rejectPic = '') {
  const now = platform.schedule.now()
  Object.assign(serve, { step: 'refused', rejectReason, rejectPic, reviewedAt: serve.reviewedAt || now, answeredAt: now })
  goOn(platform, order)
  closeRefused(platform, serve)
}

const closeRefused = ({ schedule }: Platform, serve: ServeCase) =>
  schedule.after(REFUSED_STANDS, () => {
    // While the platform looks into it, it stays.
    if (serve.step === 'refused' && serve.interfere?.status !== 0) serve.step = 'withdrawn'
  })

export function withdraw(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  serve.step = 'withdrawn'
  goOn(platform, order)
}

function pay(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  const isCancelled = serve.kind === 'cancel'
  payBack(platform, order, serve.amount)
  for (const { lineId, num, amount } of serve.lines) {
    const line = order.lines.find(({ id }) => id === lineId)!
    line.refunded += amount
    line.returned += num
    if (isCancelled) restock(platform, takeout, line, num)
  }
  Object.assign(serve, { step: 'paid', paidAt: platform.schedule.now() })
  if (!isCancelled) return
  enter(platform, order, 7)
  giveCouponBack(platform, order)
}

function giveCouponBack({ db }: Platform, { couponId }: TakeoutOrder) {
  const coupon = db(localCoupons).get(couponId)
  if (coupon) coupon.isUsed = false
}

/** The shop does not take the order: its money comes back at once. */
export function cancelByShop(platform: Platform, order: TakeoutOrder) {
  payBack(platform, order, toPay(order) - order.refunded)
  for (const line of order.lines) {
    restock(platform, takeout, line, line.num - line.returned)
    Object.assign(line, { refunded: paidFor(line), returned: line.num })
  }
  for (const serve of order.serves.filter(isServeOpen)) serve.step = 'withdrawn'
  order.pay = 'cancelled'
  enter(platform, order, 7)
  giveCouponBack(platform, order)
}

const isHopeless = ({ reason, supplement }: ServeCase) => `${reason}${supplement}`.includes('拒绝')

function answer(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  if (isHopeless(serve)) refuseServe(platform, order, serve, '经核实，商品没有您所说的问题')
  else agreeToServe(platform, order, serve)
}

function review({ schedule }: Platform, _order: TakeoutOrder, serve: ServeCase) {
  Object.assign(serve, { step: 'reviewed', reviewedAt: schedule.now() })
}

type Move = (platform: Platform, order: TakeoutOrder, serve: ServeCase) => void

/** Goes on with an application for as long as it is not the turn of a shop that somebody runs. */
export function serveSoon(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  const moves: Partial<Record<ServeCase['step'], [ms: number, move: Move]>> = {
    applied: [REVIEW_AFTER, review],
    ...(isPlayed(platform, order) && { reviewed: [ANSWER_AFTER, answer] }),
    agreed: [PAY_AFTER, pay],
  }
  const next = moves[serve.step]
  if (!next) return
  const [ms, move] = next
  const { step } = serve
  platform.schedule.after(ms, () => {
    if (serve.step !== step) return
    move(platform, order, serve)
    if (serve.step === 'reviewed') serveSoon(platform, order, serve)
  })
}

/** The buyer calls the platform against the shop's answer. */
export function interfere(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  const { schedule } = platform
  if (serve.step !== 'refused' || serve.interfere) throw refuse('当前售后不能申请平台介入')
  const request: NonNullable<ServeCase['interfere']> = { status: 0, reason: '', at: schedule.now() }
  serve.interfere = request
  schedule.after(DECIDE_AFTER, () => {
    if (isHopeless(serve)) {
      Object.assign(request, { status: 2, reason: '凭证不足，维持商家的处理结果' })
      return void closeRefused(platform, serve)
    }
    Object.assign(request, { status: 1, reason: '平台核实后支持您的申请，退款将原路退回' })
    agreeToServe(platform, order, serve)
  })
}
