/** An order as its buyer sees it. */
import type { CityOrder, ServiceTicket, TicketServeOrder } from '@/api/lifeServicesOrders'
import type { Platform } from '../../../platform'
import { formatOptionalTime, formatTime } from '../../../times'
import { payStatuses, showLine, showOrder } from '../../localShops/orderLists'
import { payUntil } from '../../localShops/orders'
import { showServe } from '../../localShops/afterSales'
import { toYuan } from '../../money/cents'
import type { LifeOrder } from '../records/orders'
import { lifeServices } from '../records/services'
import { lifeShops } from '../records/shops'
import type { AfterSalesCase, Ticket } from '../records/tickets'
import { addressOf } from './shopAddress'
import { canServe, currentServe, isDone, isRefunded } from './ticketLife'

/**
 * Steps 'reviewed' and 'agreed' share status 2 here. For after-sales cases the schedule below
 * tells them apart, as '2' and '3'.
 */
const serveStatuses = { applied: 1, reviewed: 2, agreed: 2, refused: 4, paid: 3, withdrawn: 5 } as const
const schedules = {
  refund: { applied: '1', reviewed: '2', agreed: '2', refused: '3', paid: '4', withdrawn: '0' },
  afterSale: { applied: '1', reviewed: '2', agreed: '3', refused: '4', paid: '5', withdrawn: '0' },
} as const

const toServeOrder = (ticket: Ticket, serve: AfterSalesCase): TicketServeOrder => ({
  id: serve.id,
  orderOsaId: ticket.id,
  ...showServe(serve),
  serveStatus: serveStatuses[serve.step],
  onlyReturnSchedule: schedules[serve.kind][serve.step],
})

/**
 * The length test is needed because `every` is true for an empty list, and an order without
 * tickets would otherwise count as refunded.
 */
export const isAllRefunded = ({ tickets }: LifeOrder) => tickets.length > 0 && tickets.every(isRefunded)

/**
 * A full refund takes precedence over the stored payment state. A partly refunded order keeps its
 * own.
 */
export const payStatusOf = (order: LifeOrder) => (isAllRefunded(order) ? 4 : payStatuses[order.pay])

/** 1 to be used, 2 under way, 3 complete. */
export function statusOf({ tickets }: LifeOrder): 1 | 2 | 3 {
  // Refunded and done tickets no longer affect the status. If one ticket is done and the other has
  // status 3, the order is 1; if the other has status 6, it is 2. When none are left open the
  // order is 3, but an order without any tickets is 1.
  const open = tickets.filter((ticket) => !isRefunded(ticket) && !isDone(ticket))
  if (tickets.length && !open.length) return 3
  return open.some(({ status }) => ![2, 3].includes(status)) ? 2 : 1
}

/**
 * Builds the buyer's view of one ticket. `endTime` depends on the booking: with one it is the end
 * of the appointment, such as "10:30", and without one it is the moment the ticket expires. A done
 * ticket is shown as 4, whatever its stored status.
 */
function toTicket({ db, schedule }: Platform, order: LifeOrder, ticket: Ticket): ServiceTicket {
  // The ticket must belong to a line of this same order, as the name, price and picture are read
  // from it.
  const line = order.lines.find(({ id }) => id === ticket.lineId)!
  const { booking, contact, endsAt } = ticket
  const serve = currentServe(ticket)
  const validUntil = formatOptionalTime(endsAt)
  return {
    id: ticket.id,
    prodId: line.goodsId,
    prodName: line.prodName,
    prodPic: line.pic || db(lifeServices).get(line.goodsId)?.pic,
    prodPrice: toYuan(line.price),
    code: ticket.code,
    status: isDone(ticket) ? 4 : ticket.status,
    isServe: serve ? '1' : '0',
    ...(serve && { serveStatus: serveStatuses[serve.step] }),
    serviceType: `${ticket.serviceType}`,
    ...(booking ? { date: booking.date, startTime: booking.start.slice(0, 5), endTime: booking.end.slice(0, 5) } : { endTime: validUntil }),
    validUntil,
    address: contact?.address ?? '',
    userName: contact?.userName ?? '',
    userPhone: contact?.phone ?? '',
    actualPay: toYuan(ticket.paid),
    canServe: canServe(ticket, schedule.now()) ? 1 : 0,
    createTime: formatOptionalTime(order.paidAt),
  }
}

/**
 * Joins the order, its shop and its tickets into one record for the buyer. The cases of all
 * tickets are gathered in one list, newest application first, and the higher id goes first when
 * the times are equal.
 */
export function toBuyerOrder(platform: Platform, order: LifeOrder): CityOrder {
  const { db } = platform
  const shop = db(lifeShops).need(order.shopId, '店铺不存在')
  // Withdrawn cases are left out, so an order whose cases were all withdrawn shows `isServe` '0'
  // and an empty case list.
  const standing = order.tickets.flatMap((ticket) =>
    ticket.serves.filter(({ step }) => step !== 'withdrawn').map((serve) => ({ ticket, serve })),
  )
  // The order is valid until its earliest ticket expires. `Math.min` without arguments gives
  // Infinity, so an order without tickets uses 0, which turns into an empty `validDay`.
  const until = order.tickets.length ? Math.min(...order.tickets.map(({ endsAt }) => endsAt)) : 0
  return {
    ...showOrder(order, shop),
    address: addressOf(shop).whole,
    payStatus: payStatusOf(order),
    orderStatus: statusOf(order),
    isServe: standing.length ? '1' : '0',
    // The app offers the payment only when this field is present.
    ...(order.pay === 'open' && { timeoutDate: formatTime(payUntil(order)) }),
    validDay: until ? formatOptionalTime(until).slice(0, 10) : '',
    orderChildList: order.lines.map((line) => ({
      ...showLine(line),
      serviceType: db(lifeServices).get(line.goodsId)?.serviceType ?? 1,
    })),
    qmOrderInfo: {
      transType: '2',
      orderStatus: statusOf(order),
      consignee: order.contact?.userName ?? '',
      phone: order.contact?.phone ?? '',
      address: order.contact?.address ?? '',
      distance: order.contact?.distance ?? 0,
      remark: order.remark,
    },
    qmOrderOsa: order.tickets.map((ticket) => toTicket(platform, order, ticket)),
    qmServeOrderList: standing
      .sort((a, b) => b.serve.appliedAt - a.serve.appliedAt || b.serve.id - a.serve.id)
      .map(({ ticket, serve }) => toServeOrder(ticket, serve)),
  }
}
