/** A share link brings its payload into the app as launch arguments. */
import { native } from '@/kit/native'
import { nav, readQuery } from '@/kit/nav'
import type { ShareLinkPayload } from '@/core/shareCode'
import { findRoute } from './routes'

/** The pages behind a video, a live room or a player take a moment until the app is ready for them. */
const SOON = 1000
const LATER = 4000

interface SharedPage {
  /** The payload names the page where this is absent. */
  path?: string
  query: (payload: ShareLinkPayload) => Record<string, string | number | undefined>
  delay: number
}

const byIds: SharedPage['query'] = ({ shareData }) => ({ ids: shareData })

const sharedPages: Record<number, SharedPage> = {
  1: { query: byIds, delay: SOON },
  2: { path: '/pagesA/live/shortVideoDetailPage/index', query: byIds, delay: LATER },
  3: { path: '/pagesA/live/liveDetailPage/index', query: byIds, delay: LATER },
  4: { path: '/pages/shop/product', query: ({ shareData }) => ({ shopId: shareData }), delay: LATER },
  5: { query: ({ shareData }) => ({ ids: shareData, type: 'wareHouse' }), delay: LATER },
  6: { query: ({ shareData }) => ({ userId: shareData }), delay: LATER },
  7: { query: ({ shareData }) => ({ shopId: shareData }), delay: LATER },
  8: { query: ({ shareData }) => readQuery(`?${shareData}`), delay: LATER },
  9: { query: ({ shareData, prodId }) => ({ userId: shareData, prodId }), delay: SOON },
}

/** The JSON text at the start of a text that may go on behind it. */
function cutJson(text: string): string {
  let depth = 0
  // Texts in quotes count as one piece, so that a brace in them closes nothing.
  for (const { 0: piece, index } of text.matchAll(/"(?:\\.|[^"\\])*"|[{}]/g)) {
    if (piece === '{') depth += 1
    if (piece === '}' && --depth === 0) return text.slice(0, index + 1)
  }
  return text
}

/** The payload in the launch arguments; null when there is none or it is damaged. */
function readSharePayload(launchArguments: string): ShareLinkPayload | null {
  try {
    const text = decodeURI(launchArguments)
    const start = text.indexOf('?')
    return start < 0 ? null : JSON.parse(cutJson(text.slice(start + 1)))
  } catch {
    return null
  }
}

/** Opens the page of a payload after its delay. Only pages of the app open. */
function openShareLink(payload: ShareLinkPayload) {
  const shared = sharedPages[Number(payload.shareType)]
  if (!shared) return
  const path = shared.path ?? String(payload.shareDataUrl)
  if (findRoute(path)) setTimeout(() => nav.push(path, shared.query(payload)), shared.delay)
}

/** Follows the link that opened the app, once. */
export function followLaunchArguments() {
  const text = native.launchArguments()
  if (!text) return
  native.clearLaunchArguments()
  const payload = readSharePayload(text)
  if (payload) openShareLink(payload)
}
