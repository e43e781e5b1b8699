/*
 * Serves a buyer's mall orders: listing, counting, cancelling, deleting, confirming receipt,
 * changing the address, reviewing and paying. Route handlers reach records through ownOrders,
 * needOrder or needLines, which let through just the user's own mall orders that are not deleted.
 * An order's status is worked out by statusOf at each call, and amounts stay in cents until
 * toMallOrder and toChild turn them into yuan. Calls on several lines or orders check all of them
 * before changing the first, so a failed check leaves nothing half done.
 */
import type { MallOrder, MallOrderChild, OrderReceiverInfo, OrderStatusCounts } from '@/api/orders'
import type { NewComments } from '@/api/reviews'
import type { Platform } from '../../platform'
import { ok, refuse, rows } from '../../replies'
import { formatTime } from '../../times'
import { reviews, shops } from '../catalogue/records'
import { freightOf } from './freight'
import { shipSoon } from './merchant'
import { sumOf, toYuan } from './money'
import { cancelUnpaid, findOrderOf, markPaid, paidFor, receive, statusOf, toPay } from './orderLife'
import { servePayType } from './payments'
import { orders, type Order, type OrderLine } from './records'
import { isServeOpen, isServeStanding, serveStatusOf } from './serveLife'
import { readReceiver, returnAddressOf } from './places'

/**
 * Nested records go out as JSON text and flags as '1' or '0', the shapes MallOrderChild asks for.
 * totalPrice is the refunded amount as soon as there is one; at 0 the || falls through to what was
 * paid for the line.
 */
function toChild(order: Order, line: OrderLine): MallOrderChild {
  // A withdrawn application leaves the way free for another.
  const serves = line.serves.filter(isServeStanding).reverse()
  // After the reversal this is the last standing application in the list. serveStatus speaks for
  // that one alone, while serveIds names them all; with none, serveStatus stays undefined.
  const [serve] = serves
  // The first parcel fills the flat delivery fields, and transList carries every parcel. Before
  // shipping, the codes are undefined and logisticsInfo is '[]'.
  const [parcel] = line.parcels
  return {
    id: line.id,
    orderId: order.id,
    orderStatus: `${line.status}`,
    isServe: serve ? '1' : '0',
    serveStatus: serve && `${serveStatusOf(serve)}`,
    serveIds: serves.map(({ id }) => id),
    isComment: line.isReviewed ? '1' : '0',
    totalPrice: toYuan(line.refunded || paidFor(line)),
    couponValue: toYuan(line.discount),
    createTime: formatTime(order.createdAt),
    deliveryCode: parcel?.deliveryCode,
    logisticsNo: parcel?.logisticsNo,
    goodsInfo: JSON.stringify(line.goods),
    receiverInfo: JSON.stringify(order.receiver),
    shippingInfo: JSON.stringify(returnAddressOf(order.storeId)),
    logisticsInfo: JSON.stringify(parcel?.trace ?? []),
    transList: line.parcels.map(({ logisticsNo, deliveryCode, trace }) => ({
      id: logisticsNo,
      childOrderId: line.id,
      logisticsNo,
      deliveryCode,
      logisticsInfo: JSON.stringify(trace),
    })),
  }
}

/** An order as its buyer reads it. */
export function toMallOrder({ db }: Platform, order: Order): MallOrder {
  // A store without a shop record still gives a readable order, with an empty name and picture.
  const shop = db(shops).get(order.storeId)
  const refunded = sumOf(order.lines, (line) => line.refunded)
  // payStatus compares paidByApp with undefined because 0 is a real value: the balance paid
  // everything. A plain truth test would show such an order as unpaid.
  return {
    id: order.id,
    orderNumber: order.orderNumber,
    orderStatus: `${statusOf(order)}`,
    payStatus: order.paidByApp === undefined ? 1 : 2,
    isServe: order.lines.some(({ serves }) => serves.some(isServeStanding)) ? '1' : '0',
    totalPrice: toYuan(sumOf(order.lines, ({ total }) => total)),
    transportFee: toYuan(order.freight),
    actualPay: toYuan(toPay(order)),
    price: refunded ? toYuan(refunded) : '',
    createTime: formatTime(order.createdAt),
    prodId: order.lines[0]?.goods.prodId,
    storeId: order.storeId,
    storeName: shop?.businessName ?? '',
    storePic: shop?.storeBannerId ?? '',
    orderChildList: order.lines.map((line) => toChild(order, line)),
  }
}

