import type { Platform } from '../../platform'
import { serveMallAfterSales } from './buyer/afterSales'
import { serveAgency } from './buyer/agency'
import { baskets } from './buyer/basket'
import { serveMallCheckout } from './buyer/checkout'
import { serveShopFollows } from './buyer/follows'
import { serveMallGoods } from './buyer/goods'
import { serveReviews } from './buyer/goodsReviews'
import { serveBrowsingHistory } from './buyer/history'
import { serveMallHome } from './buyer/home'
import { serveOrderReviews } from './buyer/orderReviews'
import { serveMallBuyerOrders } from './buyer/orders'
import { servePickupPersons } from './buyer/pickupPersons'
import { search } from './buyer/search'
import { serveMallShops } from './buyer/shops'
import { serveWarehouseGoods } from './buyer/warehouse'
import { agencyReviews, reviews, warehouseReviews } from './records/goods'
import { serveSellerAfterSales } from './seller/afterSales'
import { serveDealerApplications, serveStoreApplications, serveWarehouseApplications } from './seller/applications'
import { serveGoodsCategories } from './seller/categories'
import { consoles } from './seller/consoles'
import { serveCouriers } from './seller/couriers'
import { serveConsoleTokens } from './seller/consoleTokens'
import { serveFreightTemplates } from './seller/freightTemplates'
import { serveSellerGoods } from './seller/goods'
import { serveSellerHomes, serveSellerOrders } from './seller/orders'
import { serveSettlements } from './seller/settlements'
import { serveShipFromAddresses } from './seller/shipFrom'
import { serveSellerSpecifications } from './seller/specifications'

/** The mall, its agency and the cloud warehouses: goods, orders and after-sales, for buyers and sellers. */
export function mall(platform: Platform) {
  serveMallHome(platform)
  search(platform)
  serveMallGoods(platform)
  serveMallShops(platform)
  serveShopFollows(platform)
  serveBrowsingHistory(platform)
  serveWarehouseGoods(platform)
  serveReviews(platform, '/product', reviews)
  serveReviews(platform, '/dealer/product', agencyReviews)
  serveReviews(platform, '/warehouse/product', warehouseReviews)

  baskets(platform)
  serveMallCheckout(platform)
  servePickupPersons(platform)
  serveAgency(platform)
  serveMallBuyerOrders(platform)
  serveOrderReviews(platform)
  serveMallAfterSales(platform)

  serveStoreApplications(platform)
  serveWarehouseApplications(platform)
  serveDealerApplications(platform)
  serveConsoleTokens(platform)
  serveCouriers(platform)
  serveSellerHomes(platform)
  serveShipFromAddresses(platform)
  serveFreightTemplates(platform)
  serveSettlements(platform)
  for (const console of consoles) {
    serveSellerGoods(platform, console)
    serveGoodsCategories(platform, console)
    serveSellerSpecifications(platform, console)
    serveSellerOrders(platform, console)
    serveSellerAfterSales(platform, console)
  }
}
