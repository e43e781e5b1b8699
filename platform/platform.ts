import type { LivePictures } from './livePictures'
import type { Records } from './records'
import type { Routes } from './routes'
import type { Schedule } from './schedule'
import type { Peer, Sockets } from './sockets'
import type { Tokens } from './tokens'
import type { UploadStore } from './uploadStore'

export interface PlatformOptions {
  /** Milliseconds since 1970. With it the clock stands still until `schedule.advance` moves it. */
  now?: number
  /** Where uploads are kept; in memory when absent. */
  uploadsFolder?: string
  /** Tells the person at the console what a phone would show, such as SMS codes. Silent when absent. */
  log?: (text: string) => void
}

/** What every domain works with. */
export interface Platform {
  db: Records
  schedule: Schedule
  tokens: Tokens
  sockets: Sockets
  uploads: UploadStore
  livePictures: LivePictures
  log: (text: string) => void
  /** Addresses of the main API. */
  api: Routes
  /** Addresses of the seller consoles' API. */
  storeApi: Routes
  /** Addresses of the life services' administration. */
  lifeAdmin: Routes
  /** Addresses outside the APIs. */
  site: Routes
  /** Answers a request for any address of the platform. Who serves several devices names the one that asks. */
  fetch(request: Request, device?: string): Promise<Response>
  /** Takes a message connection; the returned end is told what the peer sends. */
  connect(peer: Peer): { receive(text: string): void; closed(): void }
  /** Drops all connections and delayed work. */
  close(): void
}
