import { getStoreInfo, type StoreInfo, type WarehouseStoreInfo } from '@/api/storeHome'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'

/** The stores whose consoles are open; empty until they are known. */
export const openStores = {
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

let asked: Promise<StoreInfo | undefined> | undefined

async function askForStore() {
  const store = await dataOf(getStoreInfo())
  if (store) openStores.mall = store
  return store
}

/**
 * The mall store whose console is open. The console's first page has usually left it; after a reload it is asked for
 * anew. Undefined when that fails, and the person knows why.
 */
export async function needStoreInfo(): Promise<StoreInfo | undefined> {
  const { mall } = openStores
  if (mall.id) return mall as StoreInfo
  asked ??= askForStore().finally(() => (asked = undefined))
  return asked
}
