/** Path prefixes of the platform's services, which all share one port. */
export const addresses = {
  api: '/api',
  storeApi: '/store-api',
  lifeAdmin: '/life-admin',
  share: '/share',
  uploads: '/uploads',
  /** Documents that the platform publishes, and reports generated for users. */
  documents: '/documents',
  reports: '/reports',
  /** External app in which users turn points into shares. */
  partnerApp: '/partner-app',
  /** Payment notifications from WeChat Pay and Alipay. */
  payApps: '/pay-apps',
  /** Codes that shops scan from a customer's phone. */
  counter: '/counter',
  map: '/map',
  socket: '/QM-MSG',
  liveVideo: '/live-pictures',
} as const

/** Whether a path belongs to the platform: "/api/user" does, "/apiary" does not. */
export const isPlatformPath = (path: string) => Object.values(addresses).some((prefix) => path === prefix || path.startsWith(`${prefix}/`))
