import type { HouseIlk, HouseProperty } from '@/api/houseListings'
import type { ApiRows } from '@/core/request'

/** Adds the `ilk` of the request to a listing, because some servers leave it out of the reply. */
export const addIlk = (house: HouseProperty, ilk: HouseIlk): HouseProperty => ({ ...house, ilk: house.ilk ?? ilk })

/** Adds `ilk` to all listings of a reply that holds only homes for rent or only homes for sale. */
export async function addIlkToRows(ilk: HouseIlk, request: Promise<ApiRows<HouseProperty>>): Promise<ApiRows<HouseProperty>> {
  const reply = await request
  return { ...reply, rows: reply.rows?.map((house) => addIlk(house, ilk)) }
}
