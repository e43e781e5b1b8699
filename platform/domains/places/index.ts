/*
 * Registers the routes of regions, address book and map on the given platform.
 */
import type { Platform } from '../../platform'
import { serveAddressBook } from './addressBook'
import { serveMap } from './map'
import { serveRegions } from './regions'

export function places(platform: Platform) {
  serveRegions(platform)
  serveAddressBook(platform)
  serveMap(platform)
}
