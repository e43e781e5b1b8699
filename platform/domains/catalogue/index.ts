import type { Platform } from '../../platform'
import { goods } from './goods'
import { agencyReviews, reviews, warehouseReviews } from './records'
import { serveReviews } from './reviews'
import { mallShops } from './shops'
import { warehouseShelves } from './warehouse'

/** What the mall, its agency and the cloud warehouses sell: goods, shops, reviews and favourites. */
export function catalogue(platform: Platform) {
  goods(platform)
  mallShops(platform)
  warehouseShelves(platform)
  serveReviews(platform, '/product', reviews)
  serveReviews(platform, '/dealer/product', agencyReviews)
  serveReviews(platform, '/warehouse/product', warehouseReviews)
}
