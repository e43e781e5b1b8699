/** Which buttons an order's card has, and in which order: by its kind, its status and where the card stands. */
import type { OrderKind, OrderLine, OrderRecord } from './orderRecord'
import { isLineServed } from './orderStatus'

// prettier-ignore
export type OrderButton =
  | '取消订单' | '修改地址' | '修改提货人' | '支付' | '申请退款' | '申请售后' | '售后详情' | '退款详情' | '退款成功' | '催发货'
  | '查看物流' | '确认收货' | '去评价' | '再买一单' | '删除订单' | '联系商家' | '电话联系' | '联系电话'

export interface CardPlace {
  /** Among the results of a search. */
  isSearch?: boolean
  /** Below the tab "待评价". */
  isReviewTab?: boolean
  /** On the page "代理订单", where orders of the mall stand with texts and buttons of their own. */
  isProxy?: boolean
}

type When = (order: OrderRecord, place: CardPlace) => boolean
type Rule = OrderButton | [OrderButton, When]
/** By status. */
type Rules = Record<number, readonly Rule[]>

const some = (test: (line: OrderLine) => boolean) => (order: OrderRecord) => order.orderChildList.some(test)
const hasLineAt = (status: number) => some(({ orderStatus }) => Number(orderStatus) === status)

const isServed = ({ isServe }: OrderRecord) => Number(isServe) === 1
const isUnserved = (order: OrderRecord) => !isServed(order)
const hasUnserved = some((line) => !isLineServed(line))
const hasOneLine = ({ orderChildList }: OrderRecord) => orderChildList.length === 1
const isPaid = ({ payStatus }: OrderRecord) => Number(payStatus) === 2
const isReceivable = (order: OrderRecord) => !hasLineAt(1)(order) && hasLineAt(2)(order)
const hasUnreviewed = some(({ isComment }) => !Number(isComment))
const isReviewable = some(({ orderStatus, isComment }) => [3, 8].includes(Number(orderStatus)) && !Number(isComment))
const onReviewTab: When = (_, { isReviewTab }) => !!isReviewTab

const cancelled: readonly Rule[] = ['删除订单', ['退款成功', isPaid], ['再买一单', hasOneLine]]
const received: readonly Rule[] = ['删除订单', ['去评价', isReviewable], ['再买一单', hasOneLine]]

/** Of an order of which only some goods are in after-sales. */
const partlyServed = (detail: OrderButton, canReview: When = () => false): readonly Rule[] => [
  ['申请售后', hasUnserved],
  detail,
  ['催发货', hasLineAt(1)],
  ['去评价', canReview],
  ['确认收货', isReceivable],
]

const rules: Record<OrderKind, Rules> = {
  mall: {
    1: [
      ['申请退款', isUnserved],
      ['售后详情', isServed],
      ['催发货', hasUnserved],
    ],
    2: [
      ['申请售后', isUnserved],
      ['售后详情', isServed],
      ['查看物流', hasUnserved],
      ['确认收货', hasUnserved],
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
    12: partlyServed('售后详情', onReviewTab),
    13: partlyServed('退款详情', isReviewable),
    14: partlyServed('售后详情', isReviewable),
  },
  warehouse: {
    1: ['修改提货人', ['申请退款', hasUnserved], ['售后详情', isServed]],
    2: ['修改提货人', ['申请售后', hasUnserved], ['售后详情', isServed], '确认收货'],
    3: ['删除订单', ['申请售后', hasUnserved], ['售后详情', isServed], ['去评价', isReviewable], ['再买一单', hasOneLine]],
    4: cancelled,
    5: ['删除订单', '退款详情', '电话联系'],
    6: ['取消订单', '修改提货人', '支付'],
    8: received,
    9: [['申请售后', hasUnserved], '售后详情', ['去评价', isReviewable], '电话联系'],
  },
  dealer: {
    // Not confirmed yet.
    0: ['删除订单'],
    1: [['申请退款', isUnserved], '催发货'],
    2: [['申请售后', hasUnserved], '查看物流', '确认收货'],
    3: ['删除订单', ['去评价', hasUnreviewed]],
    4: ['删除订单'],
    5: ['删除订单', '退款详情'],
    6: ['取消订单', '支付'],
    7: [['申请退款', hasUnserved]],
    8: ['删除订单', '去评价'],
    9: ['售后详情'],
    10: ['退款详情'],
    11: ['售后详情', '去评价'],
    12: partlyServed('售后详情'),
    13: partlyServed('退款详情'),
    14: partlyServed('售后详情'),
  },
}

/** What is otherwise among the results of a search. */
const searchRules: Record<OrderKind, Rules> = {
  mall: {
    13: partlyServed('退款详情', onReviewTab),
    14: partlyServed('售后详情', onReviewTab),
  },
  warehouse: {
    1: [
      ['申请退款', isUnserved],
      ['售后详情', isServed],
    ],
    2: [
      ['申请售后', isUnserved],
      ['售后详情', isServed],
      ['确认收货', hasUnserved],
    ],
    3: received,
    5: ['删除订单', '退款详情', '联系电话'],
  },
  dealer: { 3: ['删除订单', '去评价'] },
}

/** What is otherwise on the page "代理订单". */
const proxyRules: Rules = {
  1: [['申请退款', isUnserved], ['售后详情', isServed], '修改地址', ['催发货', hasUnserved]],
  7: ['删除订单', '查看物流', '申请售后', '去评价', '再买一单'],
}

export function orderButtons(order: OrderRecord, place: CardPlace = {}): OrderButton[] {
  const { kind, orderStatus } = order
  const status = Number(orderStatus ?? 0)
  const others = place.isProxy ? proxyRules : place.isSearch ? searchRules[kind] : {}
  const own = others[status] ?? rules[kind][status] ?? []
  return own.flatMap((rule) => {
    if (typeof rule === 'string') return rule
    const [button, isShown] = rule
    return isShown(order, place) ? button : []
  })
}
