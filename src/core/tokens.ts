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
export const getWarehouseStoreToken = warehouseStoreToken.get

/** With the store for which it speaks: a user may run several, and the next token has to be for the same one. */
export function saveWarehouseStoreToken(token: string, storeId?: Id) {
  warehouseStoreToken.save(token)
  storage.set(WAREHOUSE_STORE, token ? storeId : undefined)
}
export const getWarehouseStoreId = () => storage.get<Id>(WAREHOUSE_STORE)

/** The header by which a request shows its token. */
export const bearer = (token: string) => ({ Authorization: `Bearer ${token}` })

/** Hears when another tab of the browser signs in or out, until the returned function is called. */
export function onSignInElsewhere(handler: () => void): () => void {
  // Without a key everything was removed.
  const hear = ({ key }: StorageEvent) => {
    if (key === USER_TOKEN || key === null) handler()
  }
  window.addEventListener('storage', hear)
  return () => window.removeEventListener('storage', hear)
}
