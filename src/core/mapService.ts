/**
 * The map service: an outside service with its own access token. Its calls reject when it cannot be
 * reached and show nothing themselves. Positions are WGS84.
 */
import type { Position } from '@/kit/device'
import { sendRequest } from '@/kit/http'
import { appSettings } from './settings'

export interface MapPlace {
  name: string
  address: string
  /** Longitude and latitude, parted by a comma. */
  lonlat: string
  /** Only for places that were searched. */
  phone?: string
  /** Only for a place that was named from its position. In a municipality the city is the province. */
  province?: string
  city?: string
  district?: string
}

const readLonlat = (lonlat: string): Position => {
  const [longitude = 0, latitude = 0] = lonlat.split(',').map(Number)
  return { longitude, latitude }
}

export const positionOf = ({ lonlat }: MapPlace) => readLonlat(lonlat)

/** From what a record says, as numbers or texts; undefined when it names no place. */
export const knownPosition = (longitude?: number | string, latitude?: number | string): Position | undefined =>
  Number(longitude) && Number(latitude) ? { longitude: Number(longitude), latitude: Number(latitude) } : undefined

const toLonlat = ({ longitude, latitude }: Position) => `${longitude},${latitude}`

async function ask<Reply>(path: string, question: object): Promise<Partial<Reply>> {
  const { body } = await sendRequest<Partial<Reply> | null>({
    url: appSettings.mapApiUrl + path,
    data: { ...question, tk: appSettings.mapToken },
    timeout: 15_000,
  })
  return body ?? {}
}

/** Now and then the service answers without the wanted part: it is asked once more, unless `isOnce`. */
async function askFor<Reply, Part extends keyof Reply>(
  part: Part,
  path: string,
  question: object,
  isOnce = false,
): Promise<Reply[Part] | undefined> {
  const answer = (await ask<Reply>(path, question))[part]
  return isOnce ? answer : (answer ?? (await ask<Reply>(path, question))[part])
}

interface Geocoded {
  result?: {
    formatted_address: string
    addressComponent: { province: string; city: string; county: string; address: string }
  }
  location?: { lon: number | string; lat: number | string }
}

/** The address at a position: `address` in full, `name` what stands there. */
export async function reverseGeocode(position: Position, { isOnce = false } = {}): Promise<MapPlace | undefined> {
  const question = { postStr: { lon: position.longitude, lat: position.latitude, ver: 1 }, type: 'geocode' }
  const result = await askFor<Geocoded, 'result'>('result', '/geocoder', question, isOnce)
  if (!result) return undefined
  const { province, city, county, address } = result.addressComponent
  return {
    name: address,
    address: result.formatted_address,
    lonlat: toLonlat(position),
    province,
    city: city || province,
    district: county,
  }
}

interface Named {
  regeocode?: {
    formatted_address?: string
    /** Where it knows no name, it sends an empty list. */
    addressComponent?: Record<'province' | 'city', string | never[]>
  }
}

/** How another service words what lies at a position. That one has a key of its own. */
async function askForNames(position: Position): Promise<Named['regeocode']> {
  const { body } = await sendRequest<Named | null>({
    url: `${appSettings.geocoderUrl}/v3/geocode/regeo`,
    data: { key: appSettings.geocoderKey, location: toLonlat(position) },
    timeout: 15_000,
  })
  return body?.regeocode
}

/** The address at a position as one text. */
export const nameAddress = async (position: Position) => String((await askForNames(position))?.formatted_address ?? '')

/** Province and city at a position; the city is empty in a municipality. */
export async function nameCity(position: Position) {
  const region = (await askForNames(position))?.addressComponent
  return { province: String(region?.province ?? ''), city: String(region?.city ?? '') }
}

/** The position of a region or an address. */
export async function geocode(text: string): Promise<Position | undefined> {
  const location = await askFor<Geocoded, 'location'>('location', '/geocoder', { ds: { keyWord: text } })
  return location && { longitude: Number(location.lon), latitude: Number(location.lat) }
}

interface Found {
  pois?: MapPlace[]
}

/** Shops and eateries within ten kilometres. */
export async function findNearbyPlaces(center: Position, count = 100): Promise<MapPlace[]> {
  const postStr = {
    keyWord: '场/超/店/果/食/吃/饭',
    pointLonlat: toLonlat(center),
    queryRadius: 10000,
    queryType: '3',
    start: 0,
    count,
  }
  return (await askFor<Found, 'pois'>('pois', '/v2/search', { postStr, type: 'query' })) ?? []
}

/** Places by name, up to `reach` degrees from the centre in each direction. */
export async function searchPlaces(keyWord: string, center: Position, { reach = 0.5, count = 100 } = {}): Promise<MapPlace[]> {
  const { longitude, latitude } = center
  const mapBound = [longitude - reach, latitude - reach, longitude + reach, latitude + reach].join()
  const postStr = { keyWord, level: 12, mapBound, queryType: 1, start: 0, count }
  return (await ask<Found>('/v2/search', { postStr, type: 'query' })).pois ?? []
}

/** The ways by car. The service answers in XML. */
export async function findDrivingRoutes(from: Position, to: Position): Promise<Position[][]> {
  const { body } = await sendRequest<string>({
    url: `${appSettings.mapApiUrl}/drive`,
    data: { postStr: { orig: toLonlat(from), dest: toLonlat(to), style: '0' }, type: 'search', tk: appSettings.mapToken },
  })
  const lines = [...String(body).matchAll(/<routelatlon>([^<]+)/g)]
  return lines.map(([, line = '']) => line.split(';').filter(Boolean).map(readLonlat))
}
