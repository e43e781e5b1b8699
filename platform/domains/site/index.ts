import type { Platform } from '../../platform'
import { agreements } from './articles'
import { clipboardCodes } from './shareCodes'
import { sharePage } from './sharePage'
import { uploads } from './uploads'

/** What concerns no subject of its own: texts of the platform, uploads, shared links. */
export function site(platform: Platform) {
  agreements(platform)
  uploads(platform)
  clipboardCodes(platform)
  sharePage(platform)
}
