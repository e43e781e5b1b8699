import type { Platform } from '../../../platform'
import { refuse } from '../../../replies'
import { balanceOf, moveMoney } from '../../money/wallet'
import type { Found, LifeOrder } from '../records/orders'
import { lifeShops } from '../records/shops'
import { isPlayedPerson, providers } from '../records/staff'
import { nextPartId, type Evidence, type Job, type Ticket, type TicketStatus } from '../records/tickets'
import { isInTime } from './slots'

/** What happens to a ticket between its purchase and its end, whoever sets it off: the customer, the shop or its staff. */

const SECOND = 1000
const HOUR = 3600 * SECOND
const DAY = 24 * HOUR

/** Who does not confirm a service that is over, agrees. */
const CONFIRMED_AFTER = 7 * DAY
const SERVE_WITHIN = 7 * DAY

/** The case that counts: a ticket has one at a time. */
export const currentServe = ({ serves }: Ticket) => serves.findLast(({ step }) => step !== 'withdrawn')

export const isRefunded = (ticket: Ticket) => currentServe(ticket)?.step === 'paid'

/** Complete, or settled by the platform in the shop's favour. */
export const isDone = ({ status, arbitration }: Ticket) => status === 4 || (status === 9 && arbitration === 1)

export const canServe = (ticket: Ticket, now: number) =>
  [4, 5].includes(ticket.status) && !currentServe(ticket) && now < (ticket.completedAt || now) + SERVE_WITHIN

/** "老张开锁": customers who are locked out wait a third of the time. */
const QUICK_SHOP = 12

export const isPlayed = ({ db }: Platform, { shopId }: LifeOrder) => !db(lifeShops).get(shopId)?.ownerId

function needFree(ticket: Ticket) {
  if (currentServe(ticket)) throw refuse('该券正在退款或售后中')
}

/** Refuses an act that the ticket's state does not allow. */
export function needStatus(ticket: Ticket, statuses: TicketStatus[], otherwise: string) {
  needFree(ticket)
  if (!statuses.includes(ticket.status)) throw refuse(otherwise)
}

/** Runs later, unless the ticket has gone another way meanwhile. */
function later({ schedule }: Platform, ticket: Ticket, ms: number, action: () => void) {
  const { turn } = ticket
  schedule.after(ms, () => {
    if (ticket.turn === turn && !currentServe(ticket)) action()
  })
}

export function enter(platform: Platform, found: Found, status: TicketStatus) {
  const { ticket } = found
  const now = platform.schedule.now()
  ticket.status = status
  if (status === 5) ticket.writtenOffAt = now
  if (status === 4) {
    ticket.completedAt = now
    settle(platform, found)
  }
  goOn(platform, found)
}

/** Plans what comes by itself, after a change of state or a case that has been closed. */
export function goOn(platform: Platform, found: Found) {
  const { order, ticket } = found
  ticket.turn += 1
  if (ticket.status === 5) later(platform, ticket, CONFIRMED_AFTER, () => enter(platform, found, 4))
  // Where nobody runs the shop, its people come soon, whatever the hour of the appointment.
  if (!isPlayed(platform, order) || ticket.serviceType !== 2) return
  const proof = (text: string): Evidence => ({
    at: platform.schedule.now(),
    text,
    pics: order.lines.find(({ id }) => id === ticket.lineId)!.pic,
  })
  const moves: Partial<Record<TicketStatus, [ms: number, move: () => void]>> = {
    1: [12 * SECOND, () => assign(platform, found, pickStaff(platform, found))],
    6: [
      60 * SECOND,
      () => {
        for (const job of ticket.jobs) job.started = proof('已到达服务地点，准备开始')
        enter(platform, found, 5)
      },
    ],
    5: [
      25 * SECOND,
      () => {
        for (const job of ticket.jobs) job.ended ??= proof('服务完成，现场已清理')
      },
    ],
  }
  const next = moves[ticket.status]
  if (next) later(platform, ticket, order.shopId === QUICK_SHOP ? next[0] / 3 : next[0], next[1])
}

function pickStaff({ db }: Platform, { order, ticket }: Found) {
  const staff = db(providers).list(({ userId }) => isPlayedPerson(userId) && userId !== order.userId)
  return Array.from({ length: ticket.staffNeeded }, (_, at) => ({ employeeId: 0, userId: staff[(ticket.id + at) % staff.length]!.userId }))
}

export function assign(platform: Platform, found: Found, staff: Pick<Job, 'employeeId' | 'userId'>[]) {
  const { ticket } = found
  ticket.jobs = []
  for (const person of staff) ticket.jobs.push({ ...person, id: nextPartId(ticket, ticket.jobs) })
  enter(platform, found, 6)
}

/** An appointment that is near can neither be cancelled nor moved. */
export function needTimeLeft({ schedule }: Platform, { booking }: Ticket) {
  if (booking && !isInTime(booking, schedule.now())) throw refuse('距离上门时间不足1小时，请联系商家协助处理')
}

/** Whoever runs the shop gets the money for a service that is over. */
export function settle(platform: Platform, { order, ticket }: Found) {
  const owner = platform.db(lifeShops).get(order.shopId)?.ownerId
  if (ticket.isSettled || !owner) return
  ticket.isSettled = true
  moveMoney(platform, owner, ticket.paid, 1, `生活服务收入${order.orderNumber}`)
}

/** A later refund comes from the shop, as far as its wallet reaches. */
export function takeBack(platform: Platform, { order, ticket }: Found) {
  const owner = platform.db(lifeShops).get(order.shopId)?.ownerId
  if (!ticket.isSettled || !owner) return
  ticket.isSettled = false
  moveMoney(platform, owner, -Math.min(ticket.paid, balanceOf(platform, owner)), 2, `生活服务退款${order.orderNumber}`)
}
