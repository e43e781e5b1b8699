import type { StoreReservation } from '@/api/lifeStoreOrders'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { isKept } from '../course/slots'
import { agreeToServe, askForArbitration, awaitsShop, cancelByShop, refuseServe } from '../course/serves'
import { childrenOf, toStoreOrder, toStoreRefund, toStoreTicket } from '../course/showWork'
import { currentServe, isRefunded, needStatus } from '../course/ticketLife'
import { writeOff } from '../course/writeOff'
import { findTicket, findTicketOfPart, lifeOrders, listTickets, type LifeOrder } from '../records/orders'
import { isOrderId, startOf, type Ticket } from '../records/tickets'

const role = 'lifeSeller'
const base = '/city-store/order'

const inStatus =
  (...statuses: number[]) =>
  (ticket: Ticket) =>
    statuses.includes(ticket.status) && !isRefunded(ticket)

/** The tickets that bring an order into a list of the desk. */
const lists = {
  osaList: inStatus(1, 6),
  inProgressList: inStatus(5),
  finishedList: inStatus(4),
  abnormalList: ({ status }: Ticket) => status === 9,
}

/** An order is new until somebody has something to do with it. */
const isNew = ({ pay, tickets }: LifeOrder) =>
  pay === 'open' || (pay === 'paid' && tickets.some(inStatus(1, 2, 3)) && !tickets.some(inStatus(5, 6)))

const isOn = (date: string) => (ticket: Ticket) => isKept(ticket) && ticket.booking?.date === date

/** Where somebody is still to go: the next visit stands first, and orders without a time last. */
const listsToCome = ['list', 'osaList']
const firstStart = ({ tickets }: LifeOrder, isMeant: (ticket: Ticket) => unknown) =>
  [...tickets.filter(isMeant).map(startOf), startOf({})].sort()[0]!

export function hasWords({ orderNumber, contact, lines, tickets }: LifeOrder, text: string) {
  const names = [
    orderNumber,
    contact?.userName,
    contact?.phone,
    contact?.address,
    ...lines.map(({ prodName }) => prodName),
    ...tickets.map(({ code }) => code),
  ]
  return names.some((name) => name?.toLowerCase().includes(text.toLowerCase()))
}

/** A shop's orders, and what its owner does with them. */
export function lifeOrderDesk(platform: Platform) {
  const { storeApi, db } = platform

  function serveList(path: string, isListed: (order: LifeOrder) => boolean, isMeant: (ticket: Ticket) => unknown) {
    storeApi.get(`${base}/${path}`, role, (call) => {
      const day = call.text('date') && isOn(call.text('date'))
      const found = db(lifeOrders).list(
        (order) =>
          order.shopId === call.shopId && hasWords(order, call.text('keyword')) && (day ? order.tickets.some(day) : isListed(order)),
      )
      const isNext = day || (listsToCome.includes(path) && isMeant)
      found.sort((a, b) => (isNext ? firstStart(a, isNext).localeCompare(firstStart(b, isNext)) : 0) || b.createdAt - a.createdAt)
      return rows(found, call, (order) => toStoreOrder(platform, order, day || isMeant))
    })
  }
  serveList('list', isNew, inStatus(1))
  for (const [path, isMeant] of Object.entries(lists)) serveList(path, ({ tickets }) => tickets.some(isMeant), isMeant)

  // Codes and appointments.

  storeApi.post(`${base}/osaCode`, role, ({ shopId, text }) => {
    writeOff(platform, shopId, text('code'))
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
    const days = listTickets(db, shopId, isKept).map(({ ticket }) => ticket.booking?.date ?? '')
    return ok([...new Set(days)].filter((day) => day.startsWith(`${text('date')}-`)).sort())
  })

  storeApi.get(`${base}/calendarOsaDayList`, role, ({ shopId, text }) => {
    const found = listTickets(db, shopId, isOn(text('date')))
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
    const found = listTickets(db, call.shopId, (ticket, order) => currentServe(ticket) && hasWords(order, call.text('keyword'))).map(
      (one) => ({ ...one, serve: currentServe(one.ticket)! }),
    )
    // What waits for the shop comes first.
    found.sort((a, b) => Number(awaitsShop(b.serve)) - Number(awaitsShop(a.serve)) || b.serve.appliedAt - a.serve.appliedAt)
    return rows(found, call, ({ serve, ...one }) => toStoreRefund(platform, one, serve))
  })

  /** The desk names an application; the pages of a day name the order, and mean all that waits there. */
  function needWaiting({ shopId, number }: Call) {
    const id = number('serveOrderId')
    const order = isOrderId(id) ? db(lifeOrders).get(id) : findTicketOfPart(db, id)?.order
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
