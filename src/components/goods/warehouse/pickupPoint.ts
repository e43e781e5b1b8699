/** The way to a warehouse, where its goods are picked up. */
import { geocode } from '@/core/mapService'
import type { Amount } from '@/api/values'
import { openMapApp } from '@/kit/device'
import { maskWhile, toast } from '@/kit/feedback'

interface PickupPoint {
  name?: string
  /** As one text. */
  address: string
  longitude?: Amount
  latitude?: Amount
}

/** Shows it in a map app. Where its position is not known, its address tells it. */
export async function showPickupPoint({ name, address, ...place }: PickupPoint) {
  const [longitude, latitude] = [Number(place.longitude), Number(place.latitude)]
  const isKnown = !!longitude && !!latitude
  const position = isKnown ? { longitude, latitude } : address && (await maskWhile(geocode(address)).catch(() => undefined))
  if (position) await openMapApp({ ...position, name, address })
  else toast('暂时无法找到自提点的位置')
}
