import { getStoreInfo, type StoreInfo } from '@/api/storeHome'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'

let asked: Promise<StoreInfo | undefined> | undefined

async function askForStore() {
  const store = await dataOf(getStoreInfo())
  if (store) globalStore.shop.setStoreInfo(store)
  return store
}

/**
 * The mall store whose console is open. The console's first page has usually left it; after a reload it is asked for
 * anew. Undefined when that fails, and the person knows why.
 */
export async function needStoreInfo(): Promise<StoreInfo | undefined> {
  const { storeInfo } = globalStore.shop
  if (storeInfo.id) return storeInfo as StoreInfo
  asked ??= askForStore().finally(() => (asked = undefined))
  return asked
}
