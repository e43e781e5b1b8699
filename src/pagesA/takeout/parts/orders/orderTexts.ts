/** The texts and actions that a buyer gets for a takeout order. */
import type { LocalOrder, LocalServeOrder } from '@/api/localOrders'
import type { Code } from '@/api/values'
import { isCaseClosed, hasAfterSales, payTypeText, afterSalesText, type CardHeader } from '@/components/localShops/orders/orderTexts'
import { chosenTime, stateOf, type TakeoutState } from '@/components/localShops/orders/takeoutState'
import { formatDateTime } from '@/core/dates'
import { countRefundable } from './refundChoice'

type Texts = Partial<Record<TakeoutState, string>>

const runningStates: readonly (TakeoutState | undefined)[] = ['placed', 'accepted', 'riderComing', 'riderLeft', 'delivered']

/** Orders that cards show as "进行中": paid, and on their way to the buyer. */
export const isRunning = (order: LocalOrder) => runningStates.includes(stateOf(order))

// Texts in lists.

const listTexts: Texts = {
  unpaid: '待付款',
  cancelled: '已取消',
  expired: '已取消',
  complete: '已完成',
  undeliverable: '配送异常',
  ready: '出餐完成',
  shopDelivers: '商家配送中',
  toCollect: '待核销',
}
const markedStates: readonly (TakeoutState | undefined)[] = ['unpaid', 'ready', 'shopDelivers', 'toCollect']

interface TakeoutCardHeader extends CardHeader {
  /** For an order on its way: the expected time, such as "12:30左右", or the booked one. Empty for as soon as possible. */
  expected?: string
}

/** When an order is expected: the time chosen by the buyer, or else the server's estimate, such as "12:30". */
export const expectedTime = ({ qmOrderInfo }: LocalOrder) =>
  chosenTime(qmOrderInfo) || formatDateTime(qmOrderInfo?.expectTime).slice(11, 16)

const isTimeOfDay = (time: string) => /^\d+:\d+$/.test(time)

/** An open cancellation or refund takes precedence over the state of the order. */
const hasOpenCase = (order: LocalOrder) => hasAfterSales(order) && !isCaseClosed(order)
const hasClosedCase = (order: LocalOrder) => hasAfterSales(order) && isCaseClosed(order)
/** Some of the goods have not been refunded yet. */
const hasRefundableGoods = ({ orderChildList }: LocalOrder) => orderChildList.some((line) => countRefundable(line) > 0)

/** Undefined if the card has no header. */
export function cardHeader(order: LocalOrder): TakeoutCardHeader | undefined {
  const state = stateOf(order)
  if (hasOpenCase(order) || (hasClosedCase(order) && (state === 'complete' || !hasRefundableGoods(order))))
    return { text: afterSalesText(order) }
  if (isRunning(order)) {
    const time = expectedTime(order)
    return { text: '进行中', expected: isTimeOfDay(time) ? `${time}左右` : time }
  }
  const text = state && listTexts[state]
  return text ? { text, isMarked: markedStates.includes(state) } : undefined
}

export type OrderButton = '立即支付' | '取消订单' | '催单' | '申请售后' | '售后详情' | '再来一单' | '去评价'

export const mainButtons: readonly OrderButton[] = ['立即支付', '售后详情', '去评价']

const listButtons: Partial<Record<TakeoutState, OrderButton[]>> = {
  unpaid: ['立即支付'],
  cancelled: ['再来一单'],
  expired: ['再来一单'],
  placed: ['取消订单'],
  accepted: ['取消订单', '催单'],
  riderComing: ['申请售后', '催单'],
  riderLeft: ['申请售后', '催单'],
  delivered: ['申请售后', '催单'],
  complete: ['申请售后', '再来一单', '去评价'],
  undeliverable: ['申请售后'],
  ready: ['申请售后'],
  shopDelivers: ['申请售后'],
  toCollect: ['申请售后', '再来一单'],
}

/** The link to an earlier application replaces the button for a new one, which the order's own page still offers. */
export function cardButtons(order: LocalOrder): OrderButton[] {
  const state = stateOf(order)
  const buttons: OrderButton[] = hasOpenCase(order)
    ? ['售后详情', '去评价', '再来一单']
    : [...caseOperation(order), ...((state && listButtons[state]) ?? []).filter((button) => !hasClosedCase(order) || button !== '申请售后')]
  const canReview = state === 'complete' && !Number(order.isComment)
  return buttons.filter((button) => button !== '去评价' || canReview)
}

// Texts on the order's own page.

const inProgressTips: Texts = {
  placed: '商家未接单',
  accepted: '商家已接单',
  riderComing: '骑手前往商家',
  riderLeft: '骑手正在送餐',
  delivered: '订单已送达',
  undeliverable: '配送异常',
  ready: '出餐完成',
  shopDelivers: '商家配送中',
  toCollect: '待核销',
}
const endTexts: Partial<Record<TakeoutState, [title: string, tip: string]>> = {
  cancelled: ['订单已取消', '你的订单已取消，期待你的再次光临'],
  expired: ['订单已取消', '你的订单已超过支付时间，期待你的再次光临'],
  complete: ['订单已完成', '你的订单已完成，期待你的再次光临'],
}

/** Title and tip. Undefined for an order that was cancelled or refunded. */
export function orderTitle(order: LocalOrder): [title: string, tip: string] | undefined {
  const state = stateOf(order)
  const tip = state && inProgressTips[state]
  return tip ? ['订单进行中', tip] : state && endTexts[state]
}

/** The text above the map with the rider. */
export const mapTip = (order: LocalOrder) => (stateOf(order) === 'delivered' ? '骑手已送达' : isRunning(order) ? orderTitle(order)![1] : '')

