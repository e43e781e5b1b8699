import { ref, watch } from 'vue'
import type { NearbyFilter, NearbyShop } from '@/api/localShops'
import { usePagedList } from '@/core/pagedList'
import { needList, type ApiResponse } from '@/core/request'
import { useShopPlace, type PlaceOptions, type ShopArea } from './shopPlace'

/** Used when the user can't be located but sorts or filters anyway. */
const fallbackPosition = { longitude: '110.3071', latitude: '25.35478' }

type Place = Pick<NearbyFilter, 'longitude' | 'latitude' | 'address'>

interface NearbyOptions<Filters, Shop> extends PlaceOptions {
  /** The fields of the request besides the place. A new object reloads the list, even if its values are the same. */
  filters: () => Filters
  load: (filter: Place & Filters, pageNum: number, pageSize: number) => Promise<ApiResponse<Shop[]>>
  /** The user has chosen another place, where earlier filters may leave no shops. */
  onPlaceChanged?: () => void
}

/** The shops around the user's place. They load once the place is known, and again when it or `filters` change. */
export function useNearbyShops<Filters extends object, Shop extends NearbyShop>(
  area: ShopArea,
  { filters, load, onPlaceChanged, ...options }: NearbyOptions<Filters, Shop>,
) {
  const place = useShopPlace(area, options)
  /** The filter of the first page, which the following pages must repeat. */
  let currentFilter: Place & Filters
  const isAsked = ref(false)
  const list = usePagedList(async (pageNum, pageSize) => ({ rows: await needList(load(currentFilter, pageNum, pageSize)) }), {
    id: ({ businessId }) => businessId,
  })

  function reload() {
    const { longitude, latitude, address } = place.info.value
    const known =
      longitude && latitude ? { longitude, latitude, address } : (place.position.value ?? (options.onlyIfPermitted ? {} : fallbackPosition))
    currentFilter = { ...(known as Place), ...filters() }
    isAsked.value = true
    void list.restart()
  }

  if (place.info.value.longitude) reload()
  // If the user can't be located without asking them, the shops load without a place.
  else if (options.onlyIfPermitted) void place.ready.then(() => isAsked.value || reload())
  watch(place.info, (_, before) => before.longitude && onPlaceChanged?.())
  // A logout clears the place, which is no reason to reload.
  watch([place.info, filters], ([info], [before]) => (info.longitude || !before.longitude) && reload())

  return { ...place, list, isAsked }
}

export type NearbyShops<Shop extends NearbyShop> = Pick<
  ReturnType<typeof useNearbyShops<object, Shop>>,
  'info' | 'isLocating' | 'locate' | 'list' | 'isAsked'
>
