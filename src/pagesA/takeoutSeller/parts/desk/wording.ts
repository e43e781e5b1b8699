/** How a merchant reads an order: its codes in words, and what comes next. */
import type { LocalOrderInfo } from '@/api/localOrders'
import type { SellerOrderLine, TakeoutSellerOrder, TakeoutSellerRefundRow } from '@/api/takeoutSellerOrders'
import { chosenTime, stateOf, type TakeoutState } from '@/components/localShops/orders/takeoutState'
import { formatDateTime, readTime } from '@/core/dates'
import { readJsonText } from '@/core/jsonText'
import { addDecimal, multiplyDecimal } from '@/core/money'

/** The desk's list and the order's own page word some states differently. */
export type Place = 'desk' | 'detail'

const unlessPaid = { unpaid: '待付款', cancelled: '已取消', refunded: '已退款' }
const statusTexts: Record<Place, Partial<Record<TakeoutState, string>>> = {
  desk: {
    ...unlessPaid,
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
    ...unlessPaid,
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
export const isCollected = ({ qmOrderInfo }: Pick<TakeoutSellerOrder, 'qmOrderInfo'>) => Number(qmOrderInfo.transType) === 3

/** Where a meal is, whatever has become of its payment. */
export const courseOf = ({ qmOrderInfo }: Pick<TakeoutSellerOrder, 'qmOrderInfo'>) =>
  stateOf({ payStatus: 2, orderStatus: Number(qmOrderInfo.orderStatus) })

export function takeoutSellerStatusText({ payStatus, qmOrderInfo }: TakeoutSellerOrder, place: Place) {
  const state = stateOf({ payStatus: Number(payStatus) as 1, orderStatus: Number(qmOrderInfo.orderStatus) })
  return state && statusTexts[place][state]
}

/** When the customer wants an order that is not over yet; empty for any other. */
export function dueText(order: TakeoutSellerOrder): string {
  const course = courseOf(order)
  if (Number(order.payStatus) > 2 || course === 'complete' || course === 'calledOff') return ''
  const time = chosenTime(order.qmOrderInfo)
  if (isCollected(order)) return time ? `${time} 自取` : '尽快自取'
  return time ? `预约 ${time} 送达` : '立即送达'
}

export function mealTimeText(receivingOrderTime?: string, diningOutTime?: string) {
  const minutes = Math.round((readTime(diningOutTime) - readTime(receivingOrderTime)) / 60_000)
  return Number.isNaN(minutes) ? '' : `${minutes}分钟`
}

export const maskPhoneTail = (phone?: string) => (phone ? `手机尾号${phone.slice(-4)}` : '')

interface Goods {
  prodName: string
  skuName?: string
  skuNum: number
  skuPrice: number | string
}

/** Lines whose goods cannot be told count as lines all the same. */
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
  line?: string
  /** What comes next, and its button. */
  next?: [text: string, action: OrderAction]
}

/** Where the delivery is, with the time. */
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
  const course = courseOf(order)
  return (course && lines[course]?.filter(Boolean).join(' ')) || undefined
}

function mealStep({ receivingOrderTime, diningOutTime }: LocalOrderInfo): Step {
  if (!diningOutTime) return { title: '商家正在出餐', next: ['出餐完成', 'ready'] }
  const duration = mealTimeText(receivingOrderTime, diningOutTime)
  return { title: '出餐完成', line: `${diningOutTime} 完成出餐${duration && `，用时${duration}`}` }
}

const collection = ({ arriveTime = '' }: LocalOrderInfo): Partial<Record<TakeoutState, Step>> => ({
  toCollect: { title: '等待自取', next: ['核销完成', 'handOver'] },
  complete: { title: '已自取', line: `${arriveTime} 用户自取成功`.trim() },
})

const ownDelivery: Partial<Record<TakeoutState, Step>> = {
  ready: { title: '待配送', next: ['开始配送', 'setOff'] },
  shopDelivers: { title: '配送中', next: ['完成送餐', 'arrive'] },
  complete: { title: '送餐完成' },
}

/** What has been done for a paid order, and what comes next. A new one waits to be accepted first. */
export function stepsOf(order: TakeoutSellerOrder): Step[] {
  const { qmOrderInfo: info } = order
  const course = courseOf(order)
  if (!isPaid(order) || course === 'placed') return []
  const steps = [mealStep(info)]
  if (!info.diningOutTime || !course) return steps
  if (isCollected(order)) return [...steps, collection(info)[course] ?? []].flat()
  if (Number(info.transType) !== 2) return steps
  const line = deliveryLine(order, '店铺')
  const step = ownDelivery[course]
  if (step) steps.push({ ...step, mark: '商家自送', line })
  else if (line) steps.push({ title: line })
  return steps
}

/** A refund and a cancellation keep their progress in fields of their own. */
const caseKinds = {
  1: {
    schedule: 'onlyReturnSchedule',
    texts: ['', '等待平台审核', '待审核', '待退款', '已驳回', '退款成功', '退款异常'],
    /** Before that the platform looks at the case. */
    open: 2,
    refused: 4,
    refunded: 5,
  },
  4: {
    schedule: 'cancelSchedule',
    texts: ['', '申请中，等待商家审核', '商家同意，等待退款', '商家拒绝', '订单退款成功'],
    open: 1,
    refused: 3,
    refunded: 4,
  },
} as const

export function readRefund({ serveOrderList: [serve] }: Pick<TakeoutSellerRefundRow, 'serveOrderList'>) {
  const kind = caseKinds[Number(serve?.serveType) as 1 | 4]
  if (!kind || !serve) return { text: '' }
  const progress = Number(serve[kind.schedule])
  const state =
    progress === kind.open ? 'open' : progress === kind.refused ? 'refused' : progress === kind.refunded ? 'refunded' : undefined
  return { text: kind.texts[progress] ?? '', state }
}
