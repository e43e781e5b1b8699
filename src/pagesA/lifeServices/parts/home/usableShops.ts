import { ref, watch } from 'vue'
import type { RegionNode } from '@/api/addresses'
import { geocodeCityAddress, listCityAvailableShops } from '@/api/lifeServicesOrders'
import { regionText } from '@/components/address/region'
import { useShopPlace } from '@/components/localShops/nearby/shopPlace'
import { latestOnly } from '@/core/latest'
import { useLoaded } from '@/core/loaded'
import { toPosition, reverseGeocode } from '@/core/mapService'
import { dataOf, needList, type Id } from '@/core/request'
import { debounce } from '@/core/timing'
import type { Position } from '@/kit/device'
import { toast } from '@/kit/feedback'

/** Lists the shops where an order's tickets can be used, in the user's city or in a chosen one. */
export function useUsableShops(orderId: Id) {
  const keyword = ref('')
  const city = ref('')
  const shops = useLoaded(() =>
    needList(listCityAvailableShops({ orderId, businessName: keyword.value, cityName: city.value || undefined })),
  )
  watch(
    keyword,
    debounce(() => void shops.load(), 300),
  )

  const startRequest = latestOnly()
  /** Resolves with false if the map service finds no city at the position. */
  async function showCityAt(position: Position): Promise<boolean> {
    const isLatest = startRequest()
    const found = (await reverseGeocode(position).catch(() => undefined))?.city
    if (!isLatest()) return true
    if (found) {
      city.value = found
      void shops.load()
    }
    return !!found
  }

  const { info } = useShopPlace('lifeServices', { onlyIfPermitted: true })
  watch(
    info,
    ({ longitude, latitude }) => {
      const position = toPosition(longitude, latitude)
      if (position) void showCityAt(position)
    },
    { immediate: true },
  )

  async function showRegion(path: RegionNode[]) {
    const isLatest = startRequest()
    const found = await dataOf(geocodeCityAddress({ address: regionText(path) }))
    if (!found || !isLatest()) return
    if (!(await showCityAt({ longitude: found.lon, latitude: found.lat }))) toast('暂时无法定位到该地区')
  }

  return { keyword, city, shops, showRegion }
}
