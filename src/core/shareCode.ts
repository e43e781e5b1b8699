/**
 * Two ways to share a page: a link that opens the app, and a code. A code is a text that the server makes;
 * who has it on the clipboard when the app comes to the front is taken to the shared page.
 */
import { bus } from '@/kit/bus'
import { writeClipboard } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { getUserInfo } from './account'
import { loadApplication, showApplication } from './agency'
import { readJsonText } from './jsonText'
import { dataOf, isOk, request, tellFailure, type ApiResponse, type Id } from './request'
import { appSettings } from './settings'
import { globalStore } from './store'
import { getToken } from './tokens'

export interface ShareLinkPayload {
  /** The page of the shared thing. */
  shareDataUrl: string
  /** Its id; for dishes and medicines a ready query. */
  shareData: Id
  /** 1 goods and used cars, 2 video, 3 live room, 4 shop, 5 warehouse goods, 6 user, 7 takeout store, 8 dish or medicine, 9 shop-window goods. */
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

/** Has a code made and puts it on the clipboard. It tells who shares, by the `userId` or else by the user's code. */
export async function copyShareCode(shared: Omit<ShareCodeRequest, 'appName' | 'user'>) {
  const sharer = 'userId' in shared ? {} : { user: globalStore.user.userInfo?.userCode }
  const data: ShareCodeRequest = { appName: 'orvanetess', ...sharer, ...shared }
  const reply = await request<ApiResponse>({ url: '/user/clipboard/encrpt', method: 'POST', data }).catch(tellFailure)
  if (isOk(reply) && reply?.msg) await copyToClipboard(reply.msg)
}

export const decryptShareCode = (code: string) => request<ApiResponse>({ url: '/user/clipboard/decrypt', method: 'POST', data: code })

type Open = typeof nav.push

async function openAgentGoods(open: Open, id?: Id) {
  // Without an answer the introduction is the way on, as for someone who has not applied.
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

/** Opens the shared page. False when the code has to wait for a login. */
export function openSharedTarget(shared: Omit<ShareCodeRequest, 'appName'>, open: Open = nav.push): boolean {
  if (shared.sort === 'agent' && !getToken()) {
    open('/pages/login/index')
    return false
  }
  if (Object.hasOwn(pages, shared.sort)) pages[shared.sort](shared, open)
  return true
}

/** What the app's own QR codes can name. */
const scannedSorts: readonly unknown[] = ['product', 'agent', 'video', 'live', 'user'] satisfies ShareSort[]

/** Opens what a scanned QR code names, in place of the page that has scanned it. False when it names nothing to open. */
export function openScannedTarget(text: string): boolean {
  // Some codes hold their JSON text as a JSON text once more.
  const content = readJsonText<unknown>(text)
  const target = typeof content === 'string' ? readJsonText<unknown>(content) : content
  const { sort, id } = Object(target) as { sort?: ShareSort; id?: Id }
  if (!sort || !scannedSorts.includes(sort) || id == null) return false
  openSharedTarget({ sort, id }, nav.redirect)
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

/** Whether the code has done its work: it led to its page, or comes from the user. */
async function followShareCode(code: string): Promise<boolean> {
  const shared = await readShareCode(code)
  if (!shared) return false
  if (getToken()) {
    const user = await dataOf(getUserInfo())
    if (user === undefined) return false
    if (shared.user && user?.userCode === shared.user) return true
  }
  return openSharedTarget(shared)
}

/** The code that is being followed, or that a clipboard which cannot be cleared still holds. */
let followed = ''

/** Follows a share code; any other text stays on the device. */
export async function checkClipboardShareCode(text: string) {
  if (!text.includes(MARKER) || text === followed) return
  followed = text
  const isSpent = await followShareCode(text)
  if (!isSpent || (await clearClipboard())) followed = ''
}
