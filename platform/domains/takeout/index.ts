import type { Platform } from '../../platform'
import { life } from '../life/family'
import { serveBaskets } from '../localShops/baskets'
import { serveCoupons } from '../localShops/coupons'
import { serveHelp } from '../localShops/help'
import { serveReachableAddresses } from '../localShops/reachableAddresses'
import { submitReport } from '../localShops/reports'
import { serveReviews } from '../localShops/reviews'
import { serveVisits } from '../localShops/visits'
import { serveTakeoutCheckout } from './buyer/checkout'
import { servePrescriptions } from './buyer/medicine'
import { serveTakeoutBuyerOrders } from './buyer/orders'
import { serveTakeoutShops } from './buyer/shops'
import { takeout as family } from './family'
import { takeoutHelp } from './records/help'
import { serveTakeoutCatalogue } from './seller/catalogue'
import { serveTakeoutSellerAccount } from './seller/account'
import { serveTakeoutSellerOrders } from './seller/orders'
import { serveDeliveryFeesAndReviews } from './seller/store'

/** Takeout food and medicine: the buyers' side, the merchants' console, and the orders between them. */
export function takeout(platform: Platform) {
  const { api } = platform
  serveTakeoutShops(platform)
  serveVisits(platform, family)
  serveReachableAddresses(platform, family)
  serveReviews(platform, family)
  serveCoupons(platform, family)
  serveHelp(platform, family, takeoutHelp)
  api.post('/takeout/report/comm', 'user', (call) => submitReport(platform, family, 'review', call))
  // Reports of life-services shops arrive here, too. They don't say whether the person has ordered there.
  api.post('/takeout/report/business', 'user', (call) => submitReport(platform, call.text('orderStatus') ? family : life, 'shop', call))

  const refillBasket = serveBaskets(platform, family)
  serveTakeoutCheckout(platform)
  servePrescriptions(platform)
  serveTakeoutBuyerOrders(platform, refillBasket)

  serveTakeoutSellerAccount(platform)
  serveTakeoutSellerOrders(platform)
  serveTakeoutCatalogue(platform)
  serveDeliveryFeesAndReviews(platform)
}
