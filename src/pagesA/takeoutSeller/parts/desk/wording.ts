/** The texts that a merchant reads about an order, and its next steps. */
import type { LocalOrderInfo } from '@/api/localOrders'
import type { SellerOrderLine, TakeoutSellerOrder, TakeoutSellerRefundRow } from '@/api/takeoutSellerOrders'
import { chosenTime, stateOf, type TakeoutState } from '@/components/localShops/orders/takeoutState'
import { formatDateTime, toTimestamp } from '@/core/dates'
import { readJsonText } from '@/core/jsonText'
import { addDecimal, multiplyDecimal } from '@/core/money'

/** The desk's list and the order's own page word some states differently. */
export type DeskPage = 'desk' | 'detail'

const paymentTexts = { unpaid: '待付款', cancelled: '已取消', refunded: '已退款' }
const statusTexts: Record<DeskPage, Partial<Record<TakeoutState, string>>> = {
  desk: {
    ...paymentTexts,
    placed: '待接单',
    accepted: '待出餐',
    riderComing: '待取餐',
    riderLeft: '待送达',
    delivered: '已送达',
    complete: '已完成',
    calledOff: '取消',
    undeliverable: '配送异常',
    ready: '出餐完成',
    shopDelivers: '商家配送中',
    toCollect: '待核销',
  },
  detail: {
    ...paymentTexts,
    placed: '商家未接单',
    accepted: '商家已接单',
    riderComing: '骑手前往商家',
    riderLeft: '骑手正在送餐',
    delivered: '送达',
    complete: '已完成',
    calledOff: '取消',
    undeliverable: '异常',
    ready: '出餐完成',
  },
}

export const isPaid = ({ payStatus }: TakeoutSellerOrder) => Number(payStatus) === 2
export const isPickup = ({ qmOrderInfo }: Pick<TakeoutSellerOrder, 'qmOrderInfo'>) => Number(qmOrderInfo.transType) === 3

/** How far a meal is, regardless of its payment. */
export const mealStateOf = ({ qmOrderInfo }: Pick<TakeoutSellerOrder, 'qmOrderInfo'>) =>
  stateOf({ payStatus: 2, orderStatus: Number(qmOrderInfo.orderStatus) })

export function takeoutSellerStatusText({ payStatus, qmOrderInfo }: TakeoutSellerOrder, page: DeskPage) {
  const state = stateOf({ payStatus: Number(payStatus) as 1, orderStatus: Number(qmOrderInfo.orderStatus) })
  return state && statusTexts[page][state]
}

/** When the customer wants an order that is still open. Empty for any other order. */
export function dueText(order: TakeoutSellerOrder): string {
  const mealState = mealStateOf(order)
  if (Number(order.payStatus) > 2 || mealState === 'complete' || mealState === 'calledOff') return ''
  const time = chosenTime(order.qmOrderInfo)
  if (isPickup(order)) return time ? `${time} 自取` : '尽快自取'
  return time ? `预约 ${time} 送达` : '立即送达'
}

export function mealTimeText(receivingOrderTime?: string, diningOutTime?: string) {
  const minutes = Math.round((toTimestamp(diningOutTime) - toTimestamp(receivingOrderTime)) / 60_000)
  return Number.isNaN(minutes) ? '' : `${minutes}分钟`
}

export const maskPhoneTail = (phone?: string) => (phone ? `手机尾号${phone.slice(-4)}` : '')

interface Goods {
  prodName: string
  skuName?: string
  skuNum: number
  skuPrice: number | string
}

/** Lines whose goods cannot be read still count as lines. */
export function readGoods(lines: readonly SellerOrderLine[]) {
  const goods = lines.flatMap(({ goodsInfo }) => readJsonText<Goods>(goodsInfo) ?? [])
  return {
    goods,
    summary: `${lines.length}种商品，共${goods.reduce((sum, { skuNum }) => sum + (Number(skuNum) || 0), 0)}件`,
    subtotal: goods.reduce((sum, { skuNum, skuPrice }) => addDecimal(sum, multiplyDecimal(skuNum, skuPrice)), 0),
  }
}

