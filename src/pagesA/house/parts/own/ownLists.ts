import type { HouseIlk } from '@/api/houseListings'
import * as api from '@/api/houseReleases'
import { allOf } from '../listing/ilk'

/** A private person and a business have lists of their own. */
const lists = {
  1: { rent: api.listHouseUserRentReleases, sale: api.listHouseUserSaleReleases },
  2: { rent: api.listHouseBusinessRentReleases, sale: api.listHouseBusinessSaleReleases },
}
export type PublishType = keyof typeof lists

/** What the user has published as such, the newest first; `states` empty for all. */
export const listOwnHouses = (publishType: PublishType, ilk: HouseIlk, states: number[], pageNum: number, pageSize: number) =>
  allOf(ilk, lists[publishType][ilk]({ propertyStatus: states, ...(publishType === 2 && { publishTypes: [2] }) }, pageNum, pageSize))
