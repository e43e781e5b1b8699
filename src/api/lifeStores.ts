/** The user's own life-services stores, which are managed on a separate host. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { appSettings } from '@/core/settings'
import type { ConsoleLogin, StoreRecord } from './takeoutSeller'
import type { Amount, Code } from './values'

export interface LifeStoreRecord extends StoreRecord {
  /** Picture URLs, separated by commas. */
  licenseImageId?: string
  cert?: string
  businessPic?: string | null
  /** 1 at the shop, 2 at the customer's door, 3 both. */
  serviceType?: Code<1 | 2 | 3>
  brief?: string
  provinceName?: string
  provinceId?: Id | null
  cityName?: string
  cityId?: Id | null
  areaName?: string
  areaId?: Id | null
  street?: string
  address?: string
  latitude?: Amount
  longitude?: Amount
}

const host = `${appSettings.lifeAdminBaseUrl}/city-store`
const stores = `${host}/business`

/** The last row is the current store. */
export const listMyLifeStores = (owner: { userId: Id }) => request<ApiRows<LifeStoreRecord>>({ baseUrl: `${stores}/list`, data: owner })

export const submitLifeStoreApplication = (application: object) =>
  request<ApiResponse>({ baseUrl: stores, method: 'POST', data: application })

/** Resubmits a refused application, or saves a store's settings. */
export const updateLifeStore = (store: object) => request<ApiResponse>({ baseUrl: stores, method: 'PUT', data: store })

export const loginLifeServicesSeller = (login: { token: string }) =>
  request<ApiResponse<ConsoleLogin>>({ baseUrl: `${host}/login`, method: 'POST', data: login })
