import type { Platform } from '../../platform'
import { serveAgreements } from './articles'
import { servePublishedDocuments } from './documents'
import { serveEvents } from './events'
import { serveNewsArticles } from './news'
import { serveShareCodes } from './shareCodes'
import { serveSharePage } from './sharePage'
import { serveTaxReports } from './taxReports'
import { serveUploads } from './uploads'

/** Whatever belongs to no other domain: agreements, news, documents, events, tax reports, uploads and share links. */
export function site(platform: Platform) {
  serveAgreements(platform)
  serveNewsArticles(platform)
  servePublishedDocuments(platform)
  serveEvents(platform)
  serveTaxReports(platform)
  serveUploads(platform)
  serveShareCodes(platform)
  serveSharePage(platform)
}