export const goodsSummaryText = (lines?: readonly SellerOrderLine[]) => (lines ? readGoods(lines).summary : '')

export type OrderAction = 'accept' | 'cancel' | 'ready' | 'handOver' | 'setOff' | 'arrive'

export interface Step {
  title: string
  mark?: string
  details?: string
  /** The button for the next step. */
  next?: [text: string, action: OrderAction]
}

/** The progress of the delivery, with its time. */
export function deliveryLine(order: TakeoutSellerOrder, carrier: '店铺' | '骑手') {
  const { arriveTime } = order.qmOrderInfo
  const now = formatDateTime(Date.now())
  const lines: Partial<Record<TakeoutState, [time: string | undefined, text: string]>> = {
    riderComing: [now, '骑手前往商家'],
    riderLeft: [now, '骑手送餐中'],
    delivered: [arriveTime, '骑手已送达'],
    complete: [arriveTime, `${carrier}送餐已完成`],
    undeliverable: [now, '骑手送餐异常'],
  }
  const mealState = mealStateOf(order)
  return (mealState && lines[mealState]?.filter(Boolean).join(' ')) || undefined
}

function mealStep({ receivingOrderTime, diningOutTime }: LocalOrderInfo): Step {
  if (!diningOutTime) return { title: '商家正在出餐', next: ['出餐完成', 'ready'] }
  const duration = mealTimeText(receivingOrderTime, diningOutTime)
  return { title: '出餐完成', details: `${diningOutTime} 完成出餐${duration && `，用时${duration}`}` }
}

const pickupSteps = ({ arriveTime = '' }: LocalOrderInfo): Partial<Record<TakeoutState, Step>> => ({
  toCollect: { title: '等待自取', next: ['核销完成', 'handOver'] },
  complete: { title: '已自取', details: `${arriveTime} 用户自取成功`.trim() },
})

const ownDeliverySteps: Partial<Record<TakeoutState, Step>> = {
  ready: { title: '待配送', next: ['开始配送', 'setOff'] },
  shopDelivers: { title: '配送中', next: ['完成送餐', 'arrive'] },
  complete: { title: '送餐完成' },
}

/** The finished steps of a paid order, and the next one. A new order has no steps until it is accepted. */
export function stepsOf(order: TakeoutSellerOrder): Step[] {
  const { qmOrderInfo: info } = order
  const mealState = mealStateOf(order)
  if (!isPaid(order) || mealState === 'placed') return []
  const steps = [mealStep(info)]
  if (!info.diningOutTime || !mealState) return steps
  if (isPickup(order)) return [...steps, pickupSteps(info)[mealState] ?? []].flat()
  if (Number(info.transType) !== 2) return steps
  const details = deliveryLine(order, '店铺')
  const step = ownDeliverySteps[mealState]
  if (step) steps.push({ ...step, mark: '商家自送', details })
  else if (details) steps.push({ title: details })
  return steps
}

/** Refunds (1) and cancellations (4) keep their progress in different fields. */
const caseKinds = {
  1: {
    progressField: 'onlyReturnSchedule',
    texts: ['', '等待平台审核', '待审核', '待退款', '已驳回', '退款成功', '退款异常'],
    /** The stage in which the shop decides. Before that, the platform reviews the case. */
    open: 2,
    refused: 4,
    refunded: 5,
  },
  4: {
    progressField: 'cancelSchedule',
    texts: ['', '申请中，等待商家审核', '商家同意，等待退款', '商家拒绝', '订单退款成功'],
    open: 1,
    refused: 3,
    refunded: 4,
  },
} as const

export function readRefund({ serveOrderList: [serve] }: Pick<TakeoutSellerRefundRow, 'serveOrderList'>) {
  const kind = caseKinds[Number(serve?.serveType) as 1 | 4]
  if (!kind || !serve) return { text: '' }
  const progress = Number(serve[kind.progressField])
  const state =
    progress === kind.open ? 'open' : progress === kind.refused ? 'refused' : progress === kind.refunded ? 'refunded' : undefined
  return { text: kind.texts[progress] ?? '', state }
}
