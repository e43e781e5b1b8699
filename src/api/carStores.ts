/** Used-car sellers: their profile, dealers' stores with cars and staff, and the options of the form for a new car. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { CarBrand, CarForm, CarRow, UsedCar, UsedCarShelfStatus } from './cars'
import { path, type Amount, type Code, type Flag, type Paging } from './values'

/** Application for a store: 0 none, 1 approved, 2 under review, 3 refused. */
export type BusinessCertification = 0 | 1 | 2 | 3

export interface UsedCarUser {
  id: Id
  userName: string
  pic: string
  /** 1: the real name is verified. */
  isReal: Flag
  businessCertification: Code<BusinessCertification>
  /** Set once the user has applied for a store. */
  businessId?: Id | null
  /** The store for which the user works as an employee. */
  employerId?: Id | null
}

export const getUsedCarUser = () => request<ApiResponse<UsedCarUser>>({ url: '/car/user' })

export const updateUsedCarUser = (profile: Pick<UsedCarUser, 'id' | 'userName' | 'pic'>) =>
  request<ApiResponse>({ url: '/car/user/update', method: 'POST', data: profile })

export const getUsedCarUserInfo = () => request<ApiResponse<{ phonenumber: string }>>({ url: '/car/user/info' })

/** Fields with several pictures hold their URLs, separated by commas. */
export interface UsedCarStoreForm {
  /** Empty in a first application. */
  id: Id
  businessName: string
  logoPic: string
  /** Province and city, without a space between them. */
  areaName: string
  street: string
  longitude: Amount | null
  latitude: Amount | null
  licenseImageId: string
  idCard: string
  idCard1: string
  businessPic: string
  storeLeasePic: string
}

/** Only the owner receives the pictures of the identity card and the lease. */
export interface UsedCarStore extends UsedCarStoreForm {
  /** Number of cars on sale. */
  carNum: number
  cityName: string
  phone: string
  /** Why the application was refused. */
  reason?: string
}

export const getUsedCarStore = (id: Id) => request<ApiResponse<UsedCarStore>>({ url: path`/car/business/${id}` })

export const listUsedCarShopBrands = (store: { id: Id }) =>
  request<ApiResponse<CarBrand[]>>({ url: '/car/business/brandList', method: 'POST', data: store })

export const listUsedCarShopCars = (store: { id: Id }) =>
  request<ApiRows<CarRow>>({ url: '/car/business/carList', method: 'POST', data: store })

export const addUsedCarStoreApplication = (form: UsedCarStoreForm) =>
  request<ApiResponse>({ url: '/car/business/add', method: 'POST', data: form })

export const updateUsedCarStore = (store: Pick<UsedCarStore, 'id' | 'businessName' | 'logoPic'>) =>
  request<ApiResponse>({ url: '/car/business', method: 'PUT', data: store })

export interface UsedCarStoreStaff {
  /** Sent as `businessUserId` when a reservation is accepted. */
  id: Id
  userId: Id
  userName: string
  phone: string
}

export const listUsedCarStoreStaff = (query: Paging & { businessId: Id; userName: string }) =>
  request<ApiRows<UsedCarStoreStaff>>({ url: '/car/business/user/list', method: 'POST', data: query })

export interface UsedCarStoreCarQuery extends Paging {
  status: UsedCarShelfStatus | ''
  keyword: string
  businessId: Id
}

export type UsedCarStoreCar = Pick<UsedCar, 'id' | 'carPic' | 'series' | 'price' | 'status' | 'reason'>

export const listUsedCarStoreCars = (query: UsedCarStoreCarQuery) =>
  request<ApiRows<UsedCarStoreCar>>({ url: '/car/business/prod/list', method: 'POST', data: query })

export const launchUsedCarStoreCar = (car: { id: Id }) =>
  request<ApiResponse>({ url: '/car/business/prod/launch', method: 'POST', data: car })

/** Takes a car off the shelf, or out of review. */
export const withdrawUsedCarStoreCar = (car: { id: Id }) =>
  request<ApiResponse>({ url: '/car/business/prod/isLaunch', method: 'POST', data: car })

export const delUsedCarStoreCar = (id: Id) => request<ApiResponse>({ url: path`/car/business/prod/${id}`, method: 'DELETE' })

export const listUsedCarGearboxes = () => request<ApiResponse<{ boxName: string }[]>>({ url: '/car/parameter/gearbox' })

export const listUsedCarFuelTypes = () => request<ApiResponse<{ fuelType: string }[]>>({ url: '/car/parameter/emission' })

export const listUsedCarBodyTypes = () => request<ApiResponse<{ name: string }[]>>({ url: '/car/parameter/type' })

export const listUsedCarAccidentTypes = () => request<ApiResponse<{ name: string }[]>>({ url: '/car/parameter/accident' })

/** The models of a brand. The chosen model's name becomes the car's `series`. */
export const listUsedCarSystemModels = (query: Paging & { brandId: Id }) =>
  request<ApiRows<{ name: string }>>({ url: '/car/get/sysCar', method: 'POST', data: query })

/** The reply's `data` is the new car's id. */
export const addUsedCar = (car: CarForm) => request<ApiResponse<Id>>({ url: '/car', method: 'POST', data: car })

export const updateUsedCar = (car: CarForm & { id: Id }) => request<ApiResponse>({ url: '/car', method: 'PUT', data: car })
