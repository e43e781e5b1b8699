/** An order as the shop and its staff see it. */
import type { Person, ServiceReports, StoreChildOrder, StoreOrder, StoreRefund, StoreTicket } from '@/api/lifeStoreOrders'
import type { EmployeeAppointment } from '@/api/lifeStoreStaff'
import type { Platform } from '../../../platform'
import { formatOptionalTime, formatTime } from '../../../times'
import type { OrderLine } from '../../localShops/records'
import { toYuan } from '../../money/cents'
import { users } from '../../people/records'
import type { OrderTicket, LifeOrder } from '../records/orders'
import { lifeServices } from '../records/services'
import { startOf, type Job, type AfterSalesCase, type Ticket } from '../records/tickets'
import { serviceTexts } from './serviceTexts'
import { isAllRefunded, payStatusOf } from './showOrder'
import { currentServe, isRefunded } from './ticketLife'

/** `userName` is the nickname too, because login names are not shown to others. */
export function toPerson({ db }: Platform, userId: number, phone?: string): Person {
  const user = db(users).get(userId)
  const nickName = user?.nickName ?? ''
  return {
    id: userId,
    userName: nickName,
    nickName,
    avatar: user?.avatar ?? '',
    phonenumber: phone ?? (user?.phone || `0001000${String(userId).padStart(4, '0')}`),
  }
}

function toChild(platform: Platform, line: OrderLine, ticket?: Ticket): StoreChildOrder {
  const service = platform.db(lifeServices).get(line.goodsId)
  const { goodsId: prodId, skuId, prodName, skuName, pic } = line
  const info = {
    prodId,
    skuId,
    prodName,
    skuName,
    skuPic: pic,
    skuNum: ticket ? 1 : line.num,
    skuPrice: toYuan(line.price),
    employeeNum: ticket?.staffNeeded ?? service?.employeeNum ?? 1,
  }
  return {
    id: ticket?.id ?? line.id,
    serviceType: ticket?.serviceType ?? service?.serviceType ?? 1,
    goodsInfo: JSON.stringify(info),
    userIndexList: (ticket?.jobs ?? []).map(({ userId }) => toPerson(platform, userId)),
    qmProd: {
      prodId,
      prodName,
      price: toYuan(line.price),
      validDay: service?.validDay ?? 0,
      ...(service ? serviceTexts(platform, service) : { content: '[]', onlineReservation: '0', availableUseTime: '' }),
    },
  }
}

const toReports = ({ started, ended, abnormal }: Job): ServiceReports => ({
  ...(started && { startServiceTime: formatOptionalTime(started.at), startServiceEvidence: started.text, startServicePic: started.pics }),
  ...(ended && { endServiceTime: formatOptionalTime(ended.at), endServiceEvidence: ended.text, endServicePic: ended.pics }),
  ...(abnormal && { abnormalTime: formatOptionalTime(abnormal.at), abnormalEvidence: abnormal.text, abnormalPic: abnormal.pics }),
})

export const toStoreTicket = (ticket: Ticket): StoreTicket => ({
  id: ticket.id,
  childOrderId: ticket.id,
  code: ticket.code,
  // The shop sees refunded tickets as cancelled.
  status: isRefunded(ticket) && ticket.status !== 9 ? 7 : ticket.status,
  ...(ticket.booking && {
    date: `${ticket.booking.date} ${ticket.booking.start}`,
    onSiteAppointment: { start: ticket.booking.start.slice(0, 5), end: ticket.booking.end.slice(0, 5) },
  }),
  ...(ticket.contact && { osaUser: JSON.stringify(ticket.contact) }),
  employeeAppointmentList: ticket.jobs.map(toReports),
  ...(ticket.arbitration !== undefined && { qmArbitration: { status: ticket.arbitration } }),
})

/** `serveStatus` as the shop sees it: 2 waits for its decision, 3 is agreed, 4 is refused, 1 needs nothing from it. */
const storeServeStatuses = { applied: 1, reviewed: 2, agreed: 3, refused: 4, paid: 3, withdrawn: 1 } as const
const serveStatusOf = ({ kind, step }: AfterSalesCase) => (kind === 'refund' && step === 'reviewed' ? 1 : storeServeStatuses[step])

