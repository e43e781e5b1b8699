import type { Platform } from '../../../platform'
import { serveCoHosting } from './coHosts'
import { simulateAudience } from './simulatedAudience'
import { serveRoomGifts } from './gifts'
import { serveRoomsOnAir } from './onAir'
import { serveLivePermission } from './permission'
import { serveRoomMessages } from './messages'

/** Live rooms: going on air, watching, chat, gifts and co-hosts. */
export function serveLiveRooms(platform: Platform) {
  serveLivePermission(platform)
  serveRoomsOnAir(platform)
  serveRoomGifts(platform)
  serveCoHosting(platform)
  serveRoomMessages(platform)
  simulateAudience(platform)
}
