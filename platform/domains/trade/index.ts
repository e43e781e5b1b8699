import type { Platform } from '../../platform'
import { afterSales } from './afterSales'
import { baskets } from './basket'
import { checkout } from './checkout'
import { coupons } from './coupons'
import { couriers } from './couriers'
import { mallOrders } from './orders'
import { payWays } from './payments'
import { wallet } from './wallet'

/** The mall's trade: baskets, coupons, checkout, payment, orders and what follows them. */
export function trade(platform: Platform) {
  baskets(platform)
  coupons(platform)
  wallet(platform)
  payWays(platform)
  checkout(platform)
  mallOrders(platform)
  afterSales(platform)
  couriers(platform)
}
