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

/** 西湖区, where the demo users live and have their shops. It is placed in the centre of the city. */
const DEMO_DISTRICT = 330106

/** Spreads the districts of a city in a spiral around its centre. */
const spiralPosition = ({ longitude, latitude }: Position, index: number): Position => ({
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
    .map((county, index) => ({ ...county, position: spiralPosition(position, index) })),
}))

/** The region in which a position lies. */
export function regionAt(position: Position) {
  const city = nearest(cities, position)!
  return { province: city.province, city: city.name, district: nearest(city.districts, position)?.name ?? '' }
}

const isNamedIn = (text: string) => (area: Area) => text.includes(area.name)

/** The position of the smallest region that a text names. */
export function locateRegion(text: string): Position | undefined {
  const ofProvince = cities.filter(({ province }) => text.includes(province))
  const city = (ofProvince.length ? ofProvince : cities).find(isNamedIn(text))
  const candidates = city ? [city] : ofProvince.length ? ofProvince : cities
  const district = candidates.flatMap(({ districts }) => districts).find(isNamedIn(text))
  return (district ?? city ?? ofProvince[0])?.position
}

/** Makes up a position near the centre of the region. The same address always gets the same position. */
export function locateAddress(region: string, street: string): Position | undefined {
  const centre = locateRegion(region)
  const [angle = 0, way = 0] = [7, 13].map((salt) => [...street].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0) * salt) % 1000, 1))
  return (
    centre && {
      longitude: Number((centre.longitude + (way / 1000) * 0.015 * Math.cos(angle)).toFixed(6)),
      latitude: Number((centre.latitude + (way / 1000) * 0.015 * Math.sin(angle)).toFixed(6)),
    }
  )
}
