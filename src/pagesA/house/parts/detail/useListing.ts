import { getHousePropertyDetail, type HouseIlk } from '@/api/houseListings'
import { useLoadedRecord } from '@/core/loaded'
import { usePage } from '@/kit/page'

/** The listing that the page's address names. */
export function useListing(usualType: HouseIlk) {
  const { id = '', type = usualType } = usePage().query
  return useLoadedRecord(() => getHousePropertyDetail({ id, type: type as HouseIlk }))
}
