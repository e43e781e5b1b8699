import { areaList } from '@vant/area-data'
import type { Position } from '@/kit/device/location'
import { cityPositions } from './cityPositions'

interface Area {
  code: number
  name: string
  position: Position
}

interface City extends Area {
  province: string
  districts: Area[]
}

export const distance = (a: Position, b: Position) =>
  Math.hypot((a.longitude - b.longitude) * Math.cos((a.latitude * Math.PI) / 180), a.latitude - b.latitude)

const nearest = <A extends Area>(areas: A[], position: Position): A | undefined =>
  areas.reduce<A | undefined>(
    (best, area) => (best && distance(best.position, position) <= distance(area.position, position) ? best : area),
    undefined,
  )

/** 西湖区: where the demo people live and keep their shops, in the middle of the city. */
const DEMO_DISTRICT = 330106

/** The districts lie around the middle of their city, like the seeds of a sunflower. */
const around = ({ longitude, latitude }: Position, index: number): Position => ({
  longitude: longitude + 0.055 * Math.sqrt(index) * Math.cos(index * 2.4),
  latitude: latitude + 0.05 * Math.sqrt(index) * Math.sin(index * 2.4),
})

const counties = Object.entries(areaList.county_list).map(([code, name]) => ({ code: Number(code), name }))

export const cities: City[] = [...cityPositions].map(([code, position]) => ({
  code,
  position,
  name: areaList.city_list[code]!,
  province: areaList.province_list[Math.floor(code / 10000) * 10000]!,
  districts: counties
    .filter((county) => Math.floor(county.code / 100) * 100 === code)
    .sort((a, b) => Number(b.code === DEMO_DISTRICT) - Number(a.code === DEMO_DISTRICT))
    .map((county, index) => ({ ...county, position: around(position, index) })),
}))

/** The region in which a position lies. */
export function regionAt(position: Position) {
  const city = nearest(cities, position)!
  return { province: city.province, city: city.name, district: nearest(city.districts, position)?.name ?? '' }
}

const nameIn = (text: string) => (area: Area) => text.includes(area.name)

/** The position of the smallest region that a text names. */
export function findRegion(text: string): Position | undefined {
  const ofProvince = cities.filter(({ province }) => text.includes(province))
  const city = (ofProvince.length ? ofProvince : cities).find(nameIn(text))
  const candidates = city ? [city] : ofProvince.length ? ofProvince : cities
  const district = candidates.flatMap(({ districts }) => districts).find(nameIn(text))
  return (district ?? city ?? ofProvince[0])?.position
}

/** The position of an address: the same text lies at the same place, near the middle of its region. */
export function findAddress(region: string, street: string): Position | undefined {
  const middle = findRegion(region)
  const [turn = 0, way = 0] = [7, 13].map((salt) => [...street].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0) * salt) % 1000, 1))
  return (
    middle && {
      longitude: Number((middle.longitude + (way / 1000) * 0.015 * Math.cos(turn)).toFixed(6)),
      latitude: Number((middle.latitude + (way / 1000) * 0.015 * Math.sin(turn)).toFixed(6)),
    }
  )
}
