import type { UsedCarStore } from '@/api/carStores'
import { openMapApp } from '@/kit/device'
import { storePlace } from './carTexts'

/** The way to a store, in the map app that the person chooses. */
export const findStoreWay = (store: UsedCarStore) =>
  openMapApp({
    name: store.businessName,
    address: storePlace(store),
    latitude: Number(store.latitude),
    longitude: Number(store.longitude),
  })
