import { listMyLifeStores } from '@/api/lifeStores'
import { getUserInfo } from '@/api/user'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'

/** The life-services shop whose console is open, as it stands now. Undefined when that fails, and the person knows why. */
export async function loadLifeStore() {
  const userId = globalStore.user.userInfo?.userId ?? (await dataOf(getUserInfo()))?.userId
  const store = userId && (await dataOf(listMyLifeStores({ userId })))?.at(-1)
  if (!store) return undefined
  globalStore.lifeServicesSeller.setOpenStoreInfo(store)
  return store
}
