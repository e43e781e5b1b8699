import type { Platform } from '../../platform'
import { houseAccounts } from './account'
import { browsing } from './browse'
import { certifying } from './certifying'
import { publishing } from './publishing'

export function housing(platform: Platform) {
  houseAccounts(platform)
  browsing(platform)
  publishing(platform)
  certifying(platform)
}
