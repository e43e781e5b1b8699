import type { Platform } from '../../platform'
import { keptCars } from './buyer/kept'
import { carMarket } from './buyer/market'
import { carBookings } from './buyer/reservations'
import { carReviews } from './buyer/reviews'
import { sellersCars } from './dealer/cars'
import { storeReservations } from './dealer/reservations'
import { carStores } from './dealer/stores'

/** Used cars: the market and its buyers, the stores and what they sell. */
export function cars(platform: Platform) {
  carMarket(platform)
  keptCars(platform)
  carBookings(platform)
  carReviews(platform)
  carStores(platform)
  sellersCars(platform)
  storeReservations(platform)
}
