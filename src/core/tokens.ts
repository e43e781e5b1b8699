/** One stored token a role. They are read anew for every request. */
import { storage } from '@/kit/storage'

const slot = (key: string) => ({
  get: () => {
    const token = storage.get<unknown>(key)
    // A damaged one can't be sent, and would keep every request from going out.
    return typeof token === 'string' && /^[!-~]+$/.test(token) ? token : ''
  },
  /** An absent token empties the slot. */
  save: (token: string | null | undefined) => (token ? storage.set(key, token) : storage.remove(key)),
  remove: () => storage.remove(key),
})

const USER_TOKEN = 'userToken'

export const { get: getToken, save: saveToken, remove: removeToken } = slot(USER_TOKEN)
export const { get: getStoreToken, save: saveStoreToken } = slot('storeToken')
export const { get: getWarehouseStoreToken, save: saveWarehouseStoreToken } = slot('warehouseStoreToken')
export const { get: getTakeoutSellerToken, save: saveTakeoutSellerToken } = slot('takeoutSellerToken')
export const { get: getLifeServicesSellerToken, save: saveLifeServicesSellerToken } = slot('lifeServicesSellerToken')
export const { get: getLifeServicesStaffToken, save: saveLifeServicesStaffToken } = slot('lifeServicesStaffToken')

/** With the login: the stores belong to the user, and whoever signs in next must not act for them. */
export function removeSellerTokens() {
  for (const save of [saveStoreToken, saveWarehouseStoreToken, saveTakeoutSellerToken, saveLifeServicesSellerToken]) save('')
}

/** Hears when another tab of the browser signs in or out, until the returned function is called. */
export function onSignInElsewhere(handler: () => void): () => void {
  // Without a key everything was removed.
  const hear = ({ key }: StorageEvent) => {
    if (key === USER_TOKEN || key === null) handler()
  }
  window.addEventListener('storage', hear)
  return () => window.removeEventListener('storage', hear)
}
