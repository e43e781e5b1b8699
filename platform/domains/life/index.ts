import type { Platform } from '../../platform'
import { serveBaskets } from '../localShops/baskets'
import { serveCoupons } from '../localShops/coupons'
import { serveHelp } from '../localShops/help'
import { serveReachableAddresses } from '../localShops/reachableAddresses'
import { serveVisits } from '../localShops/visits'
import { serveLifeAfterSales } from './buyer/afterSales'
import { serveLifeCheckout } from './buyer/checkout'
import { serveLifeBuyerOrders } from './buyer/orders'
import { serveLifeReviews } from './buyer/reviews'
import { serveLifeShops } from './buyer/shops'
import { life as family } from './family'
import { lifeHelp } from './records/help'
import { serveLifeCatalogue } from './seller/catalogue'
import { serveLifeSellerAccount } from './seller/account'
import { serveLifeIncome } from './seller/income'
import { serveLifeSellerOrders } from './seller/orders'
import { serveLifeStaffManagement } from './seller/staff'
import { serveLifeOpeningHours } from './seller/times'
import { serveLifeStaffApp } from './staff/app'

/** Life services, at a shop or at the customer's door: for buyers, merchants and their staff. */
export function life(platform: Platform) {
  serveLifeShops(platform)
  serveVisits(platform, family)
  serveReachableAddresses(platform, family)
  serveCoupons(platform, family)
  serveHelp(platform, family, lifeHelp)
  const refillBasket = serveBaskets(platform, family)
  serveLifeCheckout(platform)
  serveLifeBuyerOrders(platform, refillBasket)
  serveLifeAfterSales(platform)
  serveLifeReviews(platform)

  serveLifeSellerAccount(platform)
  serveLifeSellerOrders(platform)
  serveLifeIncome(platform)
  serveLifeStaffManagement(platform)
  serveLifeOpeningHours(platform)
  serveLifeCatalogue(platform)

  serveLifeStaffApp(platform)
}
