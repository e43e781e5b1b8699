/** Where the platform answers: everything stands on one port. */
export const addresses = {
  api: '/api',
  storeApi: '/store-api',
  lifeAdmin: '/life-admin',
  share: '/share',
  uploads: '/uploads',
  /** What the pay companies report. */
  payApps: '/pay-apps',
  map: '/map',
  socket: '/QM-MSG',
} as const

/** Whether a path belongs to the platform: "/api/user" does, "/apiary" does not. */
export const isPlatformPath = (path: string) =>
  Object.values(addresses).some((prefix) => path === prefix || path.startsWith(`${prefix}/`))
