import { onBeforeUnmount, readonly, ref, shallowRef, watch, type Ref } from 'vue'
import type { RegionNode } from '@/api/addresses'
import { regionText } from '@/components/address/region'
import { askPermission, explainWhile } from '@/components/permission/permissionChecker'
import { latestOnly } from '@/core/latest'
import { findNearbyPlaces, geocode, reverseGeocode, type MapPlace } from '@/core/mapService'
import { globalStore } from '@/core/store'
import { getLocation, permissionState, type Position } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { storage } from '@/kit/storage'

type Progress = 'loading' | 'ready' | 'failed'

const REASON = '用于在地图上显示您周围的地址'

/** Where the person is. Only who taps for it, `isWanted`, is led to the settings after a refusal. */
async function findDevice(isWanted: boolean): Promise<Position | undefined> {
  const find = () => getLocation().catch(() => undefined)
  if (isWanted) return (await askPermission('location', { message: REASON })) ? find() : undefined
  const isNew = (await permissionState('location')) === 'denied'
  return isNew ? explainWhile(REASON, find()) : find()
}

/** The middle of the map, the address there and the shops around it. Answers for an earlier middle are dropped. */
export function useMapPlace() {
  const center = shallowRef<Position>()
  const place = shallowRef<MapPlace>()
  const placeProgress = ref<Progress>('loading')
  const nearby = shallowRef<MapPlace[]>([])
  const nearbyProgress = ref<Progress>('loading')
  let device: Position | undefined
  const begin = latestOnly()
  let isLatest = begin()

  async function take<Found>(question: Promise<Found | undefined>, target: Ref<Found | undefined>, progress: Ref<Progress>) {
    const stillCounts = isLatest
    progress.value = 'loading'
    const found = await question.catch(() => undefined)
    if (!stillCounts()) return
    if (found) target.value = found
    progress.value = found ? 'ready' : 'failed'
  }

  function lookUp(position: Position) {
    isLatest = begin()
    globalStore.locationData = { ...position }
    nearby.value = []
    void take(findNearbyPlaces(position), nearby as Ref<MapPlace[] | undefined>, nearbyProgress)
    void take(reverseGeocode(position), place, placeProgress)
  }
  watch(center, (position) => position && lookUp(position))
  onBeforeUnmount(begin)

  /** Goes to where the person is. */
  async function locate(isWanted = false) {
    const stillCounts = isLatest
    device ??= await findDevice(isWanted)
    if (!stillCounts()) return
    if (device) {
      storage.set('locationAccept', 1)
      center.value = { ...device }
    } else if (center.value) toast('无法获取当前位置')
    else placeProgress.value = 'failed'
  }

  /** Goes to a region. */
  async function goTo(path: RegionNode[]) {
    const stillCounts = (isLatest = begin())
    placeProgress.value = 'loading'
    const position = await geocode(regionText(path)).catch(() => undefined)
    if (!stillCounts()) return
    if (position) center.value = position
    else {
      toast('暂时无法定位到该地区')
      retry()
    }
  }

  function retry() {
    if (center.value) lookUp(center.value)
    else void locate(true)
  }

  return {
    center,
    place: readonly(place),
    nearby: readonly(nearby),
    placeProgress: readonly(placeProgress),
    nearbyProgress: readonly(nearbyProgress),
    locate,
    goTo,
    retry,
  }
}
