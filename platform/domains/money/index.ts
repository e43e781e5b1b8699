import type { Platform } from '../../platform'
import { coupons } from './coupons'
import { payWays } from './payments'
import { wallet } from './wallet'

export function money(platform: Platform) {
  wallet(platform)
  payWays(platform)
  coupons(platform)
}
