/** The ways into the user's own stores. Who has none comes to the application, who waits to its state. */
import { listMyLifeStores, loginLifeServicesSeller } from '@/api/lifeStores'
import { listMyTakeoutStores, loginTakeoutSeller, type ConsoleLogin, type StoreRecord } from '@/api/takeoutSeller'
import { getUserInfo } from '@/api/user'
import { listWarehouseStoreTokens } from '@/api/warehouse'
import { isOk, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { globalStore } from '@/core/store'
import {
  getToken,
  saveLifeServicesSellerToken,
  saveTakeoutSellerToken,
  saveWarehouseStoreToken,
} from '@/core/tokens'
import { nav } from '@/kit/nav'

/** The user's first warehouse store; its token is JSON text below the store's id. */
function readFirstToken(text: string | null): string {
  const stores: Record<string, { token: string }>[] = JSON.parse(text || '[]')
  return stores.flatMap((store) => Object.values(store))[0]?.token ?? ''
}

let warehouseTokenLoad: Promise<void> | undefined

/** Keeps the token of the user's warehouse store for its pages; the empty text when there is none. */
export function loadWarehouseToken() {
  warehouseTokenLoad = listWarehouseStoreTokens()
    .then(({ data }) => {
      const token = readFirstToken(data)
      globalStore.shop.warehouseSetStoreToken(token)
      saveWarehouseStoreToken(token)
    })
    .catch(() => {}) // The token from before still holds.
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
  const userId = globalStore.user.userInfo.userId ?? (await getUserInfo().catch(() => null))?.data?.userId
  const stores = userId ? await listStores({ userId }).catch(() => null) : null
  if (!stores || !isOk(stores) || !stores.rows) return
  const current = stores.rows.at(-1)
  if (!current) return nav.push(pages.application)
  if (Number(current.isAuditing) !== 2) return nav.push(pages.applicationState)

  const login = await logIn({ token: getToken() }).catch(() => null)
  if (!login?.data?.access_token || !isOk(login)) return
  keep(login.data)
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
