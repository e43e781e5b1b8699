/** Listings near the user. Housing keeps its own place for this, separate from the one for shops. */
import { ref, watch } from 'vue'
import type { HouseListQuery, HouseProperty } from '@/api/houseListings'
import { useShopPlace } from '@/components/localShops/nearby/shopPlace'
import { usePagedList, type ListPage } from '@/core/pagedList'
import { useBus } from '@/kit/bus'
import { houseKey } from './listing/texts'

type LoadHouses = (query: HouseListQuery, pageNum: number, pageSize: number) => Promise<ListPage<HouseProperty>>

/** Filter of the lists after the user has chosen another place. */
const newPlaceFilter = (): HouseListQuery => ({ dis: '5km', avg: [], trans1: 0, trans2: 0, trans3: 0 })

/**
 * Loads the listings once the place is known, and again when it changes. After the user chooses another place, only the
 * `propertyTypes` of `filter` still apply.
 */
export function useNearbyHouses(load: LoadHouses, filter: HouseListQuery = {}) {
  const place = useShopPlace('house')
  const { propertyTypes } = filter
  let currentFilter = filter
  let query: HouseListQuery = {}
  const hasStarted = ref(false)
  const list = usePagedList((pageNum, pageSize) => load(query, pageNum, pageSize), { id: houseKey })

  function reload() {
    const { longitude, latitude, address } = place.info.value
    query = { ...currentFilter, ...(longitude && { longitude, latitude, address }) }
    hasStarted.value = true
    void list.restart()
  }
  const resetFilter = () => {
    currentFilter = { ...newPlaceFilter(), ...(propertyTypes && { propertyTypes }) }
  }
  useBus('takeoutIndexLocation', () => {
    resetFilter()
    reload()
  })
  useBus('reLocate', resetFilter)
  useBus('addNewAddress', resetFilter)

  if (place.info.value.longitude) reload()
  // Logging out clears the place, which must not trigger a reload.
  watch(place.info, ({ longitude }) => longitude && reload())

  return { ...place, list, hasStarted }
}
