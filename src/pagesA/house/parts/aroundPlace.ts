/** The listings around the person's place, which housing keeps apart from that of the shops. */
import { ref, watch } from 'vue'
import type { HouseListQuery, HouseProperty } from '@/api/houseListings'
import { useShopPlace } from '@/components/localShops/nearby/shopPlace'
import { usePagedList, type ListPage } from '@/core/pagedList'
import { useBus } from '@/kit/bus'
import { houseKey } from './listing/texts'

type LoadHouses = (query: HouseListQuery, pageNum: number, pageSize: number) => Promise<ListPage<HouseProperty>>

/** What the lists ask for once the person has chosen another place. */
const nextFilter = (): HouseListQuery => ({ dis: '5km', avg: [], trans1: 0, trans2: 0, trans3: 0 })

/** They load as soon as the place is known, and anew with every other place. `filter` is what the first requests hold. */
export function useHousesAround(load: LoadHouses, filter: HouseListQuery = {}) {
  const place = useShopPlace('house')
  const { propertyTypes } = filter
  let wishes = filter
  let asked: HouseListQuery = {}
  const isAsked = ref(false)
  const list = usePagedList((pageNum, pageSize) => load(asked, pageNum, pageSize), { id: houseKey })

  function reload() {
    const { longitude, latitude, address } = place.info.value
    asked = { ...wishes, ...(longitude && { longitude, latitude, address }) }
    isAsked.value = true
    void list.restart()
  }
  const forgetWishes = () => {
    wishes = { ...nextFilter(), ...(propertyTypes && { propertyTypes }) }
  }
  useBus('takeoutIndexLocation', () => {
    forgetWishes()
    reload()
  })
  useBus('reLocate', forgetWishes)
  useBus('addNewAddress', forgetWishes)

  if (place.info.value.longitude) reload()
  // A log-out takes the place away.
  watch(place.info, ({ longitude }) => longitude && reload())

  return { ...place, list, isAsked }
}
