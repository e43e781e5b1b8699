import { getStoreInfo, type StoreInfo, type WarehouseStoreInfo } from '@/api/storeHome'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'

/** The stores whose consoles are open; empty until they are loaded. */
export const currentStores = {
  get mall() {
    return globalStore.shop.storeInfo as Partial<StoreInfo>
  },
  set mall(store) {
    globalStore.shop.setStoreInfo(store)
  },
  get warehouse() {
    return globalStore.shop.warehouseStoreInfo as Partial<WarehouseStoreInfo>
  },
  set warehouse(store) {
    globalStore.shop.warehouseSetStoreInfo(store)
  },
}

let pendingRequest: Promise<StoreInfo | undefined> | undefined

async function fetchStore() {
  const store = await dataOf(getStoreInfo())
  if (store) currentStores.mall = store
  return store
}

/**
 * The mall store whose console is open. Usually loaded by the console's first page; after a reload, it is loaded again. Undefined
 * if that fails, and the user is told why.
 */
export async function findStoreInfo(): Promise<StoreInfo | undefined> {
  const { mall } = currentStores
  if (mall.id) return mall as StoreInfo
  pendingRequest ??= fetchStore().finally(() => (pendingRequest = undefined))
  return pendingRequest
}
