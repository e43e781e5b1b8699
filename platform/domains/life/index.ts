import type { Platform } from '../../platform'
import { serveBaskets } from '../localShops/baskets'
import { serveCoupons } from '../localShops/coupons'
import { serveHelp } from '../localShops/help'
import { serveRange } from '../localShops/range'
import { serveVisits } from '../localShops/visits'
import { lifeAfterSales } from './buyer/afterSales'
import { lifeCheckout } from './buyer/checkout'
import { lifeOrdersDesk } from './buyer/orders'
import { lifeReviewsDesk } from './buyer/reviews'
import { lifeShopWindows } from './buyer/shops'
import { life as family } from './family'
import { lifeHelp } from './records/help'
import { lifeCatalogue } from './seller/catalogue'
import { lifeDoors } from './seller/doors'
import { lifeIncome } from './seller/income'
import { lifeOrderDesk } from './seller/orders'
import { lifeStaffOffice } from './seller/staff'
import { lifeTimes } from './seller/times'
import { lifeStaffDesk } from './staff/desk'

/** Services at a shop or at the customer's door: the buyers' side, the merchants' console and the staff's. */
export function life(platform: Platform) {
  lifeShopWindows(platform)
  serveVisits(platform, family)
  serveRange(platform, family)
  serveCoupons(platform, family)
  serveHelp(platform, family, lifeHelp)
  const putAgain = serveBaskets(platform, family)
  lifeCheckout(platform)
  lifeOrdersDesk(platform, putAgain)
  lifeAfterSales(platform)
  lifeReviewsDesk(platform)

  lifeDoors(platform)
  lifeOrderDesk(platform)
  lifeIncome(platform)
  lifeStaffOffice(platform)
  lifeTimes(platform)
  lifeCatalogue(platform)

  lifeStaffDesk(platform)
}
