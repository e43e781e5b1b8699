import type { MallOrder, MallOrderChild, OrderReceiverInfo, OrderStatusCounts } from '@/api/orders'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import { formatTime } from '../../../times'
import { agencyDrafts, listDrafts } from '../lifecycle/agency'
import { orderEndpoints, type OrderEndpoints } from '../records/families'
import { orderFreight } from '../lifecycle/freight'
import { scheduleShipping } from '../seller/simulatedSeller'
import { sumOf, toYuan } from '../../money/cents'
import { cancelUnpaid, markPaid, remainingAmount, needOwnLines, markReceived, receiverOf, statusOf, totalDue } from '../lifecycle/orderLife'
import { servePayType } from '../../money/payments'
import { orders, type Order, type OrderLine } from '../records/orders'
import { hasOpenAfterSales, hasAfterSales, isServeOpen, serveStatusOf } from '../lifecycle/afterSalesStatus'
import { findStore, matchesSearch, readReceiver, returnAddressOf } from '../lifecycle/addresses'

/** An order line as the buyer sees it, with its latest after-sales application first. */
export function toChild(platform: Platform, order: Order, line: OrderLine): MallOrderChild {
  const serves = line.serves.filter(({ step }) => step !== 'withdrawn').reverse()
  const [serve] = serves
  // The latest comes first: a replacement, or the parcel with which the seller has corrected a tracking number.
  const parcels = [...serves.flatMap(({ replacement }) => replacement ?? []), ...line.parcels.toReversed()]
  const [parcel] = parcels
  return {
    id: line.id,
    orderId: order.id,
    orderStatus: `${line.status}`,
    isServe: hasAfterSales(order, line) ? '1' : '0',
    serveStatus: serve && `${serveStatusOf(serve)}`,
    serveIds: serves.map(({ id }) => id),
    isComment: line.isReviewed ? '1' : '0',
    // For refunded goods the amount refunded, for others the price less partial refunds.
    totalPrice: toYuan(line.status === 5 ? line.refunded : remainingAmount(line) || line.refunded),
    couponValue: toYuan(line.discount),
    createTime: formatTime(order.createdAt),
    deliveryCode: parcel?.deliveryCode,
    logisticsNo: parcel?.logisticsNo,
    goodsInfo: JSON.stringify(line.goods),
    receiverInfo: JSON.stringify(receiverOf(order, line)),
    shippingInfo: JSON.stringify(returnAddressOf(platform, order, line)),
    logisticsInfo: JSON.stringify(parcel?.trace ?? []),
    transList: parcels.map(({ logisticsNo, deliveryCode, trace }) => ({
      // Entered with the wrong courier at first, the same number may come twice.
      id: `${deliveryCode}-${logisticsNo}`,
      childOrderId: line.id,
      logisticsNo,
      deliveryCode,
      logisticsInfo: JSON.stringify(trace),
    })),
  }
}

/** Warehouse order pages open the last of `serveIds`, other pages the first. Both have to get the latest application. */
const withLatestLast = (child: MallOrderChild): MallOrderChild => ({ ...child, serveIds: child.serveIds?.toReversed() })

/** An order as the buyer sees it. Warehouse orders include the pick-up address. */
export function toMallOrder(platform: Platform, order: Order): MallOrder {
  const { name, picture, ...place } = findStore(platform, order)
  const refunded = sumOf(order.lines, (line) => line.refunded)
  const children = order.lines.map((line) => toChild(platform, order, line))
  return {
    id: order.id,
    orderNumber: order.orderNumber,
    orderStatus: `${shownStatus(order)}`,
    payStatus: order.paidByApp === undefined ? 1 : 2,
    isServe: order.lines.some((line) => hasAfterSales(order, line)) ? '1' : '0',
    totalPrice: toYuan(sumOf(order.lines, ({ total }) => total)),
    transportFee: toYuan(order.freight),
    remark: order.remark,
    actualPay: toYuan(totalDue(order)),
    price: refunded ? toYuan(refunded) : '',
    createTime: formatTime(order.createdAt),
    prodId: order.lines[0]?.goods.prodId,
    storeId: order.storeId,
    storeName: name,
    storePic: picture,
    ...place,
    orderChildList: order.kind === 'warehouse' ? children.map(withLatestLast) : children,
  }
}

/** Shows warehouse orders that await a review (8) as complete (3), because the app offers returns only for complete orders. */
function shownStatus(order: Order) {
  const status = statusOf(order)
  return order.kind === 'warehouse' && status === 8 ? 3 : status
}

/** Whether an order passes a status filter. Orders that await a review (8) also count as complete (3). */
const matchesStatus = (order: Order, filter: string) => {
  const status = String(statusOf(order))
  return !filter || status === filter || (filter === '3' && status === '8')
}

/** The buyer's orders of all kinds. */
export function serveMallBuyerOrders(platform: Platform) {
  const { api, db } = platform
  for (const family of orderEndpoints) serveOrders(platform, family)

  api.get('/order/get/orderStatusNum', 'user', ({ user }) => {
    const own = db(orders).list({ kind: 'mall', userId: user.id, isDeleted: false })
    const count = (status: number) => own.filter((order) => statusOf(order) === status).length
    return ok<OrderStatusCounts>({
      noPay: count(6),
      pendingShipment: count(1),
      pendingProd: count(2),
      noEvaluate: count(8),
      serveNum: sumOf(own, ({ lines }) => sumOf(lines, ({ serves }) => serves.filter(isServeOpen).length)),
    })
  })
}

