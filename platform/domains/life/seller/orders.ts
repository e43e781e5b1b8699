import type { StoreReservation } from '@/api/lifeStoreOrders'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { occupiesSlot } from '../lifecycle/slots'
import { agreeToServe, askForArbitration, awaitsShop, cancelByShop, refuseServe } from '../lifecycle/afterSales'
import { childrenOf, toStoreOrder, toStoreRefund, toStoreTicket } from '../lifecycle/showStoreOrder'
import { currentServe, isRefunded, needStatus } from '../lifecycle/ticketLife'
import { redeem } from '../lifecycle/redeem'
import { findTicket, findTicketOfJobOrCase, lifeOrders, listTickets, type LifeOrder } from '../records/orders'
import { isOrderId, startOf, type Ticket } from '../records/tickets'

const role = 'lifeSeller'
const base = '/city-store/order'

const inStatus =
  (...statuses: number[]) =>
  (ticket: Ticket) =>
    statuses.includes(ticket.status) && !isRefunded(ticket)

/** An order is in a list if one of its tickets matches. */
const listFilters = {
  osaList: inStatus(1, 6),
  inProgressList: inStatus(5),
  finishedList: inStatus(4),
  abnormalList: ({ status }: Ticket) => status === 9,
}

/** New orders are unpaid, or have open tickets and none that is assigned or in progress. */
const isNew = ({ pay, tickets }: LifeOrder) =>
  pay === 'open' || (pay === 'paid' && tickets.some(inStatus(1, 2, 3)) && !tickets.some(inStatus(5, 6)))

const isBookedFor = (date: string) => (ticket: Ticket) => occupiesSlot(ticket) && ticket.booking?.date === date

/** These lists are sorted by the next appointment. Orders without one come last. */
const appointmentLists = ['list', 'osaList']
const findNextStart = ({ tickets }: LifeOrder, matches: (ticket: Ticket) => unknown) =>
  [...tickets.filter(matches).map(startOf), startOf({})].sort()[0]!

export function matchesKeyword({ orderNumber, contact, lines, tickets }: LifeOrder, text: string) {
  const names = [
    orderNumber,
    ...[contact, ...tickets.map((ticket) => ticket.contact)].flatMap((one) => [one?.userName, one?.phone, one?.address]),
    ...lines.map(({ prodName }) => prodName),
    ...tickets.map(({ code }) => code),
  ]
  return names.some((name) => name?.toLowerCase().includes(text.toLowerCase()))
}

/** A shop's orders in the merchant's console. */
export function serveLifeSellerOrders(platform: Platform) {
  const { storeApi, db } = platform

  function serveList(path: string, isListed: (order: LifeOrder) => boolean, matches: (ticket: Ticket) => unknown) {
    storeApi.get(`${base}/${path}`, role, (call) => {
      const day = call.text('date') && isBookedFor(call.text('date'))
      const found = db(lifeOrders).list(
        (order) =>
          order.shopId === call.shopId && matchesKeyword(order, call.text('keyword')) && (day ? order.tickets.some(day) : isListed(order)),
      )
      const isNext = day || (appointmentLists.includes(path) && matches)
      found.sort((a, b) => (isNext ? findNextStart(a, isNext).localeCompare(findNextStart(b, isNext)) : 0) || b.createdAt - a.createdAt)
      return rows(found, call, (order) => toStoreOrder(platform, order, day || matches))
    })
  }
  serveList('list', isNew, inStatus(1))
  for (const [path, matches] of Object.entries(listFilters)) serveList(path, ({ tickets }) => tickets.some(matches), matches)

  // Codes and appointments.

  storeApi.post(`${base}/osaCode`, role, ({ shopId, text }) => {
    redeem(platform, shopId, text('code'))
    return ok(null, '验券成功')
  })

  storeApi.get(`${base}/cancelOrder`, role, ({ shopId, text }) => {
    const [found] = listTickets(db, shopId, ({ code }) => code === text('code'))
    if (!found) throw refuse('订单不存在')
    needStatus(found.ticket, [1, 6], '只有已预约、未开始的服务可以取消')
    cancelByShop(platform, found)
    return ok(null, '取消成功')
  })

  storeApi.get(`${base}/applyArbitration`, role, ({ shopId, number }) => {
    const found = findTicket(db, number('orderOsaId'))
    if (found?.order.shopId !== shopId) throw refuse('订单不存在')
    askForArbitration(platform, found)
    return ok(null, '申请成功')
  })

  storeApi.get(`${base}/calendarOsaList`, role, ({ shopId, text }) => {
    const days = listTickets(db, shopId, occupiesSlot).map(({ ticket }) => ticket.booking?.date ?? '')
    return ok([...new Set(days)].filter((day) => day.startsWith(`${text('date')}-`)).sort())
  })

  storeApi.get(`${base}/calendarOsaDayList`, role, ({ shopId, text }) => {
    const found = listTickets(db, shopId, isBookedFor(text('date')))
    found.sort((a, b) => a.ticket.booking!.start.localeCompare(b.ticket.booking!.start))
    return ok(
      found.map(({ order, ticket }): StoreReservation => ({
        ...toStoreTicket(ticket),
        qmChildOrder: childrenOf(platform, order).find(({ id }) => id === ticket.id)!,
      })),
    )
  })

  // Refunds.

  storeApi.get('/city-store/serveOrder/list', role, (call) => {
    const found = listTickets(db, call.shopId, (ticket, order) => currentServe(ticket) && matchesKeyword(order, call.text('keyword'))).map(
      (one) => ({ ...one, serve: currentServe(one.ticket)! }),
    )
    // Cases that wait for the shop's decision come first.
    found.sort((a, b) => Number(awaitsShop(b.serve)) - Number(awaitsShop(a.serve)) || b.serve.appliedAt - a.serve.appliedAt)
    return rows(found, call, ({ serve, ...one }) => toStoreRefund(platform, one, serve))
  })

  /**
   * The cases that wait for the shop's decision. The refund list sends the id of a case, the calendar pages that of an order with
   * all its cases.
   */
  function needWaiting({ shopId, number }: Call) {
    const id = number('serveOrderId')
    const order = isOrderId(id) ? db(lifeOrders).get(id) : findTicketOfJobOrCase(db, id)?.order
    const waiting = (order?.shopId === shopId ? order.tickets : []).flatMap((ticket) => {
      const serve = currentServe(ticket)
      return serve && awaitsShop(serve) && (isOrderId(id) || serve.id === id) ? [{ found: { order: order!, ticket }, serve }] : []
    })
    if (!waiting.length) throw refuse('没有待处理的退款申请，请刷新后重试')
    return waiting
  }

  storeApi.post('/city-store/serveOrder/agreeRefund', role, (call) => {
    for (const { found, serve } of needWaiting(call)) agreeToServe(platform, found, serve)
    return ok(null, '操作成功')
  })

  storeApi.post('/city-store/serveOrder/refuseRefund', role, (call) => {
    if (!call.text('reason')) throw refuse('请输入拒绝退款原因')
    for (const { found, serve } of needWaiting(call))
      refuseServe(platform, found, serve, call.text('reason').slice(0, 200), call.text('pic'))
    return ok(null, '操作成功')
  })
}
