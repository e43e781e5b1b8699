import { ref, shallowRef } from 'vue'
import type { RegionNode } from '@/api/addresses'
import { regionText } from '@/components/address/region'
import { latestOnly } from '@/core/latest'
import { useRetriedLoad } from '@/core/loaded'
import { geocode, reverseGeocode, type MapPlace } from '@/core/mapService'
import type { AddressInfo } from '@/core/store'
import type { Position } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { useShopPlace, type ShopArea } from './shopPlace'

/** After saving a new address, the editor also closes the address pages. `fromPage` tells it how many there are. */
export const openNewAddress = (area: ShopArea, page: 'index' | 'search') =>
  nav.push('/pagesA/mine/editorAddress', { fromPage: `${area}/address/${page}` })

export const toAddressPosition = ({ longitude, latitude }: AddressInfo): Position | undefined =>
  longitude && latitude ? { longitude: Number(longitude), latitude: Number(latitude) } : undefined

export function toAddressInfo({ name, lonlat }: MapPlace): AddressInfo {
  const [longitude, latitude] = lonlat.split(',')
  return { longitude, latitude, address: name }
}

const UNKNOWN = '定位中...'

/** Where the address pages search for places: around the current place, or in a region. */
export function useRegion(area: ShopArea) {
  const { info, ready } = useShopPlace(area, { onlyIfPermitted: true })
  const center = shallowRef(toAddressPosition(info.value))
  const region = ref(UNKNOWN)
  const startRequest = latestOnly()
  /** True until the user has chosen a region. */
  const isUnchanged = startRequest()

  // Places can be found even without the name of the region.
  const { load: loadRegionName } = useRetriedLoad(async () => {
    if (!isUnchanged() || !center.value) return true
    const place = await reverseGeocode(center.value).catch(() => null)
    if (isUnchanged()) region.value = place?.city || UNKNOWN
    return place !== null
  })
  if (center.value) void loadRegionName()
  else
    void ready.then(() => {
      if (!isUnchanged()) return
      center.value = toAddressPosition(info.value)
      void loadRegionName()
    })

  async function goTo(path: RegionNode[]) {
    const isLatest = startRequest()
    const before = region.value
    region.value = path.at(-1)?.name ?? before
    const position = await geocode(regionText(path)).catch(() => undefined)
    if (!isLatest()) return
    if (position) center.value = position
    else {
      region.value = before
      toast('暂时无法定位到该地区')
    }
  }

  return { center, region, goTo }
}
