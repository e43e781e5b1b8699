/** The life cycle of a ticket, which the customer, the shop and its staff move on. */
import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { balanceOf, adjustBalance } from '../../money/wallet'
import type { OrderTicket, LifeOrder } from '../records/orders'
import { lifeShops } from '../records/shops'
import { isSimulatedUser, providers } from '../records/staff'
import { nextPartId, type Evidence, type Job, type Ticket, type TicketStatus } from '../records/tickets'
import { isBeforeDeadline } from './slots'

const SECOND = 1000
const HOUR = 3600 * SECOND
const DAY = 24 * HOUR

/** A service counts as confirmed when the customer has not responded for this long. */
const CONFIRMED_AFTER = 7 * DAY
const AFTER_SALES_PERIOD = 7 * DAY

/** The ticket's refund or after-sales case, unless withdrawn. A ticket has only one at a time. */
export const currentServe = ({ serves }: Ticket) => serves.findLast(({ step }) => step !== 'withdrawn')

export const isRefunded = (ticket: Ticket) => currentServe(ticket)?.step === 'paid'

/** Complete, or decided in the shop's favour by arbitration. */
export const isDone = ({ status, arbitration }: Ticket) => status === 4 || (status === 9 && arbitration === 1)

export const canServe = (ticket: Ticket, now: number) =>
  [4, 5].includes(ticket.status) && !currentServe(ticket) && now < (ticket.completedAt || now) + AFTER_SALES_PERIOD

/** The locksmith "老张开锁", who takes a third of the usual time. */
const QUICK_SHOP = 12

export const isSimulated = ({ db }: Platform, { shopId }: LifeOrder) => !db(lifeShops).get(shopId)?.ownerId

function needNoOpenCase(ticket: Ticket) {
  if (currentServe(ticket)) throw refuse('该券正在退款或售后中')
}

/** Refuses unless the ticket has one of these states and no refund or after-sales case. */
export function needStatus(ticket: Ticket, statuses: TicketStatus[], otherwise: string) {
  needNoOpenCase(ticket)
  if (!statuses.includes(ticket.status)) throw refuse(otherwise)
}

/** Runs the action later, unless the ticket has changed its state or has a case by then. */
function runLater({ schedule }: Platform, ticket: Ticket, ms: number, action: () => void) {
  const { revision } = ticket
  schedule.after(ms, () => {
    if (ticket.revision === revision && !currentServe(ticket)) action()
  })
}

export function changeStatus(platform: Platform, found: OrderTicket, status: TicketStatus) {
  const { ticket } = found
  const now = platform.schedule.now()
  ticket.status = status
  if (status === 5) ticket.redeemedAt = now
  if (status === 4) {
    ticket.completedAt = now
    settle(platform, found)
  }
  scheduleNextStep(platform, found)
}

/** Schedules the next automatic step after a change of state, or after a case is closed. */
export function scheduleNextStep(platform: Platform, found: OrderTicket) {
  const { order, ticket } = found
  ticket.revision += 1
  if (ticket.status === 5) runLater(platform, ticket, CONFIRMED_AFTER, () => changeStatus(platform, found, 4))
  // Simulated shops send their staff soon, whatever the hour of the appointment.
  if (!isSimulated(platform, order) || ticket.serviceType !== 2) return
  const proof = (text: string): Evidence => ({
    at: platform.schedule.now(),
    text,
    pics: order.lines.find(({ id }) => id === ticket.lineId)!.pic,
  })
  const steps: Partial<Record<TicketStatus, [ms: number, move: () => void]>> = {
    1: [12 * SECOND, () => assign(platform, found, pickStaff(platform, found))],
    6: [
      60 * SECOND,
      () => {
        for (const job of ticket.jobs) job.started = proof('已到达服务地点，准备开始')
        changeStatus(platform, found, 5)
      },
    ],
    5: [
      25 * SECOND,
      () => {
        for (const job of ticket.jobs) job.ended ??= proof('服务完成，现场已清理')
      },
    ],
  }
  const next = steps[ticket.status]
  if (next) runLater(platform, ticket, order.shopId === QUICK_SHOP ? next[0] / 3 : next[0], next[1])
}

function pickStaff({ db }: Platform, { order, ticket }: OrderTicket) {
  const staff = db(providers).list(({ userId }) => isSimulatedUser(userId) && userId !== order.userId)
  return Array.from({ length: ticket.staffNeeded }, (_, at) => ({ employeeId: 0, userId: staff[(ticket.id + at) % staff.length]!.userId }))
}

export function assign(platform: Platform, found: OrderTicket, staff: Pick<Job, 'employeeId' | 'userId'>[]) {
  const { ticket } = found
  ticket.jobs = []
  for (const person of staff) ticket.jobs.push({ ...person, id: nextPartId(ticket, ticket.jobs) })
  changeStatus(platform, found, 6)
}

/** Refuses to cancel or move an appointment that is less than an hour away. */
export function checkDeadline({ schedule }: Platform, { booking }: Ticket) {
  if (booking && !isBeforeDeadline(booking, schedule.now())) throw refuse('距离上门时间不足1小时，请联系商家协助处理')
}

/** Pays the shop's owner for a completed service. */
export function settle(platform: Platform, { order, ticket }: OrderTicket) {
  const owner = platform.db(lifeShops).get(order.shopId)?.ownerId
  if (ticket.isSettled || !owner) return
  ticket.isSettled = true
  adjustBalance(platform, owner, ticket.paid, 1, `生活服务收入${order.orderNumber}`)
}

/** Takes the owner's income back for a refund, as far as the wallet's balance allows. */
export function reclaimIncome(platform: Platform, { order, ticket }: OrderTicket) {
  const owner = platform.db(lifeShops).get(order.shopId)?.ownerId
  if (!ticket.isSettled || !owner) return
  ticket.isSettled = false
  adjustBalance(platform, owner, -Math.min(ticket.paid, balanceOf(platform, owner)), 2, `生活服务退款${order.orderNumber}`)
}
