import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { senderTypes } from '../../../sockets'
import { localCoupons } from '../../localShops/coupons'
import { paidFor, refundMoney, restock, totalDue } from '../../localShops/orders'
import {
  ANSWER_DELAY,
  closeRefused,
  startAppeal,
  shouldRefuse,
  isServeOpen,
  scheduleServeStep,
  newServe,
} from '../../localShops/afterSales'
import { deliver } from '../../messages/chat'
import { sumOf, toYuan, type Cents } from '../../money/cents'
import type { AfterSalesCase, TakeoutOrder } from '../records/orders'
import { takeout } from '../family'
import { changeStatus, scheduleNextStep, isSimulated, reclaimIncome } from './orderLife'

/** The cases that have not been withdrawn, latest first. */
export const listServes = ({ serves }: TakeoutOrder) => serves.filter(({ step }) => step !== 'withdrawn').reverse()

type Application = Pick<AfterSalesCase, 'kind' | 'lines' | 'amount' | 'reason'> &
  Partial<Pick<AfterSalesCase, 'supplement' | 'supplementPic'>>

function openCase(platform: Platform, order: TakeoutOrder, application: Application) {
  const serve: AfterSalesCase = {
    ...newServe(platform),
    ...application,
    id: order.id * 100 + order.serves.length,
    // Cancellations go straight to the shop, without the platform's review.
    ...(application.kind === 'cancel' && { step: 'reviewed' }),
  }
  // A new case replaces refused ones for the same goods, so that an appeal cannot refund them a second time.
  const isSameLine = ({ lineId }: { lineId: number }) => application.lines.some((line) => line.lineId === lineId)
  for (const earlier of order.serves) if (earlier.step === 'refused' && earlier.lines.some(isSameLine)) earlier.step = 'withdrawn'
  order.serves.push(serve)
  continueServe(platform, order, serve)
}

function needNoOpenCase({ serves }: TakeoutOrder) {
  if (serves.some(isServeOpen)) throw refuse('已经申请过了，正在处理中，请勿重复提交')
}

/** Applies to cancel the whole order, for a refund of all that has not been refunded yet. */
export function applyForCancellation(platform: Platform, order: TakeoutOrder, reason: string) {
  needNoOpenCase(order)
  if (order.pay !== 'paid' || order.status > 2) throw refuse('商家已经开始配送，请申请售后')
  const remaining = order.lines.filter(({ num, returned }) => num > returned)
  const lines = (remaining.length ? remaining : order.lines).map((line) => ({
    lineId: line.id,
    num: line.num - line.returned,
    amount: paidFor(line) - line.refunded,
  }))
  openCase(platform, order, { kind: 'cancel', lines, amount: totalDue(order) - order.refunded, reason })
}

/** The refund for some pieces of a line. All refunds of a line add up to what was paid for it. */
function refundAmountFor(order: TakeoutOrder, lineId: number, num: number): Cents {
  const line = order.lines.find(({ id }) => id === lineId)
  if (!line) throw refuse('订单中没有此商品')
  if (!Number.isInteger(num) || num < 1 || num > line.num - line.returned) throw refuse('退款数量已达上限')
  return Math.round((paidFor(line) * (line.returned + num)) / line.num) - line.refunded
}

export interface RefundApplication extends Pick<AfterSalesCase, 'reason' | 'supplement' | 'supplementPic'> {
  lines: { lineId: number; num: number }[]
}

export function applyForRefund(platform: Platform, order: TakeoutOrder, { lines, ...application }: RefundApplication) {
  needNoOpenCase(order)
  if (order.pay !== 'paid' || order.status === 7) throw refuse('订单不能申请售后')
  if (!lines.length) throw refuse('请至少选择一项申请售后的商品')
  if (new Set(lines.map(({ lineId }) => lineId)).size < lines.length) throw refuse('商品重复')
  const shares = lines.map(({ lineId, num }) => ({ lineId, num, amount: refundAmountFor(order, lineId, num) }))
  openCase(platform, order, { ...application, kind: 'refund', lines: shares, amount: sumOf(shares, ({ amount }) => amount) })
}

