import { table } from '../../../records'
import { demoUser } from '../../people/records'
import { cars, isOnSale } from './cars'

export interface Favourite {
  id: number
  userId: number
  carId: number
}

export interface Visit {
  id: number
  userId: number
  carId: number
  at: number
}

export interface Enquiry {
  id: number
  userId: number
  carId: number
  storeId: number
  phone: string
  hasOldCar: boolean
  at: number
}

const DAY = 24 * 3600_000

/** Car 13 is no longer on sale. */
export const favourites = table<Favourite>('usedCarFavourites', () =>
  [2, 7, 13, 18, 22, 30].map((carId) => ({ userId: demoUser.buyer, carId })),
)

/** More than one page, spread over several days. */
export const visits = table<Visit>('usedCarVisits', ({ schedule }) =>
  Array.from({ length: 14 }, (_, index) => ({
    userId: demoUser.buyer,
    carId: ((index * 5) % 60) + 1,
    at: schedule.now() - (13 - index) * 0.4 * DAY - 60_000,
  })),
)

export const enquiries = table<Enquiry>('usedCarEnquiries', ({ db, schedule }) =>
  db(cars)
    .list((car) => isOnSale(car) && car.businessId)
    .filter((_, index) => index % 9 === 4)
    .slice(0, 5)
    .map(({ id, businessId }, index) => ({
      userId: demoUser.buyer,
      carId: id,
      storeId: businessId,
      phone: '13800000002',
      hasOldCar: index % 2 === 1,
      at: schedule.now() - (5 - index) * DAY,
    })),
)
