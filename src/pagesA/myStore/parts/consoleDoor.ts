import { getBusinessToken } from '@/api/shops'
import { closeSocket, getSocketRole, setSocketRole } from '@/core/messageSocket'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'
import { saveStoreToken } from '@/core/tokens'

/**
 * Gets the store's token: false for a user without a store, undefined when the server has not answered. Nothing but a
 * token is kept, so that the one from before still works when this fails.
 */
export async function openStoreConsole(): Promise<boolean | undefined> {
  const token = await dataOf(getBusinessToken())
  if (!token) return token === undefined ? undefined : false
  globalStore.shop.setStoreToken(token)
  saveStoreToken(token)
  return true
}

/** The message line comes back a second later, with the token that is stored by then. */
export function speakAsStore() {
  if (getSocketRole() === 'store') return
  setSocketRole('store')
  closeSocket()
}

/** Gives the message line back to the user. */
export function leaveStoreConsole() {
  if (!getSocketRole()) return
  closeSocket()
  setSocketRole('')
}
