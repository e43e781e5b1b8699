/** Housing as people look for it: the listings around a place, one of them, and who has published it. */
import { houseRequest, request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Code, type SortOrder } from './values'

/** To let, or for sale. Each has ids of its own: a listing is known by both. */
export type HouseIlk = 'rent' | 'sale'

export interface HouseListingKey {
  id: Id
  ilk: HouseIlk
}

/** Tags or facilities under one heading, each ticked or not. */
export interface ListingTagGroup {
  id: number
  name: string
  list: { id: number; name: string; select: boolean }[]
}

export interface HouseLayout {
  room?: Amount
  living?: Amount
  bath?: Amount
  /** Square metres. */
  areaSize?: Amount
  orientation?: string
  /** Yuan a square metre. */
  avgPrice?: Amount
  /** JSON text: the addresses of the floor plans. */
  layoutImage?: string
}

export interface HousePublisher {
  id: Id
  username: string
  avatar?: string
  phone?: string
  /** 1 a private landlord, others an agent or a company. */
  role?: Code<1 | 2 | 3>
  /** What the agent or company is. */
  roleTag?: string
  creditScore?: number
}

export interface HouseRentTerms {
  /** 1 the whole home, others a room in a shared one. */
  rentalType?: Code<1 | 2>
  depositMonth?: Amount
  payMonth?: Amount
  deposit?: Amount
  /** 1 by the month, 2 by the quarter, 3 by the year. */
  paymentCycle?: Code<1 | 2 | 3>
  /** Months. */
  leaseTerm?: Amount
  rentFreePeriod?: Amount
  /** Yuan a ton, and yuan a kilowatt-hour. */
  waterBill?: Amount
  electricityBill?: Amount
  /** JSON text of `ListingTagGroup[]`. */
  facilities?: string
}

export interface HouseSaleTerms {
  /** Years. */
  ownershipTerm?: Amount
  schoolDistrictQuota?: string
  /** 1 the owner's only home, for five years. */
  fiveYearsOnly?: Code<0 | 1>
  completed?: number
  origin?: number
  /** JSON text of `ListingTagGroup[]`. */
  facilities?: string
}

/** What only premises have. Of the types a listing has the one of its kind. */
export interface HousePremises {
  areaSize?: Amount
  storeType?: Amount
  officeType?: Amount
  warehouseType?: Amount
  parkingType?: Amount
  landType?: Amount
  /** Metres. */
  frontage?: Amount
  floorHeight?: Amount
  depth?: Amount
  /** 1 yes, 2 no. */
  split?: Code<1 | 2>
  register?: Code<1 | 2>
  isIncludePropertyFee?: Code<1 | 2>
  /** Per cent. */
  efficiencyRate?: Amount
}

/** A row of the lists, or the whole listing. Which fields it has goes by its kind. */
export interface HouseProperty extends HouseListingKey {
  /** 1 a new building. */
  primary?: Code<0 | 1>
  /** 1 by a private person, 2 by a business. */
  publishType?: Code<1 | 2>
  title?: string
  communityName?: string
  address?: string
  /** Where it is. Lists do without. */
  longitude?: number
  latitude?: number
  /** The cover picture. */
  sitePlan?: string
  /** 1 to 5 homes, above them premises. */
  propertyType?: Amount
  floor?: Amount
  totalFloor?: Amount
  isTopFloor?: Code<0 | 1>
  /** Yuan: a month's rent, or the whole price. */
  price?: Amount
  transferFee?: Amount
  /** Yuan a quarter. */
  managementFee?: Amount
  /** 0 refused, 1 in review, 2 on show, 3 let, 4 sold, 5 taken down. */
  status?: Code<0 | 1 | 2 | 3 | 4 | 5>
  /** Why it was refused; only its publisher reads it. */
  refuseReason?: string
  /** Of a home for sale: who lives there, and whose it is. */
  propertyStatus?: string
  ownerType?: string
  decoration?: Code<1 | 2 | 3>
  describe?: string
  /** JSON texts of lists: addresses of pictures, and tags. */
  houseImgList?: string
  houseDetailImgList?: string
  exteriorImgList?: string
  houseTipList?: string
  /** In lists: what the card shows as chips. */
  facilities?: string[]
  viewHouseTimeText?: string
  buildingNumber?: string
  /** "2026-05-01"; absent when it is free now. */
  moveInDate?: string
  qmUser?: HousePublisher
  propertiesRent?: HouseRentTerms
  propertiesSale?: HouseSaleTerms
  propertiesExt?: HousePremises
  propertiesLayout?: HouseLayout
  propertiesPrimaryPhase?: {
    /** JSON text of a list of types. */
    propertyType?: string
    progress?: string
  }
  /** The layouts of a new building, in groups. */
  propertiesPrimaryLayoutList?: { propertiesLayoutList: HouseLayout[] }[]
}

