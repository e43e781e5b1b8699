import type { Platform } from '../../platform'
import { agreements } from './articles'
import { publishedDocuments } from './documents'
import { events } from './events'
import { newsArticles } from './news'
import { clipboardCodes } from './shareCodes'
import { sharePage } from './sharePage'
import { taxReports } from './taxReports'
import { uploads } from './uploads'

/** What concerns no subject of its own: texts of the platform, its events and reports, uploads, shared links. */
export function site(platform: Platform) {
  agreements(platform)
  newsArticles(platform)
  publishedDocuments(platform)
  events(platform)
  taxReports(platform)
  uploads(platform)
  clipboardCodes(platform)
  sharePage(platform)
}
