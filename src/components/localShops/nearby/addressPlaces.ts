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

/** The editor goes back past the address pages, whose names it knows. */
export const openNewAddress = (area: ShopArea, page: 'index' | 'search') =>
  nav.push('/pagesA/mine/editorAddress', { fromPage: `${area}/address/${page}` })

export const toPosition = ({ longitude, latitude }: AddressInfo): Position | undefined =>
  longitude && latitude ? { longitude: Number(longitude), latitude: Number(latitude) } : undefined

export function toInfo({ name, lonlat }: MapPlace): AddressInfo {
  const [longitude, latitude] = lonlat.split(',')
  return { longitude, latitude, address: name }
}

const UNKNOWN = '定位中...'

/** Where the address pages look for places: around the chosen place, or in a region. */
export function useRegion(area: ShopArea) {
  const { info, hasBegun } = useShopPlace(area, { isShy: true })
  const center = shallowRef(toPosition(info.value))
  const region = ref(UNKNOWN)
  const begin = latestOnly()
  /** Nobody has gone to a region yet. */
  const isFirst = begin()

  // The places are found without its name.
  const { load: nameRegion } = useRetriedLoad(async () => {
    if (!isFirst() || !center.value) return true
    const place = await reverseGeocode(center.value).catch(() => null)
    if (isFirst()) region.value = place?.city || UNKNOWN
    return place !== null
  })
  if (center.value) void nameRegion()
  else
    void hasBegun.then(() => {
      if (!isFirst()) return
      center.value = toPosition(info.value)
      void nameRegion()
    })

  async function goTo(path: RegionNode[]) {
    const isLatest = begin()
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
