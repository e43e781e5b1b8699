import type { Platform } from '../../platform'
import { myLives } from './lives'
import { reportDesk } from './reports'
import { videoTalk } from './videos/comments'
import { videoLists } from './videos/feed'
import { publishing } from './videos/publish'
import { videoReactions } from './videos/reactions'
import { shopWindows } from './windows'

/** Short videos, the figures of lives, and shop windows with what they earn. */
export function live(platform: Platform) {
  videoLists(platform)
  videoReactions(platform)
  videoTalk(platform)
  publishing(platform)
  reportDesk(platform)
  myLives(platform)
  shopWindows(platform)
}
