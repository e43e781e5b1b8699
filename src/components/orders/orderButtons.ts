/** The buttons of an order card and their sequence, by kind of order, status and page. */
import type { OrderKind, OrderLine, OrderRecord } from './orderRecord'
import { hasAfterSalesStatus } from './orderStatus'

// prettier-ignore
export type OrderButton =
  | '取消订单' | '修改地址' | '修改提货人' | '支付' | '申请退款' | '申请售后' | '售后详情' | '退款详情' | '退款成功' | '催发货'
  | '查看物流' | '确认收货' | '去评价' | '再买一单' | '删除订单' | '联系商家' | '电话联系' | '联系电话'

export interface CardContext {
  /** In search results. */
  isSearch?: boolean
  /** On the tab "待评价". */
  isReviewTab?: boolean
  /** On the page "代理订单", which shows mall orders with different texts and buttons. */
  isProxy?: boolean
}

type Condition = (order: OrderRecord, context: CardContext) => boolean
type Rule = OrderButton | [OrderButton, Condition]
/** By status. */
type Rules = Record<number, readonly Rule[]>

const some = (test: (line: OrderLine) => boolean) => (order: OrderRecord) => order.orderChildList.some(test)
const hasLineWithStatus = (status: number) => some(({ orderStatus }) => Number(orderStatus) === status)

const hasAfterSales = ({ isServe }: OrderRecord) => Number(isServe) === 1
const hasNoAfterSales = (order: OrderRecord) => !hasAfterSales(order)
const hasLineWithoutAfterSales = some((line) => !hasAfterSalesStatus(line))
const hasOneLine = ({ orderChildList }: OrderRecord) => orderChildList.length === 1
const isPaid = ({ payStatus }: OrderRecord) => Number(payStatus) === 2
const isReceivable = (order: OrderRecord) => !hasLineWithStatus(1)(order) && hasLineWithStatus(2)(order)
const hasUnreviewed = some(({ isComment }) => !Number(isComment))
const isReviewable = some(({ orderStatus, isComment }) => [3, 8].includes(Number(orderStatus)) && !Number(isComment))
const onReviewTab: Condition = (_, { isReviewTab }) => !!isReviewTab

const cancelled: readonly Rule[] = ['删除订单', ['退款成功', isPaid], ['再买一单', hasOneLine]]
const received: readonly Rule[] = ['删除订单', ['去评价', isReviewable], ['再买一单', hasOneLine]]

/** For orders of which only some goods are in after-sales. */
const partialAfterSales = (detail: OrderButton, canReview: Condition = () => false): readonly Rule[] => [
  ['申请售后', hasLineWithoutAfterSales],
  detail,
  ['催发货', hasLineWithStatus(1)],
  ['去评价', canReview],
  ['确认收货', isReceivable],
]

const rules: Record<OrderKind, Rules> = {
  mall: {
    1: [
      ['申请退款', hasNoAfterSales],
      ['售后详情', hasAfterSales],
      ['催发货', hasLineWithoutAfterSales],
    ],
    2: [
      ['申请售后', hasNoAfterSales],
      ['售后详情', hasAfterSales],
      ['查看物流', hasLineWithoutAfterSales],
      ['确认收货', hasLineWithoutAfterSales],
    ],
    3: received,
    4: cancelled,
    5: ['删除订单', '退款详情', '联系商家'],
    6: ['取消订单', '修改地址', '支付'],
    7: ['删除订单', '退款成功'],
    8: received,
    9: ['售后详情', ['去评价', onReviewTab], '联系商家'],
    10: ['退款详情', ['去评价', onReviewTab], '联系商家'],
    11: ['售后详情', ['去评价', onReviewTab], '联系商家'],
    12: partialAfterSales('售后详情', onReviewTab),
    13: partialAfterSales('退款详情', isReviewable),
    14: partialAfterSales('售后详情', isReviewable),
  },
  warehouse: {
    1: ['修改提货人', ['申请退款', hasLineWithoutAfterSales], ['售后详情', hasAfterSales]],
    2: ['修改提货人', ['申请售后', hasLineWithoutAfterSales], ['售后详情', hasAfterSales], '确认收货'],
    3: [
      '删除订单',
      ['申请售后', hasLineWithoutAfterSales],
      ['售后详情', hasAfterSales],
      ['去评价', isReviewable],
      ['再买一单', hasOneLine],
    ],
    4: cancelled,
    5: ['删除订单', '退款详情', '电话联系'],
    6: ['取消订单', '修改提货人', '支付'],
    8: received,
    9: [['申请售后', hasLineWithoutAfterSales], '售后详情', ['去评价', isReviewable], '电话联系'],
  },
  dealer: {
    // Not confirmed yet.
    0: ['删除订单'],
    1: [['申请退款', hasNoAfterSales], '催发货'],
    2: [['申请售后', hasLineWithoutAfterSales], '查看物流', '确认收货'],
    3: ['删除订单', ['去评价', hasUnreviewed]],
    4: ['删除订单'],
    5: ['删除订单', '退款详情'],
    6: ['取消订单', '支付'],
    7: [['申请退款', hasLineWithoutAfterSales]],
    8: ['删除订单', '去评价'],
    9: ['售后详情'],
    10: ['退款详情'],
    11: ['售后详情', '去评价'],
    12: partialAfterSales('售后详情'),
    13: partialAfterSales('退款详情'),
    14: partialAfterSales('售后详情'),
  },
}

/** Replaces some of `rules` in search results. */
const searchRules: Record<OrderKind, Rules> = {
  mall: {
    13: partialAfterSales('退款详情', onReviewTab),
    14: partialAfterSales('售后详情', onReviewTab),
  },
  warehouse: {
    1: [
      ['申请退款', hasNoAfterSales],
      ['售后详情', hasAfterSales],
    ],
    2: [
      ['申请售后', hasNoAfterSales],
      ['售后详情', hasAfterSales],
      ['确认收货', hasLineWithoutAfterSales],
    ],
    3: received,
    5: ['删除订单', '退款详情', '联系电话'],
  },
  dealer: { 3: ['删除订单', '去评价'] },
}

/** Replaces some of `rules` on the page "代理订单". */
const proxyRules: Rules = {
  1: [['申请退款', hasNoAfterSales], ['售后详情', hasAfterSales], '修改地址', ['催发货', hasLineWithoutAfterSales]],
  7: ['删除订单', '查看物流', '申请售后', '去评价', '再买一单'],
}

export function orderButtons(order: OrderRecord, context: CardContext = {}): OrderButton[] {
  const { kind, orderStatus } = order
  const status = Number(orderStatus ?? 0)
  const contextRules = context.isProxy ? proxyRules : context.isSearch ? searchRules[kind] : {}
  const statusRules = contextRules[status] ?? rules[kind][status] ?? []
  return statusRules.flatMap((rule) => {
    if (typeof rule === 'string') return rule
    const [button, isShown] = rule
    return isShown(order, context) ? button : []
  })
}