/** Whom the shop calls. The contact of a visit may not be that of the order. */
function customerOf(platform: Platform, order: LifeOrder, contact = order.contact) {
  const person = toPerson(platform, order.userId)
  return { consignee: contact?.userName ?? person.nickName, phone: contact?.phone ?? person.phonenumber ?? '' }
}

export const childrenOf = (platform: Platform, { lines, tickets }: LifeOrder) =>
  tickets.length
    ? tickets.map((ticket) =>
        toChild(
          platform,
          lines.find(({ id }) => id === ticket.lineId)!,
          ticket,
        ),
      )
    : lines.map((line) => toChild(platform, line))

export function toStoreOrder(platform: Platform, order: LifeOrder, matches: (ticket: Ticket) => unknown = () => true): StoreOrder {
  const servesOf = (tickets: Ticket[]) => tickets.flatMap((ticket) => currentServe(ticket) ?? [])
  const serves = servesOf(order.tickets)
  const waiting = serves.find((serve) => serveStatusOf(serve) === 2)
  // The refund of one ticket says nothing about the visits of the others.
  const serve = waiting ?? servesOf(order.tickets.filter(matches)).at(-1)
  const tickets = [...order.tickets].sort((a, b) => Number(!!matches(b)) - Number(!!matches(a)) || startOf(a).localeCompare(startOf(b)))
  return {
    id: order.id,
    createTime: formatTime(order.createdAt),
    orderNumber: order.orderNumber,
    payStatus: payStatusOf(order),
    remark: order.remark,
    qmOrderInfo: customerOf(platform, order, tickets[0]?.contact),
    userIndex: toPerson(platform, order.userId),
    childOrderList: childrenOf(platform, order),
    qmOrderOsaList: tickets.map(toStoreTicket),
    ...(serve && { serveStatus: serveStatusOf(serve) }),
    ...(isAllRefunded(order) && {
      refundTime: formatOptionalTime(Math.max(...serves.map(({ paidAt }) => paidAt))),
      refundPrice: toYuan(order.refunded),
    }),
  }
}

export function toStoreRefund(platform: Platform, { order, ticket }: OrderTicket, serve: AfterSalesCase): StoreRefund {
  // Tickets used at the shop have no contact, but the console reads the customer's name from `osaUser`.
  const { consignee, phone } = customerOf(platform, order)
  const contact = ticket.contact ?? { userName: consignee, phone, address: '', distance: 0 }
  return {
    id: serve.id,
    createTime: formatOptionalTime(serve.appliedAt),
    serveStatus: serveStatusOf(serve),
    price: toYuan(serve.amount),
    supplement: [serve.reason, serve.supplement].filter(Boolean).join('：'),
    supplementPic: serve.supplementPic,
    rejectReason: serve.rejectReason,
    reasonPic: serve.rejectPic,
    userIndex: toPerson(platform, order.userId),
    qmChildOrder: toChild(
      platform,
      order.lines.find(({ id }) => id === ticket.lineId)!,
      ticket,
    ),
    qmOrderOsa: { ...toStoreTicket(ticket), osaUser: JSON.stringify(contact) },
    qmOrder: { id: order.id, orderNumber: order.orderNumber },
  }
}

export function toAppointment(platform: Platform, { order, ticket }: OrderTicket, job: Job): EmployeeAppointment {
  const orderOsa = toStoreTicket(ticket)
  return {
    id: job.id,
    employeeId: job.employeeId,
    orderId: order.id,
    orderOsaId: ticket.id,
    childOrderId: ticket.id,
    date: ticket.booking!.date,
    startHour: ticket.booking!.start,
    endHour: ticket.booking!.end,
    ...toReports(job),
    order: {
      id: order.id,
      createTime: formatTime(order.createdAt),
      orderNumber: order.orderNumber,
      remark: order.remark,
      userIndex: toPerson(platform, order.userId),
    },
    // The staff's app shows an abnormal appointment as an assigned one.
    orderOsa: { ...orderOsa, status: ticket.status === 9 ? 6 : orderOsa.status },
    childOrder: toChild(
      platform,
      order.lines.find(({ id }) => id === ticket.lineId)!,
      ticket,
    ),
  }
}
