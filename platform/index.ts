/*
 * Builds a complete platform in memory: shared services first, then the domains, which add their
 * routes to it. Requests enter through fetch and live connections through connect; close shuts the
 * sockets, the live video and the schedule.
 */
import { addresses } from './addresses'
import * as domains from './domains'
import { LiveVideoRelay } from './liveVideoRelay'
import type { Platform, PlatformOptions } from './platform'
import { openRecords } from './records'
import { Routes, serveRoutes, type Route } from './routes'
import { Schedule } from './schedule'
import { Sockets } from './sockets'
import { Tokens } from './tokens'
import { UploadStore } from './uploadStore'

export { addresses, isPlatformPath } from './addresses'
export { demoAccounts, demoPassword } from './domains/people/records'
export type { Platform, PlatformOptions } from './platform'

/** A local stand-in for the platform's servers, with its own records. */
export function createPlatform(options: PlatformOptions = {}): Platform {
  // One list and one set are shared by all four Routes, so serveRoutes gets every route whatever
  // its prefix.
  const routes: Route[] = []
  const known = new Set<string>()
  // The cast covers members that are filled in below. Their order counts: Tokens takes the
  // platform once db is there, and Sockets needs the tokens.
  const platform = {
    schedule: new Schedule(options.now),
    uploads: new UploadStore(options.uploadsFolder),
    liveVideo: new LiveVideoRelay(),
    log: options.log ?? (() => {}),
    api: new Routes(addresses.api, routes, known),
    storeApi: new Routes(addresses.storeApi, routes, known),
    lifeAdmin: new Routes(addresses.lifeAdmin, routes, known),
    site: new Routes('', routes, known),
  } as Platform
  platform.db = openRecords(platform.schedule)
  platform.tokens = new Tokens(platform)
  platform.sockets = new Sockets(platform.tokens)
  platform.connect = (peer) => platform.sockets.connect(peer)
  platform.close = () => {
    platform.sockets.close()
    platform.liveVideo.closeAll()
    platform.schedule.stop()
  }

  let app: ReturnType<typeof serveRoutes> | undefined
  // The app is built at the first request and then reused, by which time the loop below has opened
  // the domains.
  platform.fetch = async (request, device = 'this device') => (app ??= serveRoutes(platform, routes)).fetch(request, { device })

  // A module namespace lists its exports alphabetically, so domains open in the order of their
  // names, not of their export lines.
  for (const open of Object.values(domains)) open(platform)
  return platform
}
