/*
 * Registers the money services by handing one platform to each in turn: wallet, payment methods,
 * recharges, coupons, points, check-in, shares and the partner app. They share state only through
 * that platform.
 */
import type { Platform } from '../../platform'
import { serveDailyCheckIn } from './dailyCheckIn'
import { coupons } from './coupons'
import { servePartnerApp } from './partnerApp'
import { servePayWays } from './payments'
import { points } from './points'
import { serveRecharges } from './recharges'
import { shareholding } from './shareholding'
import { serveWallet } from './wallet'

export function money(platform: Platform) {
  serveWallet(platform)
  servePayWays(platform)
  serveRecharges(platform)
  coupons(platform)
  points(platform)
  serveDailyCheckIn(platform)
  shareholding(platform)
  servePartnerApp(platform)
}
