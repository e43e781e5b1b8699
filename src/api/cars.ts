/** Used cars as a buyer finds them, and what the buyer keeps of them. Prices are in 10,000 yuan, mileages in 10,000 km. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Code, type Flag, type Paging } from './values'

/** 0 off the shelf, 1 on sale, 2 under review, 3 refused. */
export type UsedCarShelfStatus = 0 | 1 | 2 | 3

/** What every row shows of a car. */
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

/** What the seller writes. Fields with several pictures hold their addresses joined with ",". */
export interface CarForm extends CarSummary {
  /** The store that sells it. A private seller's car has none: nobody can book, ask or call there. */
  businessId?: Id | null
  vin: string
  carNumber: string
  brandId: Id | null
  brandName: string
  /** The series on the brand page. `series` is the model's name. */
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
  /** Only of a car that has been sold before. */
  lastTransfers: string
  strongInsuranceTime: string
  /** Names joined with ",". */
  accident: string
  serviceHistory: string
  maintenanceImg: string
  insuranceImg: string
  carImg: string
  carVideo: string
  carCover?: string
  bargaining: string
}

/** Who doesn't sell the car reads empty texts as `vin`, `carNumber` and the pictures of its papers. */
export interface UsedCar extends CarForm {
  id: Id
  status: Code<UsedCarShelfStatus>
  /** Why it was refused. */
  reason?: string
  newPrice?: Amount
  /** Joined with ",". */
  tags?: string
  /** Label and value. */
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
  /** The tabs of the brand page where it stands: "轿车", "SUV", "新能源", "皮卡". */
  types?: string[]
}

export const listUsedCarBrands = () => request<ApiResponse<CarBrand[]>>({ url: '/car/brand/list', method: 'POST' })

export const listUsedCarSeries = (filter: { brandId: Id }) =>
  request<ApiRows<CarSeries>>({ url: '/car/series/list', method: 'POST', data: filter })

export interface UsedCarFilterOption {
  name?: string
  /** The name in the group "变速箱". */
  boxName?: string
  /** In the group "级别". */
  logo?: string
}

export interface UsedCarFilterGroup {
  id: Id
  name: string
  child: UsedCarFilterOption[] | null
}

export const listUsedCarFilterGroups = () => request<ApiResponse<UsedCarFilterGroup[]>>({ url: '/car/select/list', method: 'POST' })

/** An end of a range: the empty text means no limit. */
export type RangeEnd = number | ''

export interface UsedCarListQuery extends Paging {
  /** '' recommended, 1 dearest, 2 cheapest, 3 youngest, 4 least driven, 5 newest. */
  condition: '' | 1 | 2 | 3 | 4 | 5
  minPrice: RangeEnd
  maxPrice: RangeEnd
  /** Years. */
  minAge: RangeEnd
  maxAge: RangeEnd
  minMileage: RangeEnd
  maxMileage: RangeEnd
  /** A brand, a model, a body, or one of the home's quick filters. */
  keyword?: string
  /** 1 all cars, 2 those with a fixed price, 3 those that are still nearly new. */
  source?: 1 | 2 | 3
  /** Litres. */
  minDisplacement?: RangeEnd
  maxDisplacement?: RangeEnd
  /** Options of the filter groups, one a group: `name` is the option's text. */
  choices?: { id: Id; name: string }[]
}

export const listUsedCars = (query: Paging & Partial<UsedCarListQuery>) =>
  request<ApiResponse<CarRow[]>>({ url: '/car/list', method: 'POST', data: query })

export const getUsedCar = (id: Id) => request<ApiResponse<UsedCar>>({ url: path`/car/${id}` })

/** Sections with their entries: label and text. */
export type UsedCarInfo = Record<string, Record<string, string>>

export const getUsedCarInfo = (id: Id) => request<ApiResponse<UsedCarInfo>>({ url: path`/car/info/${id}` })

/** Groups with their values. `id` and `carId` in them are nothing to show. */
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

/** `isOldId` 1: the buyer has an old car to sell. */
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
