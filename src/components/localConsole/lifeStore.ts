import { listMyLifeStores, loginLifeServicesSeller } from '@/api/lifeStores'
import { getUserInfo } from '@/api/user'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'
import { saveLifeServicesSellerToken } from '@/core/tokens'
import { needShop } from './consoleShop'

/** The life-services shop whose console is open, as it stands now. Undefined when that fails, and the person knows why. */
export async function loadLifeStore() {
  const userId = globalStore.user.userInfo?.userId ?? (await dataOf(getUserInfo()))?.userId
  const store = userId && (await dataOf(listMyLifeStores({ userId })))?.at(-1)
  if (!store) return undefined
  globalStore.lifeServicesSeller.setOpenStoreInfo(store)
  return store
}

/** The same shop as its console's login tells it, which is enough for its id: see `needShop`. */
export const needLifeShop = () =>
  needShop(globalStore.lifeServicesSeller.lifeServicesSellerShopData, loginLifeServicesSeller, (login) => {
    saveLifeServicesSellerToken(login.access_token)
    globalStore.lifeServicesSeller.setShop(login.QmBusiness)
  })
