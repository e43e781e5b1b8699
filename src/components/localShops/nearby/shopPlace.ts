/**
 * The place around which takeout and life services look for shops. The store keeps it while the app runs, and the lists follow it
 * there.
 */
import { computed, ref, shallowRef } from 'vue'
import { listUserAddresses } from '@/api/addresses'
import { askPermission, permissionChecker } from '@/components/permission/permissionChecker'
import { reverseGeocode } from '@/core/mapService'
import { dataOf } from '@/core/request'
import { globalStore, type AddressInfo } from '@/core/store'
import { bus, useBus } from '@/kit/bus'
import { getLocation, systemInfo, type Position } from '@/kit/device'
import { toast } from '@/kit/feedback'

export type ShopArea = 'takeout' | 'lifeServices'
/** Housing has a place of its own. */
type PlaceArea = ShopArea | 'house'

/** For the address pages. The event informs the lists of other areas that also use these pages. */
export function choosePlace(area: ShopArea, info: AddressInfo) {
  globalStore[area].setAddressInfo(info)
  bus.emit(`${area}IndexLocation`)
}

const reason = {
  heading: '定位权限使用说明',
  message: '用于展示附近的商家',
  delay: 500,
  settingsDialog: { title: '开启定位权限', content: '你还没有开启定位权限，开启后可展示附近的商家' },
}

/** Asks whether the app may locate the user. Only Android needs this question, as other systems ask by themselves. */
export const requestLocationPermission = async () => systemInfo().platform !== 'android' || askPermission('location', reason)

/** Several open pages can receive the same event. What it asks for is then done only once. */
const running = new Map<string, Promise<unknown>>()
function runOnce<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  const current = (running.get(name) as Promise<Result> | undefined) ?? work().finally(() => running.delete(name))
  running.set(name, current)
  return current
}

/**
 * Locates the user and saves the place in the store. While the map service can't be reached, the place has no address. If the
 * service knows no address, nothing is saved and only the position is returned.
 */
async function locateUser(area: PlaceArea, isQuiet: boolean): Promise<Position | undefined> {
  const before = globalStore[area].addressInfo
  if (!(await requestLocationPermission())) return undefined
  const position = await getLocation().catch(() => undefined)
  if (!position) {
    // If there was no place before, the list shows the failure itself.
    if (before.longitude) toast('无法获取当前位置')
    return undefined
  }
  const place = await reverseGeocode(position, { isOnce: isQuiet }).catch(() => ({ name: undefined, address: undefined }))
  // Another place may have been chosen in the meantime.
  if (place && before === globalStore[area].addressInfo)
    globalStore[area].setAddressInfo({ ...position, address: place.name || place.address })
  if (!place && !isQuiet) toast('无法获取地址信息')
  return position
}

async function chooseNewestAddress(area: PlaceArea) {
  const newest = (await dataOf(listUserAddresses()))?.at(-1)
  if (newest) globalStore[area].setAddressInfo({ longitude: newest.longitude, latitude: newest.latitude, address: newest.info })
}

export interface PlaceOptions {
  /** Asks the map service for the address only once, and shows no message if it knows none. */
  isQuiet?: boolean
  /** Doesn't ask for the location permission until the user wants to be located. */
  onlyIfPermitted?: boolean
}

/** The place for a page with a list of shops. If there is none yet, the user is located at once. */
export function useShopPlace(area: PlaceArea, { isQuiet = false, onlyIfPermitted = false }: PlaceOptions = {}) {
  const info = computed(() => globalStore[area].addressInfo)
  /** The user's position while its address is unknown. */
  const position = shallowRef<Position>()
  const isLocating = ref(false)

  async function locate() {
    isLocating.value = true
    position.value = await runOnce(`locate ${area}`, () => locateUser(area, isQuiet))
    isLocating.value = false
  }
  async function locateFirst() {
    if (info.value.longitude) return
    if (!onlyIfPermitted || (await permissionChecker.check('location'))) await locate()
  }
  useBus('reLocate', locate)
  useBus('addNewAddress', () => runOnce(`address ${area}`, () => chooseNewestAddress(area)))

  return { info, position, isLocating, locate, ready: locateFirst() }
}
