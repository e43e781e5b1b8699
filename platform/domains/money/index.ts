import type { Platform } from '../../platform'
import { attendance } from './attendance'
import { coupons } from './coupons'
import { partnerApp } from './partnerApp'
import { payWays } from './payments'
import { points } from './points'
import { recharges } from './recharges'
import { shareholding } from './shareholding'
import { wallet } from './wallet'

export function money(platform: Platform) {
  wallet(platform)
  payWays(platform)
  recharges(platform)
  coupons(platform)
  points(platform)
  attendance(platform)
  shareholding(platform)
  partnerApp(platform)
}
