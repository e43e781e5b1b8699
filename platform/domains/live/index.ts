import type { Platform } from '../../platform'
import { serveOwnLiveStreams } from './ownLiveStreams'
import { serveContentReports } from './reports'
import { serveLiveRooms } from './rooms'
import { serveVideoComments } from './videos/comments'
import { serveVideoLists } from './videos/feed'
import { serveVideoPublishing } from './videos/publish'
import { serveVideoReactions } from './videos/reactions'
import { serveShopWindows } from './windows'

/** Short videos, live rooms with their statistics, and shop windows with their commissions. */
export function live(platform: Platform) {
  serveVideoLists(platform)
  serveVideoReactions(platform)
  serveVideoComments(platform)
  serveVideoPublishing(platform)
  serveContentReports(platform)
  serveOwnLiveStreams(platform)
  serveLiveRooms(platform)
  serveShopWindows(platform)
}
