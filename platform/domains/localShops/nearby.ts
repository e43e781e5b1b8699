import type { Position } from '@/kit/device/location'
import type { Call } from '../../routes'
import { locateRegion } from '../places/map/regionsOnMap'
import { describe } from '../places/map/town'
import type { LocalShop } from './records'

const EARTH_RADIUS = 6371
const toRadians = (degrees: number) => (degrees * Math.PI) / 180

export function kilometres(a: Position, b: Position): number {
  const [latitudeA, latitudeB] = [toRadians(Number(a.latitude)), toRadians(Number(b.latitude))]
  const x = toRadians(Number(a.longitude) - Number(b.longitude)) * Math.cos((latitudeA + latitudeB) / 2)
  return EARTH_RADIUS * Math.hypot(x, latitudeA - latitudeB)
}

export const showDistance = (km: number) => (km < 1 ? `${Math.max(10, Math.round(km * 100) * 10)}m` : `${km.toFixed(1)}km`)

/** The demo shops stand around the middle of this district. */
export const demoTown: Position = locateRegion('浙江省杭州市西湖区')!

/** The position of the nth demo shop. They form a spiral like the seeds of a sunflower, with the first in the middle. */
export const demoPosition = (index: number): Position => ({
  longitude: Number((demoTown.longitude + 0.0038 * Math.sqrt(index + 1) * Math.cos(index * 2.4)).toFixed(6)),
  latitude: Number((demoTown.latitude + 0.0036 * Math.sqrt(index + 1) * Math.sin(index * 2.4)).toFixed(6)),
})

/** In km, rounded to one decimal. */
export const distanceTo = (shop: LocalShop, place: Position) => Math.round(kilometres(shop, place) * 10) / 10

export function addressOf(shop: LocalShop): string {
  if (shop.address) return shop.address
  const { province, city, district, street } = describe(shop)
  return (city === province ? '' : city) + district + street
}

/** The place that a request names, if any. */
export function readPlace({ text, number }: Pick<Call, 'text' | 'number'>): Position | undefined {
  const place = { longitude: number('longitude'), latitude: number('latitude') }
  const isPlace = text('longitude') && Math.abs(place.longitude) <= 180 && Math.abs(place.latitude) <= 85
  return isPlace ? place : undefined
}

/** Estimated travel times through the town, by car and on foot. */
export function travelTimes(km: number) {
  const minutes = (speed: number) => `约${Math.max(1, Math.round((km * 1.3 * 60) / speed))}分钟`
  return { drive: minutes(24), walk: minutes(4.5) }
}

/** The keywords of a request. `matches` tells whether a name contains all of them. */
export function readKeywords({ text }: Pick<Call, 'text'>) {
  const words = text('keywords').toLowerCase().split(/\s+/).filter(Boolean)
  return { hasKeywords: words.length > 0, matches: (name: string) => words.every((word) => name.toLowerCase().includes(word)) }
}

interface FoundShop {
  km: number
  price: number
  soldNum: number
}

/** Sorts by the requested order first, then by `byDefault`. */
export function sortShops<Found extends FoundShop>(
  found: Found[],
  { text }: Pick<Call, 'text'>,
  byDefault: (a: Found, b: Found) => number,
) {
  const sortOrders: [isWanted: boolean, compare: (a: Found, b: Found) => number][] = [
    [text('priceSort') === 'asc', (a, b) => a.price - b.price],
    [text('priceSort') === 'desc', (a, b) => b.price - a.price],
    [text('soldNum') === 'desc', (a, b) => b.soldNum - a.soldNum],
    [text('disSort') === 'asc', (a, b) => a.km - b.km],
    [true, byDefault],
  ]
  const compares = sortOrders.filter(([isWanted]) => isWanted).map(([, compare]) => compare)
  return found.sort((a, b) => compares.reduce((result, compare) => result || compare(a, b), 0))
}
