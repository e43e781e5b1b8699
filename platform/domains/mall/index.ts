import type { Platform } from '../../platform'
import { afterSales } from './buyer/afterSales'
import { baskets } from './buyer/basket'
import { checkout } from './buyer/checkout'
import { goods } from './buyer/goods'
import { serveReviews } from './buyer/goodsReviews'
import { home } from './buyer/home'
import { orderReviews } from './buyer/orderReviews'
import { buyerOrders } from './buyer/orders'
import { search } from './buyer/search'
import { mallShops } from './buyer/shops'
import { warehouseShelves } from './buyer/warehouse'
import { agencyReviews, reviews, warehouseReviews } from './records/goods'
import { couriers } from './seller/couriers'
import { storeDoors } from './seller/doors'

/** The mall, its agency and the cloud warehouses: what they sell, how it is bought, and what follows. */
export function mall(platform: Platform) {
  home(platform)
  search(platform)
  goods(platform)
  mallShops(platform)
  warehouseShelves(platform)
  serveReviews(platform, '/product', reviews)
  serveReviews(platform, '/dealer/product', agencyReviews)
  serveReviews(platform, '/warehouse/product', warehouseReviews)

  baskets(platform)
  checkout(platform)
  buyerOrders(platform)
  orderReviews(platform)
  afterSales(platform)

  storeDoors(platform)
  couriers(platform)
}
