import type { Platform } from '../../platform'
import { addressBook } from './addressBook'
import { mapService } from './map'
import { regions } from './regions'

export function places(platform: Platform) {
  regions(platform)
  addressBook(platform)
  mapService(platform)
}
