/**
 * The place around which takeout and the life services look for shops. It stands in the store for the life of the app;
 * the lists follow it there.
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
/** Housing looks around a place of its own. */
type PlaceArea = ShopArea | 'house'

/** For the address pages. Lists of other areas that use them hear the event. */
export function choosePlace(area: ShopArea, info: AddressInfo) {
  globalStore[area].setAddressInfo(info)
  bus.emit(`${area}IndexLocation`)
}

const reason = {
  heading: '定位权限使用说明',
  message: '用于展示附近的商家',
  patience: 500,
  refused: { title: '开启定位权限', content: '你还没有开启定位权限，开启后可展示附近的商家' },
}

/** Whether the person lets the app see where they are. Phones other than Android's ask by themselves. */
export const mayLocate = async () => systemInfo().platform !== 'android' || askPermission('location', reason)

/** Pages that lie on each other hear an event together: what it asks for is done once for all of them. */
const running = new Map<string, Promise<unknown>>()
function together<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  const present = (running.get(name) as Promise<Result> | undefined) ?? work().finally(() => running.delete(name))
  running.set(name, present)
  return present
}

/**
 * Puts the place where the person is into the store, without an address while the map service cannot be reached. When
 * the service knows none, only the position comes back.
 */
async function findPerson(area: PlaceArea, isQuiet: boolean): Promise<Position | undefined> {
  const before = globalStore[area].addressInfo
  if (!(await mayLocate())) return undefined
  const position = await getLocation().catch(() => undefined)
  if (!position) {
    // Without any place the list says so itself.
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

async function takeNewestAddress(area: PlaceArea) {
  const newest = (await dataOf(listUserAddresses()))?.at(-1)
  if (newest) globalStore[area].setAddressInfo({ longitude: newest.longitude, latitude: newest.latitude, address: newest.info })
}

export interface PlaceOptions {
  /** The map service is asked for the address only once, and nobody is told when it knows none. */
  isQuiet?: boolean
  /** Nobody is asked for the permission to locate unless they want to be located. */
  isShy?: boolean
}

/** The place for a page with a list: without one, the person is located at once. */
export function useShopPlace(area: PlaceArea, { isQuiet = false, isShy = false }: PlaceOptions = {}) {
  const info = computed(() => globalStore[area].addressInfo)
  /** Where the person is, while no address is known. */
  const position = shallowRef<Position>()
  const isLocating = ref(false)

  async function locate() {
    isLocating.value = true
    position.value = await together(`locate ${area}`, () => findPerson(area, isQuiet))
    isLocating.value = false
  }
  async function begin() {
    if (info.value.longitude) return
    if (!isShy || (await permissionChecker.check('location'))) await locate()
  }
  useBus('reLocate', locate)
  useBus('addNewAddress', () => together(`address ${area}`, () => takeNewestAddress(area)))

  return { info, position, isLocating, locate, hasBegun: begin() }
}
