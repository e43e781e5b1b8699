import { randomInt } from 'node:crypto'
import { paidFor } from '../../localShops/orders'
import type { OrderLine } from '../../localShops/records'
import type { LocalServe } from '../../localShops/serves'
import { shareOut, type Cents } from '../../money/cents'
import type { LifeService } from './services'

/**
 * 1 booked, 2 the customer has cancelled the appointment, 3 not used yet, 4 complete, 5 written off, 6 staff assigned,
 * 7 cancelled by the shop, 9 reported as abnormal.
 */
export type TicketStatus = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 9

/** Whom the staff visit, and where. */
export interface Contact {
  userName: string
  phone: string
  address: string
  /** Kilometres from the shop. */
  distance: number
}

export interface Booking {
  /** "2026-05-01" */
  date: string
  /** "09:00:00" */
  start: string
  end: string
  templateId: number
}

export interface Evidence {
  at: number
  text: string
  /** Addresses joined with ",". */
  pics: string
}

/** One employee's part in an appointment. */
export interface Job {
  id: number
  employeeId: number
  userId: number
  started?: Evidence
  ended?: Evidence
  abnormal?: Evidence
}

/** The customer wants money back: for a ticket that was not used, or for a service that was. */
export interface ServeCase extends LocalServe {
  /** A reviewed after-sale waits for the shop. */
  kind: 'refund' | 'afterSale'
}

/** One bought unit of a service. */
export interface Ticket {
  id: number
  lineId: number
  code: string
  serviceType: 1 | 2
  status: TicketStatus
  /** Its part of what was paid. */
  paid: Cents
  staffNeeded: number
  contact?: Contact
  booking?: Booking
  jobs: Job[]
  serves: ServeCase[]
  /** The shop has asked the platform who is right: 0 asked, 1 the shop, 2 the customer. */
  arbitration?: 0 | 1 | 2
  endsAt: number
  writtenOffAt: number
  completedAt: number
  /** Whether the shop has its money. */
  isSettled: boolean
  /** Grows with every change of state: what was planned before does not count. */
  turn: number
}

/** "2026-05-01 09:00:00", to sort by: what has no appointment comes last. */
export const startOf = ({ booking }: Pick<Ticket, 'booking'>) => (booking ? `${booking.date} ${booking.start}` : '9999')

// A ticket's id begins with its order's, and the ids of its jobs and cases with its own. So none of them is ever an order's.
const TICKETS = 10_000
const PARTS = 100

const ticketIdOf = (orderId: number, index: number) => orderId * TICKETS + index
export const orderIdOf = (ticketId: number) => Math.floor(ticketId / TICKETS)
export const ticketIdOfPart = (partId: number) => Math.floor(partId / PARTS)
export const nextPartId = (ticket: Pick<Ticket, 'id'>, parts: { id: number }[]) =>
  Math.max(ticket.id * PARTS - 1, ...parts.map(({ id }) => id)) + 1
export const isOrderId = (id: number) => id < TICKETS * PARTS

const DAY = 24 * 3600_000

interface Bought {
  id: number
  lines: OrderLine[]
  paidAt: number
  contact?: Contact
}

/** Every bought unit becomes a ticket with a code of its own. Together they are worth what was paid. */
export const makeTickets = ({ id, lines, paidAt, contact }: Bought, serviceOf: (serviceId: number) => LifeService): Ticket[] =>
  lines
    .flatMap((line) => {
      const { serviceType, employeeNum, validDay } = serviceOf(line.goodsId)
      const shares = shareOut(
        paidFor(line),
        Array.from({ length: line.num }, () => 1),
      )
      return shares.map((paid) => ({ lineId: line.id, serviceType, paid, staffNeeded: employeeNum, endsAt: paidAt + validDay * DAY }))
    })
    .map((ticket, index) => ({
      ...ticket,
      id: ticketIdOf(id, index),
      code: `${randomInt(100_000, 1_000_000)}${randomInt(100_000, 1_000_000)}`,
      status: 3,
      ...(ticket.serviceType === 2 && contact && { contact }),
      jobs: [],
      serves: [],
      writtenOffAt: 0,
      completedAt: 0,
      isSettled: false,
      turn: 0,
    }))