/** Which orders a status filter shows: those to be reviewed are complete too. */
const isInFilter = (order: Order, filter: string) => {
  // Made a string to compare with the filter, which comes as text. An empty filter lets every
  // order through, and '3' also takes status 8.
  const status = String(statusOf(order))
  return !filter || status === filter || (filter === '3' && status === '8')
}

/** 0 good, 1 medium, 2 bad. */
const toEvaluation = (score: number) => (score >= 4 ? 0 : score === 3 ? 1 : 2)

/** The buyer's orders in the mall. */
export function mallOrders(platform: Platform) {
  const { api, db, schedule } = platform
  const ownOrders = (userId: number) => db(orders).list({ kind: 'mall', userId, isDeleted: false })
  const needOrder = (userId: number, id: string) =>
    db(orders).need(id, '订单不存在', { kind: 'mall', userId, isDeleted: false })

  /** The user's own lines among these, each with its order. */
  function needLines(userId: number, ids: string[]) {
    // Throwing inside the map below refuses the whole call for one bad id, before any caller has
    // changed a line.
    if (!ids.length) throw refuse('请选择商品')
    // The Set drops repeated ids, so a line named twice is not received or reviewed twice in one
    // call.
    return [...new Set(ids)].map((id) => {
      const order = findOrderOf(platform, Number(id))
      const line = order?.lines.find((one) => one.id === Number(id))
      // A line that doesn't exist, belongs to someone else, is of another kind or is deleted gets
      // the same answer, which doesn't reveal whether the id exists.
      if (!line || order?.userId !== userId || order.kind !== 'mall' || order.isDeleted) throw refuse('订单不存在')
      return { order, line }
    })
  }

  api.post('/order/list', 'user', (call) => {
    const { user, text, number } = call
    // Empty fields don't narrow the list. An empty goodsName needs no check of its own, since
    // includes('') is true for any name; one matching line is enough to show the whole order.
    const found = ownOrders(user.id).filter(
      (order) =>
        (!text('id') || order.id === number('id')) &&
        (!text('storeId') || order.storeId === number('storeId')) &&
        isInFilter(order, text('orderStatus')) &&
        order.lines.some(({ goods }) => goods.prodName.includes(text('goodsName'))),
    )
    return rows(found.sort((a, b) => b.createdAt - a.createdAt), call, (order) => toMallOrder(platform, order))
  })

  api.get('/order/get/orderStatusNum', 'user', ({ user }) => {
    const own = ownOrders(user.id)
    const count = (status: number) => own.filter((order) => statusOf(order) === status).length
    // The first four figures count orders, but serveNum counts open applications: one order with
    // two of them adds 2.
    return ok<OrderStatusCounts>({
      noPay: count(6),
      pendingShipment: count(1),
      pendingProd: count(2),
      noEvaluate: count(8),
      serveNum: sumOf(own, ({ lines }) => sumOf(lines, ({ serves }) => serves.filter(isServeOpen).length)),
    })
  })

  api.post('/order/cancel', 'user', ({ user, text }) => {
    const order = needOrder(user.id, text('orderId'))
    if (statusOf(order) !== 6) throw refuse('只有待支付的订单可以取消')
    cancelUnpaid(platform, order)
    return ok(null, '取消成功')
  })

  api.post('/order/del/:id', 'user', ({ user, text }) => {
    const order = needOrder(user.id, text('id'))
    // To be paid, to be shipped and to be received: an order still moving through these must stay
    // visible to its buyer.
    if ([6, 1, 2].includes(statusOf(order))) throw refuse('订单尚未完成，不能删除')
    if (order.lines.some(({ serves }) => serves.some(isServeOpen))) throw refuse('订单正在售后处理中，不能删除')
    // The record stays in the table and is merely marked; ownOrders, needOrder and needLines leave
    // it out from now on.
    order.isDeleted = true
    return ok(null, '删除成功')
  })

  api.post('/order/confirm', 'user', ({ user, list }) => {
    // Lines that are not on their way, or have an open application, are passed over silently. Of
    // three ids with one already received, the other two are confirmed; the call is refused just
    // when none remains.
    const arriving = needLines(user.id, list('idList')).filter(({ line }) => line.status === 2 && !line.serves.some(isServeOpen))
    if (!arriving.length) throw refuse('没有可以确认收货的商品')
    for (const { order, line } of arriving) receive(platform, order, line)
    return ok(null)
  })

  api.put('/order/updateAddress', 'user', ({ user, body, list }) => {
    const { receiverInfo } = Object(body) as { receiverInfo?: OrderReceiverInfo }
    const receiver = readReceiver(platform, user.id, receiverInfo)
    // The lines are reduced to their orders, because an address belongs to a whole order: naming
    // one line moves all the lines beside it.
    const changed = new Set(needLines(user.id, list('ids')).map(({ order }) => order))
    for (const order of changed) {
      // The parcel check matters beside the status: an order can hold several lines, and a single
      // parcel on any of them fixes the address.
      if (![6, 1].includes(statusOf(order)) || order.lines.some(({ parcels }) => parcels.length)) throw refuse('商品已发货，不能修改地址')
      const value = sumOf(order.lines, ({ total }) => total)
      // The freight already charged is never recalculated here, so a dearer destination is
      // refused, while a cheaper one is accepted and the order keeps its old freight.
      if (freightOf(order.storeId, value, receiver.province_name) > order.freight) throw refuse('新地址的运费更高，请取消订单后重新下单')
    }
    // A loop of its own, so that one refused order leaves the addresses of the others untouched.
    for (const order of changed) order.receiver = receiver
    return ok(null, '修改成功')
  })

  api.post('/product/comm/add', 'user', ({ user, body, number }) => {
    const { list } = Object(body) as Partial<NewComments>
    // Keyed by line id, so of two comments on one line the later wins. A body without a list gives
    // an empty map, which needLines refuses; an entry without an id becomes NaN and matches no
    // line.
    const comments = new Map((Array.isArray(list) ? list : []).map((comment) => [Number(comment?.orderItemId), comment]))
    const written = needLines(user.id, [...comments.keys()].map(String))
    for (const { line } of written) {
      if (line.status !== 3) throw refuse('收货后才能评价')
      if (line.isReviewed) throw refuse('商品已评价')
    }
    for (const { line } of written) {
      // The entry must exist, because the lines were looked up by the keys of this very map.
      const { content, pics, video, posterUrl, describeScore } = comments.get(line.id)!
      db(reviews).add({
        prodId: Number(line.goods.prodId),
        userId: user.id,
        isAnonymous: number('isAnonymous') === 1,
        skuName: line.goods.skuName,
        content: content || '此用户没有填写评价。',
        pics: pics ?? '',
        video: video ?? '',
        posterUrl: posterUrl ?? '',
        evaluate: toEvaluation(Number(describeScore)),
        followContent: '',
        replyContent: '',
        likedBy: [],
        createdAt: schedule.now(),
      })
      line.isReviewed = true
    }
    return ok(null, '评价成功')
  })

  servePayType(platform, {
    id: 'normal',
    alipay: '/order/pay/ali',
    wechat: '/order/pay',
    balance: '/order/pay/balance',
    // The number may be that of one order or of a checkout, which gathers all orders created
    // together. Without a number, orderId picks a single order.
    findBill({ user, text, number }) {
      const wanted = text('orderNumber')
      const found = ownOrders(user.id).filter(({ id, orderNumber, checkoutNumber }) =>
        wanted ? orderNumber === wanted || checkoutNumber === wanted : id === number('orderId'),
      )
      if (!found.length) throw refuse('订单不存在')
      // Just the unpaid orders of a checkout are billed, so one cancelled earlier doesn't block
      // the rest.
      const open = found.filter((order) => statusOf(order) === 6)
      if (!open.length) throw refuse(found.some(({ paidByApp }) => paidByApp !== undefined) ? '订单已支付' : '订单已取消')
      // The subject carries the order ids to settle. Orders 11 and 12 with 5000 and 3000 cents to
      // pay give the amount 8000 and the subject "11,12".
      return { amount: sumOf(open, toPay), subject: open.map(({ id }) => id).join(), info: `商城订单${wanted || found[0]!.orderNumber}` }
    },
    settle({ subject, amount, fromBalance }) {
      const paid = subject.split(',').map((id) => db(orders).need(id, '订单不存在'))
      // Checked again because an order may have been paid or cancelled since the bill was made.
      // False is returned before anything is marked, so the orders are settled together or not at
      // all.
      if (paid.some((order) => statusOf(order) !== 6) || sumOf(paid, toPay) !== amount) return false
      // The app's share is used up order by order, and the balance covers the remainder. With 8000
      // cents due and 3500 from the balance, byApp starts at 4500: an order of 5000 takes all
      // 4500, and the next one of 3000 gets 0.
      let byApp = amount - fromBalance
      for (const order of paid) {
        const part = Math.min(byApp, toPay(order))
        byApp -= part
        markPaid(platform, order, part)
        shipSoon(platform, order)
      }
      return true
    },
  })
}
