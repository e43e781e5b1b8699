/*
 * Sets up the housing domain by handing the same platform to the account, browsing, publishing and
 * certification parts in turn.
 */
import type { Platform } from '../../platform'
import { serveHouseAccounts } from './account'
import { serveHouseBrowsing } from './browse'
import { serveHouseCertification } from './certifying'
import { serveHousePublishing } from './publishing'

export function housing(platform: Platform) {
  serveHouseAccounts(platform)
  serveHouseBrowsing(platform)
  serveHousePublishing(platform)
  serveHouseCertification(platform)
}
