import type { LiveVideoRelay } from './liveVideoRelay'
import type { Records } from './records'
import type { Routes } from './routes'
import type { Schedule } from './schedule'
import type { Peer, Sockets } from './sockets'
import type { Tokens } from './tokens'
import type { UploadStore } from './uploadStore'

export interface PlatformOptions {
  /** Start time in milliseconds since 1970. If given, the clock only moves when `schedule.advance` is called. */
  now?: number
  /** Where uploads are kept; in memory when absent. */
  uploadsFolder?: string
  /** Prints what would arrive on a phone, such as SMS codes. Silent when absent. */
  log?: (text: string) => void
}

/** The services that every domain works with. */
export interface Platform {
  db: Records
  schedule: Schedule
  tokens: Tokens
  sockets: Sockets
  uploads: UploadStore
  liveVideo: LiveVideoRelay
  log: (text: string) => void
  /** Endpoints of the main API. */
  api: Routes
  /** Endpoints of the seller consoles' API. */
  storeApi: Routes
  /** Endpoints of the life services' administration. */
  lifeAdmin: Routes
  /** Endpoints outside the APIs. */
  site: Routes
  /** Answers a request to any path of the platform. `device` identifies the sender when several devices are served. */
  fetch(request: Request, device?: string): Promise<Response>
  /** Opens a message connection. The caller passes on what the peer sends, and reports when it disconnects. */
  connect(peer: Peer): { onMessage(text: string): void; onClose(): void }
  /** Closes all connections and cancels delayed work. */
  close(): void
}
