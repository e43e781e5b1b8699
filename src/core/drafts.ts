/**
 * What a person has begun, by the keys under which the device keeps it until it is done. It goes with the login: the next
 * user must not go on with it.
 */
import { storage } from '@/kit/storage'

export const draftKeys = {
  /** The goods on their way to the checkout page. */
  order: 'creatOrder',
  /** The warehouse whose basket is on its way to an order. */
  warehouseOrder: 'warehouseCheckoutShop',
  /** The goods of a live that does not exist yet. */
  live: 'liveShowcaseList',
  /** What a short video shows that is being published. */
  videoGoods: 'shortVideoProd',
  /** What was picked on the map for a form. */
  formPlace: 'publishAddressInfo',
  /** Texts that have been typed in conversations. */
  chats: 'unsentTexts',
}

export const removeDrafts = () => Object.values(draftKeys).forEach((key) => storage.remove(key))
