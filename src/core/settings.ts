/**
 * What differs from one installation to the next, and a few defaults. Each `VITE_…` variable is told in .env.example, and
 * named in full here: `import.meta.env` by itself would put all that the building machine has into the app.
 */
import { version } from '../../package.json'

/** An address from the build, else a path on the host that the app came from. No "/" at its end. */
const address = (value: string | undefined, path: string) => new URL(value || path, location.origin).href.replace(/\/+$/, '')

const baseUrl = address(import.meta.env.VITE_API_URL, '/api')
const storeConsoleUrl = address(import.meta.env.VITE_STORE_CONSOLE_URL, '/store-console')

/** The local platform marks the page that it serves (`platform/vitePlugin.ts`). The app may still ask another server. */
export const isLocalPlatform = () =>
  document.documentElement.dataset.platform === 'local' && appSettings.baseUrl === `${location.origin}/api`

export const appSettings = {
  /** Of the app as it is installed: an older one than the platform asks for offers its update. */
  version,
  baseUrl,
  storeBaseUrl: address(import.meta.env.VITE_STORE_API_URL, '/store-api'),
  /** The store applications and the seller login of the life services have a host of their own. */
  lifeAdminBaseUrl: address(import.meta.env.VITE_LIFE_ADMIN_URL, '/life-admin'),
  wsUrl: address(import.meta.env.VITE_SOCKET_URL, '/QM-MSG').replace(/^http/, 'ws'),
  uploadUrl: `${baseUrl}/file/upload`,
  /** How far the servers' clock is ahead of UTC, in hours. The local platform goes by that of its machine. */
  get hoursAhead() {
    return Number(import.meta.env.VITE_HOURS_AHEAD || (isLocalPlatform() ? -new Date().getTimezoneOffset() / 60 : 8))
  },
  /** The bytes of the largest file that the platform takes, if that is known. The local one takes 200 MB. */
  get largestUpload() {
    return 1024 ** 2 * (Number(import.meta.env.VITE_LARGEST_UPLOAD) || (isLocalPlatform() ? 200 : Infinity))
  },
  /** The publishing page adds "/" and the video's name. */
  shortVideoUploadUrl: `${baseUrl}/live/video/file/upload`,
  /** A share link adds "?" and its payload. */
  shareUrl: `${address(import.meta.env.VITE_SHARE_URL, '/share')}/`,
  /** The web console in which mall stores are run at a desk, and its login. */
  storeConsoleUrl,
  storeConsoleLoginUrl: `${storeConsoleUrl}/user/login`,
  defaultAvatar: '/static/logo.png',
  defaultNickname: '暂无昵称',
  /** The logo of a used-car store until its owner chooses one. */
  defaultCarStoreLogo: '/static/usedCar/store-role.png',
  /** Place search, geocoder and routes of the map service. */
  mapApiUrl: address(import.meta.env.VITE_MAP_API_URL, '/map'),
  /** The layers of the map, the lowest first. */
  mapTiles: (import.meta.env.VITE_MAP_TILES || '/map/tiles/{z}/{x}/{y}').trim().split(/\s+/) as string[],
  /** The access token of the map service. */
  mapToken: import.meta.env.VITE_MAP_TOKEN ?? '',
  /** The service that names a position in one line, and the key for it. */
  geocoderUrl: address(import.meta.env.VITE_GEOCODER_URL, '/map'),
  geocoderKey: import.meta.env.VITE_GEOCODER_KEY ?? '',
  /** Where the pictures of the fee standard and the licences lie; empty where there are none. */
  documentPictures: (import.meta.env.VITE_DOCUMENT_PICTURES_URL || (import.meta.env.DEV ? '/static/demo/documents' : '')).replace(
    /\/+$/,
    '',
  ),
  /** Who runs the platform. */
  companyName: import.meta.env.VITE_COMPANY_NAME || '演示市Orvane网络科技有限公司',
  /** For questions about events, and the organiser's website. */
  eventHotline: import.meta.env.VITE_EVENT_HOTLINE || '400-000-0000',
  eventWebsite: import.meta.env.VITE_EVENT_WEBSITE || 'https://www.orvane.example',
  errandMiniProgramId: import.meta.env.VITE_ERRAND_MINI_PROGRAM_ID ?? '',
  /** Where an iPhone gets a newer version. */
  appStorePageLink: import.meta.env.VITE_APP_STORE_LINK ?? '',
  /** The application in which points become shares: its registration page, its Android package, and the package's SHA-256. */
  rightsIssueLinkUrl: import.meta.env.VITE_RIGHTS_ISSUE_LINK || address('', '/partner-app?inviteCode=ORVANE&inviteType=2'),
  rightsIssueApkUrl: address(import.meta.env.VITE_RIGHTS_ISSUE_APK, '/partner-app/app.apk'),
  rightsIssueApkSha256: import.meta.env.VITE_RIGHTS_ISSUE_APK_SHA256 || '70cc57855b85a80e7115be2e0bf13716df780668726277124930c3f154deae69',
  /** The shop with an entry of its own on the home tab. */
  featuredShopId: import.meta.env.VITE_FEATURED_SHOP_ID || '690',
  featuredShopName: import.meta.env.VITE_FEATURED_SHOP_NAME || '青瓷坊',
}
