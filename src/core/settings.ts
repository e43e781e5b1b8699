/**
 * Settings that differ between installations, and a few defaults. Each `VITE_…` variable is described in .env.example. Always
 * write its name in full here: `import.meta.env` by itself would put all such variables of the build machine into the app.
 */
import { version } from '../../package.json'

/** A URL from the build, or else a path on the app's own host. Without a trailing slash. */
const toUrl = (value: string | undefined, path: string) => new URL(value || path, location.origin).href.replace(/\/+$/, '')

const baseUrl = toUrl(import.meta.env.VITE_API_URL, '/api')
const storeConsoleUrl = toUrl(import.meta.env.VITE_STORE_CONSOLE_URL, '/store-console')

/**
 * Whether the app uses the local platform, which marks the page that it serves (`platform/vitePlugin.ts`). The page may still be
 * configured for another server.
 */
export const isLocalPlatform = () =>
  document.documentElement.dataset.platform === 'local' && appSettings.baseUrl === `${location.origin}/api`

export const appSettings = {
  /** Version of the installed app. If the platform requires a newer one, the app offers an update. */
  version,
  baseUrl,
  storeBaseUrl: toUrl(import.meta.env.VITE_STORE_API_URL, '/store-api'),
  /** Store applications and seller logins of the life services have their own host. */
  lifeAdminBaseUrl: toUrl(import.meta.env.VITE_LIFE_ADMIN_URL, '/life-admin'),
  wsUrl: toUrl(import.meta.env.VITE_SOCKET_URL, '/QM-MSG').replace(/^http/, 'ws'),
  uploadUrl: `${baseUrl}/file/upload`,
  /** The servers' offset from UTC, in hours. The local platform uses the time zone of its machine. */
  get utcOffsetHours() {
    return Number(import.meta.env.VITE_HOURS_AHEAD || (isLocalPlatform() ? -new Date().getTimezoneOffset() / 60 : 8))
  },
  /** Size of the largest file that the platform accepts, in bytes; infinite if unknown. The local platform accepts 200 MB. */
  get largestUpload() {
    return 1024 ** 2 * (Number(import.meta.env.VITE_LARGEST_UPLOAD) || (isLocalPlatform() ? 200 : Infinity))
  },
  /** The publishing page adds "/" and the video's name. */
  shortVideoUploadUrl: `${baseUrl}/live/video/file/upload`,
  /** A share link adds "?" and its payload. */
  shareUrl: `${toUrl(import.meta.env.VITE_SHARE_URL, '/share')}/`,
  /** The desktop web console for mall stores, and its login page. */
  storeConsoleUrl,
  storeConsoleLoginUrl: `${storeConsoleUrl}/user/login`,
  defaultAvatar: '/static/logo.png',
  defaultNickname: '暂无昵称',
  /** The logo of a used-car store until its owner chooses one. */
  defaultCarStoreLogo: '/static/usedCar/store-role.png',
  /** Place search, geocoder and routes of the map service. */
  mapApiUrl: toUrl(import.meta.env.VITE_MAP_API_URL, '/map'),
  /** URLs of the map layers, the lowest first. */
  mapTiles: (import.meta.env.VITE_MAP_TILES || '/map/tiles/{z}/{x}/{y}').trim().split(/\s+/) as string[],
  mapToken: import.meta.env.VITE_MAP_TOKEN ?? '',
  /** The service that turns a position into an address, and its key. */
  geocoderUrl: toUrl(import.meta.env.VITE_GEOCODER_URL, '/map'),
  geocoderKey: import.meta.env.VITE_GEOCODER_KEY ?? '',
  /** Base URL of the pictures of the fee standard and the licences; empty if there are none. */
  documentPictures: (import.meta.env.VITE_DOCUMENT_PICTURES_URL || (import.meta.env.DEV ? '/static/demo/documents' : '')).replace(
    /\/+$/,
    '',
  ),
  /** The company that runs the platform. */
  companyName: import.meta.env.VITE_COMPANY_NAME || '演示市Orvane网络科技有限公司',
  /** Phone number for questions about events, and the organiser's website. */
  eventHotline: import.meta.env.VITE_EVENT_HOTLINE || '400-000-0000',
  eventWebsite: import.meta.env.VITE_EVENT_WEBSITE || 'https://www.orvane.example',
  errandMiniProgramId: import.meta.env.VITE_ERRAND_MINI_PROGRAM_ID ?? '',
  /** Where iPhones get updates. */
  appStorePageLink: import.meta.env.VITE_APP_STORE_LINK ?? '',
  /**
   * The partner app in which points are exchanged for shares: its registration page, its Android package, and the package's
   * SHA-256.
   */
  rightsIssueLinkUrl: import.meta.env.VITE_RIGHTS_ISSUE_LINK || toUrl('', '/partner-app?inviteCode=ORVANE&inviteType=2'),
  rightsIssueApkUrl: toUrl(import.meta.env.VITE_RIGHTS_ISSUE_APK, '/partner-app/app.apk'),
  rightsIssueApkSha256: import.meta.env.VITE_RIGHTS_ISSUE_APK_SHA256 || '70cc57855b85a80e7115be2e0bf13716df780668726277124930c3f154deae69',
  /** The shop with its own entry on the home tab. */
  featuredShopId: import.meta.env.VITE_FEATURED_SHOP_ID || '690',
  featuredShopName: import.meta.env.VITE_FEATURED_SHOP_NAME || '青瓷坊',
}
