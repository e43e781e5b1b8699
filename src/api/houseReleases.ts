/** Housing as its publishers see it: new listings, and what becomes of their own. */
import { houseRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { HouseIlk, HouseLayout, HouseListingKey, HousePremises, HouseProperty, HouseRentTerms, HouseSaleTerms } from './houseListings'
import { path, type Amount, type Code } from './values'

export interface ReleasedHouseLayout extends Omit<HouseLayout, 'avgPrice' | 'layoutImage'> {
  price?: Amount
  /** One address from a home to let, several from one for sale. */
  layoutImage?: string | string[]
}

/** Pictures of the owner's papers. Nobody but the publisher and the operator sees them. */
export interface HouseOwnerPapers {
  ownerIdFrontImg?: string
  ownerIdBackImg?: string
  hukoubookletImg?: string
  passportImg?: string
  houseBookIndexPageImg?: string
  houseBookInfoPageImg?: string
  otherInfoImg?: string
}

type SameAsRead = Pick<
  HouseProperty,
  | 'title'
  | 'communityName'
  | 'sitePlan'
  | 'address'
  | 'propertyType'
  | 'floor'
  | 'totalFloor'
  | 'isTopFloor'
  | 'price'
  | 'transferFee'
  | 'managementFee'
  | 'propertyStatus'
  | 'ownerType'
  | 'decoration'
  | 'describe'
  | 'viewHouseTimeText'
  | 'buildingNumber'
  | 'moveInDate'
>

export interface ReleasedHouse extends SameAsRead, HouseOwnerPapers {
  /** Of the listing that is changed; absent for a new one. */
  id?: Id
  publishType: Code<1 | 2>
  primary: 0
  /** 1: it goes into review. */
  status: 1
  agentRate: 0
  /** JSON texts: the ids and the names of province, city and district. */
  area: string
  areaStr: string
  houseTipList: string[]
  houseImgList?: string[]
  houseDetailImgList?: string[]
  exteriorImgList?: string[]
  electricityType?: 1
  waterType?: 1
  /** JSON text: the viewing times behind `viewHouseTimeText`, for the next change. */
  viewHouseTimeTemplate?: string
  /** The owner's name from a business that publishes for them. */
  ownerName?: string
  propertiesRent?: HouseRentTerms
  propertiesSale?: HouseSaleTerms
  propertiesExt?: HousePremises
}

export interface HouseRelease {
  properties: ReleasedHouse
  /** Of a home: its one layout. */
  propertiesLayoutList?: ReleasedHouseLayout[]
}

const release = (url: string, data: HouseRelease) => houseRequest<ApiResponse>({ url, method: 'POST', data })

export const releaseHouseEntireUnit = (listing: HouseRelease) => release('/house/releaseEntireUnitProperties', listing)
export const releaseHouseSecondHandSale = (listing: HouseRelease) => release('/house/releaseSecondHandHouseSale', listing)
export const releaseHouseShopRent = (listing: HouseRelease) => release('/house/releaseShopRent', listing)
export const releaseHouseShopSale = (listing: HouseRelease) => release('/house/releaseShopSale', listing)
export const releaseHouseOfficeRent = (listing: HouseRelease) => release('/house/releaseOfficeBuildingRent', listing)
export const releaseHouseOfficeSale = (listing: HouseRelease) => release('/house/releaseOfficeBuildingSale', listing)

export interface OwnHouseFilter {
  /** The wanted states; empty for all. */
  propertyStatus: number[]
  /** [2] for what a business has published. */
  publishTypes?: number[]
}

const listOwn = (url: string, filter: OwnHouseFilter) => houseRequest<ApiRows<HouseProperty>>({ url, method: 'POST', data: filter })

export const listHouseUserRentReleases = (filter: OwnHouseFilter, pageNum: number, pageSize: number) =>
  listOwn(path`/house/userReleaseRentList/${pageNum}/${pageSize}`, filter)

export const listHouseUserSaleReleases = (filter: OwnHouseFilter, pageNum: number, pageSize: number) =>
  listOwn(path`/house/userReleaseSaleList/${pageNum}/${pageSize}`, filter)

export const listHouseBusinessRentReleases = (filter: OwnHouseFilter, pageNum: number, pageSize: number) =>
  listOwn(path`/house/businessReleaseRentList/${pageNum}/${pageSize}`, filter)

export const listHouseBusinessSaleReleases = (filter: OwnHouseFilter, pageNum: number, pageSize: number) =>
  listOwn(path`/house/businessReleaseSaleList/${pageNum}/${pageSize}`, filter)

/** What a publisher does with an own listing. */
const ownHouseAddresses = {
  remove: '/house/own/delete',
  takeDown: '/house/own/takeDown',
  /** The listing is taken down then. */
  cancelReview: '/house/own/cancelReview',
  /** It shows at once when it has passed its review, and is reviewed otherwise. */
  putUpAgain: '/house/own/putUpAgain',
  read: '/house/own/read',
} as const

const act = <Data = null>(url: string, { id, ilk }: HouseListingKey) =>
  houseRequest<ApiResponse<Data>>({ url, method: 'POST', data: { id, ilk } })

export const deleteOwnHouse = (listing: HouseListingKey) => act(ownHouseAddresses.remove, listing)
export const takeDownOwnHouse = (listing: HouseListingKey) => act(ownHouseAddresses.takeDown, listing)
export const cancelOwnHouseReview = (listing: HouseListingKey) => act(ownHouseAddresses.cancelReview, listing)
export const putUpOwnHouseAgain = (listing: HouseListingKey) => act<{ status: number }>(ownHouseAddresses.putUpAgain, listing)

/** As it was sent, with its `id`, so that its form can open filled in. */
export interface OwnHouse extends HouseRelease {
  ilk: HouseIlk
}

export const getOwnHouse = (listing: HouseListingKey) => act<OwnHouse>(ownHouseAddresses.read, listing)
