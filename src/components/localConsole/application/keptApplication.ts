import { globalStore } from '@/core/store'
import type { Application } from './application'

/** The application for a shop while the map stands over its form. The map leaves the chosen place in it. */
export const keptApplications = {
  get takeoutSeller() {
    return globalStore.takeoutSeller.OpenStoreInfo as Partial<Application> | null
  },
  set takeoutSeller(application) {
    globalStore.takeoutSeller.setOpenStoreInfo(application)
  },
  get lifeServicesSeller() {
    return globalStore.lifeServicesSeller.OpenStoreInfo as Partial<Application> | null
  },
  set lifeServicesSeller(application) {
    globalStore.lifeServicesSeller.setOpenStoreInfo(application)
  },
}
