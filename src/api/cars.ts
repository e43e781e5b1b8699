/**
 * Used cars for buyers: search, details, favourites, browsing history and price enquiries. Prices are in units of 10,000 yuan,
 * mileages in units of 10,000 km.
 */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Code, type Flag, type Paging } from './values'

/** 0 off the shelf, 1 on sale, 2 under review, 3 refused. */
export type UsedCarShelfStatus = 0 | 1 | 2 | 3

/** The fields of a car that every list shows. */
export interface CarSummary {
  carPic: string
  series: string
  /** "2021-05-18" */
  firstRegist: string
  mileage: Amount
  registEare: string
  price: Amount
}

export interface CarRow extends CarSummary {
  id: Id
}

/** The fields that the seller fills in. Those with several pictures hold their URLs, separated by commas. */
export interface CarForm extends CarSummary {
  /** The store that sells the car. Private sellers have none, so buyers can't book a viewing, chat or call. */
  businessId?: Id | null
  vin: string
  carNumber: string
  brandId: Id | null
  brandName: string
  /** The id of the `CarSeries`, whereas `series` is the model's name. */
  carId: Id | null
  /** "2022款" */
  year: string
  color: string
  seats: Amount
  transmission: string
  fuelType: string
  structure: string
  mileageImg: string
  transfers: number | null
  /** Date of the last change of ownership. Empty for first-hand cars. */
  lastTransfers: string
  strongInsuranceTime: string
  /** Names of the accident types, separated by commas. */
  accident: string
  serviceHistory: string
  maintenanceImg: string
  insuranceImg: string
  carImg: string
  carVideo: string
  carCover?: string
  bargaining: string
}

/** For everybody but the seller, `vin`, `carNumber` and the pictures of the car's papers are empty. */
export interface UsedCar extends CarForm {
  id: Id
  status: Code<UsedCarShelfStatus>
  /** Why the review refused the car. */
  reason?: string
  newPrice?: Amount
  /** Separated by commas. */
  tags?: string
  /** Texts by label. */
  archive?: Record<string, string>
  parameter?: Record<string, string>
  isFavorite?: Flag
  favoriteId?: Id | null
}

export interface CarBrand {
  id: Id
  name: string
  logo: string
  firstLetter: string
}

export interface CarSeries {
  id: Id
  name: string
  pic: string
  price?: Amount | null
  /** The tabs of the brand page that list the series: "轿车", "SUV", "新能源", "皮卡". */
  types?: string[]
}

export const listUsedCarBrands = () => request<ApiResponse<CarBrand[]>>({ url: '/car/brand/list', method: 'POST' })

export const listUsedCarSeries = (filter: { brandId: Id }) =>
  request<ApiRows<CarSeries>>({ url: '/car/series/list', method: 'POST', data: filter })

export interface UsedCarFilterOption {
  name?: string
  /** Replaces `name` in the group "变速箱". */
  boxName?: string
  /** Only in the group "级别". */
  logo?: string
}

export interface UsedCarFilterGroup {
  id: Id
  name: string
  child: UsedCarFilterOption[] | null
}

export const listUsedCarFilterGroups = () => request<ApiResponse<UsedCarFilterGroup[]>>({ url: '/car/select/list', method: 'POST' })

/** One end of a range. Empty means no limit. */
export type RangeEnd = number | ''

export interface UsedCarListQuery extends Paging {
  /** Sort order: '' recommended, 1 highest price, 2 lowest price, 3 lowest age, 4 lowest mileage, 5 latest listing. */
  condition: '' | 1 | 2 | 3 | 4 | 5
  minPrice: RangeEnd
  maxPrice: RangeEnd
  /** Years. */
  minAge: RangeEnd
  maxAge: RangeEnd
  minMileage: RangeEnd
  maxMileage: RangeEnd
  /** A brand, a model, a body type, or one of the home page's quick filters. */
  keyword?: string
  /** 1 all cars, 2 cars with a fixed price, 3 nearly new cars. */
  source?: 1 | 2 | 3
  /** Litres. */
  minDisplacement?: RangeEnd
  maxDisplacement?: RangeEnd
  /** The selected options, at most one per filter group: `id` is the group's, `name` the option's text. */
  choices?: { id: Id; name: string }[]
}

export const listUsedCars = (query: Paging & Partial<UsedCarListQuery>) =>
  request<ApiResponse<CarRow[]>>({ url: '/car/list', method: 'POST', data: query })

export const getUsedCar = (id: Id) => request<ApiResponse<UsedCar>>({ url: path`/car/${id}` })

/** Sections of entries, each a label with its text. */
export type UsedCarInfo = Record<string, Record<string, string>>

export const getUsedCarInfo = (id: Id) => request<ApiResponse<UsedCarInfo>>({ url: path`/car/info/${id}` })

/** Groups of parameters with their values. The entries `id` and `carId` are not meant for display. */
export type UsedCarParameters = Record<string, Record<string, Amount | null> | null>[]

export const getUsedCarParameters = (id: Id) => request<ApiResponse<UsedCarParameters>>({ url: path`/car/parameter/${id}` })

export const addUsedCarBrowsingRecord = (record: { prodId: Id }) =>
  request<ApiResponse>({ url: '/car/record/add', method: 'POST', data: record })

export interface CarBrowsingRecord {
  prodId: Id
  createTime: string
  qmCarProduct: CarSummary
}

export const listUsedCarBrowsingRecords = (query: Paging & { prodName: string | null }) =>
  request<ApiRows<CarBrowsingRecord>>({ url: '/car/record/list', method: 'POST', data: query })

/** The server's field is spelled `shopI`. The reply's `data` is the favourite's id. */
export const addUsedCarFavorite = (favorite: { prodId: Id; prodName: string; shopI?: Id | null }) =>
  request<ApiResponse<Id>>({ url: '/car/favorite', method: 'POST', data: favorite })

export const delUsedCarFavorites = (favoriteId: Id) =>
  request<ApiResponse>({ url: path`/car/del/favorite/${favoriteId}`, method: 'DELETE' })

export interface CarFavorite {
  /** The car's id. */
  id: Id
  favoriteId: Id
  /** 0: the car is off the shelf. */
  status: Code<UsedCarShelfStatus>
  carProduct: CarSummary
}

export const listUsedCarFavorites = (paging: Paging) =>
  request<ApiResponse<CarFavorite[]>>({ url: '/car/favorite/list', method: 'POST', data: paging })

/** `isOldId` is 1 if the buyer has an old car to sell. */
export interface CarPriceEnquiry {
  businessId: Id
  prodId: Id
  isOldId: 0 | 1
  phone: string
}

export const addUsedCarPriceEnquiry = (enquiry: CarPriceEnquiry) =>
  request<ApiResponse>({ url: '/car/discount', method: 'POST', data: enquiry })

export interface CarPriceEnquiryRow {
  id: Id
  createTime: string
  phone: string
  qmCarProduct: CarSummary
  business: { logoPic: string; businessName: string; carNum: number; phone: string }
}

export const listUsedCarPriceEnquiries = (query: Paging & { status: '' }) =>
  request<ApiRows<CarPriceEnquiryRow>>({ url: '/car/discount/user/list', method: 'POST', data: query })
