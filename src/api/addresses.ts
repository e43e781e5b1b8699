/** The user's address book, the regions, and the history of address searches. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { SearchKeyword } from './search'
import { path, type Amount, type Flag } from './values'

/** The region of an address. Levels that were not chosen are empty. */
export interface AddressRegion {
  lon: string
  lat: string
  province_id: Id
  province_name: string
  city_id: Id
  city_name: string
  area_id: Id
  area_name: string
  street_id: Id
  street_name: string
}

export interface UserAddress {
  id: Id
  user_id: Id
  consignee: string
  phone: string
  /** The phone number's country code: "+86". */
  areaCode: string
  /** 学校, 家, 公司 or empty. */
  title: string
  /** 1 for the default address. */
  status: Flag
  /** Street, building and door. */
  info: string
  /** JSON text of `AddressRegion`. */
  address: string
  province_id?: Id
  province_name?: string
  city_id?: Id
  city_name?: string
  area_id?: Id
  area_name?: string
  street_name?: string
  longitude?: Amount
  latitude?: Amount
  /** Kilometres to the shop. Only set when the addresses are requested for a single shop. */
  distance?: Amount
}

/** An address as it is saved, with the region as an object instead of JSON text. */
export interface AddressForm extends Pick<UserAddress, 'consignee' | 'phone' | 'areaCode' | 'title' | 'status' | 'info'> {
  /** Empty for a new address. */
  id: Id
  address: AddressRegion
}

export const listUserAddresses = () => request<ApiRows<UserAddress>>({ url: '/user/getAddress' })

/** Replies with the new address's id. */
export const addUserAddress = (address: AddressForm) => request<ApiResponse<Id>>({ url: '/user/addAddress', method: 'POST', data: address })

export const updateUserAddress = (address: AddressForm) =>
  request<ApiResponse>({ url: '/user/updateAddress', method: 'POST', data: address })

export const delUserAddress = (id: Id) => request<ApiResponse>({ url: path`/user/deletedAddress/${id}`, method: 'DELETE' })

export interface RegionNode {
  id: number
  name: string
  /** 1 province, 2 city, 3 district, 4 street. */
  level: 1 | 2 | 3 | 4
  /** The letter under which the region is listed. */
  sortCode: string
}

/** The regions directly below `parentId`; 0 lists the provinces. The reply is a plain array. */
export const listRegions = (parentId: Id) => request<RegionNode[]>({ url: path`/allocation/addressList/${parentId}` })

export const listAddressSearchHistory = () => request<ApiResponse<SearchKeyword[]>>({ url: '/user/address/search', method: 'POST' })

export const addAddressSearchHistory = (search: { keywords: string }) =>
  request<ApiResponse>({ url: '/user/address/search/add', method: 'POST', data: search })

export const clearAddressSearchHistory = () => request<ApiResponse>({ url: '/user/address/search/del/all', method: 'POST' })
