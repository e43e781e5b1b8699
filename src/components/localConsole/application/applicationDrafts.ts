import { globalStore } from '@/core/store'
import type { Application } from './application'

/** Keeps the shop application while the map covers its form. The map adds the chosen place to it. */
export const applicationDrafts = {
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
