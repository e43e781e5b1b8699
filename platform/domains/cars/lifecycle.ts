import type { Platform } from '../../platform'
import { slotEndTime } from './days'
import type { Reservation } from './records/reservations'
import { employees, stores } from './records/stores'

/**
 * How soon a simulated store answers a booking, and how soon after that the viewing counts as done, even if it is booked for
 * another day.
 */
const ANSWER_DELAY = 10_000
const VISIT_DURATION = 40_000

export const isOver = (reservation: Reservation, now: number) => slotEndTime(reservation) <= now

/** New or accepted, and not over yet. */
export const isOpen = (reservation: Reservation, now: number) => reservation.status <= 1 && !isOver(reservation, now)

/** Marks an accepted reservation as done once its time is over. */
export function completeIfOver(reservation: Reservation, now: number): Reservation {
  if (reservation.status === 1 && isOver(reservation, now)) reservation.status = 2
  return reservation
}

/** Accepts a reservation and names the employee who receives the buyer. The viewing counts as done after `VISIT_DURATION`. */
export function accept({ schedule }: Platform, reservation: Reservation, employeeId: number) {
  Object.assign(reservation, { status: 1, employeeId })
  schedule.after(VISIT_DURATION, () => {
    if (reservation.status === 1) reservation.status = 2
  })
}

/** Accepts reservations automatically at stores without an owner. */
export function acceptIfSimulated(platform: Platform, reservation: Reservation) {
  const { db, schedule } = platform
  if (db(stores).get(reservation.storeId)!.ownerId) return
  schedule.after(ANSWER_DELAY, () => {
    if (reservation.status === 0) accept(platform, reservation, db(employees).find({ storeId: reservation.storeId })!.id)
  })
}
