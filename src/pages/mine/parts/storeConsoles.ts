/** Opens the user's own stores. Without a store, the application opens; with a pending application, its status. */
import { listMyLifeStores } from '@/api/lifeStores'
import { listMyTakeoutStores, type StoreRecord } from '@/api/takeoutSeller'
import { listWarehouseStoreTokens } from '@/api/warehouse'
import { findLatestStore, signInToLifeServices, signInToTakeout } from '@/components/ownShops/ownStore'
import { dataOf, type ApiRows, type Id } from '@/core/request'
import { readWarehouseStores } from '@/core/roles'
import { globalStore } from '@/core/store'
import { getWarehouseStoreToken, saveWarehouseStoreToken } from '@/core/tokens'
import { nav } from '@/kit/nav'

let warehouseTokenLoad: Promise<boolean> | undefined

/**
 * Saves the token of the user's first warehouse store, or an empty one if there is no store. Resolves with false if the earlier
 * token stays, because the request has failed or the user has opened one of their warehouses since.
 */
export function loadWarehouseToken(options = { quiet: true }) {
  const before = getWarehouseStoreToken()
  return (warehouseTokenLoad = dataOf(listWarehouseStoreTokens(), options).then((stores) => {
    if (stores === undefined || getWarehouseStoreToken() !== before) return false
    const { token = '', id } = readWarehouseStores(stores)[0] ?? {}
    globalStore.shop.warehouseSetStoreToken(token)
    saveWarehouseStoreToken(token, id)
    return true
  }))
}

export async function openWarehouseStore() {
  const isStillHere = nav.rememberPage()
  // A quick tap may come before the reply.
  const isKnown = await warehouseTokenLoad
  const hasStore = () => !!globalStore.shop.warehouseStoreToken
  if (!isKnown && !hasStore() && !(await loadWarehouseToken({ quiet: false }))) return
  if (isStillHere()) nav.push(hasStore() ? '/pagesA/warehouse/myStore/advance' : '/pagesA/warehouse/application')
}

interface SellerConsole {
  listStores: (owner: { userId: Id }) => Promise<ApiRows<StoreRecord>>
  signIn: () => Promise<unknown>
  home: string
  applicationState: string
  application: string
}

async function enterConsole({ listStores, signIn, ...pages }: SellerConsole) {
  const isStillHere = nav.rememberPage()
  const store = await findLatestStore(listStores)
  if (store === undefined || !isStillHere()) return
  if (!store) nav.push(pages.application)
  else if (Number(store.isAuditing) !== 2) nav.push(pages.applicationState)
  else if ((await signIn()) && isStillHere()) nav.push(pages.home)
}

export const enterTakeoutSellerConsole = () =>
  enterConsole({
    listStores: listMyTakeoutStores,
    signIn: signInToTakeout,
    home: '/pagesA/takeoutSeller/index',
    applicationState: '/pagesA/takeoutSeller/createStore/applyStoreStatus',
    application: '/pagesA/takeoutSeller/createStore/personApplyStore',
  })

export const enterLifeServicesSellerConsole = () =>
  enterConsole({
    listStores: listMyLifeStores,
    signIn: signInToLifeServices,
    home: '/pagesA/lifeServicesSeller/index',
    applicationState: '/pagesA/lifeServicesSeller/createStore/myApplyStatus',
    application: '/pagesA/lifeServicesSeller/createStore/applyStore',
  })
