/** What every way in leaves behind on the device. */
import { storage } from '@/kit/storage'
import { getUserInfo } from './account'
import { closeSocket, openSocket } from './messageSocket'
import type { Id } from './reply'
import { appSettings } from './settings'
import { forgetUser, globalStore, type UserInfo } from './store'
import { getToken, removeSellerTokens, saveToken } from './tokens'

/** An account that was used on this device. */
export interface SavedAccount {
  userId: Id
  avatar?: string
  userName?: string
  nickName?: string
  fans?: number
  follow?: number
}

const ACCOUNTS_KEY = 'setUserInfoSet'

/**
 * Signs the token's user in: keeps the token, loads the user and gives the message socket its new token.
 * `switchedTo` is for an account chosen on this device, without a new login.
 */
export async function startSession(token: string, switchedTo?: Id): Promise<UserInfo> {
  const wasSignedIn = !!getToken()
  saveToken(token)
  // What is left on the device belongs to the user before.
  forgetUser()
  removeSellerTokens()
  const { data: user } = await getUserInfo(switchedTo === undefined ? undefined : { user: switchedTo })
  globalStore.user.setUserInfo(user)
  // A closed socket opens again by itself, with the token that counts now.
  if (wasSignedIn) closeSocket()
  else void openSocket(appSettings.wsUrl, token)
  return user
}

/** The accounts used on this device. Earlier versions kept them as JSON text. */
export function readDeviceAccounts(): SavedAccount[] {
  const stored = storage.get<unknown>(ACCOUNTS_KEY)
  try {
    const list: unknown = typeof stored === 'string' ? JSON.parse(stored) : stored
    return Array.isArray(list) ? list.filter((account) => account?.userId !== undefined) : []
  } catch {
    return []
  }
}

export const writeDeviceAccounts = (accounts: SavedAccount[]) => storage.set(ACCOUNTS_KEY, JSON.stringify(accounts))

/** A known account keeps its place, a new one comes last. */
export function saveDeviceAccount({ userId, avatar, userName, fans, follow }: UserInfo) {
  if (userId === undefined) return
  const accounts = readDeviceAccounts()
  const known = accounts.find((account) => String(account.userId) === String(userId))
  if (known) Object.assign(known, { avatar, userName, fans, follow })
  else accounts.push({ avatar, userId, userName, fans, follow })
  writeDeviceAccounts(accounts)
}
