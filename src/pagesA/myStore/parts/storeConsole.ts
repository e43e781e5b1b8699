import { getBusinessToken } from '@/api/shops'
import { closeSocket, getSocketRole, setSocketRole } from '@/core/messageSocket'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'
import { saveStoreToken } from '@/core/tokens'

/**
 * Gets the store's token. Resolves with false if the user has no store, and with undefined if the request failed. The previous
 * token is only replaced by a new one, so it still works after a failure.
 */
export async function openStoreConsole(): Promise<boolean | undefined> {
  const token = await dataOf(getBusinessToken())
  if (!token) return token === undefined ? undefined : false
  globalStore.shop.setStoreToken(token)
  saveStoreToken(token)
  return true
}

/** Switches the message connection to the store. It reconnects a second later, with the token stored by then. */
export function connectAsStore() {
  if (getSocketRole() === 'store') return
  setSocketRole('store')
  closeSocket()
}

/** Switches the message connection back to the user. */
export function leaveStoreConsole() {
  if (!getSocketRole()) return
  closeSocket()
  setSocketRole('')
}
