/** One stored token a role. They are read anew for every request. */
import { storage } from '@/kit/storage'
import type { Id } from './reply'

const slot = (key: string) => ({
  get: () => {
    const token = storage.get<unknown>(key)
    // A damaged one can't be sent, and would keep every request from going out.
    return typeof token === 'string' && /^[!-~]+$/.test(token) ? token : ''
  },
  /** An absent token empties the slot. */
  save: (token: string | null | undefined) => (token ? storage.set(key, token) : storage.remove(key)),
})

const USER_TOKEN = 'userToken'
const WAREHOUSE_STORE = 'warehouseStoreId'

export const { get: getToken, save: saveToken } = slot(USER_TOKEN)
export const { get: getStoreToken, save: saveStoreToken } = slot('storeToken')
export const { get: getTakeoutSellerToken, save: saveTakeoutSellerToken } = slot('takeoutSellerToken')
export const { get: getLifeServicesSellerToken, save: saveLifeServicesSellerToken } = slot('lifeServicesSellerToken')
export const { get: getLifeServicesStaffToken, save: saveLifeServicesStaffToken } = slot('lifeServicesStaffToken')
export const { get: getHouseToken, save: saveHouseToken } = slot('houseToken')

const warehouseStoreToken = slot('warehouseStoreToken')

/**
 * The warehouse that is run in this tab of the browser, from its first request on. Another tab may open another one, and what
 * is sent from here must not go there.
 */
function openWarehouse(isNew = false) {
  const latest = { user: getToken(), token: warehouseStoreToken.get(), storeId: storage.get<Id>(WAREHOUSE_STORE) }
  try {
    const open: typeof latest | null = JSON.parse(sessionStorage.getItem(WAREHOUSE_STORE)!)
    if (!isNew && open?.token && open.user === latest.user) return open
    sessionStorage.setItem(WAREHOUSE_STORE, JSON.stringify(latest))
  } catch {
    // A device that keeps nothing has one warehouse open at a time.
  }
  return latest
}
export const getWarehouseStoreToken = () => openWarehouse().token
export const getWarehouseStoreId = () => openWarehouse().storeId

/** With the store for which it speaks: a user may run several, and the next token has to be for the same one. */
export function saveWarehouseStoreToken(token: string, storeId?: Id) {
  warehouseStoreToken.save(token)
  storage.set(WAREHOUSE_STORE, token ? storeId : undefined)
  openWarehouse(true)
}

/** The header by which a request shows its token. */
export const bearer = (token: string) => ({ Authorization: `Bearer ${token}` })

/** Hears when another tab of the browser signs in or out, until the returned function is called. */
export function onSignInElsewhere(handler: () => void): () => void {
  // Without a key everything was removed.
  const hear = ({ key }: StorageEvent) => {
    if (key !== USER_TOKEN && key !== null) return
    // It holds the login of the user before.
    sessionStorage.removeItem(WAREHOUSE_STORE)
    handler()
  }
  window.addEventListener('storage', hear)
  return () => window.removeEventListener('storage', hear)
}
