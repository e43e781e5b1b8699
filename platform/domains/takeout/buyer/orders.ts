import QRCode from 'qrcode'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { readSlot } from '../../localShops/hours'
import { kilometres } from '../../localShops/nearby'
import { acceptReviews } from '../../localShops/newReviews'
import { serveOrderLists } from '../../localShops/orderLists'
import { cancelUnpaid, servePayments } from '../../localShops/orders'
import { isServeOpen } from '../../localShops/afterSales'
import { senderTypes } from '../../../sockets'
import { deliver } from '../../messages/chat'
import { scheduleNextStep, isSimulated } from '../lifecycle/orderLife'
import { applyForCancellation, applyForRefund, appealToPlatform, listServes, withdraw } from '../lifecycle/afterSales'
import { findServe, toBuyerOrder } from '../lifecycle/showOrder'
import { takeout } from '../family'
import { deliveryDuration, deliveryRadiusOf } from '../records/deliveries'
import { takeoutGoods } from '../records/goods'
import { takeoutOrders, type TakeoutOrder } from '../records/orders'
import { takeoutShops } from '../records/shops'
import { deliveryFeeFor, readReceiver } from './checkout'
import { prescriptionOf } from './medicine'

const refundReasons = [
  '商品漏送',
  '商品错送',
  '商品变质或有异物',
  '商品与描述不符',
  '包装破损或洒漏',
  '送达超时',
  '商家缺货',
  '不想要了',
  '其他原因',
]

/** Filters of the order lists, by the number that the app sends. */
const filters: Record<string, (order: TakeoutOrder) => boolean> = {
  2: ({ pay, status }) => pay === 'paid' && ![6, 7].includes(status),
  3: ({ pay, status, isReviewed }) => pay === 'paid' && status === 6 && !isReviewed,
  4: (order) => listServes(order).length > 0,
}

