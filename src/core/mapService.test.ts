import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '~platform/index'
import { createNetwork } from '~test/network'
import { findDrivingRoutes, findNearbyPlaces, geocode, positionOf, reverseGeocode, searchPlaces } from './mapService'

const hangzhou = { longitude: 120.1551, latitude: 30.2741 }
const platform = createPlatform()
let network: ReturnType<typeof createNetwork>
beforeEach(() => {
  network = createNetwork(platform)
  vi.stubGlobal('fetch', network.fetch)
})
afterEach(() => {
  vi.unstubAllGlobals()
  platform.close()
})

test('finds the position of a region and the address of a position', async () => {
  const shanghai = (await geocode('上海市上海市徐汇区'))!
  // The service names no city in a municipality.
  expect(await reverseGeocode(shanghai)).toMatchObject({ province: '上海市', city: '上海市', district: '徐汇区' })
  expect(await reverseGeocode(hangzhou)).toMatchObject({ city: '杭州市', lonlat: '120.1551,30.2741' })
  expect(await geocode('没有这个地方')).toBeUndefined()
})

test('finds places near a position and by name', async () => {
  const nearby = await findNearbyPlaces(hangzhou, 30)
  expect(nearby).toHaveLength(30)
  for (const place of nearby) expect(Math.abs(positionOf(place).longitude - hangzhou.longitude)).toBeLessThan(0.1)
  expect((await searchPlaces('西湖区', hangzhou)).map(({ name }) => name)).toContain('西湖区图书馆')
  expect(await searchPlaces('没有这个地方', hangzhou)).toEqual([])
})

test('finds a driving route between two positions', async () => {
  const end = { longitude: 120.18, latitude: 30.25 }
  const [way] = await findDrivingRoutes(hangzhou, end)
  expect(way![0]).toEqual(hangzhou)
  expect(way!.at(-1)!.longitude).toBeCloseTo(end.longitude, 4)
  expect(way!.at(-1)!.latitude).toBeCloseTo(end.latitude, 4)
})

test('repeats a request once if the reply is incomplete', async () => {
  network.reply('/map/geocoder', { status: '1' }, { once: true })
  expect(await geocode('浙江省杭州市')).toMatchObject({ longitude: 120.16 })
  network.reply('/map/geocoder', { status: '1' })
  expect(await geocode('浙江省杭州市')).toBeUndefined()
  expect(network.sent).toHaveLength(4)
})
