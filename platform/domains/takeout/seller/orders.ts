import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { startOfDay } from '../../../times'
import { totalDue } from '../../localShops/orders'
import { isServeOpen } from '../../localShops/afterSales'
import { sumOf, toYuan } from '../../money/cents'
import { changeStatus, isOnHold } from '../lifecycle/orderLife'
import { agreeToServe, cancelByShop, refuseServe, listServes } from '../lifecycle/afterSales'
import { findServe, toRefundRow, toSellerOrder } from '../lifecycle/showOrder'
import { takeoutOrders, type AfterSalesCase, type TakeoutOrder, type TakeoutStatus } from '../records/orders'

const role = 'takeoutSeller'
const base = '/wmstore/takeout/order'

const isPaid = ({ pay }: TakeoutOrder) => pay === 'paid'
const inStatus =
  (...statuses: TakeoutStatus[]) =>
  (order: TakeoutOrder) =>
    isPaid(order) && statuses.includes(order.status)

/** Filters of the order lists, by `status`: 1 new or unpaid, 2 accepted, 21 ready or under way, 8 undeliverable, 6 complete. */
const filters: Record<number, (order: TakeoutOrder) => boolean> = {
  1: (order) => order.pay === 'open' || inStatus(1)(order),
  2: inStatus(2),
  21: inStatus(3, 4, 5, 21, 22, 23),
  8: inStatus(8),
  6: inStatus(6),
}

/** In these lists the most urgent order comes first, and unpaid ones come last. */
const queues = [1, 2, 21]
const mostUrgentFirst = (a: TakeoutOrder, b: TakeoutOrder) => Number(isPaid(b)) - Number(isPaid(a)) || a.expectAt - b.expectAt
const newestFirst = (a: TakeoutOrder, b: TakeoutOrder) => b.createdAt - a.createdAt

const awaitsShop = ({ step }: AfterSalesCase) => step === 'applied' || step === 'reviewed'

const needsAnswer = ({ serves }: TakeoutOrder) => serves.some(awaitsShop)

