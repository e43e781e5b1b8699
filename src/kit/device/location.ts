import { actionSheet, toast } from '../feedback'
import { shell } from '../native/shell'
import { writeClipboard } from './clipboard'
import { systemInfo } from './system'

export interface Position {
  latitude: number
  longitude: number
}

export type LocationFailure = 'denied' | 'unavailable' | 'timeout'

export class LocationError extends Error {
  constructor(
    readonly reason: LocationFailure,
    message: string,
  ) {
    super(message)
  }
}

const failures: Record<number, [LocationFailure, string]> = {
  1: ['denied', '没有定位权限'],
  2: ['unavailable', '暂时无法获取位置'],
  3: ['timeout', '获取位置超时'],
}

/** The phone's position in WGS84. Rejects with a `LocationError`. */
export function getLocation({ timeout = 10_000 } = {}): Promise<Position> {
  return new Promise((resolve, reject) => {
    const fail = (code: number) => reject(new LocationError(...(failures[code] ?? failures[2]!)))
    if (!navigator.geolocation || !window.isSecureContext) return fail(2)
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve({ latitude: coords.latitude, longitude: coords.longitude }),
      ({ code }) => fail(code),
      { enableHighAccuracy: true, timeout, maximumAge: 30_000 },
    )
  })
}

/** Whether the phone's location service is switched on. Always true in a browser, which can't tell. */
export const isLocationServiceOn = async () => shell().isLocationServiceOn?.() ?? true
export const openLocationSettings = async () => shell().openLocationSettings?.()

export interface Place extends Position {
  name?: string
  address?: string
}

const mapApps: { name: string; address: (place: Place) => [string, Record<string, string>] }[] = [
  {
    name: '高德地图',
    address: ({ latitude, longitude, name = '' }) => [
      'https://uri.amap.com/marker',
      { position: `${longitude},${latitude}`, name, coordinate: 'wgs84', callnative: '1' },
    ],
  },
  {
    name: '百度地图',
    address: ({ latitude, longitude, name = '', address = '' }) => [
      'https://api.map.baidu.com/marker',
      {
        location: `${latitude},${longitude}`,
        title: name || '位置',
        content: address || name || '位置',
        coord_type: 'wgs84',
        output: 'html',
        src: location.hostname,
      },
    ],
  },
  {
    name: '苹果地图',
    address: ({ latitude, longitude, name = '' }) => [
      'https://maps.apple.com/',
      { ll: `${latitude},${longitude}`, q: name || `${latitude},${longitude}` },
    ],
  },
]

/** Lets the user choose a map app that shows a place, given in WGS84. */
export async function openMapApp(place: Place): Promise<void> {
  const apps = systemInfo().platform === 'ios' ? mapApps : mapApps.slice(0, 2)
  const text = place.address || place.name
  const choices = [...apps.map((app) => app.name), ...(text ? ['复制地址'] : [])]
  const choice = await actionSheet(choices, { title: text })
  const app = apps[choice]
  if (app) {
    const [address, query] = app.address(place)
    window.open(`${address}?${new URLSearchParams(query)}`, '_blank', 'noopener')
  } else if (choice >= 0 && text) {
    toast((await writeClipboard(text)) ? '复制成功' : '复制失败')
  }
}