export interface HouseListQuery {
  longitude?: Amount
  latitude?: Amount
  address?: string
  keywords?: string
  propertyTypes?: number[]
  /** How far away: metres, or "5km". */
  dis?: string
  disSort?: SortOrder
  priceSort?: SortOrder
  soldNum?: SortOrder
  avg?: Amount[]
  trans1?: number
  trans2?: number
  trans3?: number
  /** Sent by the search results. */
  type?: 1
}

const listAround = (url: string, query: HouseListQuery) => houseRequest<ApiRows<HouseProperty>>({ url, method: 'POST', data: query })

/** Everything around a place. It goes with the user's own token. */
export const listHouseHomeProperties = (query: HouseListQuery, pageNum: number, pageSize: number) =>
  request<ApiRows<HouseProperty>>({ url: path`/house/homeProperties/${pageNum}/${pageSize}`, method: 'POST', data: query })

export const listHouseRentProperties = (query: HouseListQuery, pageNum: number, pageSize: number) =>
  listAround(path`/house/rentProperties/${pageNum}/${pageSize}`, query)

export const listHouseSaleProperties = (query: HouseListQuery, pageNum: number, pageSize: number) =>
  listAround(path`/house/saleProperties/${pageNum}/${pageSize}`, query)

/** Premises of the named types, to let and for sale. */
export const listHouseTypeProperties = (query: HouseListQuery, pageNum: number, pageSize: number) =>
  listAround(path`/house/typeProperties/${pageNum}/${pageSize}`, query)

/** New buildings. */
export const listHousePrimaryProperties = (query: HouseListQuery, pageNum: number, pageSize: number) =>
  listAround(path`/house/primaryProperties/${pageNum}/${pageSize}`, query)

export const getHousePropertyDetail = (listing: { id: Id; type: HouseIlk }) =>
  houseRequest<ApiResponse<HouseProperty>>({ url: '/house/properties/detailInfo', method: 'POST', data: listing })

export interface HouseRecommendationQuery {
  id: Id
  type: HouseIlk
  /** 1 nearby, 2 in the same community, 3 at about the same price. */
  recommendType: 1 | 2 | 3
  propertyTypes: number[]
}

export const listHouseRecommendedProperties = (query: HouseRecommendationQuery, pageNum: number, pageSize: number) =>
  houseRequest<ApiRows<HouseProperty>>({ url: path`/house/recommendProperties/${pageNum}/${pageSize}`, method: 'POST', data: query })

/** What somebody says of a viewing. */
export interface HouseViewingComment {
  id: Id
  qmUser: { username: string; avatar?: string }
  /** 0 to 5. */
  score: number
  osaDate: string
  comment: string
}

export interface HousePublisherDetail extends HousePublisher {
  company?: { licenseCName: string }
  /** Years. */
  serviceTime?: number
  /** Viewings of late. */
  view?: number
  viewingsList: HouseViewingComment[]
}

export const getHousePublisherDetail = (publisher: { id: Id }) =>
  houseRequest<ApiResponse<HousePublisherDetail>>({ url: '/house/publisher/detail', method: 'POST', data: publisher })
