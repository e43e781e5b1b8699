import { ref, watch } from 'vue'
import type { NearbyFilter, NearbyShop } from '@/api/localShops'
import { usePagedList } from '@/core/pagedList'
import { needList, type ApiResponse } from '@/core/request'
import { useShopPlace, type PlaceOptions, type ShopArea } from './shopPlace'

/** Stands in for the place of someone who cannot be located and sorts or filters all the same. */
const somewhere = { longitude: '110.3071', latitude: '25.35478' }

type Place = Pick<NearbyFilter, 'longitude' | 'latitude' | 'address'>

interface NearbyOptions<Wishes, Shop> extends PlaceOptions {
  /** What the requests hold besides the place. A new record of it, be it with the same values, loads the list anew. */
  wishes: () => Wishes
  load: (filter: Place & Wishes, pageNum: number, pageSize: number) => Promise<ApiResponse<Shop[]>>
  /** The person has chosen another place, where earlier wishes may leave nothing over. */
  placeChanged?: () => void
}

/** The shops around the person's place. They load as soon as it is known, and anew with every change of place or wishes. */
export function useNearbyShops<Wishes extends object, Shop extends NearbyShop>(
  area: ShopArea,
  { wishes, load, placeChanged, ...options }: NearbyOptions<Wishes, Shop>,
) {
  const place = useShopPlace(area, options)
  /** Further pages ask for the same as the first one. */
  let asked: Place & Wishes
  const isAsked = ref(false)
  const list = usePagedList(async (pageNum, pageSize) => ({ rows: await needList(load(asked, pageNum, pageSize)) }), {
    id: ({ businessId }) => businessId,
  })

  function reload() {
    const { longitude, latitude, address } = place.info.value
    const known = longitude && latitude ? { longitude, latitude, address } : (place.position.value ?? (options.isShy ? {} : somewhere))
    asked = { ...(known as Place), ...wishes() }
    isAsked.value = true
    void list.restart()
  }

  if (place.info.value.longitude) reload()
  // Who was never asked for the place sees shops without it.
  else if (options.isShy) void place.hasBegun.then(() => isAsked.value || reload())
  watch(place.info, (_, before) => before.longitude && placeChanged?.())
  // A log-out takes the place away.
  watch([place.info, wishes], ([info], [before]) => (info.longitude || !before.longitude) && reload())

  return { ...place, list, isAsked }
}

export type NearbyShops<Shop extends NearbyShop> = Pick<
  ReturnType<typeof useNearbyShops<object, Shop>>,
  'info' | 'isLocating' | 'locate' | 'list' | 'isAsked'
>
