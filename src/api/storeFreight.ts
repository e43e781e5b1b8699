/** A mall store's dispatch addresses and freight templates. */
import { storeRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Flag } from './values'

/** An address from which the store sends parcels. */
export interface StoreDeliveryAddress {
  id: Id
  storeId: Id
  storeName: string
  /** The outlet's name. */
  deliveryCompany: string
  contactPerson: string
  contactNumber: string
  /** The phone number's country code: "+86". */
  areaCode: string
  provinceId: Id
  provinceName: string
  cityId: Id
  cityName: string
  areaId: Id
  areaName: string
  streetName?: string
  /** Street and number. */
  address: string
  /** Region and street in one text. */
  deliveryAddress: string
  lon?: Amount
  lat?: Amount
  /** 1 for the default address. */
  isEnable: Flag
  status?: string
}

export const listStoreDeliveryAddresses = (storeId: Id) =>
  storeRequest<ApiRows<StoreDeliveryAddress>>({ url: '/store/store/deliveryAddress/list', params: { storeId } })

export const getStoreDeliveryAddress = (id: Id) =>
  storeRequest<ApiResponse<StoreDeliveryAddress>>({ url: path`/store/store/deliveryAddress/${id}` })

export const addStoreDeliveryAddress = (address: Omit<StoreDeliveryAddress, 'id'>) =>
  storeRequest<ApiResponse>({ url: '/store/store/deliveryAddress', method: 'POST', data: address })

export const updateStoreDeliveryAddress = (address: StoreDeliveryAddress) =>
  storeRequest<ApiResponse>({ url: '/store/store/deliveryAddress', method: 'PUT', data: address })

export const delStoreDeliveryAddress = (id: Id) =>
  storeRequest<ApiResponse>({ url: path`/store/store/deliveryAddress/${id}`, method: 'POST' })

export const setDefaultStoreDeliveryAddress = (id: Id) =>
  storeRequest<ApiResponse>({ url: path`/store/store/deliveryAddress/defaultAddress/${id}`, method: 'POST' })

export interface ProvinceWithCities {
  id: number
  name: string
  /** The letter under which the province is listed. */
  sortCode: string
  sysAddressList: { id: number; name: string }[]
}

export const listStoreProvinceCities = () => storeRequest<ApiResponse<ProvinceWithCities[]>>({ url: '/system/address/addressList' })

/** Unit of the quantities in a fee row: 1 pieces, 2 kilograms, 3 cubic metres. */
export type FreightPricingMode = 1 | 2 | 3

export interface TransportFeeRow {
  /** -1 for the whole country, otherwise city ids, separated by commas. Null until cities are chosen. */
  cityId: number | string | null
  cityName: string
  /** The first quantity and its fee, followed by each additional quantity and its fee. */
  transWeight: Amount
  transFee: Amount
  transAddWeight: Amount
  transAddFee: Amount
}

/** A freight template. */
export interface StoreTransport {
  /** Absent or null for a new template. */
  id?: Id | null
  transName: string
  transType: FreightPricingMode
  /** Goods worth at least this amount are shipped free of charge if `freePostageStatus` is 1. */
  freePostage: Amount
  freePostageStatus: Flag
  transTime: string
  /** For post, courier and EMS each: whether it is offered, and its fee rows as JSON text, starting with the whole country. */
  transMailStatus: Flag
  transMailInfo: string
  transExpressStatus: Flag
  transExpressInfo: string
  transEmsStatus: Flag
  transEmsInfo: string
  /** The courier's fee rows as an array. Only set in lists. */
  transExpressInfoVO?: TransportFeeRow[]
}

export const listStoreTransports = () => storeRequest<ApiRows<StoreTransport>>({ url: '/store/store/transport/list' })

export const addStoreTransport = (template: StoreTransport) =>
  storeRequest<ApiResponse>({ url: '/store/store/transport', method: 'POST', data: template })

export const updateStoreTransport = (template: StoreTransport) =>
  storeRequest<ApiResponse>({ url: '/store/store/transport', method: 'PUT', data: template })

export const deleteStoreTransport = (id: Id) => storeRequest<ApiResponse>({ url: path`/store/store/transport/${id}`, method: 'POST' })
