/** What pages share for the life of the app. It lives in memory only. */
import { createPinia, getActivePinia, setActivePinia } from 'pinia'
import { nav } from '@/kit/nav'
import { removeDrafts } from '../drafts'
import { closeSocket, setSocketRole } from '../messageSocket'
import { removeTokens } from '../roles'
import { modules, useRootFields } from './modules'

export type * from './records'

/**
 * Lets go of all that the app holds of the user: tokens, drafts, what the store keeps and what covered pages show.
 * The next user must neither see it nor act with it.
 */
export function forgetUser() {
  removeTokens()
  removeDrafts()
  for (const name of Object.keys(modules)) {
    if (isModule(name) && name !== 'config') globalStore[name].$reset()
  }
  globalStore.user.setUserInfo('')
  const { appPlatform } = globalStore
  rootFields().$reset()
  globalStore.appPlatform = appPlatform
  nav.forgetCovered()
}

/** Ends the user's login on this device. The caller then opens the login page in place of the shown one. */
function logOut() {
  forgetUser()
  // As the user, who has no token now, the socket stays closed.
  setSocketRole('')
  closeSocket()
}

type Modules = { readonly [Name in keyof typeof modules]: ReturnType<(typeof modules)[Name]> }
type RootFields = ReturnType<typeof useRootFields>['$state']
type GlobalStore = Modules & RootFields & { readonly logOut: typeof logOut }

const isModule = (name: PropertyKey): name is keyof Modules => Object.hasOwn(modules, name)

function rootFields() {
  if (!getActivePinia()) setActivePinia(createPinia())
  return useRootFields()
}

/** `globalStore.user.userInfo` reads a module, `globalStore.locationData = …` sets a root field. */
export const globalStore = new Proxy({ logOut } as GlobalStore, {
  get(own, name) {
    if (name === 'logOut') return own.logOut
    const root = rootFields()
    return isModule(name) ? modules[name]() : Reflect.get(root.$state, name)
  },
  set: (_, name, value) => Reflect.set(rootFields().$state, name, value),
})
