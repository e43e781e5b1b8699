import type { StoreWriteOff } from '@/api/lifeStoreOrders'
import type { Platform } from '../../../platform'
import { ok, rows } from '../../../replies'
import { dayBreak, formatTime } from '../../../times'
import { toPay } from '../../localShops/orders'
import { sumOf, toYuan } from '../../money/cents'
import { childrenOf, toStoreTicket } from '../course/showWork'
import { isDone, isRefunded } from '../course/ticketLife'
import { lifeOrders, listTickets, type LifeOrder } from '../records/orders'
import type { Ticket } from '../records/tickets'

const role = 'lifeSeller'
const base = '/city-store/order'

const isUsed = ({ writtenOffAt, completedAt }: Ticket) => writtenOffAt > 0 || completedAt > 0
const worth = (tickets: Ticket[]) => toYuan(sumOf(tickets, ({ paid }) => paid))

/** The lists of written-off tickets, by their number. */
const lists: Record<string, (ticket: Ticket) => boolean> = {
  1: (ticket) => !isUsed(ticket) && !isRefunded(ticket),
  2: (ticket) => isUsed(ticket) && !isRefunded(ticket),
  3: isRefunded,
}

/** What a shop has sold, written off and earned. */
export function lifeIncome(platform: Platform) {
  const { storeApi, db, schedule } = platform
  const paidOrders = (shopId: number, month = '') =>
    db(lifeOrders).list((order) => order.shopId === shopId && order.pay === 'paid' && formatTime(order.paidAt).startsWith(month))
  const ticketsOf = (orders: LifeOrder[]) => orders.flatMap(({ tickets }) => tickets)
  const income = ({ tickets }: LifeOrder) => worth(tickets.filter((ticket) => !isRefunded(ticket)))

  storeApi.get(`${base}/yesterdayOrder`, role, ({ shopId }) => {
    const today = dayBreak(schedule.now())
    const yesterday = new Date(today).setDate(new Date(today).getDate() - 1)
    const isYesterday = (time: number) => time >= yesterday && time < today
    const used = listTickets(db, shopId, ({ writtenOffAt, completedAt }) => isYesterday(writtenOffAt || completedAt)).map(
      ({ ticket }) => ticket,
    )
    const orders = paidOrders(shopId)
    const sold = orders.filter(({ paidAt }) => isYesterday(paidAt))
    return ok({
      price: worth(used),
      allPayPrice: toYuan(sumOf(sold, toPay)),
      sum: used.length,
      allSum: ticketsOf(sold).length,
      allPrice: toYuan(sumOf(orders, toPay)),
    })
  })

  storeApi.get(`${base}/writeOff`, role, (call) => {
    const isMeant = lists[call.text('type')] ?? (() => true)
    const found = paidOrders(call.shopId).filter(({ tickets }) => tickets.some(isMeant))
    return rows(
      found.sort((a, b) => b.paidAt - a.paidAt),
      call,
      (order): StoreWriteOff => {
        const ids = new Set(order.tickets.filter(isMeant).map(({ id }) => id))
        return {
          id: order.id,
          orderNumber: order.orderNumber,
          totalPrice: toYuan(toPay(order)),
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
          Math.max(order.paidAt, ...order.tickets.map(({ writtenOffAt, completedAt }) => Math.max(writtenOffAt, completedAt))),
        ),
        income: income(order),
      }),
    ),
  )

  storeApi.get(`${base}/saleStatistics`, role, ({ shopId, text }) => {
    const month = ticketsOf(paidOrders(shopId, text('date')))
    const isEarned = (ticket: Ticket) => isDone(ticket) && !isRefunded(ticket)
    return ok({
      allIncome: worth(ticketsOf(paidOrders(shopId)).filter(isEarned)),
      income: worth(month.filter(isEarned)),
      waitIncome: worth(month.filter((ticket) => !isDone(ticket) && !isRefunded(ticket))),
      loseIncome: worth(month.filter(isRefunded)),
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
