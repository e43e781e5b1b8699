/** The shop whose console is open. Undefined when that cannot be told, and the person knows why. */
import { listMyLifeStores, loginLifeServicesSeller } from '@/api/lifeStores'
import { loginTakeoutSeller, type ConsoleLogin } from '@/api/takeoutSeller'
import { getUserInfo } from '@/api/user'
import { dataOf, type ApiResponse } from '@/core/request'
import { globalStore } from '@/core/store'
import { getToken, saveLifeServicesSellerToken, saveTakeoutSellerToken } from '@/core/tokens'

/** The way in has usually left the shop; after a reload the console's login tells it anew. */
async function needStore<Store extends object>(
  held: Store | null,
  logIn: (login: { token: string }) => Promise<ApiResponse<ConsoleLogin>>,
  keep: (login: ConsoleLogin) => void,
) {
  if (held) return held
  const login = await dataOf(logIn({ token: getToken() }))
  if (!login?.access_token) return undefined
  keep(login)
  return login.QmBusiness
}

export const needTakeoutStore = () =>
  needStore(globalStore.takeoutSeller.takeoutSellerShopData, loginTakeoutSeller, (login) => {
    saveTakeoutSellerToken(login.access_token)
    globalStore.takeoutSeller.setShop(login.QmBusiness)
  })

/** As the login tells it, which is enough for its id. */
export const needLifeStore = () =>
  needStore(globalStore.lifeServicesSeller.lifeServicesSellerShopData, loginLifeServicesSeller, (login) => {
    saveLifeServicesSellerToken(login.access_token)
    globalStore.lifeServicesSeller.setShop(login.QmBusiness)
  })

/** The whole record, as it stands now. */
export async function loadLifeStore() {
  const userId = globalStore.user.userInfo?.userId ?? (await dataOf(getUserInfo()))?.userId
  const store = userId && (await dataOf(listMyLifeStores({ userId })))?.at(-1)
  return store || undefined
}
