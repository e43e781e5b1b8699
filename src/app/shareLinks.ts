/** Opens the page of a share link, whose payload arrives in the app's launch arguments. */
import { native } from '@/kit/native'
import { nav, readQuery } from '@/kit/nav'
import type { ShareLinkPayload } from '@/core/shareCode'

/** Milliseconds before a shared page opens, until the app is ready for it. */
const SHORT_DELAY = 1000
const LONG_DELAY = 4000

interface ShareTarget {
  /** The pages that a link can open. If there are several, the payload names one. */
  pages: readonly string[]
  query: (payload: ShareLinkPayload) => Record<string, string | number | undefined>
  delay: number
}

const byIds: ShareTarget['query'] = ({ shareData }) => ({ ids: shareData })
const byShop: ShareTarget['query'] = ({ shareData }) => ({ shopId: shareData })

const goodsPage = '/pages/commodity/index'
const userPage = '/pagesA/otherMainPage/index'
const localGoodsPages = ['/pagesA/takeout/dish/index', '/pagesA/takeout/medicine/index', '/pagesA/lifeServices/dish/index']
const housePages = ['new', 'used', 'rent', 'office'].map((kind) => `/pagesA/house/categoryPage/${kind}/detail`)

/** By the payload's `shareType`. A link can't open any other page, because anybody can write one. */
const shareTargets: Record<number, ShareTarget> = {
  1: { pages: [goodsPage, '/pagesA/usedCar/carDetail', '/pagesA/usedCar/carShop'], query: byIds, delay: SHORT_DELAY },
  2: { pages: ['/pagesA/live/shortVideoDetailPage/index'], query: byIds, delay: LONG_DELAY },
  3: { pages: ['/pagesA/live/liveDetailPage/index'], query: byIds, delay: LONG_DELAY },
  4: { pages: ['/pages/shop/product'], query: byShop, delay: LONG_DELAY },
  5: { pages: [goodsPage], query: ({ shareData }) => ({ ids: shareData, type: 'wareHouse' }), delay: LONG_DELAY },
  6: { pages: [userPage], query: ({ shareData }) => ({ userId: shareData }), delay: LONG_DELAY },
  7: { pages: ['/pagesA/takeout/store/index', '/pagesA/lifeServices/store/index'], query: byShop, delay: LONG_DELAY },
  8: { pages: [...localGoodsPages, ...housePages], query: ({ shareData }) => readQuery(`?${shareData}`), delay: LONG_DELAY },
  9: { pages: [userPage], query: ({ shareData, prodId }) => ({ userId: shareData, prodId }), delay: SHORT_DELAY },
}

/** Returns the JSON object at the start of a text, without what follows it. */
function cutJson(text: string): string {
  let depth = 0
  // A quoted string is matched as one piece, so that braces inside it don't count.
  for (const { 0: piece, index } of text.matchAll(/"(?:\\.|[^"\\])*"|[{}]/g)) {
    if (piece === '{') depth += 1
    if (piece === '}' && --depth === 0) return text.slice(0, index + 1)
  }
  return text
}

/** Reads the payload from the launch arguments; null when it is missing or damaged. */
function readSharePayload(launchArguments: string): ShareLinkPayload | null {
  try {
    const text = decodeURI(launchArguments)
    const start = text.indexOf('?')
    return start < 0 ? null : JSON.parse(cutJson(text.slice(start + 1)))
  } catch {
    return null
  }
}

/** Opens the page that a payload names, after its delay. */
function openShareLink(payload: ShareLinkPayload) {
  const shared = shareTargets[Number(payload.shareType)]
  const page = shared?.pages.find((path, _, { length }) => length === 1 || path === payload.shareDataUrl)
  if (page) setTimeout(() => nav.push(page, shared!.query(payload)), shared!.delay)
}

/** Opens the page of the share link that started the app, once. */
export function openLaunchLink() {
  const text = native.launchArguments()
  if (!text) return
  native.clearLaunchArguments()
  const payload = readSharePayload(text)
  if (payload) openShareLink(payload)
}
