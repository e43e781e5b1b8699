import type { Platform } from '../../platform'
import { lives } from './lives'
import { reportDesk } from './reports'
import { rooms } from './rooms'
import { videoTalk } from './videos/comments'
import { videoLists } from './videos/feed'
import { publishing } from './videos/publish'
import { videoReactions } from './videos/reactions'
import { shopWindows } from './windows'

/** Short videos, live rooms with their figures, and shop windows with what they earn. */
export function live(platform: Platform) {
  videoLists(platform)
  videoReactions(platform)
  videoTalk(platform)
  publishing(platform)
  reportDesk(platform)
  lives(platform)
  rooms(platform)
  shopWindows(platform)
}
