import type { Platform } from '../../platform'
import { endOf } from './days'
import type { Reservation } from './records/reservations'
import { employees, stores } from './records/stores'

/** How long a played store thinks about a booking, and how long a visit takes, whatever its hour. */
const ANSWER_TAKES = 10_000
const VISIT_TAKES = 40_000

export const isOver = (reservation: Reservation, now: number) => endOf(reservation) <= now

/** New or accepted, and still to come. */
export const isOpen = (reservation: Reservation, now: number) => reservation.status <= 1 && !isOver(reservation, now)

/** An accepted visit whose time is over has taken place. */
export function settle(reservation: Reservation, now: number): Reservation {
  if (reservation.status === 1 && isOver(reservation, now)) reservation.status = 2
  return reservation
}

/** The store names who receives the buyer, and after a while the visit has taken place. */
export function accept({ schedule }: Platform, reservation: Reservation, employeeId: number) {
  Object.assign(reservation, { status: 1, employeeId })
  schedule.after(VISIT_TAKES, () => {
    if (reservation.status === 1) reservation.status = 2
  })
}

/** Stores without an owner answer by themselves. */
export function answerSoon(platform: Platform, reservation: Reservation) {
  const { db, schedule } = platform
  if (db(stores).get(reservation.storeId)!.ownerId) return
  schedule.after(ANSWER_TAKES, () => {
    if (reservation.status === 0) accept(platform, reservation, db(employees).find({ storeId: reservation.storeId })!.id)
  })
}
