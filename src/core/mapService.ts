/**
 * The map service, an external service with its own access token. Its functions reject if it cannot be reached, and show no
 * errors themselves. Positions are WGS84.
 */
import type { Position } from '@/kit/device'
import { sendRequest } from '@/kit/http'
import { appSettings } from './settings'

export interface MapPlace {
  name: string
  address: string
  /** Longitude and latitude, separated by a comma. */
  lonlat: string
  /** Only in search results. */
  phone?: string
  /** Only from `reverseGeocode`. In a municipality, the city is the same as the province. */
  province?: string
  city?: string
  district?: string
}

const readLonlat = (lonlat: string): Position => {
  const [longitude = 0, latitude = 0] = lonlat.split(',').map(Number)
  return { longitude, latitude }
}

export const positionOf = ({ lonlat }: MapPlace) => readLonlat(lonlat)

/** Reads a position from the fields of a record. Returns undefined if they are empty or 0. */
export const toPosition = (longitude?: number | string, latitude?: number | string): Position | undefined =>
  Number(longitude) && Number(latitude) ? { longitude: Number(longitude), latitude: Number(latitude) } : undefined

const toLonlat = ({ longitude, latitude }: Position) => `${longitude},${latitude}`

async function sendMapRequest<Reply>(path: string, params: object): Promise<Partial<Reply>> {
  const { body } = await sendRequest<Partial<Reply> | null>({
    url: appSettings.mapApiUrl + path,
    data: { ...params, tk: appSettings.mapToken },
    timeout: 15_000,
  })
  return body ?? {}
}

/** The service sometimes replies without the wanted part. The request is then repeated once, unless `isOnce` is set. */
async function requestPart<Reply, Part extends keyof Reply>(
  part: Part,
  path: string,
  params: object,
  isOnce = false,
): Promise<Reply[Part] | undefined> {
  const answer = (await sendMapRequest<Reply>(path, params))[part]
  return isOnce ? answer : (answer ?? (await sendMapRequest<Reply>(path, params))[part])
}

interface GeocoderReply {
  result?: {
    formatted_address: string
    addressComponent: { province: string; city: string; county: string; address: string }
  }
  location?: { lon: number | string; lat: number | string }
}

/** Finds the place at a position: its full `address`, and its `name`. */
export async function reverseGeocode(position: Position, { isOnce = false } = {}): Promise<MapPlace | undefined> {
  const params = { postStr: { lon: position.longitude, lat: position.latitude, ver: 1 }, type: 'geocode' }
  const result = await requestPart<GeocoderReply, 'result'>('result', '/geocoder', params, isOnce)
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

interface RegeocodeReply {
  regeocode?: {
    formatted_address?: string
    /** Empty arrays stand for missing names. */
    addressComponent?: Record<'province' | 'city', string | never[]>
  }
}

/** Asks a second service, which has its own key, for the address at a position. */
async function requestRegeocode(position: Position): Promise<RegeocodeReply['regeocode']> {
  const { body } = await sendRequest<RegeocodeReply | null>({
    url: `${appSettings.geocoderUrl}/v3/geocode/regeo`,
    data: { key: appSettings.geocoderKey, location: toLonlat(position) },
    timeout: 15_000,
  })
  return body?.regeocode
}

export const findAddress = async (position: Position) => String((await requestRegeocode(position))?.formatted_address ?? '')

/** Province and city at a position; the city is empty in a municipality. */
export async function findCity(position: Position) {
  const region = (await requestRegeocode(position))?.addressComponent
  return { province: String(region?.province ?? ''), city: String(region?.city ?? '') }
}

/** The position of a region or an address. */
export async function geocode(text: string): Promise<Position | undefined> {
  const location = await requestPart<GeocoderReply, 'location'>('location', '/geocoder', { ds: { keyWord: text } })
  return location && { longitude: Number(location.lon), latitude: Number(location.lat) }
}

interface SearchReply {
  pois?: MapPlace[]
}

/** Shops and restaurants within ten kilometres. */
export async function findNearbyPlaces(center: Position, count = 100): Promise<MapPlace[]> {
  const postStr = {
    keyWord: '场/超/店/果/食/吃/饭',
    pointLonlat: toLonlat(center),
    queryRadius: 10000,
    queryType: '3',
    start: 0,
    count,
  }
  return (await requestPart<SearchReply, 'pois'>('pois', '/v2/search', { postStr, type: 'query' })) ?? []
}

/** Searches places by name, up to `reach` degrees from the centre in each direction. */
export async function searchPlaces(keyWord: string, center: Position, { reach = 0.5, count = 100 } = {}): Promise<MapPlace[]> {
  const { longitude, latitude } = center
  const mapBound = [longitude - reach, latitude - reach, longitude + reach, latitude + reach].join()
  const postStr = { keyWord, level: 12, mapBound, queryType: 1, start: 0, count }
  return (await sendMapRequest<SearchReply>('/v2/search', { postStr, type: 'query' })).pois ?? []
}

/** The service replies in XML. */
export async function findDrivingRoutes(from: Position, to: Position): Promise<Position[][]> {
  const { body } = await sendRequest<string>({
    url: `${appSettings.mapApiUrl}/drive`,
    data: { postStr: { orig: toLonlat(from), dest: toLonlat(to), style: '0' }, type: 'search', tk: appSettings.mapToken },
  })
  const lines = [...String(body).matchAll(/<routelatlon>([^<]+)/g)]
  return lines.map(([, line = '']) => line.split(';').filter(Boolean).map(readLonlat))
}
