/**
 * The user's takeout and life-services shops, and the logins to their consoles. Functions return undefined if a request fails,
 * and the user is told why.
 */
import { listMyLifeStores, loginLifeServicesSeller, type LifeStoreRecord } from '@/api/lifeStores'
import { loginTakeoutSeller, type ConsoleLogin, type TakeoutStore } from '@/api/takeoutSeller'
import { dataOf, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { loadMyId } from '@/core/session'
import { globalStore } from '@/core/store'
import { getToken, saveLifeServicesSellerToken, saveTakeoutSellerToken } from '@/core/tokens'

/** The shops whose consoles are open, as last set by the login or the shop's settings. */
export const currentShops = {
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

/** Exchanges the user's token for the console's own. */
async function signIn(logIn: (login: { token: string }) => Promise<ApiResponse<ConsoleLogin>>, saveLogin: (login: ConsoleLogin) => void) {
  const login = await dataOf(logIn({ token: getToken() }))
  if (!login?.access_token) return undefined
  saveLogin(login)
  return login
}

export const signInToTakeout = () =>
  signIn(loginTakeoutSeller, (login) => {
    saveTakeoutSellerToken(login.access_token)
    currentShops.takeout = login.QmBusiness
  })

export const signInToLifeServices = () =>
  signIn(loginLifeServicesSeller, (login) => {
    saveLifeServicesSellerToken(login.access_token)
    currentShops.lifeServices = login.QmBusiness
  })

/** The shop whose console is open. Usually known since the login; after a reload, the console logs in again. */
export const findTakeoutStore = async () => currentShops.takeout ?? (await signInToTakeout())?.QmBusiness

/**
 * The shop whose console is open, as the login returned it. That is enough for its id; for other fields, use `loadLifeStore`.
 * Rejects if there is none, for pages that can't do without it.
 */
export async function needLifeStore() {
  const shop = currentShops.lifeServices ?? (await signInToLifeServices())?.QmBusiness
  if (!shop) throw new Error('The shop could not be loaded')
  return shop
}

/** The shop that the user applied for last; null if there is none. */
export async function findLatestStore<Store>(
  list: (owner: { userId: Id }) => Promise<ApiRows<Store>>,
  options?: { quiet?: boolean },
): Promise<Store | null | undefined> {
  const userId = await loadMyId()
  const stores = userId ? await dataOf(list({ userId }), options) : undefined
  return stores === undefined ? undefined : (stores?.at(-1) ?? null)
}

/** The complete and current record of the life-services shop. */
export const loadLifeStore = () => findLatestStore(listMyLifeStores)
