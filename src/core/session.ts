/** What every way in leaves behind on the device. */
import { shallowRef, toRef } from 'vue'
import { storage } from '@/kit/storage'
import { getUserInfo } from './account'
import { closeSocket, openSocket } from './messageSocket'
import { isLost, isSameId, LOGIN_EXPIRED, needReply, type Id } from './request'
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

/** Why the user's record could not be loaded last time. */
const failure = shallowRef<unknown>()

/**
 * Signs the token's user in: keeps the token, loads the user and gives the message socket its new token.
 * `switchedTo` is for an account chosen on this device, without a new login.
 */
export async function startSession(token: string, switchedTo?: Id): Promise<UserInfo> {
  const wasSignedIn = !!getToken()
  // What is left on the device belongs to the user before.
  forgetUser()
  failure.value = undefined
  saveToken(token)
  // A closed socket opens again by itself, with the token that counts now. What comes for the user before goes unheard.
  if (wasSignedIn) closeSocket()
  else void openSocket(appSettings.wsUrl, token)
  const question = needReply(getUserInfo(switchedTo === undefined ? undefined : { user: switchedTo }), { tells: true })
  const { data: user } = await question.catch((reason: unknown) => {
    // Whoever leaves now is signed in all the same: the next try brings the record.
    failure.value = reason
    throw reason
  })
  globalStore.user.setUserInfo(user)
  return user
}

/** Whose record is on its way. */
let asked: { token: string; isQuiet: boolean; answer: Promise<boolean> } | undefined

/**
 * Brings the store up to date with the user as the server knows them now. False when nobody is signed in any more. What the
 * app asks by itself is quiet: nobody hears of its failure.
 */
export async function loadUser({ isQuiet = false } = {}): Promise<boolean> {
  const token = getToken()
  // At the start the app and its first page both ask: one answer serves them. A person's own try waits for no quiet one.
  if (token && asked?.token === token && !myId() && (isQuiet || !asked.isQuiet)) return asked.answer
  if (!isQuiet) failure.value = undefined
  if (!token) return false
  const answer = askForUser(token, isQuiet)
  asked = { token, isQuiet, answer }
  const isSignedIn = await answer
  if (asked?.answer === answer) asked = undefined
  return isSignedIn
}

/** On a poor line a request often hangs, where the next one would get through; others only take long. */
const QUIET_PATIENCE = 30_000

/** Questions may overlap: their count, and which of them the present record answers. */
let questions = 0
let answered = 0

async function askForUser(token: string, isQuiet: boolean): Promise<boolean> {
  const own = ++questions
  try {
    const { data } = await needReply(getUserInfo(undefined, isQuiet ? { isQuiet, timeout: QUIET_PATIENCE } : {}), { tells: !isQuiet })
    // Someone else may have signed in meanwhile, or a later answer have come before.
    if (getToken() === token && own > answered) {
      answered = own
      failure.value = undefined
      if (data) globalStore.user.setUserInfo(data)
    }
    return true
  } catch (reason) {
    // A later question may still bring the record.
    if (getToken() === token && own === questions) failure.value = reason
    return reason !== LOGIN_EXPIRED
  }
}

/** How far the user's record in the store is, for `LoadState` and `TryAgain` on a page that shows it. */
export const loadedUser = {
  state: toRef(() => (myId() ? 'shown' : failure.value ? 'failed' : 'loading')),
  load: loadUser,
}

/** The record is asked for once at the start: when that has failed, each page's next try brings it. */
export async function retryUser(isTapped: boolean) {
  if (loadedUser.state.value === 'failed' && (isTapped || isLost(failure.value))) await loadUser({ isQuiet: !isTapped })
}

/** The signed-in user's id. A guest has none, nor has anybody for a moment after the app's start. */
export const myId = (): Id | undefined => globalStore.user.userInfo?.userId

/** Whether this is the signed-in user: whose are a comment, a video, a page? */
export const isMe = (userId: Id | null | undefined) => isSameId(userId, myId())

/** For what has to know who is signed in: asks when the app does not know it yet. Undefined when there is no answer. */
export async function findMyId(): Promise<Id | undefined> {
  if (!myId()) await loadUser()
  return myId()
}

/** For a page that shows nothing right without the user's record: asks for it anew, for `useLoaded`. */
export async function needUser(): Promise<UserInfo> {
  await loadUser()
  if (!myId()) throw failure.value ?? LOGIN_EXPIRED
  return globalStore.user.userInfo
}

/** The same for what is nothing without the id. */
export const needMyId = async (): Promise<Id> => myId() ?? (await needUser()).userId!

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

const writeDeviceAccounts = (accounts: SavedAccount[]) => storage.set(ACCOUNTS_KEY, JSON.stringify(accounts))

/** A known account keeps its place, a new one comes last. */
export function saveDeviceAccount({ userId, avatar, userName, nickName, fans, follow }: UserInfo) {
  if (userId === undefined) return
  const accounts = readDeviceAccounts()
  const known = accounts.find((account) => isSameId(account.userId, userId))
  if (known) Object.assign(known, { avatar, userName, nickName, fans, follow })
  else accounts.push({ avatar, userId, userName, nickName, fans, follow })
  writeDeviceAccounts(accounts)
}

/** From now on the account needs a login on this device. When it is not known which one that is, all of them do. */
export const removeDeviceAccount = (userId: Id | undefined) =>
  writeDeviceAccounts(readDeviceAccounts().filter((account) => userId && !isSameId(account.userId, userId)))
