import { getHousePropertyDetail, type HouseIlk } from '@/api/houseListings'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { usePage } from '@/kit/page'
import { withIlk } from '../listing/ilk'

/** The listing that the page's address names. */
export function useListing(usualType: HouseIlk) {
  const { id = '', type = usualType } = usePage().query
  const ilk = type as HouseIlk
  return useLoaded(async () => withIlk(await needData(getHousePropertyDetail({ id, type: ilk })), ilk))
}