type OrderOperation = '联系商家' | '联系骑士' | '修改地址' | '取消订单' | '申请售后' | '售后详情' | '再来一单'
/** Includes the operation that only the map page offers. */
export type Operation = OrderOperation | '催单'

const operations: Partial<Record<TakeoutState, OrderOperation[]>> = {
  cancelled: ['联系商家', '再来一单'],
  expired: ['联系商家', '再来一单'],
  placed: ['修改地址', '联系商家', '取消订单'],
  accepted: ['修改地址', '联系商家', '取消订单'],
  riderComing: ['联系商家', '联系骑士', '申请售后'],
  riderLeft: ['联系商家', '联系骑士', '申请售后'],
  delivered: ['联系商家', '联系骑士', '申请售后'],
  complete: ['联系商家', '申请售后', '再来一单'],
  undeliverable: ['联系商家', '申请售后'],
  ready: ['联系商家', '修改地址', '申请售后'],
  shopDelivers: ['联系商家', '申请售后'],
  toCollect: ['联系商家', '申请售后'],
}

/** The link to an application, if there is one. */
export const caseOperation = (order: LocalOrder) => (hasAfterSales(order) ? (['售后详情'] as const) : [])

const WITHDRAWN = 5
const isUndecided = (order: LocalOrder) => hasOpenCase(order) && Number(order.qmServeOrderList?.[0]?.serveStatus) !== WITHDRAWN

const applications: readonly Operation[] = ['取消订单', '申请售后']
/** Allows no further application before the last one is decided. The buyer may return to this page from that application. */
export const isOffered = (operation: Operation, order: LocalOrder) =>
  !applications.includes(operation) || (!isUndecided(order) && (operation !== '申请售后' || hasRefundableGoods(order)))

export function orderOperations(order: LocalOrder): OrderOperation[] {
  const state = stateOf(order)
  const hasRider = Number(order.qmOrderInfo?.transType) === 1
  const offered = ((state && operations[state]) ?? []).filter(
    (operation) => (operation !== '联系骑士' || hasRider) && isOffered(operation, order),
  )
  return [...offered, ...caseOperation(order)]
}

const deliveryServices: Record<string, string> = { 1: 'Orvane快送', 2: '商家自送', 3: '外卖自取' }

export const isPickup = ({ qmOrderInfo }: LocalOrder) => Number(qmOrderInfo?.transType) === 3

/** What was cancelled is not handed out any more. */
export const hasPickupCode = (order: LocalOrder) => isPickup(order) && Number(order.payStatus) === 2 && stateOf(order) !== 'calledOff'

export const receiverOf = ({ qmOrderInfo }: LocalOrder) => [qmOrderInfo?.consignee, qmOrderInfo?.phone].filter(Boolean).join(' ')

/** Details of an order by label. Unknown details are left out. The detailed list contains some more. */
export function orderFacts(order: LocalOrder, isDetailed: boolean): Record<string, string> {
  const info = order.qmOrderInfo
  const forPickup = isPickup(order)
  const rows: [label: string, value: string | undefined, isShown?: boolean][] = [
    ['收货地址', info?.address],
    ['收货人信息', receiverOf(order), !forPickup],
    ['自取预留电话', info?.selfTakePhone, forPickup],
    ['自取预约时间', info?.selfTakeTime, forPickup],
    ['预约送达时间', chosenTime(info), !forPickup],
    ['订单号码', order.orderNumber],
    ['送达时间', info?.arriveTime, isDetailed],
    ['发票信息', order.invoiceInfo, isDetailed],
    ['支付方式', payTypeText(order), isDetailed],
    ['下单时间', order.payTime],
    ['配送服务', deliveryServices[info?.transType ?? ''], isDetailed],
    ['配送骑手', order.riderName, isDetailed],
  ]
  return Object.fromEntries(rows.flatMap(([label, value, isShown = true]) => (isShown && value ? [[label, value]] : [])))
}

// The progress of a cancellation or a refund.

export interface Progress {
  stage: 'platform' | 'shop' | 'refunding' | 'refused' | 'refunded'
  title: string
  tip: string
  /** Title of the step in which the shop decides. */
  reviewTitle: string
}

const awaitingShop: Progress = { stage: 'shop', title: '等待商家同意', tip: '售后正在受理中，等待商家同意', reviewTitle: '商家审核' }
const refunding: Progress = { stage: 'refunding', title: '退款中', tip: '申请通过后退回至原账户', reviewTitle: '商家审核通过' }
const refused: Progress = {
  stage: 'refused',
  title: '商家拒绝了退款申请',
  tip: '您的退款申请已被商家拒绝，若您对本次审核结果有疑问，可申请平台介入',
  reviewTitle: '商家审核不通过',
}
const refunded: Progress = { stage: 'refunded', title: '退款成功', tip: '售后已受理成功，已退款至原账户', reviewTitle: '商家审核通过' }
const awaitingPlatform: Progress = {
  stage: 'platform',
  title: '等待平台审核',
  tip: '售后正在受理中，等待平台审核',
  reviewTitle: '商家审核',
}

const readStep = (steps: readonly Progress[], code: Code<number> | undefined): Progress | undefined => steps[Number(code) - 1]

/** For the cancellation of a paid order. */
export const cancelProgress = ({ cancelSchedule }: LocalServeOrder) =>
  readStep([awaitingShop, refunding, refused, refunded], cancelSchedule)

/** For a refund after the sale. */
export const refundProgress = ({ onlyReturnSchedule }: LocalServeOrder) =>
  readStep([awaitingPlatform, awaitingShop, refunding, refused, refunded], onlyReturnSchedule)
