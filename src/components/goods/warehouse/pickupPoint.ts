/** Where the goods of a warehouse are picked up. */
import { geocode } from '@/core/mapService'
import type { Amount } from '@/api/values'
import { openMapApp } from '@/kit/device'
import { maskWhile, toast } from '@/kit/feedback'

interface PickupPoint {
  name?: string
  /** The whole address as one text. */
  address: string
  longitude?: Amount
  latitude?: Amount
}

/** Opens the place in a map app. Missing coordinates are looked up from the address. */
export async function showPickupPoint({ name, address, ...place }: PickupPoint) {
  const [longitude, latitude] = [Number(place.longitude), Number(place.latitude)]
  const isKnown = !!longitude && !!latitude
  const position = isKnown ? { longitude, latitude } : address && (await maskWhile(geocode(address)).catch(() => undefined))
  if (position) await openMapApp({ ...position, name, address })
  else toast('暂时无法找到自提点的位置')
}