/** A shop's orders in the merchant's console. */
export function serveTakeoutSellerOrders(platform: Platform) {
  const { storeApi, db, schedule } = platform
  const listOrders = (shopId: number, matches: (order: TakeoutOrder) => unknown = () => true) =>
    db(takeoutOrders).list((order) => order.shopId === shopId && matches(order))

  storeApi.get(`${base}/pageHome`, role, ({ shopId }) => {
    const today = startOfDay(schedule.now())
    const paid = listOrders(shopId, (order) => isPaid(order) && order.paidAt >= today)
    const sum = sumOf(paid, totalDue)
    return ok({
      waitPay: listOrders(shopId, ({ pay }) => pay === 'open').length,
      waitDeliver: listOrders(shopId, filters[2]).length,
      serverReturn: listOrders(shopId, ({ serves }) => serves.some(isServeOpen)).length,
      payPriceSum: toYuan(sum),
      payPeopleSum: new Set(paid.map(({ userId }) => userId)).size,
      payOrderSum: paid.length,
      payPrice: toYuan(paid.length ? Math.round(sum / paid.length) : 0),
    })
  })

  storeApi.get(`${base}/pendingOrder`, role, ({ shopId }) =>
    ok({
      // Unpaid orders need nothing from the shop, so they don't count.
      newOrder: listOrders(shopId, inStatus(1)).length,
      performOrder: listOrders(shopId, filters[21]).length,
      waitOutOrder: listOrders(shopId, filters[2]).length,
      serveOrder: listOrders(shopId, needsAnswer).length,
      abnormalOrder: listOrders(shopId, filters[8]).length,
    }),
  )

  storeApi.get(`${base}/list`, role, (call) => {
    const status = call.number('status')
    const found = listOrders(call.shopId, filters[status] ?? (() => true)).sort(queues.includes(status) ? mostUrgentFirst : newestFirst)
    return rows(found, call, (order) => toSellerOrder(platform, order))
  })

  const needOrder = ({ shopId, text }: Call, field = 'orderId') => db(takeoutOrders).need(text(field), '订单不存在', { shopId })

  storeApi.get(`${base}/:id`, role, (call) => ok(toSellerOrder(platform, needOrder(call, 'id'))))

  /** Adds an action that moves orders from one state to the next. In any other state it is refused. */
  function addStatusAction(path: string, from: TakeoutStatus, to: (order: TakeoutOrder, call: Call) => TakeoutStatus) {
    storeApi.post(`${base}/${path}`, role, (call) => {
      const order = needOrder(call)
      if (!inStatus(from)(order)) throw refuse('订单状态已变化，请刷新后重试')
      if (isOnHold(order)) throw refuse('顾客正在申请取消订单，请先处理')
      changeStatus(platform, order, to(order, call))
      return ok(null, '操作成功')
    })
  }

  addStatusAction('receivingOrder', 1, (order, { number }) => {
    if (number('transType') === 1) throw refuse('目前暂不支持分配骑手')
    if ((order.transType === 3) !== (number('transType') === 3)) throw refuse('配送方式与订单不符')
    return 2
  })
  addStatusAction('diningOut', 2, ({ transType }) => (transType === 3 ? 23 : 21))
  addStatusAction('storeDelivery', 21, () => 22)
  addStatusAction('storeArrive', 22, () => 6)

  storeApi.post(`${base}/cancelOrder`, role, (call) => {
    const order = needOrder(call)
    if (!inStatus(1)(order)) throw refuse('只有未接的订单可以取消')
    cancelByShop(platform, order)
    return ok(null, '取消成功')
  })

  // The code alone only finds the order. With the order's id as well, the order is handed over.
  storeApi.post(`${base}/pickNoOrder`, role, (call) => {
    const code = call.text('pickNo')
    const order = code ? listOrders(call.shopId, ({ pickCode }) => pickCode === code).at(-1) : undefined
    if (!order || (call.text('orderId') && order.id !== call.number('orderId'))) throw refuse('取餐码不正确')
    if (!call.text('orderId')) return ok(toSellerOrder(platform, order))
    if (!inStatus(23)(order)) throw refuse('订单还不能核销')
    if (isOnHold(order)) throw refuse('顾客正在申请取消订单，请先处理')
    changeStatus(platform, order, 6)
    return ok(toSellerOrder(platform, order), '核销成功')
  })

  // Cancellations and refunds that customers ask for.

  const afterSalesBase = '/wmstore/takeout/serveOrder'
  const lastAppliedAt = (order: TakeoutOrder) => Math.max(...order.serves.map(({ appliedAt }) => appliedAt))

  storeApi.get(`${afterSalesBase}/list`, role, (call) => {
    const found = listOrders(call.shopId, (order) => listServes(order).length)
    found.sort((a, b) => Number(needsAnswer(b)) - Number(needsAnswer(a)) || lastAppliedAt(b) - lastAppliedAt(a))
    return rows(found, call, (order) => toRefundRow(platform, order))
  })

  storeApi.get(`${afterSalesBase}/:orderId`, role, (call) => {
    const order = needOrder(call)
    if (!listServes(order).length) throw refuse('顾客已撤销售后')
    return ok(toRefundRow(platform, order))
  })

  function addAnswer(path: string, act: (order: TakeoutOrder, serve: AfterSalesCase, call: Call) => void) {
    storeApi.post(`${afterSalesBase}/${path}`, role, (call) => {
      const [id] = call.list('serveOrderIds')
      const order = db(takeoutOrders).need(Math.floor(Number(id) / 10_000), '售后记录不存在', { shopId: call.shopId })
      const serve = findServe(order, Number(id))
      if (!serve || !awaitsShop(serve)) throw refuse('售后状态已变化，请刷新后重试')
      act(order, serve, call)
      return ok(null, '操作成功')
    })
  }

  addAnswer('agreeRefund', (order, serve) => agreeToServe(platform, order, serve))
  addAnswer('refuseRefund', (order, serve, { text }) =>
    refuseServe(platform, order, serve, text('reason') || '商家未说明原因', text('pic')),
  )
}
