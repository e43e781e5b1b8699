/*
 * Sets up trade on one platform by passing the same object to nine setup functions in turn.
 * Nothing is returned or kept here; a new part of trade takes effect once its function is called
 * in this list.
 */
import type { Platform } from '../../platform'
import { afterSales } from './afterSales'
import { baskets } from './basket'
import { checkout } from './checkout'
import { coupons } from './coupons'
import { couriers } from './couriers'
import { buyerOrders } from './orders'
import { payWays } from './payments'
import { orderReviews } from './reviews'
import { wallet } from './wallet'

/** The mall's trade: baskets, coupons, checkout, payment, orders and what follows them. */
export function trade(platform: Platform) {
  baskets(platform)
  coupons(platform)
  wallet(platform)
  payWays(platform)
  checkout(platform)
  buyerOrders(platform)
  orderReviews(platform)
  afterSales(platform)
  couriers(platform)
}
