import type { HouseIlk } from '@/api/houseListings'
import * as api from '@/api/houseReleases'
import { addIlkToRows } from '../listing/ilk'

/** Endpoints for listings published as a private person (1) and for a business (2). */
const lists = {
  1: { rent: api.listHouseUserRentReleases, sale: api.listHouseUserSaleReleases },
  2: { rent: api.listHouseBusinessRentReleases, sale: api.listHouseBusinessSaleReleases },
}
export type PublishType = keyof typeof lists

/** The user's own listings of this type, newest first. Empty `states` means all. */
export const listOwnHouses = (publishType: PublishType, ilk: HouseIlk, states: number[], pageNum: number, pageSize: number) =>
  addIlkToRows(ilk, lists[publishType][ilk]({ propertyStatus: states, ...(publishType === 2 && { publishTypes: [2] }) }, pageNum, pageSize))
