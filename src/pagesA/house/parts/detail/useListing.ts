import { getHousePropertyDetail, type HouseIlk } from '@/api/houseListings'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { usePage } from '@/kit/page'

/** The listing that the page's address names. */
export function useListing(usualType: HouseIlk) {
  const { id = '', type = usualType } = usePage().query
  return useLoaded(() => needData(getHousePropertyDetail({ id, type: type as HouseIlk })))
}
