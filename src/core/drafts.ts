/**
 * Storage keys for what the user has begun but not finished. They are removed on logout, so that the next user does not continue
 * it.
 */
import { storage } from '@/kit/storage'

export const draftKeys = {
  /** The goods to order on the checkout page. */
  order: 'creatOrder',
  /** The warehouse whose basket is being ordered. */
  warehouseOrder: 'warehouseCheckoutShop',
  /** The goods for a live stream that has not been created yet. */
  live: 'liveShowcaseList',
  /** The goods linked to a short video that is being published. */
  videoGoods: 'shortVideoProd',
  /** The place picked on the map for a form. */
  formPlace: 'publishAddressInfo',
  /** Text typed into chats but not sent. */
  chats: 'unsentTexts',
}

export const removeDrafts = () => Object.values(draftKeys).forEach((key) => storage.remove(key))
