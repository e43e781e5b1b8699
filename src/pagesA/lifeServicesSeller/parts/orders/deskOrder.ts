/** A merchant's order or refund application with its JSON texts parsed, and the appointment that its card shows. */
import type { OrderedService, Person, StoreOrder, StoreRefund, StoreTicket } from '@/api/lifeStoreOrders'
import { latestArrival } from '@/components/localConsole/bookings/clock'
import { readContact, readGoods } from '@/components/localConsole/bookings/records'
import { isSameId, type Id } from '@/core/request'

export interface Appointment extends Pick<StoreTicket, 'id' | 'code' | 'date' | 'onSiteAppointment'> {
  status: number
  isInShop: boolean
  contact: ReturnType<typeof readContact>
  reports: StoreTicket['employeeAppointmentList']
  /** 0 requested, 1 won, 2 lost. Undefined until the merchant asks for arbitration. */
  arbitration?: number
  child?: { id: Id; prodName: string; staffNeeded: number; staff: Person[]; service?: OrderedService }
}

export interface DeskOrder extends Pick<StoreOrder, 'id' | 'createTime' | 'orderNumber' | 'refundTime' | 'refundPrice'> {
  /** An application has an `id` of its own. */
  orderId: Id
  /** Undefined for a refund application. */
  payStatus?: number
  remark: string
  customer: { consignee: string; phone: string }
  userIndex: Person
  appointments: Appointment[]
  /** Index of the appointment that the card shows, or -1. */
  active: number
  /** 2 waits for the shop, 3 refunded, 4 refused. */
  serveStatus?: number
  application?: Pick<StoreRefund, 'supplement' | 'supplementPic' | 'rejectReason' | 'reasonPic'>
}

function readAppointments(tickets: StoreOrder['qmOrderOsaList'], children: StoreOrder['childOrderList']): Appointment[] {
  return (tickets ?? []).map(
    ({ id, code, date, onSiteAppointment, status, osaUser, employeeAppointmentList, qmArbitration, childOrderId }) => {
      const child = children?.find((one) => isSameId(one.id, childOrderId))
      return {
        id,
        code,
        date,
        onSiteAppointment,
        status: Number(status),
        isInShop: Number(child?.serviceType) === 1,
        contact: readContact(osaUser),
        reports: employeeAppointmentList ?? [],
        arbitration: qmArbitration && Number(qmArbitration.status ?? 0),
        child: child && { id: child.id, ...readGoods(child.goodsInfo), staff: child.userIndexList ?? [], service: child.qmProd },
      }
    },
  )
}

const findActive = (appointments: Appointment[]) => appointments.findIndex(({ isInShop, status }) => isInShop || ![2, 3].includes(status))

export function readTickets({
  qmOrderOsaList,
  childOrderList,
}: Pick<StoreOrder, 'qmOrderOsaList' | 'childOrderList'>): Pick<DeskOrder, 'appointments' | 'active'> {
  const appointments = readAppointments(qmOrderOsaList, childOrderList)
  return { appointments, active: findActive(appointments) }
}

export function readOrder(order: StoreOrder): DeskOrder {
  const { id, createTime, orderNumber, refundTime, refundPrice, remark, qmOrderInfo, userIndex, serveStatus } = order
  return {
    id, orderId: id, createTime, orderNumber, refundTime, refundPrice, remark, userIndex,
    ...readTickets(order),
    payStatus: Number(order.payStatus),
    customer: { consignee: qmOrderInfo?.consignee ?? '', phone: qmOrderInfo?.phone ?? '' },
    serveStatus: serveStatus && Number(serveStatus),
  } // prettier-ignore
}

export function readRefund(refund: StoreRefund): DeskOrder {
  const { id, createTime, userIndex, qmOrder, qmOrderOsa, qmChildOrder, serveStatus, supplement, supplementPic, rejectReason, reasonPic } =
    refund
  const appointments = readAppointments(qmOrderOsa ? [qmOrderOsa] : [], qmChildOrder ? [qmChildOrder] : [])
  const { userName = '', phone = '' } = appointments[0]?.contact ?? {}
  return {
    id, createTime, userIndex, appointments,
    orderId: qmOrder?.id ?? id,
    orderNumber: qmOrder?.orderNumber ?? '',
    remark: '',
    customer: { consignee: userName, phone },
    active: findActive(appointments),
    serveStatus: Number(serveStatus),
    application: { supplement, supplementPic, rejectReason, reasonPic },
  } // prettier-ignore
}

export const activeOf = ({ appointments, active }: Pick<DeskOrder, 'appointments' | 'active'>): Appointment | undefined =>
  appointments[active]

/** Whether a tap can select the appointment. Home visits that are not booked yet cannot be selected. */
export const isSelectable = ({ isInShop, status }: Appointment) => isInShop || status !== 3

/** The time and contact of a home visit. Undefined for a service at the shop, and before the visit is booked. */
export const visitOf = ({ isInShop, date, onSiteAppointment, contact }: Appointment) =>
  isInShop || !onSiteAppointment ? undefined : { date, start: onSiteAppointment.start, contact }

/** The time of day by which staff must arrive, or finish their work. */
export function dueTime({ onSiteAppointment, status, reports }: Appointment): string | undefined {
  if (!onSiteAppointment) return undefined
  const { start, end } = onSiteAppointment
  if (status === 1 || status === 6) return latestArrival(start, end)
  const isDone = reports.length > 0 && reports.every(({ endServiceTime }) => endServiceTime)
  return status === 5 && !isDone ? end : undefined
}
