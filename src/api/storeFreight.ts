/** From where a mall store sends its goods, and what that costs its buyers. */
import { storeRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Flag } from './values'

/** A place from which parcels leave. */
export interface StoreDeliveryAddress {
  id: Id
  storeId: Id
  storeName: string
  /** The outlet's name. */
  deliveryCompany: string
  contactPerson: string
  contactNumber: string
  /** The phone's calling code: "+86". */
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
  /** 1 marks the default. */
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

/** What the quantities of a fee row count: 1 pieces, 2 kilograms, 3 cubic metres. */
export type FreightPricingMode = 1 | 2 | 3

export interface TransportFeeRow {
  /** -1 for the whole country; else the ids of cities, joined with ",". Null until some are chosen. */
  cityId: number | string | null
  cityName: string
  /** The first quantity and its fee, then each further quantity and its fee. */
  transWeight: Amount
  transFee: Amount
  transAddWeight: Amount
  transAddFee: Amount
}

/** A freight template. */
export interface StoreTransport {
  /** Absent or null in a new one. */
  id?: Id | null
  transName: string
  transType: FreightPricingMode
  /** Goods of this value go free of charge while the status is 1. */
  freePostage: Amount
  freePostageStatus: Flag
  transTime: string
  /** Post, couriers and EMS: whether they are offered, and their fee rows as JSON text, the whole country first. */
  transMailStatus: Flag
  transMailInfo: string
  transExpressStatus: Flag
  transExpressInfo: string
  transEmsStatus: Flag
  transEmsInfo: string
  /** The couriers' rows as they are, in lists only. */
  transExpressInfoVO?: TransportFeeRow[]
}

export const listStoreTransports = () => storeRequest<ApiRows<StoreTransport>>({ url: '/store/store/transport/list' })

export const addStoreTransport = (template: StoreTransport) =>
  storeRequest<ApiResponse>({ url: '/store/store/transport', method: 'POST', data: template })

export const updateStoreTransport = (template: StoreTransport) =>
  storeRequest<ApiResponse>({ url: '/store/store/transport', method: 'PUT', data: template })

export const deleteStoreTransport = (id: Id) => storeRequest<ApiResponse>({ url: path`/store/store/transport/${id}`, method: 'POST' })
