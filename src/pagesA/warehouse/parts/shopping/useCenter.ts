import { ref, shallowRef, watch } from 'vue'
import { askPermission, permissionChecker } from '@/components/permission/permissionChecker'
import { useBusy } from '@/core/busy'
import { useRetriedLoad } from '@/core/loaded'
import { findAddress } from '@/core/mapService'
import { globalStore } from '@/core/store'
import { getLocation, isLocationServiceOn, openLocationSettings, systemInfo, type Position } from '@/kit/device'
import { confirmDialog, toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { onPageShow } from '@/kit/page'
import { storage } from '@/kit/storage'

const SERVICE_IS_OFF = '定位服务未开启,请打开定位服务功能'

async function requestLocationService() {
  if (systemInfo().platform === 'ios') return toast(SERVICE_IS_OFF)
  const isConfirmed = await confirmDialog({ title: '提示', content: SERVICE_IS_OFF, cancelText: '返回', confirmText: '去开启' })
  if (!isConfirmed) nav.switchTab('/pages/index/index')
  else if (!(await isLocationServiceOn())) await openLocationSettings()
}

/**
 * Some browsers forget the permission with each restart. Users who have agreed before are then only asked by the browser, not by
 * the app.
 */
const ACCEPTED = 'locationAccept'

async function requestLocationPermission(): Promise<boolean> {
  if (await permissionChecker.check('location')) return true
  const question = { title: '是否开启定位服务', content: '开启后,可获取周围自云仓商铺信息' }
  if (!storage.get(ACCEPTED) && !(await confirmDialog(question))) return false
  const isGranted = await askPermission('location', { message: '获取周围自云仓商铺位置信息' })
  if (!isGranted) storage.remove(ACCEPTED)
  return isGranted
}

/**
 * The place around which warehouses are listed: one chosen on the map, or else the user's position. The position is only
 * requested while there is no place.
 */
export function useCenter() {
  const center = shallowRef<Position>()
  const label = ref('')
  const { load: loadCenterName } = useRetriedLoad(async () => {
    const position = center.value!
    const name = await findAddress(position).catch(() => undefined)
    if (name && position === center.value) label.value = name
    return name !== undefined
  })
  watch(center, (position) => {
    globalStore.locationData = { ...position }
    void loadCenterName()
  })

  const [locate, isLocating] = useBusy(async () => {
    if (!(await isLocationServiceOn())) return requestLocationService()
    if (!(await requestLocationPermission())) return
    const position = await getLocation().catch(() => undefined)
    // A place may have been picked in the meantime.
    if (!position || center.value) return
    storage.set(ACCEPTED, 1)
    center.value = position
  })

  onPageShow(() => {
    const { latitude, longitude, type, addressParams, city } = globalStore.mapDataUrl
    globalStore.mapDataUrl = {}
    globalStore.locationData = { ...center.value }
    if (latitude && longitude) {
      label.value = (type === '1' ? addressParams : city) ?? ''
      center.value = { latitude: Number(latitude), longitude: Number(longitude) }
    } else if (!center.value) void locate()
  })

  return { center, label, locate, isLocating }
}
