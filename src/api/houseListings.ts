/** Housing for people who look for a home: nearby listings, their details and their publishers. */
import { houseRequest, request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { path, type Amount, type Code, type SortOrder } from './values'

/** For rent or for sale. Both have their own ids, so a listing is only identified by its id and `ilk` together. */
export type HouseIlk = 'rent' | 'sale'

export interface HouseListingKey {
  id: Id
  ilk: HouseIlk
}

/** Tags or facilities under one heading, each selected or not. */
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
  /** Yuan per square metre. */
  avgPrice?: Amount
  /** JSON text: the URLs of the floor plans. */
  layoutImage?: string
}

export interface HousePublisher {
  id: Id
  username: string
  avatar?: string
  phone?: string
  /** 1 for a private landlord, otherwise an agent or a company. */
  role?: Code<1 | 2 | 3>
  /** Label that describes the agent or company. */
  roleTag?: string
  creditScore?: number
}

export interface HouseRentTerms {
  /** 1 for the whole home, otherwise a room in a shared one. */
  rentalType?: Code<1 | 2>
  depositMonth?: Amount
  payMonth?: Amount
  deposit?: Amount
  /** 1 monthly, 2 quarterly, 3 yearly. */
  paymentCycle?: Code<1 | 2 | 3>
  /** Months. */
  leaseTerm?: Amount
  rentFreePeriod?: Amount
  /** Yuan per ton, and yuan per kilowatt-hour. */
  waterBill?: Amount
  electricityBill?: Amount
  /** JSON text of `ListingTagGroup[]`. */
  facilities?: string
}

export interface HouseSaleTerms {
  /** Years. */
  ownershipTerm?: Amount
  schoolDistrictQuota?: string
  /** 1 if this has been the owner's only home for five years. */
  fiveYearsOnly?: Code<0 | 1>
  completed?: number
  origin?: number
  /** JSON text of `ListingTagGroup[]`. */
  facilities?: string
}

/** Fields of commercial premises. Only the `…Type` field of the listing's own kind is set. */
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
  /** Percent. */
  efficiencyRate?: Amount
}

/** A row of a list, or a whole listing. Which fields are set depends on its kind. */
export interface HouseProperty extends HouseListingKey {
  /** 1 for a new building. */
  primary?: Code<0 | 1>
  /** 1 published by a private person, 2 by a business. */
  publishType?: Code<1 | 2>
  title?: string
  communityName?: string
  address?: string
  /** The listing's position. Not set in lists. */
  longitude?: number
  latitude?: number
  /** The cover picture. */
  sitePlan?: string
  /** 1 to 5 are homes, higher values commercial premises. */
  propertyType?: Amount
  floor?: Amount
  totalFloor?: Amount
  isTopFloor?: Code<0 | 1>
  /** The monthly rent or the sale price, in yuan. */
  price?: Amount
  transferFee?: Amount
  /** Yuan per quarter. */
  managementFee?: Amount
  /** 0 refused, 1 in review, 2 published, 3 rented out, 4 sold, 5 taken down. */
  status?: Code<0 | 1 | 2 | 3 | 4 | 5>
  /** Why the listing was refused. Only sent to its publisher. */
  refuseReason?: string
  /** Only for homes on sale: whether the home is occupied, and who owns it. */
  propertyStatus?: string
  ownerType?: string
  decoration?: Code<1 | 2 | 3>
  describe?: string
  /** JSON texts of arrays: picture URLs, and the tags in `houseTipList`. */
  houseImgList?: string
  houseDetailImgList?: string
  exteriorImgList?: string
  houseTipList?: string
  /** Only in lists: the labels on the card. */
  facilities?: string[]
  viewHouseTimeText?: string
  buildingNumber?: string
  /** "2026-05-01"; absent if the home is available now. */
  moveInDate?: string
  qmUser?: HousePublisher
  propertiesRent?: HouseRentTerms
  propertiesSale?: HouseSaleTerms
  propertiesExt?: HousePremises
  propertiesLayout?: HouseLayout
  propertiesPrimaryPhase?: {
    /** JSON text of an array of property types. */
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
  /** Maximum distance: metres, or "5km". */
  dis?: string
  disSort?: SortOrder
  priceSort?: SortOrder
  soldNum?: SortOrder
  avg?: Amount[]
  trans1?: number
  trans2?: number
  trans3?: number
  /** Sent by the search page. */
  type?: 1
}

const listAround = (url: string, query: HouseListQuery) => houseRequest<ApiRows<HouseProperty>>({ url, method: 'POST', data: query })

/** All kinds of listings around a place. Uses the user's own token, not the housing token. */
export const listHouseHomeProperties = (query: HouseListQuery, pageNum: number, pageSize: number) =>
  request<ApiRows<HouseProperty>>({ url: path`/house/homeProperties/${pageNum}/${pageSize}`, method: 'POST', data: query })

export const listHouseRentProperties = (query: HouseListQuery, pageNum: number, pageSize: number) =>
  listAround(path`/house/rentProperties/${pageNum}/${pageSize}`, query)

export const listHouseSaleProperties = (query: HouseListQuery, pageNum: number, pageSize: number) =>
  listAround(path`/house/saleProperties/${pageNum}/${pageSize}`, query)

/** Commercial premises of the given types, for rent and for sale. */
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
  /** 1 nearby, 2 in the same community, 3 at a similar price. */
  recommendType: 1 | 2 | 3
  propertyTypes: number[]
}

export const listHouseRecommendedProperties = (query: HouseRecommendationQuery, pageNum: number, pageSize: number) =>
  houseRequest<ApiRows<HouseProperty>>({ url: path`/house/recommendProperties/${pageNum}/${pageSize}`, method: 'POST', data: query })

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
  /** Number of recent viewings. */
  view?: number
  viewingsList: HouseViewingComment[]
}

export const getHousePublisherDetail = (publisher: { id: Id }) =>
  houseRequest<ApiResponse<HousePublisherDetail>>({ url: '/house/publisher/detail', method: 'POST', data: publisher })
