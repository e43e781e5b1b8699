import type { Platform } from '../../platform'
import { afterSales } from './buyer/afterSales'
import { agency } from './buyer/agency'
import { baskets } from './buyer/basket'
import { checkout } from './buyer/checkout'
import { follows } from './buyer/follows'
import { goods } from './buyer/goods'
import { serveReviews } from './buyer/goodsReviews'
import { history } from './buyer/history'
import { home } from './buyer/home'
import { orderReviews } from './buyer/orderReviews'
import { buyerOrders } from './buyer/orders'
import { pickup } from './buyer/pickupPersons'
import { search } from './buyer/search'
import { mallShops } from './buyer/shops'
import { warehouseShelves } from './buyer/warehouse'
import { agencyReviews, reviews, warehouseReviews } from './records/goods'
import { sellerAfterSales } from './seller/afterSales'
import { dealerApplications, storeApplications, warehouseApplications } from './seller/applications'
import { goodsCategories } from './seller/categories'
import { consoles } from './seller/consoles'
import { couriers } from './seller/couriers'
import { storeDoors } from './seller/doors'
import { freightTemplateBook } from './seller/freightTemplates'
import { sellerGoods } from './seller/goods'
import { sellerHomes, sellerOrders } from './seller/orders'
import { settlementDesk } from './seller/settlements'
import { shipFromBook } from './seller/shipFrom'
import { sellerSpecifications } from './seller/specifications'

/** The mall, its agency and the cloud warehouses: what they sell, how it is bought, and what follows. */
export function mall(platform: Platform) {
  home(platform)
  search(platform)
  goods(platform)
  mallShops(platform)
  follows(platform)
  history(platform)
  warehouseShelves(platform)
  serveReviews(platform, '/product', reviews)
  serveReviews(platform, '/dealer/product', agencyReviews)
  serveReviews(platform, '/warehouse/product', warehouseReviews)

  baskets(platform)
  checkout(platform)
  pickup(platform)
  agency(platform)
  buyerOrders(platform)
  orderReviews(platform)
  afterSales(platform)

  storeApplications(platform)
  warehouseApplications(platform)
  dealerApplications(platform)
  storeDoors(platform)
  couriers(platform)
  sellerHomes(platform)
  shipFromBook(platform)
  freightTemplateBook(platform)
  settlementDesk(platform)
  for (const console of consoles) {
    sellerGoods(platform, console)
    goodsCategories(platform, console)
    sellerSpecifications(platform, console)
    sellerOrders(platform, console)
    sellerAfterSales(platform, console)
  }
}
