/** The user's own shops, and the way into their consoles. Undefined when it cannot be told, and the person knows why. */
import { listMyLifeStores, loginLifeServicesSeller, type LifeStoreRecord } from '@/api/lifeStores'
import { loginTakeoutSeller, type ConsoleLogin, type TakeoutStore } from '@/api/takeoutSeller'
import { dataOf, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { findMyId } from '@/core/session'
import { globalStore } from '@/core/store'
import { getToken, saveLifeServicesSellerToken, saveTakeoutSellerToken } from '@/core/tokens'

/** The shops whose consoles are open, as their logins or their settings tell them. */
export const openShops = {
  get takeout() {
    return globalStore.takeoutSeller.takeoutSellerShopData as TakeoutStore | null
  },
  set takeout(shop) {
    globalStore.takeoutSeller.setShop(shop)
  },
  get lifeServices() {
    return globalStore.lifeServicesSeller.lifeServicesSellerShopData as LifeStoreRecord | null
  },
  set lifeServices(shop) {
    globalStore.lifeServicesSeller.setShop(shop)
  },
}

/** A console works with a token of its own, which it gets for the user's. */
async function signIn(logIn: (login: { token: string }) => Promise<ApiResponse<ConsoleLogin>>, keep: (login: ConsoleLogin) => void) {
  const login = await dataOf(logIn({ token: getToken() }))
  if (!login?.access_token) return undefined
  keep(login)
  return login
}

export const signInToTakeout = () =>
  signIn(loginTakeoutSeller, (login) => {
    saveTakeoutSellerToken(login.access_token)
    openShops.takeout = login.QmBusiness
  })

export const signInToLifeServices = () =>
  signIn(loginLifeServicesSeller, (login) => {
    saveLifeServicesSellerToken(login.access_token)
    openShops.lifeServices = login.QmBusiness
  })

/** The shop whose console is open. The way in has usually left it; after a reload the login tells it anew. */
export const needTakeoutStore = async () => openShops.takeout ?? (await signInToTakeout())?.QmBusiness

/** As the login tells it, which is enough for its id. Rejects without it: for what a page cannot be without. */
export async function needLifeStore() {
  const shop = openShops.lifeServices ?? (await signInToLifeServices())?.QmBusiness
  if (!shop) throw new Error('The shop is not known')
  return shop
}

/** The latest shop that the user has applied for; null when there is none. */
export async function findLatestStore<Store>(
  list: (owner: { userId: Id }) => Promise<ApiRows<Store>>,
  options?: { quiet?: boolean },
): Promise<Store | null | undefined> {
  const userId = await findMyId()
  const stores = userId ? await dataOf(list({ userId }), options) : undefined
  return stores === undefined ? undefined : (stores?.at(-1) ?? null)
}

/** The whole record of the life-services shop, as it stands now. */
export const loadLifeStore = () => findLatestStore(listMyLifeStores)
