/** Stores one token per role. Tokens are read from storage for every request. */
import { storage } from '@/kit/storage'
import type { Id } from './reply'

const createTokenStorage = (key: string) => ({
  get: () => {
    const token = storage.get<unknown>(key)
    // A damaged token cannot be sent in a header, and would make every request fail.
    return typeof token === 'string' && /^[!-~]+$/.test(token) ? token : ''
  },
  /** An empty token removes the stored one. */
  save: (token: string | null | undefined) => (token ? storage.set(key, token) : storage.remove(key)),
})

const USER_TOKEN = 'userToken'
const WAREHOUSE_STORE = 'warehouseStoreId'

export const { get: getToken, save: saveToken } = createTokenStorage(USER_TOKEN)
export const { get: getStoreToken, save: saveStoreToken } = createTokenStorage('storeToken')
export const { get: getTakeoutSellerToken, save: saveTakeoutSellerToken } = createTokenStorage('takeoutSellerToken')
export const { get: getLifeServicesSellerToken, save: saveLifeServicesSellerToken } = createTokenStorage('lifeServicesSellerToken')
export const { get: getLifeServicesStaffToken, save: saveLifeServicesStaffToken } = createTokenStorage('lifeServicesStaffToken')
export const { get: getHouseToken, save: saveHouseToken } = createTokenStorage('houseToken')

const warehouseStoreToken = createTokenStorage('warehouseStoreToken')

/**
 * The warehouse that this browser tab works for. It is fixed by the tab's first request: if another tab opens another warehouse,
 * requests from here must not go there.
 */
function getCurrentWarehouse(isNew = false) {
  const latest = { user: getToken(), token: warehouseStoreToken.get(), storeId: storage.get<Id>(WAREHOUSE_STORE) }
  try {
    const open: typeof latest | null = JSON.parse(sessionStorage.getItem(WAREHOUSE_STORE)!)
    if (!isNew && open?.token && open.user === latest.user) return open
    sessionStorage.setItem(WAREHOUSE_STORE, JSON.stringify(latest))
  } catch {
    // Without session storage, all tabs share one warehouse.
  }
  return latest
}
export const getWarehouseStoreToken = () => getCurrentWarehouse().token
export const getWarehouseStoreId = () => getCurrentWarehouse().storeId

/** Saves the token with its store's id: a user may run several stores, and a renewed token has to be for the same one. */
export function saveWarehouseStoreToken(token: string, storeId?: Id) {
  warehouseStoreToken.save(token)
  storage.set(WAREHOUSE_STORE, token ? storeId : undefined)
  getCurrentWarehouse(true)
}

export const bearer = (token: string) => ({ Authorization: `Bearer ${token}` })

/** Calls the handler when the user signs in or out in another browser tab. Returns a function that stops it. */
export function onSignInElsewhere(handler: () => void): () => void {
  // The key is null when the whole storage has been cleared.
  const handleStorage = ({ key }: StorageEvent) => {
    if (key !== USER_TOKEN && key !== null) return
    // It holds the previous user's login.
    sessionStorage.removeItem(WAREHOUSE_STORE)
    handler()
  }
  window.addEventListener('storage', handleStorage)
  return () => window.removeEventListener('storage', handleStorage)
}
