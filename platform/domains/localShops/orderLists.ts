import type { Platform } from '../../platform'
import { table, type TableDefinition } from '../../records'
import { ok, rows } from '../../replies'
import { formatOptionalTime, formatTime } from '../../times'
import { sumOf, toYuan } from '../money/cents'
import { demoUser } from '../people/records'
import { paidFor, totalDue } from './orders'
import type { Family, LocalOrderRecord, LocalShop, OrderLine } from './records'

interface OrderSearch {
  id: number
  family: Family['name']
  userId: number
  keywords: string
}

const orderSearches = table<OrderSearch>('localOrderSearches', () =>
  ['感冒灵', '奶茶'].map((keywords) => ({ family: 'takeout' as const, userId: demoUser.buyer, keywords })),
)
const KEPT_SEARCHES = 15

interface OrderListOptions<Order extends LocalOrderRecord> {
  orders: TableDefinition<Order>
  /** Filters of the order lists, by the number that the app sends. */
  filters: Record<string, (order: Order) => unknown>
  show: (platform: Platform, order: Order) => object
}

/** A buyer's order lists, and the history of searches in them. */
export function serveOrderLists<Order extends LocalOrderRecord>(
  platform: Platform,
  family: Family,
  { orders, filters, show }: OrderListOptions<Order>,
) {
  const { api, db } = platform
  const { prefix, name } = family

  function saveSearch(userId: number, keywords: string) {
    const own = { family: name, userId }
    db(orderSearches).removeAll(
      (search) => search.family === name && search.userId === userId && keywords.toLowerCase().startsWith(search.keywords.toLowerCase()),
    )
    db(orderSearches).add({ ...own, keywords })
    for (const { id } of db(orderSearches).list(own).slice(0, -KEPT_SEARCHES)) db(orderSearches).remove(id)
  }

  api.post(`${prefix}/order/list`, 'user', (call) => {
    const { user, text, number } = call
    const keywords = text('goodsName')
    if (keywords) saveSearch(user.id, keywords)
    const isFound = ({ lines, shopId }: Order) =>
      [...lines.map(({ prodName }) => prodName), db(family.shops).get(shopId)?.businessName ?? ''].some((one) =>
        one.toLowerCase().includes(keywords.toLowerCase()),
      )
    const found = db(orders).list(
      (order) =>
        order.userId === user.id &&
        (!number('storeId') || order.shopId === number('storeId')) &&
        (filters[text('orderStatus')]?.(order) ?? true) &&
        isFound(order),
    )
    return rows(
      found.sort((a, b) => b.createdAt - a.createdAt),
      call,
      (order) => show(platform, order),
    )
  })

  api.post(`${prefix}/order/search/history`, 'user', ({ user }) => {
    const latestFirst = db(orderSearches).list({ family: name, userId: user.id }).reverse()
    return ok(latestFirst.map(({ id, keywords }) => ({ id, keywords })))
  })
}

export const payStatuses = { open: 1, paid: 2, cancelled: 3, late: 5 } as const

/** The fields of an order that buyers of both families see. */
export const showOrder = (order: LocalOrderRecord, shop?: LocalShop) => ({
  id: order.id,
  orderNumber: order.orderNumber,
  userId: order.userId,
  storeId: order.shopId,
  storeName: shop?.businessName ?? '',
  storePic: shop?.logoPic,
  phone: shop?.phone,
  isComment: order.isReviewed ? (1 as const) : (0 as const),
  actualPay: toYuan(totalDue(order)),
  couponValue: toYuan(sumOf(order.lines, ({ discount }) => discount)),
  ...(order.paidAt && order.payWay !== 3 && { payType: `${order.payWay}` as const }),
  payTime: formatOptionalTime(order.paidAt),
  orderTime: formatTime(order.createdAt),
  createTime: formatTime(order.createdAt),
})

export const showLine = (line: OrderLine) => ({
  id: line.id,
  prodId: line.goodsId,
  prodName: line.prodName,
  skuName: line.skuName,
  skuPic: line.pic,
  skuNum: line.num,
  skuPrice: toYuan(line.price),
  // The coupon is deducted from the whole order, so this is the full price.
  actualSkuPrice: toYuan(line.price),
  paidPrice: toYuan(paidFor(line)),
  returnedNum: line.returned,
})
