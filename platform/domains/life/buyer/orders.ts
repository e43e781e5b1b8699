import QRCode from 'qrcode'
import { addresses } from '../../../addresses'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { serveOrderLists } from '../../localShops/orderLists'
import { cancelUnpaid, servePayments } from '../../localShops/orders'
import { scoresOf } from '../../localShops/reviews'
import { locateRegion, regionAt } from '../../places/map/regionsOnMap'
import { addressOf } from '../lifecycle/shopAddress'
import { refundOnExpiry } from '../lifecycle/afterSales'
import { statusOf, toBuyerOrder } from '../lifecycle/showOrder'
import { createBooking } from '../lifecycle/slots'
import { currentServe, changeStatus, isDone, isSimulated, isRefunded, needStatus, checkDeadline } from '../lifecycle/ticketLife'
import { redeem } from '../lifecycle/redeem'
import { life } from '../family'
import { findTicket, lifeOrders, type LifeOrder } from '../records/orders'
import { lifeServices } from '../records/services'
import { lifeShops } from '../records/shops'
import { makeTickets, type TicketStatus } from '../records/tickets'
import { readContact } from './addresses'

export const awaitsReview = ({ pay, tickets, isReviewed }: LifeOrder) =>
  pay === 'paid' &&
  !isReviewed &&
  tickets.some((ticket) => isDone(ticket) || ticket.status === 5) &&
  tickets.every((ticket) => (isDone(ticket) && !currentServe(ticket)) || isRefunded(ticket))

/** Filters of the order lists, by the number that the app sends. */
const filters: Record<string, (order: LifeOrder) => boolean> = {
  2: (order) => order.pay === 'paid' && statusOf(order) < 3,
  3: awaitsReview,
  4: ({ tickets }) => tickets.some(currentServe),
}

/** The buyer's orders with their tickets and appointments. */
export function serveLifeBuyerOrders(platform: Platform, refillBasket: (userId: number, lines: LifeOrder['lines']) => void) {
  const { api, site, db } = platform
  const needOrder = ({ user, text }: Call<'user'>, field: string) => db(lifeOrders).need(text(field), '订单不存在', { userId: user.id })

  function needTicket({ user, number }: Call<'user'>, field: string) {
    const found = findTicket(db, number(field))
    if (found?.order.userId !== user.id) throw refuse('券码不存在')
    return found
  }

  servePayments(platform, life, {
    id: 'lifeServices',
    name: '生活服务订单',
    orders: lifeOrders,
    onPaid(order) {
      order.tickets = makeTickets(order, (id) => db(lifeServices).need(id, '服务不存在'))
      for (const ticket of order.tickets) refundOnExpiry(platform, { order, ticket })
    },
  })

  serveOrderLists(platform, life, { orders: lifeOrders, filters, show: toBuyerOrder })

  api.get('/city/order/get/:id', 'user', (call) => ok(toBuyerOrder(platform, needOrder(call, 'id'))))

  const needByNumber = ({ user, text }: Call<'user'>) => {
    const order = db(lifeOrders).find({ userId: user.id, orderNumber: text('orderNumber') })
    if (!order) throw refuse('订单不存在')
    return order
  }

  api.get('/city/order/getId/:orderNumber', 'user', (call) => ok(toBuyerOrder(platform, needByNumber(call))))

  api.post('/city/order/qrcode', 'user', async (call) => {
    const order = needByNumber(call)
    const ticket = order.tickets.find(({ code }) => code === call.text('code'))
    if (!ticket) throw refuse('券码不存在')
    const picture = await QRCode.toDataURL(JSON.stringify({ code: ticket.code }), { width: 320, margin: 1 })
    return ok({ qrCode: picture.replace('data:image/png;base64,', '') })
  })

  // The simulated counter, which scans codes for shops without an owner.
  site.post(`${addresses.counter}/scan`, 'anyone', ({ text }) => {
    const order = db(lifeOrders).find(({ tickets }) => tickets.some(({ code }) => code === text('code')))
    if (!order) throw refuse('券码不存在')
    if (!isSimulated(platform, order)) throw refuse('请由商家在商家端扫码核销')
    redeem(platform, order.shopId, text('code'))
    return ok(null, '核销成功')
  })

  api.post('/city/basket/order/again', 'user', (call) => {
    refillBasket(call.user.id, needOrder(call, 'orderId').lines)
    return ok(null)
  })

  api.post('/city/order/cancel', 'user', (call) => {
    const order = needOrder(call, 'orderId')
    if (order.pay !== 'open') throw refuse(order.pay === 'paid' ? '订单已支付，请申请退款' : '订单已取消')
    cancelUnpaid(platform, life, order, 'cancelled')
    return ok(null, '订单已取消')
  })

  api.post('/city/order/confirm', 'user', (call) => {
    const found = needTicket(call, 'osaId')
    needStatus(found.ticket, [1, 5, 6], '该服务还不能确认完成')
    changeStatus(platform, found, 4)
    return ok(null, '已确认完成')
  })

  // Appointments.

  function serveBooking(path: string, statuses: TicketStatus[]) {
    api.post(`/city/order/osa/${path}`, 'user', (call) => {
      const found = needTicket(call, 'id')
      const { order, ticket } = found
      if (ticket.serviceType !== 2) throw refuse('到店服务无需预约')
      needStatus(ticket, statuses, '该券当前不能预约')
      if (ticket.status === 1 || ticket.status === 6) checkDeadline(platform, ticket)
      const service = db(lifeServices).need(order.lines.find(({ id }) => id === ticket.lineId)?.goodsId, '服务不存在')
      const { osaUserObj } = Object(call.body) as { osaUserObj?: unknown }
      const contact = readContact(platform, call.user.id, db(lifeShops).need(order.shopId, '店铺不存在'), ticket, osaUserObj)
      const booking = createBooking(platform, service, ticket, call.text('date'), call.number('osaId'))
      // The assigned staff may not be free at the new time.
      Object.assign(ticket, { contact, booking, jobs: [] })
      changeStatus(platform, found, 1)
      return ok(null, '预约成功')
    })
  }
  // Both requests can move an appointment that has staff assigned (6).
  serveBooking('add', [2, 3, 6])
  serveBooking('update', [1, 6])

  api.post('/city/order/osa/cancel', 'user', (call) => {
    const found = needTicket(call, 'orderOsaId')
    needStatus(found.ticket, [1, 6], '该预约不能取消')
    checkDeadline(platform, found.ticket)
    found.ticket.jobs = []
    changeStatus(platform, found, 2)
    return ok(null, '预约已取消')
  })

  // Shops where the tickets can be used. The request has a city but no position, so the distance is 0.

  api.post('/city/business/available', 'user', (call) => {
    const shop = db(lifeShops).need(needOrder(call, 'orderId').shopId, '店铺不存在')
    const isMatch = shop.businessName.includes(call.text('businessName')) && regionAt(shop).city.includes(call.text('cityName'))
    if (!isMatch) return ok([])
    return ok([
      {
        id: shop.id,
        businessName: shop.businessName,
        businessPic: shop.logoPic,
        ...addressOf(shop).names,
        dis: '0',
        phone: shop.phone ?? '',
        score: scoresOf(platform, life, shop.id).score,
      },
    ])
  })

  api.post('/city/order/getLon', 'user', ({ text }) => {
    const position = locateRegion(text('address'))
    if (!position) throw refuse('没有找到该地区')
    return ok({ lon: position.longitude, lat: position.latitude })
  })
}
