import type { CarReservation, CarStoreReservation } from '@/api/carReservations'
import type { Platform } from '../../platform'
import { users } from '../people/records'
import { completeIfOver } from './lifecycle'
import { toMonthDay } from './days'
import { publicProfileOf } from './dealer/stores'
import { cars, toSummary } from './records/cars'
import type { Reservation } from './records/reservations'
import { employees, stores } from './records/stores'

/** The reservation as its buyer sees it. */
export function toBuyerReservation({ db, schedule }: Platform, reservation: Reservation): CarReservation {
  const { id, userId, carId, storeId, date, timeRange, phone, status, refuse, refusePic, employeeId, review } = completeIfOver(
    reservation,
    schedule.now(),
  )
  const { areaName, street, businessName } = db(stores).get(storeId)!
  return {
    id,
    prodId: carId,
    sellerId: storeId,
    date: toMonthDay(date),
    timeRange,
    phone,
    status,
    refuse,
    refusePic,
    businessUserId: employeeId || null,
    userId,
    address: areaName + street,
    businessName,
    comment: review?.comment ?? '',
    reply: review?.reply ?? '',
    carProduct: toSummary(db(cars).get(carId)!),
  }
}

/** The reservation as the store sees it: with the year, the buyer and the employee who receives them. */
export function toStoreReservation(platform: Platform, reservation: Reservation): CarStoreReservation {
  const { db } = platform
  const { userName, pic } = publicProfileOf(db, db(users).get(reservation.userId)!)
  const employee = db(employees).get(reservation.employeeId)
  return {
    ...toBuyerReservation(platform, reservation),
    date: reservation.date,
    qmCarUser: { userName, pic, phone: reservation.phone },
    qmBusinessUser: employee ? { userName: employee.userName, phone: employee.phone } : null,
  }
}
