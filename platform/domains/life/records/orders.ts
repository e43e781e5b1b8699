import { table, type Records, type TableDefinition } from '../../../records'
import type { LocalOrderRecord } from '../../localShops/records'
import { makeDemoOrders } from './demoOrders'
import { orderIdOf, ticketIdOfPart, type Contact, type Ticket } from './tickets'

export interface LifeOrder extends LocalOrderRecord {
  /** Only for services at the customer's door. */
  contact?: Contact
  /** Made when the order is paid. */
  tickets: Ticket[]
}

export const lifeOrders: TableDefinition<LifeOrder> = table('lifeOrders', (context) =>
  makeDemoOrders(context, (id) => context.db(lifeOrders).get(id)),
)

export interface OrderTicket {
  order: LifeOrder
  ticket: Ticket
}

export function findTicket(db: Records, ticketId: number): OrderTicket | undefined {
  const order = db(lifeOrders).get(orderIdOf(ticketId))
  const ticket = order?.tickets.find(({ id }) => id === ticketId)
  return order && ticket && { order, ticket }
}

/** The ticket to which a job or a case belongs. */
export const findTicketOfJobOrCase = (db: Records, partId: number) => findTicket(db, ticketIdOfPart(partId))

/** A shop's tickets, or only those that match. */
export const listTickets = (
  db: Records,
  shopId: number,
  matches: (ticket: Ticket, order: LifeOrder) => unknown = () => true,
): OrderTicket[] =>
  db(lifeOrders)
    .list({ shopId })
    .flatMap((order) => order.tickets.filter((ticket) => matches(ticket, order)).map((ticket) => ({ order, ticket })))
