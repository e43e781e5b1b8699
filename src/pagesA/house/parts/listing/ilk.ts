import type { HouseIlk, HouseProperty } from '@/api/houseListings'
import type { ApiRows } from '@/core/request'

/** A listing of which only the question tells whether it is to let or for sale: some servers don't repeat it. */
export const withIlk = (house: HouseProperty, ilk: HouseIlk): HouseProperty => ({ ...house, ilk: house.ilk ?? ilk })

/** The same for a list that holds only one of both. */
export async function allOf(ilk: HouseIlk, question: Promise<ApiRows<HouseProperty>>): Promise<ApiRows<HouseProperty>> {
  const reply = await question
  return { ...reply, rows: reply.rows?.map((house) => withIlk(house, ilk)) }
}
