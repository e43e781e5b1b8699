/** The ways into the user's own stores. Who has none comes to the application, who waits to its state. */
import { listMyLifeStores, loginLifeServicesSeller } from '@/api/lifeStores'
import { listMyTakeoutStores, loginTakeoutSeller, type ConsoleLogin, type StoreRecord } from '@/api/takeoutSeller'
import { getUserInfo } from '@/api/user'
import { listWarehouseStoreTokens } from '@/api/warehouse'
import { dataOf, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { readWarehouseStores } from '@/core/roles'
import { globalStore } from '@/core/store'
import {
  getToken,
  saveLifeServicesSellerToken,
  saveTakeoutSellerToken,
  saveWarehouseStoreToken,
} from '@/core/tokens'
import { nav } from '@/kit/nav'

let warehouseTokenLoad: Promise<void> | undefined

/** Keeps the token of the user's first warehouse store for its pages; the empty text when there is none. */
export function loadWarehouseToken() {
  const user = getToken()
  warehouseTokenLoad = dataOf(listWarehouseStoreTokens(), { quiet: true }).then((stores) => {
    if (stores === undefined) return // The token from before still holds.
    if (getToken() !== user) return // The stores of somebody who has signed out meanwhile.
    const { token = '', id } = readWarehouseStores(stores)[0] ?? {}
    globalStore.shop.warehouseSetStoreToken(token)
    saveWarehouseStoreToken(token, id)
  })
}

export async function openWarehouseStore() {
  // A quick tap comes before the reply.
  await warehouseTokenLoad
  const hasStore = !!globalStore.shop.warehouseStoreToken
  nav.push(hasStore ? '/pagesA/warehouse/myStore/advance' : '/pagesA/warehouse/application')
}

interface Console {
  listStores: (owner: { userId: Id }) => Promise<ApiRows<StoreRecord>>
  logIn: (login: { token: string }) => Promise<ApiResponse<ConsoleLogin>>
  keep: (login: ConsoleLogin) => void
  home: string
  applicationState: string
  application: string
}

/** A console works with a token of its own, which it gets for the user's. */
async function enterConsole({ listStores, logIn, keep, ...pages }: Console) {
  const userId = globalStore.user.userInfo.userId ?? (await dataOf(getUserInfo()))?.userId
  const stores = userId && (await dataOf(listStores({ userId })))
  if (!stores) return
  const current = stores.at(-1)
  if (!current) return nav.push(pages.application)
  if (Number(current.isAuditing) !== 2) return nav.push(pages.applicationState)

  const login = await dataOf(logIn({ token: getToken() }))
  if (!login?.access_token) return
  keep(login)
  nav.push(pages.home)
}

export const enterTakeoutSellerConsole = () =>
  enterConsole({
    listStores: listMyTakeoutStores,
    logIn: loginTakeoutSeller,
    keep(login) {
      saveTakeoutSellerToken(login.access_token)
      globalStore.takeoutSeller.setShop(login.QmBusiness)
    },
    home: '/pagesA/takeoutSeller/index',
    applicationState: '/pagesA/takeoutSeller/createStore/applyStoreStatus',
    application: '/pagesA/takeoutSeller/createStore/personApplyStore',
  })

export const enterLifeServicesSellerConsole = () =>
  enterConsole({
    listStores: listMyLifeStores,
    logIn: loginLifeServicesSeller,
    keep(login) {
      saveLifeServicesSellerToken(login.access_token)
      globalStore.lifeServicesSeller.setShop(login.QmBusiness)
    },
    home: '/pagesA/lifeServicesSeller/index',
    applicationState: '/pagesA/lifeServicesSeller/createStore/myApplyStatus',
    application: '/pagesA/lifeServicesSeller/createStore/applyStore',
  })
