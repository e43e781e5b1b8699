/**
 * Whom a user can be for the servers. Each role has a token of its own; the consoles and the housing service give a new
 * one for the user's.
 */
import { readJsonText } from './jsonText'
import type { appSettings } from './settings'
import * as tokens from './tokens'

/** A field of `appSettings`. */
type Host = keyof typeof appSettings & `${string}aseUrl`

interface TokenSource {
  host: Host
  url: string
  /** Whether the user's token is asked for in the body too. */
  namesUser?: boolean
  /** The token in the reply's `data`; empty for a user without such a store. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each has its own
  readToken: (data: any) => string | undefined
}

export interface Role {
  getToken: () => string
  saveToken: (token: string) => void
  host: Host
  /** What the message server calls it; absent for a role without messages. */
  senderType?: number
  /** Where a new token comes from; absent where only the person can sign in. */
  source?: TokenSource
}

/** One of the warehouse stores that a user runs. */
export interface WarehouseStoreAccess {
  id: string
  token: string
  warehouseName: string
}

/** The stores come as JSON text: a list of records with the store's id as the key. */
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
    source: { host: 'storeBaseUrl', url: '/wmstore/takeout/login', namesUser: true, readToken: readAccessToken },
  },
  lifeServicesSeller: {
    getToken: tokens.getLifeServicesSellerToken,
    saveToken: tokens.saveLifeServicesSellerToken,
    host: 'storeBaseUrl',
    senderType: 6,
    source: { host: 'lifeAdminBaseUrl', url: '/city-store/login', namesUser: true, readToken: readAccessToken },
  },
  lifeServicesStaff: {
    getToken: tokens.getLifeServicesStaffToken,
    saveToken: tokens.saveLifeServicesStaffToken,
    host: 'storeBaseUrl',
    source: { host: 'storeBaseUrl', url: '/city-store/cityEmployee/login', namesUser: true, readToken: readAccessToken },
  },
  house: {
    getToken: tokens.getHouseToken,
    saveToken: tokens.saveHouseToken,
    host: 'baseUrl',
    source: { host: 'baseUrl', url: '/house/user/login', readToken: readAccessToken },
  },
} satisfies Record<string, Role>

export type RoleName = keyof typeof roles

/** Ends the login with all its consoles: whoever signs in next must not act for the stores of the user before. */
export const removeTokens = () => Object.values(roles).forEach(({ saveToken }) => saveToken(''))
