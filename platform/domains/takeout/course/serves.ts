import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { senderTypes } from '../../../sockets'
import { localCoupons } from '../../localShops/coupons'
import { paidFor, payBack, restock, toPay } from '../../localShops/orders'
import { ANSWER_AFTER, closeRefused, interfere, isHopeless, isServeOpen, moveOn, newServe } from '../../localShops/serves'
import { deliver } from '../../messages/chat'
import { sumOf, toYuan, type Cents } from '../../money/cents'
import type { ServeCase, TakeoutOrder } from '../records/orders'
import { takeout } from '../family'
import { enter, goOn, isPlayed, takeBack } from './orderLife'

/** The applications that still count, the latest first. */
export const standingServes = ({ serves }: TakeoutOrder) => serves.filter(({ step }) => step !== 'withdrawn').reverse()

type Application = Pick<ServeCase, 'kind' | 'lines' | 'amount' | 'reason'> & Partial<Pick<ServeCase, 'supplement' | 'supplementPic'>>

function open(platform: Platform, order: TakeoutOrder, application: Application) {
  const serve: ServeCase = {
    ...newServe(platform),
    ...application,
    id: order.id * 100 + order.serves.length,
    // A cancellation goes to the shop at once.
    ...(application.kind === 'cancel' && { step: 'reviewed' }),
  }
  // Goods that are asked for anew can't also come back by an earlier case that the platform grants later.
  const isMeant = ({ lineId }: { lineId: number }) => application.lines.some((line) => line.lineId === lineId)
  for (const earlier of order.serves) if (earlier.step === 'refused' && earlier.lines.some(isMeant)) earlier.step = 'withdrawn'
  order.serves.push(serve)
  serveSoon(platform, order, serve)
}

function needNoOther({ serves }: TakeoutOrder) {
  if (serves.some(isServeOpen)) throw refuse('已经申请过了，正在处理中，请勿重复提交')
}

/** The buyer does not want the order any more; everything that was paid comes back, unless it has already. */
export function applyForCancellation(platform: Platform, order: TakeoutOrder, reason: string) {
  needNoOther(order)
  if (order.pay !== 'paid' || order.status > 2) throw refuse('商家已经开始配送，请申请售后')
  const left = order.lines.filter(({ num, returned }) => num > returned)
  const lines = (left.length ? left : order.lines).map((line) => ({
    lineId: line.id,
    num: line.num - line.returned,
    amount: paidFor(line) - line.refunded,
  }))
  open(platform, order, { kind: 'cancel', lines, amount: toPay(order) - order.refunded, reason })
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

export function withdraw(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  serve.step = 'withdrawn'
  goOn(platform, order)
}

function pay(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  const isCancelled = serve.kind === 'cancel'
  takeBack(platform, order, serve.amount)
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

/** The shop does not take the order: its money comes back at once, and the buyer hears of it. */
export function cancelByShop(platform: Platform, order: TakeoutOrder) {
  const amount = toPay(order) - order.refunded
  payBack(platform, order, amount)
  for (const line of order.lines) {
    restock(platform, takeout, line, line.num - line.returned)
    Object.assign(line, { refunded: paidFor(line), returned: line.num })
  }
  // Nor does the platform grant one later that the shop has refused.
  for (const serve of order.serves) if (serve.step !== 'paid') serve.step = 'withdrawn'
  order.pay = 'cancelled'
  enter(platform, order, 7)
  giveCouponBack(platform, order)
  const words = `很抱歉，本店暂时无法接单。订单${order.orderNumber}已取消，￥${toYuan(amount)}已原路退回。`
  deliver(platform, { type: senderTypes.takeoutSeller, id: order.shopId }, { type: senderTypes.user, id: order.userId }, 1, words)
}

/** Goes on with an application for as long as it is not the turn of a shop that somebody runs. */
function serveSoon(platform: Platform, order: TakeoutOrder, serve: ServeCase) {
  const answer = () => {
    if (isHopeless(serve)) refuseServe(platform, order, serve, '经核实，商品没有您所说的问题')
    else agreeToServe(platform, order, serve)
  }
  moveOn(platform, serve, {
    reviewed: isPlayed(platform, order) ? [ANSWER_AFTER, answer] : undefined,
    pay: () => pay(platform, order, serve),
  })
}

/** The buyer calls the platform against the shop's answer. */
export const callPlatform = (platform: Platform, order: TakeoutOrder, serve: ServeCase) =>
  interfere(platform, serve, { agree: () => agreeToServe(platform, order, serve), leave: () => closeRefused(platform, serve) })
