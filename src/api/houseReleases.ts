/** Housing for publishers: publishing new listings and managing existing ones. */
import { houseRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { HouseIlk, HouseLayout, HouseListingKey, HousePremises, HouseProperty, HouseRentTerms, HouseSaleTerms } from './houseListings'
import { path, type Amount, type Code } from './values'

export interface ReleasedHouseLayout extends Omit<HouseLayout, 'avgPrice' | 'layoutImage'> {
  price?: Amount
  /** One URL for a home to rent, an array for a home on sale. */
  layoutImage?: string | string[]
}

/** Pictures of the owner's papers. Only the publisher and the operator can see them. */
export interface HouseOwnerPapers {
  ownerIdFrontImg?: string
  ownerIdBackImg?: string
  hukoubookletImg?: string
  passportImg?: string
  houseBookIndexPageImg?: string
  houseBookInfoPageImg?: string
  otherInfoImg?: string
}

type SharedListingFields = Pick<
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

export interface ReleasedHouse extends SharedListingFields, HouseOwnerPapers {
  /** Id of the listing to change; absent for a new one. */
  id?: Id
  publishType: Code<1 | 2>
  primary: 0
  /** 1 submits the listing for review. */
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
  /** JSON text: the viewing times described by `viewHouseTimeText`, kept for the next edit. */
  viewHouseTimeTemplate?: string
  /** The owner's name. Only sent by a business that publishes on the owner's behalf. */
  ownerName?: string
  propertiesRent?: HouseRentTerms
  propertiesSale?: HouseSaleTerms
  propertiesExt?: HousePremises
}

export interface HouseRelease {
  properties: ReleasedHouse
  /** Only for homes: their single layout. */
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
  /** The states to list; empty for all. */
  propertyStatus: number[]
  /** [2] for listings published as a business. */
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

/** Endpoints for a publisher's actions on their own listings. */
const ownHouseAddresses = {
  remove: '/house/own/delete',
  takeDown: '/house/own/takeDown',
  /** Also takes the listing down. */
  cancelReview: '/house/own/cancelReview',
  /** Publishes the listing at once if it has passed a review before, otherwise submits it for review. */
  republish: '/house/own/putUpAgain',
  read: '/house/own/read',
} as const

const postAction = <Data = null>(url: string, { id, ilk }: HouseListingKey) =>
  houseRequest<ApiResponse<Data>>({ url, method: 'POST', data: { id, ilk } })

export const deleteOwnHouse = (listing: HouseListingKey) => postAction(ownHouseAddresses.remove, listing)
export const takeDownOwnHouse = (listing: HouseListingKey) => postAction(ownHouseAddresses.takeDown, listing)
export const cancelOwnHouseReview = (listing: HouseListingKey) => postAction(ownHouseAddresses.cancelReview, listing)
export const republishOwnHouse = (listing: HouseListingKey) => postAction<{ status: number }>(ownHouseAddresses.republish, listing)

/** The listing as it was submitted, with its `id`, so that the form can be filled in for an edit. */
export interface OwnHouse extends HouseRelease {
  ilk: HouseIlk
}

export const getOwnHouse = (listing: HouseListingKey) => postAction<OwnHouse>(ownHouseAddresses.read, listing)
