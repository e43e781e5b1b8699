/** One stored token a role. They are read anew for every request. */
import { storage } from '@/kit/storage'

/**
 * The functions hold `key` by closure and do not use `this`, so they can be taken out of the
 * object and exported singly. A stored value that is not a string reads as an empty string, the
 * same as no token.
 */
const slot = (key: string) => ({
  get: () => {
    const token = storage.get<unknown>(key)
    return typeof token === 'string' ? token : ''
  },
  /** An absent token empties the slot. */
  save: (token: string | null | undefined) => (token ? storage.set(key, token) : storage.remove(key)),
  remove: () => storage.remove(key),
})

/**
 * The key is the name under which devices already hold the token; after a change, a stored token
 * would no longer be found.
 */
export const { get: getToken, save: saveToken, remove: removeToken } = slot('userToken')
export const { get: getStoreToken, save: saveStoreToken, remove: removeStoreToken } = slot('storeToken')
/**
 * From here on no `remove` is exported; saving null or an empty string clears these slots.
 */
export const { get: getWarehouseStoreToken, save: saveWarehouseStoreToken } = slot('warehouseStoreToken')
export const { get: getTakeoutSellerToken, save: saveTakeoutSellerToken } = slot('takeoutSellerToken')
export const { get: getLifeServicesSellerToken, save: saveLifeServicesSellerToken } = slot('lifeServicesSellerToken')
export const { get: getLifeServicesStaffToken, save: saveLifeServicesStaffToken } = slot('lifeServicesStaffToken')
