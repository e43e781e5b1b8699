/** The user's session on this device: signing in, the user's record, and the accounts to switch between. */
import { shallowRef, toRef } from 'vue'
import { storage } from '@/kit/storage'
import { getUserInfo } from './account'
import { closeSocket, openSocket } from './messageSocket'
import { gotNoReply, isSameId, LOGIN_EXPIRED, needReply, type Id } from './request'
import { appSettings } from './settings'
import { forgetUser, globalStore, type UserInfo } from './store'
import { getToken, saveToken } from './tokens'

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

/** Why the user's record could not be loaded the last time. */
const failure = shallowRef<unknown>()

/**
 * Signs in: saves the token, loads the user's record and reconnects the message socket. `switchedTo` is the id of a saved account
 * that the user has switched to without a new login.
 */
export async function startSession(token: string, switchedTo?: Id): Promise<UserInfo> {
  const wasSignedIn = !!getToken()
  // Data left on the device belongs to the previous user.
  forgetUser()
  failure.value = undefined
  saveToken(token)
  // A closed socket opens again by itself, with the current token. Messages for the previous user are no longer received.
  if (wasSignedIn) closeSocket()
  else void openSocket(appSettings.wsUrl, token)
  const pendingReply = needReply(getUserInfo(switchedTo === undefined ? undefined : { user: switchedTo }), { showErrors: true })
  const { data: user } = await pendingReply.catch((reason: unknown) => {
    // The user is signed in all the same. The next retry loads the record.
    failure.value = reason
    throw reason
  })
  globalStore.user.setUserInfo(user)
  return user
}

/** The pending request for the user's record. */
let pendingLoad: { token: string; isQuiet: boolean; promise: Promise<boolean> } | undefined

/**
 * Loads the user's current record into the store. Resolves with false if nobody is signed in any more. With `isQuiet`, for
 * requests that the app sends by itself, errors are not shown.
 */
export async function loadUser({ isQuiet = false } = {}): Promise<boolean> {
  const token = getToken()
  // At start-up, the app and its first page share one request. A retry by the user does not wait for a quiet request.
  if (token && pendingLoad?.token === token && !myId() && (isQuiet || !pendingLoad.isQuiet)) return pendingLoad.promise
  if (!isQuiet) failure.value = undefined
  if (!token) return false
  const promise = requestUser(token, isQuiet)
  pendingLoad = { token, isQuiet, promise }
  const isSignedIn = await promise
  if (pendingLoad?.promise === promise) pendingLoad = undefined
  return isSignedIn
}

/** Timeout of a quiet request, in milliseconds: short enough to replace one that hangs, long enough for a slow connection. */
const QUIET_TIMEOUT = 30_000

/** For overlapping requests: how many were sent, and which of them brought the current record. */
let requestCount = 0
let latestAnswered = 0

async function requestUser(token: string, isQuiet: boolean): Promise<boolean> {
  const requestNumber = ++requestCount
  try {
    const { data } = await needReply(getUserInfo(undefined, isQuiet ? { isQuiet, timeout: QUIET_TIMEOUT } : {}), { showErrors: !isQuiet })
    // Another user may have signed in meanwhile, or a later request may have been answered first.
    if (getToken() === token && requestNumber > latestAnswered) {
      latestAnswered = requestNumber
      failure.value = undefined
      if (data) globalStore.user.setUserInfo(data)
    }
    return true
  } catch (reason) {
    if (getToken() !== token) return !!getToken()
    // A later request may still succeed.
    if (requestNumber === requestCount) failure.value = reason
    return reason !== LOGIN_EXPIRED
  }
}

/** Loading state of the user's record, for `LoadState` and `TryAgain` on pages that show it. */
export const userLoad = {
  state: toRef(() => (myId() ? 'shown' : failure.value ? 'failed' : 'loading')),
  load: loadUser,
}

/** The record is loaded once, at start-up. If that has failed, it is loaded again whenever a page retries. */
export async function retryUser(isTapped: boolean) {
  if (userLoad.state.value === 'failed' && (isTapped || gotNoReply(failure.value))) await loadUser({ isQuiet: !isTapped })
}

/** The signed-in user's id. Undefined for guests, and for everybody until the record has loaded. */
export const myId = (): Id | undefined => globalStore.user.userInfo?.userId

/** Whether this is the signed-in user, for example the author of a comment. */
export const isMe = (userId: Id | null | undefined) => isSameId(userId, myId())

/** Same as `myId`, but loads the user's record first if necessary. Resolves with undefined if that fails. */
export async function loadMyId(): Promise<Id | undefined> {
  if (!myId()) await loadUser()
  return myId()
}

/** For `useLoaded` on pages that depend on the user's record: reloads it, and rejects if there is none. */
export async function needUser(): Promise<UserInfo> {
  await loadUser()
  if (!myId()) throw failure.value ?? LOGIN_EXPIRED
  return globalStore.user.userInfo
}

/** Same for pages that only need the user's id. */
export const needMyId = async (): Promise<Id> => myId() ?? (await needUser()).userId!

/** The accounts used on this device. A damaged list counts as empty. */
export function readDeviceAccounts(): SavedAccount[] {
  const stored = storage.get<unknown>(ACCOUNTS_KEY)
  try {
    const list: unknown = typeof stored === 'string' ? JSON.parse(stored) : stored
    return Array.isArray(list) ? list.filter((account) => account?.userId !== undefined) : []
  } catch {
    return []
  }
}

const writeDeviceAccounts = (accounts: SavedAccount[]) => storage.set(ACCOUNTS_KEY, JSON.stringify(accounts))

/** Updates a saved account in place, or adds a new one at the end. */
export function saveDeviceAccount({ userId, avatar, userName, nickName, fans, follow }: UserInfo) {
  if (userId === undefined) return
  const accounts = readDeviceAccounts()
  const known = accounts.find((account) => isSameId(account.userId, userId))
  if (known) Object.assign(known, { avatar, userName, nickName, fans, follow })
  else accounts.push({ avatar, userId, userName, nickName, fans, follow })
  writeDeviceAccounts(accounts)
}

/** Removes a saved account, which then needs a new login on this device. Without an id, removes all of them. */
export const removeDeviceAccount = (userId: Id | undefined) =>
  writeDeviceAccounts(readDeviceAccounts().filter((account) => userId && !isSameId(account.userId, userId)))
