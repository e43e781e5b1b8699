import type { Platform } from '../../../platform'
import { coHosting } from './coHosts'
import { roomCompany } from './company'
import { roomGifts } from './gifts'
import { roomsOnAir } from './onAir'
import { livePermission } from './permission'
import { roomTalk } from './talk'

/** Live rooms: going on air, and all that people do there together. */
export function rooms(platform: Platform) {
  livePermission(platform)
  roomsOnAir(platform)
  roomGifts(platform)
  coHosting(platform)
  roomTalk(platform)
  roomCompany(platform)
}
