import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { applyForAfterSale, applyForRefund, appealToPlatform, withdraw } from '../lifecycle/afterSales'
import { findTicketOfJobOrCase, lifeOrders } from '../records/orders'

// The pages show a text field for the last reason of each list, which they know by its id: 9 and 110.
const refundReasons = [
  '计划有变，不需要了',
  '买多了、买错了',
  '约不到合适的时间',
  '商家联系不上',
  '商家要求退款',
  '找到更合适的服务',
  '优惠没有用上',
  '地址不方便',
  '其他原因',
]
const serveReasons = ['服务质量不符合预期', '服务人员迟到', '服务未完成', '与描述不符', '造成物品损坏', '服务态度差', '现场加价']

const toOptions = (reasons: string[], first: number) => reasons.map((content, index) => ({ id: first + index, content }))

/** Refunds of unused tickets, and after-sales cases of used ones. */
export function serveLifeAfterSales(platform: Platform) {
  const { api, db } = platform

  api.get('/city/order/serveOrder/return/config', 'anyone', () => ok({ refundReason: toOptions(refundReasons, 1) }))
  api.get('/city/order/serveOrder/return/serve/config', 'anyone', () =>
    ok({ serveReason: [...toOptions(serveReasons, 101), { id: 110, content: '其他原因' }] }),
  )

  function readApplication({ user, text, list }: Call<'user'>) {
    const order = db(lifeOrders).need(text('orderId'), '订单不存在', { userId: user.id })
    const wanted = new Set(list('orderOsaIds').map(Number))
    const tickets = order.tickets.filter(({ id }) => wanted.has(id))
    if (!wanted.size || tickets.length < wanted.size) throw refuse('请选择要退款的服务')
    if (!text('applyReason')) throw refuse('请选择退款原因')
    return { order, tickets, reason: text('applyReason').slice(0, 100) }
  }

  api.post('/city/order/refund', 'user', (call) => {
    const { order, tickets, reason } = readApplication(call)
    applyForRefund(platform, order, tickets, reason)
    return ok(null, '申请已提交')
  })

  api.post('/city/order/serveOrder', 'user', (call) => {
    const { order, tickets, reason } = readApplication(call)
    const supplement = call.text('supplement').slice(0, 200)
    if (!supplement) throw refuse('请填写详细申请说明')
    applyForAfterSale(platform, order, tickets, { reason, supplement, supplementPic: call.text('supplementPic') })
    return ok(null, '申请已提交')
  })

  function needServe({ user, number }: Call<'user'>) {
    const found = findTicketOfJobOrCase(db, number('id'))
    const serve = found?.order.userId === user.id ? found.ticket.serves.find(({ id }) => id === number('id')) : undefined
    if (!found || !serve) throw refuse('售后记录不存在')
    return { found, serve }
  }

  api.delete('/city/order/serveOrder/:id', 'user', (call) => {
    const { found, serve } = needServe(call)
    withdraw(platform, found, serve)
    return ok(null, '已取消售后')
  })

  api.post('/city/order/serveOrder/interfere/:id', 'user', (call) => {
    const { found, serve } = needServe(call)
    appealToPlatform(platform, found, serve)
    return ok(null, '已申请平台介入')
  })
}
