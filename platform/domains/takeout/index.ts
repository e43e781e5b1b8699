import type { Platform } from '../../platform'
import { serveBaskets } from '../localShops/baskets'
import { serveCoupons } from '../localShops/coupons'
import { serveHelp } from '../localShops/help'
import { serveRange } from '../localShops/range'
import { keepReport } from '../localShops/reports'
import { serveReviews } from '../localShops/reviews'
import { serveVisits } from '../localShops/visits'
import { takeoutCheckout } from './buyer/checkout'
import { medicineDesk } from './buyer/medicine'
import { takeoutOrdersDesk } from './buyer/orders'
import { takeoutShopWindows } from './buyer/shops'
import { takeout as family } from './family'
import { takeoutHelp } from './records/help'
import { takeoutCatalogue } from './seller/catalogue'
import { takeoutDoors } from './seller/doors'
import { takeoutOrderDesk } from './seller/orders'
import { takeoutStoreDesk } from './seller/store'

/** Takeout food and medicine: the buyers' side, the merchants' console, and the orders between them. */
export function takeout(platform: Platform) {
  const { api } = platform
  takeoutShopWindows(platform)
  serveVisits(platform, family)
  serveRange(platform, family)
  serveReviews(platform, family)
  serveCoupons(platform, family)
  serveHelp(platform, family, takeoutHelp)
  api.post('/takeout/report/comm', 'user', (call) => keepReport(platform, family, 'review', call))
  api.post('/takeout/report/business', 'user', (call) => keepReport(platform, family, 'shop', call))

  const putAgain = serveBaskets(platform, family)
  takeoutCheckout(platform)
  medicineDesk(platform)
  takeoutOrdersDesk(platform, putAgain)

  takeoutDoors(platform)
  takeoutOrderDesk(platform)
  takeoutCatalogue(platform)
  takeoutStoreDesk(platform)
}
