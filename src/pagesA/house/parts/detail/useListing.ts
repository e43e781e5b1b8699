import { getHousePropertyDetail, type HouseIlk } from '@/api/houseListings'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { usePage } from '@/kit/page'
import { addIlk } from '../listing/ilk'

/** Loads the listing from the `id` and `type` in the page's URL. */
export function useListing(defaultType: HouseIlk) {
  const { id = '', type = defaultType } = usePage().query
  const ilk = type as HouseIlk
  return useLoaded(async () => addIlk(await needData(getHousePropertyDetail({ id, type: ilk })), ilk))
}
