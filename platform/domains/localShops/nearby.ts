import type { Position } from '@/kit/device/location'
import type { Call } from '../../routes'
import { findRegion } from '../places/map/regionsOnMap'
import { describe } from '../places/map/town'
import type { LocalShop } from './records'

const EARTH = 6371
const turn = (degrees: number) => (degrees * Math.PI) / 180

export function kilometres(a: Position, b: Position): number {
  const [high, low] = [turn(Number(a.latitude)), turn(Number(b.latitude))]
  const x = turn(Number(a.longitude) - Number(b.longitude)) * Math.cos((high + low) / 2)
  return EARTH * Math.hypot(x, high - low)
}

export const showDistance = (km: number) => (km < 1 ? `${Math.max(10, Math.round(km * 100) * 10)}m` : `${km.toFixed(1)}km`)

/** The demo shops stand around the middle of this district. */
export const demoTown: Position = findRegion('浙江省杭州市西湖区')!

/** The seat of the nth demo shop: like the seeds of a sunflower, the first in the middle. */
export const demoSeat = (index: number): Position => ({
  longitude: Number((demoTown.longitude + 0.0038 * Math.sqrt(index + 1) * Math.cos(index * 2.4)).toFixed(6)),
  latitude: Number((demoTown.latitude + 0.0036 * Math.sqrt(index + 1) * Math.sin(index * 2.4)).toFixed(6)),
})

/** As it is shown. */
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

/** How long the way takes through the town. */
export function travelTimes(km: number) {
  const minutes = (speed: number) => `约${Math.max(1, Math.round((km * 1.3 * 60) / speed))}分钟`
  return { drive: minutes(24), walk: minutes(4.5) }
}

/** The typed words; a name is found when it holds them all. */
export function readWords({ text }: Pick<Call, 'text'>) {
  const words = text('keywords').toLowerCase().split(/\s+/).filter(Boolean)
  return { hasWords: words.length > 0, has: (name: string) => words.every((word) => name.toLowerCase().includes(word)) }
}

interface FoundShop {
  km: number
  price: number
  shown: { monthSalesCount: number }
}

/** In the order that the person has chosen, and then as `usual` has it. */
export function sortShops<Found extends FoundShop>(found: Found[], { text }: Pick<Call, 'text'>, usual: (a: Found, b: Found) => number) {
  const orders: [isWanted: boolean, compare: (a: Found, b: Found) => number][] = [
    [text('priceSort') === 'asc', (a, b) => a.price - b.price],
    [text('priceSort') === 'desc', (a, b) => b.price - a.price],
    [text('soldNum') === 'desc', (a, b) => b.shown.monthSalesCount - a.shown.monthSalesCount],
    [text('disSort') === 'asc', (a, b) => a.km - b.km],
    [true, usual],
  ]
  const compares = orders.filter(([isWanted]) => isWanted).map(([, compare]) => compare)
  return found.sort((a, b) => compares.reduce((result, compare) => result || compare(a, b), 0))
}
