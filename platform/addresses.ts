/** Where the platform answers: everything stands on one port. */
export const addresses = {
  api: '/api',
  storeApi: '/store-api',
  lifeAdmin: '/life-admin',
  share: '/share',
  uploads: '/uploads',
  /** Files that the platform publishes, and reports that it has made for users. */
  documents: '/documents',
  reports: '/reports',
  /** The outside application in which points become shares. */
  partnerApp: '/partner-app',
  /** What the pay companies report. */
  payApps: '/pay-apps',
  /** What the scanners of shops read from a phone. */
  counter: '/counter',
  map: '/map',
  socket: '/QM-MSG',
  livePictures: '/live-pictures',
} as const

/** Whether a path belongs to the platform: "/api/user" does, "/apiary" does not. */
export const isPlatformPath = (path: string) => Object.values(addresses).some((prefix) => path === prefix || path.startsWith(`${prefix}/`))
