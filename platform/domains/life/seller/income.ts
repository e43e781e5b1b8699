import type { RedemptionOrder } from '@/api/lifeStoreOrders'
import type { Platform } from '../../../platform'
import { ok, rows } from '../../../replies'
import { startOfDay, formatTime } from '../../../times'
import { totalDue } from '../../localShops/orders'
import { sumOf, toYuan } from '../../money/cents'
import { childrenOf, toStoreTicket } from '../lifecycle/showStoreOrder'
import { isDone, isRefunded } from '../lifecycle/ticketLife'
import { lifeOrders, listTickets, type LifeOrder } from '../records/orders'
import type { Ticket } from '../records/tickets'

const role = 'lifeSeller'
const base = '/city-store/order'

const isUsed = ({ redeemedAt, completedAt }: Ticket) => redeemedAt > 0 || completedAt > 0
const totalPaid = (tickets: Ticket[]) => toYuan(sumOf(tickets, ({ paid }) => paid))

/** Filters of the ticket list, by `type`: unused, used, refunded. */
const filters: Record<string, (ticket: Ticket) => boolean> = {
  1: (ticket) => !isUsed(ticket) && !isRefunded(ticket),
  2: (ticket) => isUsed(ticket) && !isRefunded(ticket),
  3: isRefunded,
}

/** A shop's sales, used tickets and income. */
export function serveLifeIncome(platform: Platform) {
  const { storeApi, db, schedule } = platform
  const paidOrders = (shopId: number, month = '') =>
    db(lifeOrders).list((order) => order.shopId === shopId && order.pay === 'paid' && formatTime(order.paidAt).startsWith(month))
  const ticketsOf = (orders: LifeOrder[]) => orders.flatMap(({ tickets }) => tickets)
  const income = ({ tickets }: LifeOrder) => totalPaid(tickets.filter((ticket) => !isRefunded(ticket)))

  storeApi.get(`${base}/yesterdayOrder`, role, ({ shopId }) => {
    const today = startOfDay(schedule.now())
    const yesterday = new Date(today).setDate(new Date(today).getDate() - 1)
    const isYesterday = (time: number) => time >= yesterday && time < today
    const used = listTickets(db, shopId, ({ redeemedAt, completedAt }) => isYesterday(redeemedAt || completedAt)).map(
      ({ ticket }) => ticket,
    )
    const orders = paidOrders(shopId)
    const sold = orders.filter(({ paidAt }) => isYesterday(paidAt))
    return ok({
      price: totalPaid(used),
      allPayPrice: toYuan(sumOf(sold, totalDue)),
      sum: used.length,
      allSum: ticketsOf(sold).length,
      allPrice: toYuan(sumOf(orders, totalDue)),
    })
  })

  storeApi.get(`${base}/writeOff`, role, (call) => {
    const matches = filters[call.text('type')] ?? (() => true)
    const found = paidOrders(call.shopId).filter(({ tickets }) => tickets.some(matches))
    return rows(
      found.sort((a, b) => b.paidAt - a.paidAt),
      call,
      (order): RedemptionOrder => {
        const ids = new Set(order.tickets.filter(matches).map(({ id }) => id))
        return {
          id: order.id,
          orderNumber: order.orderNumber,
          totalPrice: toYuan(totalDue(order)),
          childOrderList: childrenOf(platform, order).filter(({ id }) => ids.has(Number(id))),
          qmOrderOsaList: order.tickets
            .filter(({ id }) => ids.has(id))
            .map((ticket) => ({ ...toStoreTicket(ticket), ...(isRefunded(ticket) && { status: 7 as const }) })),
        }
      },
    )
  })

  storeApi.get(`${base}/saleList`, role, (call) =>
    rows(
      paidOrders(call.shopId, call.text('date')).sort((a, b) => b.paidAt - a.paidAt),
      call,
      (order) => ({
        id: order.id,
        orderNumber: order.orderNumber,
        updateTime: formatTime(
          Math.max(order.paidAt, ...order.tickets.map(({ redeemedAt, completedAt }) => Math.max(redeemedAt, completedAt))),
        ),
        income: income(order),
      }),
    ),
  )

  storeApi.get(`${base}/saleStatistics`, role, ({ shopId, text }) => {
    const month = ticketsOf(paidOrders(shopId, text('date')))
    const isEarned = (ticket: Ticket) => isDone(ticket) && !isRefunded(ticket)
    return ok({
      allIncome: totalPaid(ticketsOf(paidOrders(shopId)).filter(isEarned)),
      income: totalPaid(month.filter(isEarned)),
      waitIncome: totalPaid(month.filter((ticket) => !isDone(ticket) && !isRefunded(ticket))),
      loseIncome: totalPaid(month.filter(isRefunded)),
    })
  })

  storeApi.get(`${base}/saleInfo`, role, ({ shopId, text }) => {
    const order = db(lifeOrders).need(text('orderId'), '订单不存在', { shopId, pay: 'paid' })
    return ok({
      income: income(order),
      orderNumber: order.orderNumber,
      orderTime: formatTime(order.createdAt),
      childOrderList: childrenOf(platform, order),
      qmOrderOsaList: order.tickets.map(toStoreTicket),
    })
  })
}
