/**
 * The roles that a user can have on the servers, each with its own token. All roles but `user` get a new token in exchange for
 * the user's.
 */
import { readJsonText } from './jsonText'
import type { appSettings } from './settings'
import * as tokens from './tokens'

/** A field of `appSettings` that holds a server's base URL. */
type Host = keyof typeof appSettings & `${string}aseUrl`

interface TokenSource {
  host: Host
  url: string
  /** Whether the request also needs the user's token in its body. */
  sendsUserToken?: boolean
  /** Reads the token from the reply's `data`. Empty if the user has no such store. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each has its own
  readToken: (data: any) => string | undefined
}

export interface Role {
  getToken: () => string
  saveToken: (token: string) => void
  host: Host
  /** The role's number on the message server; absent for roles without messages. */
  senderType?: number
  /** Where to request a new token; absent for the user, who has to sign in. */
  source?: TokenSource
}

/** One of the warehouse stores that a user runs. */
export interface WarehouseStoreAccess {
  id: string
  token: string
  warehouseName: string
}

/** The stores come as JSON text: a list of objects with the store ids as keys. */
export const readWarehouseStores = (text: string | null | undefined): WarehouseStoreAccess[] =>
  (readJsonText<Record<string, Omit<WarehouseStoreAccess, 'id'>>[]>(text) ?? []).flatMap((stores) =>
    Object.entries(stores).map(([id, store]) => ({ ...store, id })),
  )

const readAccessToken = (login: { access_token?: string } | null) => login?.access_token

export const roles = {
  user: { getToken: tokens.getToken, saveToken: tokens.saveToken, host: 'baseUrl', senderType: 1 },
  store: {
    getToken: tokens.getStoreToken,
    saveToken: tokens.saveStoreToken,
    host: 'storeBaseUrl',
    senderType: 2,
    source: { host: 'baseUrl', url: '/business/token', readToken: (token) => token },
  },
  warehouseStore: {
    getToken: tokens.getWarehouseStoreToken,
    saveToken: (token) => tokens.saveWarehouseStoreToken(token, tokens.getWarehouseStoreId()),
    host: 'storeBaseUrl',
    source: {
      host: 'baseUrl',
      url: '/warehouse/token',
      readToken: (text) => readWarehouseStores(text).find(({ id }) => id === String(tokens.getWarehouseStoreId()))?.token,
    },
  },
  takeoutSeller: {
    getToken: tokens.getTakeoutSellerToken,
    saveToken: tokens.saveTakeoutSellerToken,
    host: 'storeBaseUrl',
    senderType: 5,
    source: { host: 'storeBaseUrl', url: '/wmstore/takeout/login', sendsUserToken: true, readToken: readAccessToken },
  },
  lifeServicesSeller: {
    getToken: tokens.getLifeServicesSellerToken,
    saveToken: tokens.saveLifeServicesSellerToken,
    host: 'storeBaseUrl',
    senderType: 6,
    source: { host: 'lifeAdminBaseUrl', url: '/city-store/login', sendsUserToken: true, readToken: readAccessToken },
  },
  lifeServicesStaff: {
    getToken: tokens.getLifeServicesStaffToken,
    saveToken: tokens.saveLifeServicesStaffToken,
    host: 'storeBaseUrl',
    source: { host: 'storeBaseUrl', url: '/city-store/cityEmployee/login', sendsUserToken: true, readToken: readAccessToken },
  },
  house: {
    getToken: tokens.getHouseToken,
    saveToken: tokens.saveHouseToken,
    host: 'baseUrl',
    source: { host: 'baseUrl', url: '/house/user/login', readToken: readAccessToken },
  },
} satisfies Record<string, Role>

export type RoleName = keyof typeof roles

/** Ends the login and all console logins, so that the next user cannot act for the previous user's stores. */
export const removeTokens = () => Object.values(roles).forEach(({ saveToken }) => saveToken(''))