export function agreeToServe(platform: Platform, order: TakeoutOrder, serve: AfterSalesCase) {
  const now = platform.schedule.now()
  Object.assign(serve, { step: 'agreed', reviewedAt: serve.reviewedAt || now, answeredAt: now })
  continueServe(platform, order, serve)
}

export function refuseServe(platform: Platform, order: TakeoutOrder, serve: AfterSalesCase, rejectReason: string, rejectPic = '') {
  const now = platform.schedule.now()
  Object.assign(serve, { step: 'refused', rejectReason, rejectPic, reviewedAt: serve.reviewedAt || now, answeredAt: now })
  scheduleNextStep(platform, order)
  closeRefused(platform, serve)
}

export function withdraw(platform: Platform, order: TakeoutOrder, serve: AfterSalesCase) {
  serve.step = 'withdrawn'
  scheduleNextStep(platform, order)
}

function payRefund(platform: Platform, order: TakeoutOrder, serve: AfterSalesCase) {
  const isCancelled = serve.kind === 'cancel'
  reclaimIncome(platform, order, serve.amount)
  refundMoney(platform, order, serve.amount)
  for (const { lineId, num, amount } of serve.lines) {
    const line = order.lines.find(({ id }) => id === lineId)!
    line.refunded += amount
    line.returned += num
    if (isCancelled) restock(platform, takeout, line, num)
  }
  Object.assign(serve, { step: 'paid', paidAt: platform.schedule.now() })
  if (!isCancelled) return
  changeStatus(platform, order, 7)
  releaseCoupon(platform, order)
}

function releaseCoupon({ db }: Platform, { couponId }: TakeoutOrder) {
  const coupon = db(localCoupons).get(couponId)
  if (coupon) coupon.isUsed = false
}

/** Cancels an order that the shop does not accept, refunds it at once, and tells the buyer in the chat. */
export function cancelByShop(platform: Platform, order: TakeoutOrder) {
  const amount = totalDue(order) - order.refunded
  refundMoney(platform, order, amount)
  for (const line of order.lines) {
    restock(platform, takeout, line, line.num - line.returned)
    Object.assign(line, { refunded: paidFor(line), returned: line.num })
  }
  // Closes the other cases as well, so that an appeal cannot refund the order a second time.
  for (const serve of order.serves) if (serve.step !== 'paid') serve.step = 'withdrawn'
  order.pay = 'cancelled'
  changeStatus(platform, order, 7)
  releaseCoupon(platform, order)
  const message = `很抱歉，本店暂时无法接单。订单${order.orderNumber}已取消，￥${toYuan(amount)}已原路退回。`
  deliver(platform, { type: senderTypes.takeoutSeller, id: order.shopId }, { type: senderTypes.user, id: order.userId }, 1, message)
}

/** Schedules the next step of a case. It waits for the shop's owner; without an owner it is answered automatically. */
function continueServe(platform: Platform, order: TakeoutOrder, serve: AfterSalesCase) {
  const answer = () => {
    if (shouldRefuse(serve)) refuseServe(platform, order, serve, '经核实，商品没有您所说的问题')
    else agreeToServe(platform, order, serve)
  }
  scheduleServeStep(platform, serve, {
    reviewed: isSimulated(platform, order) ? [ANSWER_DELAY, answer] : undefined,
    pay: () => payRefund(platform, order, serve),
  })
}

/** The buyer appeals to the platform against the shop's refusal. */
export const appealToPlatform = (platform: Platform, order: TakeoutOrder, serve: AfterSalesCase) =>
  startAppeal(platform, serve, { onGranted: () => agreeToServe(platform, order, serve), onRejected: () => closeRefused(platform, serve) })