/** The buyer's orders, from the payment to the review. */
export function serveTakeoutBuyerOrders(platform: Platform, refillBasket: (userId: number, lines: TakeoutOrder['lines']) => void) {
  const { api, db, schedule } = platform
  const needOrder = ({ user, text }: Call<'user'>, field: string) => db(takeoutOrders).need(text(field), '订单不存在', { userId: user.id })

  servePayments(platform, takeout, {
    id: 'takeout',
    name: '外卖订单',
    orders: takeoutOrders,
    check(order) {
      if (prescriptionOf(platform, order).some(({ flag }) => !flag)) throw refuse('请先填写处方信息')
    },
    onPaid: (order) => scheduleNextStep(platform, order),
  })

  serveOrderLists(platform, takeout, { orders: takeoutOrders, filters, show: toBuyerOrder })

  api.get('/takeout/order/get/:id', 'user', (call) => ok(toBuyerOrder(platform, needOrder(call, 'id'))))

  api.post('/takeout/order/qrcode', 'user', async ({ user, text }) => {
    const order = db(takeoutOrders).find({ userId: user.id, orderNumber: text('orderNumber') })
    if (!order?.pickCode) throw refuse('没有可用的取餐码')
    if (order.pay !== 'paid' || order.status === 7) throw refuse('订单未支付或已取消')
    const picture = await QRCode.toDataURL(JSON.stringify({ code: order.pickCode, orderId: order.id }), { width: 320, margin: 1 })
    return ok({ code: order.pickCode, qrCode: picture.replace('data:image/png;base64,', '') })
  })

  api.post('/takeout/basket/order/again', 'user', (call) => {
    refillBasket(call.user.id, needOrder(call, 'orderId').lines)
    return ok(null)
  })

  api.post('/takeout/order/reminder', 'user', (call) => {
    const order = needOrder(call, 'orderId')
    if (order.pay !== 'paid' || order.status === 6 || order.status === 7) throw refuse('订单已结束，无需催单')
    if (!isSimulated(platform, order)) {
      const [from, to] = [
        { type: senderTypes.user, id: call.user.id },
        { type: senderTypes.takeoutSeller, id: order.shopId },
      ]
      deliver(platform, from, to, 1, `【催单】#${order.pickNo} 的订单请尽快处理，谢谢！`)
    }
    return ok(null, order.status === 4 ? '已催促骑手，请耐心等待' : '已催促商家，请耐心等待')
  })

  api.post('/takeout/order/update', 'user', (call) => {
    const { user, text, number } = call
    const order = needOrder(call, 'id')
    const isUnpaid = order.pay === 'open'
    if (!isUnpaid && (order.pay !== 'paid' || ![1, 2, 21].includes(order.status))) throw refuse('商品已经在路上，不能修改')
    const shop = db(takeoutShops).need(order.shopId, '店铺不存在')
    const time = order.transType === 3 ? text('selfTakeTime') : text('reserveDeliveryTime')
    const slot = readSlot(time, schedule.now())
    const isSameTime = time === (order.transType === 3 ? order.selfTakeTime : order.reserveDeliveryTime)
    if (slot && !isSameTime && slot.to <= schedule.now()) throw refuse('预约时间已过，请重新选择')

    if (order.transType !== 3) {
      const receiver = readReceiver(platform, user.id, number('addressId'))
      if (!receiver) throw refuse('请选择收货地址')
      const km = kilometres(shop, receiver)
      if (km > deliveryRadiusOf(platform, shop)) throw refuse('收货地址超出配送范围')
      const lines = order.lines.map(({ goodsId, num, skuId }) => {
        const goods = db(takeoutGoods).need(goodsId, '商品已下架')
        return { goods, num, weight: goods.skuList.find(({ id }) => id === skuId)?.weight }
      })
      const fee = deliveryFeeFor(platform, shop, lines, receiver)
      if (!isUnpaid && fee > order.deliveryFee) throw refuse('新地址的配送费更高，请取消订单后重新下单')
      if (isUnpaid) Object.assign(order, { deliveryFee: fee, fees: order.packFee + fee })
      Object.assign(order, { receiver, km })
    }

    order.remark = text('remark').slice(0, 200)
    if (!isSameTime) {
      Object.assign(order, order.transType === 3 ? { selfTakeTime: time } : { reserveDeliveryTime: time })
      order.startsAt = slot?.from ?? 0
      order.expectAt = slot?.to ?? schedule.now() + deliveryDuration(order.km)
      scheduleNextStep(platform, order)
    }
    return ok(null, '修改成功')
  })

  // Cancellations and refunds.

  api.post('/takeout/order/cancel', 'user', (call) => {
    const order = needOrder(call, 'orderId')
    if (order.pay === 'open') {
      cancelUnpaid(platform, takeout, order, 'cancelled')
      return ok(null, '订单已取消')
    }
    if (!call.text('reason')) throw refuse('请选择取消订单的原因')
    applyForCancellation(platform, order, call.text('reason'))
    return ok(null, '申请已提交')
  })

  api.get('/takeout/order/serveOrder/return/config', 'anyone', () =>
    ok({ refundReason: refundReasons.map((content, index) => ({ id: index + 1, content })) }),
  )

  api.post('/takeout/order/serveOrder', 'user', ({ user, body }) => {
    const { list } = Object(body) as { list?: unknown }
    const sent = (Array.isArray(list) ? list : []).map((entry) => Object(entry) as Record<string, unknown>)
    const [first] = sent
    if (!first) throw refuse('请至少选择一项申请售后的商品')
    const order = db(takeoutOrders).need(Math.floor(Number(first.childOrderId) / 100), '订单不存在', { userId: user.id })
    const text = (field: string) => String(first[field] ?? '').trim()
    if (!text('applyReason')) throw refuse('请选择退款原因')
    applyForRefund(platform, order, {
      lines: sent.map(({ childOrderId, goodsNum }) => ({ lineId: Number(childOrderId), num: Number(goodsNum) })),
      reason: text('applyReason'),
      supplement: text('supplement'),
      supplementPic: text('supplementPic'),
    })
    return ok(null, '操作成功')
  })

  /** The cases that the given after-sales records belong to, without duplicates. */
  function needServes({ user, list }: Call<'user'>) {
    const found = list('ids').map((id) => {
      const order = db(takeoutOrders).get(Math.floor(Number(id) / 10_000))
      const serve = order?.userId === user.id ? findServe(order, Number(id)) : undefined
      if (!order || !serve) throw refuse('售后记录不存在')
      return { order, serve }
    })
    return found.filter(({ serve }, index) => found.findIndex((other) => other.serve === serve) === index)
  }

  api.delete('/takeout/order/serveOrder/:ids', 'user', (call) => {
    // The page also sends the ids of earlier cases. Refused ones are only withdrawn when no other case is open, because the
    // platform may be looking into them.
    const named = needServes(call)
    const open = named.filter(({ serve }) => isServeOpen(serve))
    const toWithdraw = open.length ? open : named.filter(({ serve }) => serve.step === 'refused')
    if (!toWithdraw.length) throw refuse('售后已经完成，不能撤销')
    for (const { order, serve } of toWithdraw) withdraw(platform, order, serve)
    return ok(null, '已取消售后')
  })

  api.post('/takeout/order/serveOrder/interfere/:ids', 'user', (call) => {
    const refused = needServes(call).filter(({ serve }) => serve.step === 'refused' && !serve.interfere)
    if (!refused.length) throw refuse('当前售后不能申请平台介入')
    for (const { order, serve } of refused) appealToPlatform(platform, order, serve)
    return ok(null, '已申请平台介入')
  })

  acceptReviews(platform, takeout, {
    orders: takeoutOrders,
    check({ pay, status }) {
      if (pay !== 'paid' || status !== 6) throw refuse('订单完成后才能评价')
    },
  })
}