function serveOrders(platform: Platform, { kind, prefix, name, payType, listPath, listMethod }: OrderEndpoints) {
  const { api, db } = platform
  const ownOrders = (userId: number) => db(orders).list({ kind, userId, isDeleted: false })
  const isIdentifiedBy = (order: Order, key: string) => [String(order.id), order.orderNumber, order.checkoutNumber].includes(key)

  /** Finds an order by its id, its own number or the number of its checkout. */
  function needOrder(userId: number, key: string): Order {
    const order = ownOrders(userId).find((one) => isIdentifiedBy(one, key))
    if (!order) throw refuse('订单不存在')
    return order
  }

  const needLines = (userId: number, ids: string[]) => needOwnLines(platform, kind, userId, ids)

  api[listMethod](listPath, 'user', (call) => {
    const { user, text, number } = call
    const key = text('id') || text('orderNumber')
    const found = ownOrders(user.id).filter(
      (order) =>
        (!key || isIdentifiedBy(order, key)) &&
        (!text('storeId') || order.storeId === number('storeId')) &&
        matchesStatus(order, text('orderStatus')) &&
        matchesSearch(text('goodsName') || text('prodName'), platform, order),
    )
    found.sort((a, b) => b.createdAt - a.createdAt)
    const isUnfiltered = !key && !text('orderStatus') && !text('prodName')
    const drafts = kind === 'dealer' && isUnfiltered ? listDrafts(platform, user.id) : []
    return rows([...drafts, ...found], call, (order) => ('lines' in order ? toMallOrder(platform, order) : order))
  })

  api.post(`${prefix}/cancel`, 'user', ({ user, text }) => {
    const order = needOrder(user.id, text('orderId') || text('orderNumber'))
    if (statusOf(order) !== 6) throw refuse('只有待支付的订单可以取消')
    cancelUnpaid(platform, order)
    return ok(null, '取消成功')
  })

  api.post(`${prefix}/del/:id`, 'user', ({ user, text }) => {
    const draft = kind === 'dealer' && listDrafts(platform, user.id).find(({ orderNumber }) => orderNumber === text('id'))
    if (draft) {
      db(agencyDrafts).removeAll({ userId: user.id, orderNumber: draft.orderNumber })
      return ok(null, '删除成功')
    }
    const order = needOrder(user.id, text('id'))
    if ([6, 1, 2].includes(statusOf(order))) throw refuse('订单尚未完成，不能删除')
    if (order.lines.some(hasOpenAfterSales)) throw refuse('订单正在售后处理中，不能删除')
    order.isDeleted = true
    return ok(null, '删除成功')
  })

  api.post(`${prefix}/confirm`, 'user', ({ user, list }) => {
    const arriving = needLines(user.id, list('idList')).filter(({ line }) => line.status === 2 && !hasOpenAfterSales(line))
    if (!arriving.length) throw refuse('没有可以确认收货的商品')
    for (const { order, line } of arriving) markReceived(platform, order, line)
    return ok(null)
  })

  api.put(`${prefix}/updateAddress`, 'user', ({ user, body, list }) => {
    const { receiverInfo } = Object(body) as { receiverInfo?: OrderReceiverInfo }
    const receiver = readReceiver(platform, user.id, receiverInfo)
    const changed = new Set(needLines(user.id, list('ids')).map(({ order }) => order))
    for (const order of changed) {
      if (![6, 1].includes(statusOf(order)) || order.lines.some(({ parcels }) => parcels.length)) throw refuse('商品已发货，不能修改地址')
      if (orderFreight(platform, order, receiver) > order.freight) throw refuse('新地址的运费更高，请取消订单后重新下单')
    }
    for (const order of changed) {
      order.receiver = receiver
      for (const line of order.lines) delete line.receiver
    }
    return ok(null, '修改成功')
  })

  servePayType(platform, {
    id: payType,
    alipay: `${prefix}/pay/ali`,
    wechat: `${prefix}/pay`,
    balance: `${prefix}/pay/balance`,
    findBill({ user, text, number }) {
      const wanted = text('orderNumber')
      const found = ownOrders(user.id).filter(({ id, orderNumber, checkoutNumber }) =>
        wanted ? orderNumber === wanted || checkoutNumber === wanted : id === number('orderId'),
      )
      if (!found.length) throw refuse('订单不存在')
      const open = found.filter((order) => statusOf(order) === 6)
      if (!open.length) throw refuse(found.some(({ paidByApp }) => paidByApp !== undefined) ? '订单已支付' : '订单已取消')
      return { amount: sumOf(open, totalDue), subject: open.map(({ id }) => id).join(), info: `${name}${wanted || found[0]!.orderNumber}` }
    },
    fulfil({ subject, amount, fromBalance, way }) {
      const paid = subject.split(',').map((id) => db(orders).need(id, '订单不存在'))
      if (paid.some((order) => statusOf(order) !== 6) || sumOf(paid, totalDue) !== amount) return false
      let byApp = amount - fromBalance
      for (const order of paid) {
        const part = Math.min(byApp, totalDue(order))
        byApp -= part
        markPaid(platform, order, part, way)
        scheduleShipping(platform, order)
      }
      return true
    },
  })
}
