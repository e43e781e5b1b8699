/*
 * Answers map requests from calculated data, without storing anything. Parameters are read
 * leniently: unreadable JSON turns into an empty object and bad numbers into NaN, which the
 * position check then rejects in the geocoding and search routes. Valid positions go to the town
 * functions, and their results are reshaped into the format that each route's callers expect.
 * These formats differ, even in which status means success.
 */
import type { Position } from '@/kit/device/location'
import { addresses } from '../../../addresses'
import type { Platform } from '../../../platform'
import { drawTile } from './tiles'
import { locateRegion, regionAt } from './regionsOnMap'
import { describe, findRoute, findPlaces, type TownPlace } from './town'

/** Parameters come as JSON text in the query. */
function readJson(text: string): Record<string, unknown> {
  // `Object` turns a parsed `null` into an empty object too, so callers can destructure the result
  // without a check.
  try {
    return Object(JSON.parse(text))
  } catch {
    return {}
  }
}

/** Reads "120.16,30.27" (longitude, latitude). */
const readPosition = (text: unknown): Position => {
  // The zeros stand in only for missing parts. Text that is not a number gives NaN.
  const [longitude = 0, latitude = 0] = String(text).split(',').map(Number)
  return { longitude, latitude }
}

/**
 * Comparisons with NaN are false, so unreadable coordinates fail as well. Latitude stops at 85
 * because the Mercator projection runs to infinity at the poles.
 */
const isPosition = ({ longitude, latitude }: Position) => Math.abs(longitude) <= 180 && Math.abs(latitude) <= 85

const toPoi = ({ name, street, phone, position }: TownPlace) => ({
  name,
  address: regionAt(position).district + street,
  lonlat: `${position.longitude},${position.latitude}`,
  phone,
})

/** Matches places that contain any of the words. They are separated by "/". */
const containsAnyWord = (keywords: string) => {
  // Empty words must go, since every name includes the empty string: "药店//超市" would otherwise
  // match all places.
  const words = keywords.split('/').filter(Boolean)
  return ({ name, street }: TownPlace) => words.some((word) => name.includes(word) || street.includes(word))
}

/** The map service: tiles, geocoder, place search and routes. */
export function serveMap({ site }: Platform) {
  site.get(`${addresses.map}/tiles/:zoom/:column/:row`, 'anyone', ({ number }) => {
    const [zoom, column, row] = [number('zoom'), number('column'), number('row')]
    // Written as a negated range so that NaN is turned away too.
    if (!(zoom >= 3 && zoom <= 20)) return new Response(null, { status: 404 })
    return new Response(drawTile(zoom, column, row), {
      headers: { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=3600' },
    })
  })

  site.get(`${addresses.map}/geocoder`, 'anyone', ({ text }) => {
    // With `ds`, a name is turned into a position; otherwise `postStr` holds a position to be
    // described.
    if (text('ds')) {
      const position = locateRegion(String(readJson(text('ds')).keyWord))
      return position ? { status: '0', location: { lon: position.longitude, lat: position.latitude } } : { status: '101' }
    }
    const { lon, lat } = readJson(text('postStr'))
    const position = { longitude: Number(lon), latitude: Number(lat) }
    if (!isPosition(position)) return { status: '101' }
    const { province, city, district, street, place } = describe(position)
    return {
      status: '0',
      result: {
        formatted_address: [province, city === province ? '' : city, district, street].join(''),
        // A municipality has no separate city.
        addressComponent: { province, city: city === province ? '' : city, county: district, address: place },
        location: { lon: position.longitude, lat: position.latitude },
      },
    }
  })

  site.get(`${addresses.map}/v3/geocode/regeo`, 'anyone', ({ text }) => {
    const position = readPosition(text('location'))
    // Here "0" means failure and "1" success, the reverse of the geocoder route above.
    if (!isPosition(position)) return { status: '0' }
    const { province, city, district, street } = describe(position)
    const isMunicipality = city === province
    return {
      status: '1',
      regeocode: {
        formatted_address: [province, isMunicipality ? '' : city, district, street].join(''),
        // For a municipality, the real service sends an empty list as the city.
        addressComponent: { province, city: isMunicipality ? [] : city, district },
      },
    }
  })

  site.get(`${addresses.map}/v2/search`, 'anyone', ({ text }) => {
    const { keyWord, pointLonlat, queryRadius, mapBound, start, count } = readJson(text('postStr'))
    const [west = 0, south = 0, east = 0, north = 0] = String(mapBound).split(',').map(Number)
    // Searches around the given point, or else around the middle of the visible map. If both are
    // missing, the centre is NaN and the result is empty.
    const center = pointLonlat ? readPosition(pointLonlat) : { longitude: (west + east) / 2, latitude: (south + north) / 2 }
    if (!keyWord || !isPosition(center)) return { resultType: 1, count: 0 }
    // Converts metres to degrees, at about 111 km per degree: 5000 m becomes 0.045. Without a
    // point, it is half the height of the map bounds.
    const radius = pointLonlat ? Number(queryRadius) / 111_000 : (north - south) / 2
    const first = Number(start) || 0
    // Asks for all places up to the end of the page and skips the earlier ones below. With start
    // 10, count 10 and 15 places found, `count` is 15 and five places are sent.
    const places = findPlaces({ center, radius, matches: containsAnyWord(String(keyWord)), count: first + (Number(count) || 10) })
    // The real service leaves out an empty list.
    return { resultType: 1, count: places.length, ...(places.length > first && { pois: places.slice(first).map(toPoi) }) }
  })

  site.get(`${addresses.map}/drive`, 'anyone', ({ text }) => {
    const { orig, dest } = readJson(text('postStr'))
    const route = findRoute(readPosition(orig), readPosition(dest))
    // Gives "longitude,latitude" pairs separated by semicolons, beginning with the start as it was
    // requested.
    const coordinates = route.map(({ longitude, latitude }) => `${longitude},${latitude}`).join(';')
    return new Response(`<result orig="${orig}" dest="${dest}"><routelatlon>${coordinates}</routelatlon></result>`, {
      headers: { 'Content-Type': 'text/xml;charset=utf-8' },
    })
  })
}
