/**
 * Shares pages in two ways: as a link that opens the app, and as a share code, a text that the server makes. If such a code is on
 * the clipboard when the app comes to the front, the shared page opens.
 */
import { bus } from '@/kit/bus'
import { writeClipboard } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { getUserInfo } from './account'
import { loadApplication, showApplication } from './agency'
import { readJsonText } from './jsonText'
import { dataOf, isOk, request, showFailure, type ApiResponse, type Id } from './request'
import { appSettings } from './settings'
import { globalStore } from './store'
import { getToken } from './tokens'

export interface ShareLinkPayload {
  /** Path of the shared page. */
  shareDataUrl: string
  /** Id of the shared record, or a complete query string for type 8. */
  shareData: Id
  /**
   * 1 goods, used cars and their stores, 2 video, 3 live room, 4 shop, 5 warehouse goods, 6 user, 7 takeout or life-services
   * store, 8 dish, medicine or home, 9 shop-window goods.
   */
  shareType: number
  /** Shop-window goods only. */
  prodId?: Id
}

export const buildShareLink = (payload: ShareLinkPayload) => `${appSettings.shareUrl}?${encodeURI(JSON.stringify(payload))}`

export type ShareSort =
  | 'product'
  | 'agent'
  | 'video'
  | 'live'
  | 'user'
  | 'takeoutStore'
  | 'takeoutDishDetail'
  | 'takeoutMedicineDetail'
  | 'lifeServicesStore'
  | 'lifeServicesDish'
  | 'shareShowcaseProd'

export interface ShareCodeRequest {
  appName: 'orvanetess'
  sort: ShareSort
  /** The sharer's `userCode`. */
  user?: string
  id?: Id
  prodId?: Id
  /** The sharer's user id, for shop-window goods. */
  userId?: Id
}

const MARKER = '【口令】'

export async function copyToClipboard(text: string) {
  toast((await writeClipboard(text)) ? '复制成功' : '复制失败')
}

export const clearClipboard = () => writeClipboard('')

/** Requests a share code and copies it to the clipboard. The code identifies the sharer by `userId`, or else by `userCode`. */
export async function copyShareCode(shared: Omit<ShareCodeRequest, 'appName' | 'user'>) {
  const sharer = 'userId' in shared ? {} : { user: globalStore.user.userInfo?.userCode }
  const data: ShareCodeRequest = { appName: 'orvanetess', ...sharer, ...shared }
  const reply = await request<ApiResponse>({ url: '/user/clipboard/encrpt', method: 'POST', data }).catch(showFailure)
  if (isOk(reply) && reply?.msg) await copyToClipboard(reply.msg)
}

export const decryptShareCode = (code: string) => request<ApiResponse>({ url: '/user/clipboard/decrypt', method: 'POST', data: code })

type Open = typeof nav.push

async function openAgentGoods(open: Open, id?: Id) {
  // If the request fails, the introduction opens, as for a user who never applied.
  const application = (await loadApplication({ quiet: true })) ?? { status: 999 }
  if (Number(application.status) === 1) open('/pages/commodity/index', { ids: id, isAgent: true, type: 'agent' })
  else showApplication(application, open)
}

function openPlayer(open: Open, path: string, id?: Id) {
  bus.emit('pauseShortVideo')
  open(path, { ids: id })
}

const pages: Record<ShareSort, (shared: Omit<ShareCodeRequest, 'appName'>, open: Open) => unknown> = {
  product: ({ id }, open) => open('/pages/commodity/index', { ids: id }),
  agent: ({ id }, open) => openAgentGoods(open, id),
  video: ({ id }, open) => openPlayer(open, '/pagesA/live/shortVideoDetailPage/index', id),
  live: ({ id }, open) => openPlayer(open, '/pagesA/live/liveDetailPage/index', id),
  user: ({ id }, open) => open('/pagesA/otherMainPage/index', { userId: id }),
  takeoutStore: ({ id }, open) => open('/pagesA/takeout/store/index', { shopId: id }),
  takeoutDishDetail: ({ id, prodId }, open) => open('/pagesA/takeout/dish/index', { shopId: id, prodId }),
  takeoutMedicineDetail: ({ id, prodId }, open) => open('/pagesA/takeout/medicine/index', { shopId: id, prodId }),
  lifeServicesStore: ({ id }, open) => open('/pagesA/lifeServices/store/index', { shopId: id }),
  lifeServicesDish: ({ id, prodId }, open) => open('/pagesA/lifeServices/dish/index', { shopId: id, prodId }),
  shareShowcaseProd: ({ userId, prodId }, open) => open('/pagesA/otherMainPage/index', { userId, prodId }),
}

/** Opens the shared page. Returns false if the user has to sign in first. */
export function openSharedTarget(shared: Omit<ShareCodeRequest, 'appName'>, open: Open = nav.push): boolean {
  if (shared.sort === 'agent' && !getToken()) {
    open('/pages/login/index')
    return false
  }
  if (Object.hasOwn(pages, shared.sort)) pages[shared.sort](shared, open)
  return true
}

/** What the app's own QR codes can refer to. */
const scannedSorts: readonly unknown[] = ['product', 'agent', 'video', 'live', 'user'] satisfies ShareSort[]

/** Opens the page that a scanned QR code refers to, in place of the scanner. Returns false if it refers to none. */
export function openScannedTarget(text: string): boolean {
  // Some codes contain doubly encoded JSON.
  const content = readJsonText<unknown>(text)
  const target = typeof content === 'string' ? readJsonText<unknown>(content) : content
  const { sort, id } = Object(target) as { sort?: ShareSort; id?: Id }
  if (!sort || !scannedSorts.includes(sort) || id == null) return false
  const isStillHere = nav.rememberPage()
  openSharedTarget({ sort, id }, (...page) => isStillHere() && nav.redirect(...page))
  return true
}

async function readShareCode(code: string): Promise<ShareCodeRequest | null> {
  try {
    const reply = await decryptShareCode(code)
    const shared = isOk(reply) && reply.msg ? JSON.parse(reply.msg) : null
    return shared?.appName === 'orvanetess' ? shared : null
  } catch {
    return null
  }
}

/** Resolves with true if the code is used up: its page has been opened, or it is the user's own code. */
async function openShareCode(code: string): Promise<boolean> {
  const shared = await readShareCode(code)
  if (!shared) return false
  if (getToken()) {
    const user = await dataOf(getUserInfo())
    if (user === undefined) return false
    if (shared.user && user?.userCode === shared.user) return true
  }
  return openSharedTarget(shared)
}

/** The code that is being opened, or that is still on the clipboard because it could not be cleared. */
let handledCode = ''

/** Opens the page of a share code. Any other text is not sent to the server. */
export async function checkClipboardShareCode(text: string) {
  if (!text.includes(MARKER) || text === handledCode) return
  handledCode = text
  const isSpent = await openShareCode(text)
  if (!isSpent || (await clearClipboard())) handledCode = ''
}
