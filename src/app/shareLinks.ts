/** A share link brings its payload into the app as launch arguments. */
import { native } from '@/kit/native'
import { nav, readQuery } from '@/kit/nav'
import type { ShareLinkPayload } from '@/core/shareCode'

/** The pages behind a video, a live room or a player take a moment until the app is ready for them. */
const SOON = 1000
const LATER = 4000

interface SharedThing {
  /** Its pages. Where there are several, the payload names one. */
  pages: readonly string[]
  query: (payload: ShareLinkPayload) => Record<string, string | number | undefined>
  delay: number
}

const byIds: SharedThing['query'] = ({ shareData }) => ({ ids: shareData })
const byShop: SharedThing['query'] = ({ shareData }) => ({ shopId: shareData })

const goodsPage = '/pages/commodity/index'
const userPage = '/pagesA/otherMainPage/index'
const servedPages = ['/pagesA/takeout/dish/index', '/pagesA/takeout/medicine/index', '/pagesA/lifeServices/dish/index']
const homePages = ['new', 'used', 'rent', 'office'].map((kind) => `/pagesA/house/categoryPage/${kind}/detail`)

/** By the payload's `shareType`. A link opens no other page: anybody can write one. */
const sharedThings: Record<number, SharedThing> = {
  1: { pages: [goodsPage, '/pagesA/usedCar/carDetail', '/pagesA/usedCar/carShop'], query: byIds, delay: SOON },
  2: { pages: ['/pagesA/live/shortVideoDetailPage/index'], query: byIds, delay: LATER },
  3: { pages: ['/pagesA/live/liveDetailPage/index'], query: byIds, delay: LATER },
  4: { pages: ['/pages/shop/product'], query: byShop, delay: LATER },
  5: { pages: [goodsPage], query: ({ shareData }) => ({ ids: shareData, type: 'wareHouse' }), delay: LATER },
  6: { pages: [userPage], query: ({ shareData }) => ({ userId: shareData }), delay: LATER },
  7: { pages: ['/pagesA/takeout/store/index', '/pagesA/lifeServices/store/index'], query: byShop, delay: LATER },
  8: { pages: [...servedPages, ...homePages], query: ({ shareData }) => readQuery(`?${shareData}`), delay: LATER },
  9: { pages: [userPage], query: ({ shareData, prodId }) => ({ userId: shareData, prodId }), delay: SOON },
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

/** Opens the page of a payload after its delay. */
function openShareLink(payload: ShareLinkPayload) {
  const shared = sharedThings[Number(payload.shareType)]
  const page = shared?.pages.find((path, _, { length }) => length === 1 || path === payload.shareDataUrl)
  if (page) setTimeout(() => nav.push(page, shared!.query(payload)), shared!.delay)
}

/** Follows the link that opened the app, once. */
export function followLaunchArguments() {
  const text = native.launchArguments()
  if (!text) return
  native.clearLaunchArguments()
  const payload = readSharePayload(text)
  if (payload) openShareLink(payload)
}
