import type { UsedCarStore } from '@/api/carStores'
import { openMapApp } from '@/kit/device'
import { storeAddress } from './carTexts'

/** Opens the route to a store in a map app that the user chooses. */
export const openRouteToStore = (store: UsedCarStore) =>
  openMapApp({
    name: store.businessName,
    address: storeAddress(store),
    latitude: Number(store.latitude),
    longitude: Number(store.longitude),
  })
