import { randomInt } from 'node:crypto'
import { paidFor } from '../../localShops/orders'
import type { OrderLine } from '../../localShops/records'
import type { LocalAfterSalesCase } from '../../localShops/afterSales'
import { splitByWeight, type Cents } from '../../money/cents'
import type { LifeService } from './services'

/**
 * 1 booked, 2 the customer has cancelled the appointment, 3 not used yet, 4 complete, 5 redeemed, 6 staff assigned, 7 cancelled
 * by the shop, 9 reported as abnormal.
 */
export type TicketStatus = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 9

/** The customer's details for a visit. */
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
  /** Picture addresses joined with ",". */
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

/** A request for money back: `refund` for an unused ticket, `afterSale` for a service that took place. */
export interface AfterSalesCase extends LocalAfterSalesCase {
  /** An `afterSale` waits for the shop's decision once it is `reviewed`. */
  kind: 'refund' | 'afterSale'
}

/** One bought unit of a service. */
export interface Ticket {
  id: number
  lineId: number
  code: string
  serviceType: 1 | 2
  status: TicketStatus
  /** The ticket's share of the amount paid. */
  paid: Cents
  staffNeeded: number
  contact?: Contact
  booking?: Booking
  jobs: Job[]
  serves: AfterSalesCase[]
  /** Arbitration that the shop has asked for: 0 pending, 1 decided for the shop, 2 for the customer. */
  arbitration?: 0 | 1 | 2
  endsAt: number
  redeemedAt: number
  completedAt: number
  /** Whether the shop has been paid. */
  isSettled: boolean
  /** Increased with every change of state, which cancels the steps scheduled before. */
  revision: number
}

/** A sort key such as "2026-05-01 09:00:00". Tickets without an appointment come last. */
export const startOf = ({ booking }: Pick<Ticket, 'booking'>) => (booking ? `${booking.date} ${booking.start}` : '9999')

// A ticket's id starts with its order's id, and the ids of its jobs and cases start with the ticket's. So none of them can equal
// an order's id.
const TICKETS = 10_000
const PARTS = 100

const ticketIdOf = (orderId: number, index: number) => orderId * TICKETS + index
export const orderIdOf = (ticketId: number) => Math.floor(ticketId / TICKETS)
export const ticketIdOfPart = (partId: number) => Math.floor(partId / PARTS)
export const nextPartId = (ticket: Pick<Ticket, 'id'>, parts: { id: number }[]) =>
  Math.max(ticket.id * PARTS - 1, ...parts.map(({ id }) => id)) + 1
export const isOrderId = (id: number) => id < TICKETS * PARTS

const DAY = 24 * 3600_000

interface PaidOrder {
  id: number
  lines: OrderLine[]
  paidAt: number
  contact?: Contact
}

/** Creates a ticket with its own code for every unit bought. Their values add up to the amount paid. */
export const makeTickets = ({ id, lines, paidAt, contact }: PaidOrder, serviceOf: (serviceId: number) => LifeService): Ticket[] =>
  lines
    .flatMap((line) => {
      const { serviceType, employeeNum, validDay } = serviceOf(line.goodsId)
      const shares = splitByWeight(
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
      redeemedAt: 0,
      completedAt: 0,
      isSettled: false,
      revision: 0,
    }))
