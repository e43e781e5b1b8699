import { table, type Records, type TableOf } from '../../../records'
import type { LocalOrderRecord } from '../../localShops/records'
import { makeDemoOrders } from './demoOrders'
import { orderIdOf, ticketIdOfPart, type Contact, type Ticket } from './tickets'

export interface LifeOrder extends LocalOrderRecord {
  /** For services at the door. */
  contact?: Contact
  /** Made when the order is paid. */
  tickets: Ticket[]
}

export const lifeOrders: TableOf<LifeOrder> = table('lifeOrders', (ground) => makeDemoOrders(ground, (id) => ground.db(lifeOrders).get(id)))

export interface Found {
  order: LifeOrder
  ticket: Ticket
}

export function findTicket(db: Records, ticketId: number): Found | undefined {
  const order = db(lifeOrders).get(orderIdOf(ticketId))
  const ticket = order?.tickets.find(({ id }) => id === ticketId)
  return order && ticket && { order, ticket }
}

/** The ticket to which a job or a case belongs. */
export const findTicketOfPart = (db: Records, partId: number) => findTicket(db, ticketIdOfPart(partId))

/** All tickets of a shop, or those that fit. */
export const listTickets = (db: Records, shopId: number, isMeant: (ticket: Ticket, order: LifeOrder) => unknown = () => true): Found[] =>
  db(lifeOrders)
    .list({ shopId })
    .flatMap((order) => order.tickets.filter((ticket) => isMeant(ticket, order)).map((ticket) => ({ order, ticket })))
