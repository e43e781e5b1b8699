import type { CarReservation, CarStoreReservation } from '@/api/carReservations'
import type { Platform } from '../../platform'
import { users } from '../people/records'
import { settle } from './course'
import { toMonthDay } from './days'
import { toCustomer } from './dealer/stores'
import { cars, toSummary } from './records/cars'
import type { Reservation } from './records/reservations'
import { employees, stores } from './records/stores'

/** As its buyer reads it. */
export function toBuyers({ db, schedule }: Platform, reservation: Reservation): CarReservation {
  const { id, userId, carId, storeId, date, timeRange, phone, status, refuse, refusePic, employeeId, review } = settle(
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

/** As the store reads it: with the year, the buyer and who receives them. */
export function toStores(platform: Platform, reservation: Reservation): CarStoreReservation {
  const { db } = platform
  const { userName, pic } = toCustomer(db, db(users).get(reservation.userId)!)
  const employee = db(employees).get(reservation.employeeId)
  return {
    ...toBuyers(platform, reservation),
    date: reservation.date,
    qmCarUser: { userName, pic, phone: reservation.phone },
    qmBusinessUser: employee ? { userName: employee.userName, phone: employee.phone } : null,
  }
}
