import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { dayBreak } from '../../../times'
import { toPay } from '../../localShops/orders'
import { isServeOpen } from '../../localShops/serves'
import { sumOf, toYuan } from '../../money/cents'
import { enter, isHeld } from '../course/orderLife'
import { agreeToServe, cancelByShop, refuseServe, standingServes } from '../course/serves'
import { findServe, toRefundRow, toSellerOrder } from '../course/showOrder'
import { takeoutOrders, type ServeCase, type TakeoutOrder, type TakeoutStatus } from '../records/orders'

const role = 'takeoutSeller'
const base = '/wmstore/takeout/order'

const isPaid = ({ pay }: TakeoutOrder) => pay === 'paid'
const inStatus =
  (...statuses: TakeoutStatus[]) =>
  (order: TakeoutOrder) =>
    isPaid(order) && statuses.includes(order.status)

/** The lists of the desk, by their number. New are also those that are not paid yet. */
const lists: Record<number, (order: TakeoutOrder) => boolean> = {
  1: (order) => order.pay === 'open' || inStatus(1)(order),
  2: inStatus(2),
  21: inStatus(3, 4, 5, 21, 22, 23),
  8: inStatus(8),
  6: inStatus(6),
}

/** Where somebody waits for the shop, who is due first stands first; what is not paid yet waits for its buyer. */
const queues = [1, 2, 21]
const byDue = (a: TakeoutOrder, b: TakeoutOrder) => Number(isPaid(b)) - Number(isPaid(a)) || a.expectAt - b.expectAt
const newestFirst = (a: TakeoutOrder, b: TakeoutOrder) => b.createdAt - a.createdAt

const awaitsShop = ({ step }: ServeCase) => step === 'applied' || step === 'reviewed'

const hasToAnswer = ({ serves }: TakeoutOrder) => serves.some(awaitsShop)

/** A shop's orders, and what its owner does with them. */
export function takeoutOrderDesk(platform: Platform) {
  const { storeApi, db, schedule } = platform
  const own = (shopId: number, isMeant: (order: TakeoutOrder) => unknown = () => true) =>
    db(takeoutOrders).list((order) => order.shopId === shopId && isMeant(order))

  storeApi.get(`${base}/pageHome`, role, ({ shopId }) => {
    const today = dayBreak(schedule.now())
    const paid = own(shopId, (order) => isPaid(order) && order.paidAt >= today)
    const sum = sumOf(paid, toPay)
    return ok({
      waitPay: own(shopId, ({ pay }) => pay === 'open').length,
      waitDeliver: own(shopId, lists[2]).length,
      serverReturn: own(shopId, ({ serves }) => serves.some(isServeOpen)).length,
      payPriceSum: toYuan(sum),
      payPeopleSum: new Set(paid.map(({ userId }) => userId)).size,
      payOrderSum: paid.length,
      payPrice: toYuan(paid.length ? Math.round(sum / paid.length) : 0),
    })
  })

  storeApi.get(`${base}/pendingOrder`, role, ({ shopId }) =>
    ok({
      // What is not paid yet needs nothing done.
      newOrder: own(shopId, inStatus(1)).length,
      performOrder: own(shopId, lists[21]).length,
      waitOutOrder: own(shopId, lists[2]).length,
      serveOrder: own(shopId, hasToAnswer).length,
      abnormalOrder: own(shopId, lists[8]).length,
    }),
  )

  storeApi.get(`${base}/list`, role, (call) => {
    const status = call.number('status')
    const found = own(call.shopId, lists[status] ?? (() => true)).sort(queues.includes(status) ? byDue : newestFirst)
    return rows(found, call, (order) => toSellerOrder(platform, order))
  })

  const needOrder = ({ shopId, text }: Call, field = 'orderId') => db(takeoutOrders).need(text(field), '订单不存在', { shopId })

  storeApi.get(`${base}/:id`, role, (call) => ok(toSellerOrder(platform, needOrder(call, 'id'))))

  /** An action moves an order from one state into the next; in any other it is refused. */
  function serveStep(path: string, from: TakeoutStatus, to: (order: TakeoutOrder, call: Call) => TakeoutStatus) {
    storeApi.post(`${base}/${path}`, role, (call) => {
      const order = needOrder(call)
      if (!inStatus(from)(order)) throw refuse('订单状态已变化，请刷新后重试')
      if (isHeld(order)) throw refuse('顾客正在申请取消订单，请先处理')
      enter(platform, order, to(order, call))
      return ok(null, '操作成功')
    })
  }

  serveStep('receivingOrder', 1, (order, { number }) => {
    if (number('transType') === 1) throw refuse('目前暂不支持分配骑手')
    if ((order.transType === 3) !== (number('transType') === 3)) throw refuse('配送方式与订单不符')
    return 2
  })
  serveStep('diningOut', 2, ({ transType }) => (transType === 3 ? 23 : 21))
  serveStep('storeDelivery', 21, () => 22)
  serveStep('storeArrive', 22, () => 6)

  storeApi.post(`${base}/cancelOrder`, role, (call) => {
    const order = needOrder(call)
    if (!inStatus(1)(order)) throw refuse('只有未接的订单可以取消')
    cancelByShop(platform, order)
    return ok(null, '取消成功')
  })

  // The code alone finds the order; with the order's id it is handed over.
  storeApi.post(`${base}/pickNoOrder`, role, (call) => {
    const code = call.text('pickNo')
    const order = code ? own(call.shopId, ({ pickCode }) => pickCode === code).at(-1) : undefined
    if (!order || (call.text('orderId') && order.id !== call.number('orderId'))) throw refuse('取餐码不正确')
    if (!call.text('orderId')) return ok(toSellerOrder(platform, order))
    if (!inStatus(23)(order)) throw refuse('订单还不能核销')
    if (isHeld(order)) throw refuse('顾客正在申请取消订单，请先处理')
    enter(platform, order, 6)
    return ok(toSellerOrder(platform, order), '核销成功')
  })

  // Cancellations and refunds that customers ask for.

  const serves = '/wmstore/takeout/serveOrder'
  const latestServe = (order: TakeoutOrder) => Math.max(...order.serves.map(({ appliedAt }) => appliedAt))

  storeApi.get(`${serves}/list`, role, (call) => {
    const found = own(call.shopId, (order) => standingServes(order).length)
    found.sort((a, b) => Number(hasToAnswer(b)) - Number(hasToAnswer(a)) || latestServe(b) - latestServe(a))
    return rows(found, call, (order) => toRefundRow(platform, order))
  })

  storeApi.get(`${serves}/:orderId`, role, (call) => {
    const order = needOrder(call)
    if (!standingServes(order).length) throw refuse('顾客已撤销售后')
    return ok(toRefundRow(platform, order))
  })

  function answer(path: string, act: (order: TakeoutOrder, serve: ServeCase, call: Call) => void) {
    storeApi.post(`${serves}/${path}`, role, (call) => {
      const [id] = call.list('serveOrderIds')
      const order = db(takeoutOrders).need(Math.floor(Number(id) / 10_000), '售后记录不存在', { shopId: call.shopId })
      const serve = findServe(order, Number(id))
      if (!serve || !awaitsShop(serve)) throw refuse('售后状态已变化，请刷新后重试')
      act(order, serve, call)
      return ok(null, '操作成功')
    })
  }

  answer('agreeRefund', (order, serve) => agreeToServe(platform, order, serve))
  answer('refuseRefund', (order, serve, { text }) => refuseServe(platform, order, serve, text('reason') || '商家未说明原因', text('pic')))
}
