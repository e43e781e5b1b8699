import type { Platform } from '../../platform'
import { serveCarBuyerActivity } from './buyer/activity'
import { serveCarMarket } from './buyer/market'
import { serveCarReservations } from './buyer/reservations'
import { serveCarReviews } from './buyer/reviews'
import { serveSellersCars } from './dealer/cars'
import { serveStoreReservations } from './dealer/reservations'
import { serveCarStores } from './dealer/stores'

/** Used cars: the market with its buyers, and the dealers' stores. */
export function cars(platform: Platform) {
  serveCarMarket(platform)
  serveCarBuyerActivity(platform)
  serveCarReservations(platform)
  serveCarReviews(platform)
  serveCarStores(platform)
  serveSellersCars(platform)
  serveStoreReservations(platform)
}
