/** State that pages share while the app runs. It is kept in memory only. */
import { createPinia, getActivePinia, setActivePinia } from 'pinia'
import { nav } from '@/kit/nav'
import { removeDrafts } from '../drafts'
import { closeSocket, setSocketRole } from '../messageSocket'
import { removeTokens } from '../roles'
import { modules, useRootFields } from './modules'

export type * from './records'

/**
 * Removes all data of the user: tokens, drafts, the store's contents and the state of covered pages. The next user must neither
 * see nor use any of it.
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
  nav.resetCoveredPages()
}

/** Logs the user out on this device. The caller then opens the login page. */
function logOut() {
  forgetUser()
  // The socket stays closed, because the user's role no longer has a token.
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
  get(target, name) {
    if (name === 'logOut') return target.logOut
    const root = rootFields()
    return isModule(name) ? modules[name]() : Reflect.get(root.$state, name)
  },
  set: (_, name, value) => Reflect.set(rootFields().$state, name, value),
})
