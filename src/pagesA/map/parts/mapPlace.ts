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

/** Finds the device's position. After a refusal, only a user who has asked for it (`isRequested`) is led to the settings. */
async function locateDevice(isRequested: boolean): Promise<Position | undefined> {
  const find = () => getLocation().catch(() => undefined)
  if (isRequested) return (await askPermission('location', { message: REASON })) ? find() : undefined
  const willPrompt = (await permissionState('location')) === 'denied'
  return willPrompt ? explainWhile(REASON, find()) : find()
}

/** The centre of the map, its address, and the shops nearby. Replies for an earlier centre are ignored. */
export function useMapPlace() {
  const center = shallowRef<Position>()
  const place = shallowRef<MapPlace>()
  const placeProgress = ref<Progress>('loading')
  const nearby = shallowRef<MapPlace[]>([])
  const nearbyProgress = ref<Progress>('loading')
  let devicePosition: Position | undefined
  const startRequest = latestOnly()
  let isLatest = startRequest()

  async function loadInto<Found>(request: Promise<Found | undefined>, target: Ref<Found | undefined>, progress: Ref<Progress>) {
    const isCurrent = isLatest
    progress.value = 'loading'
    const found = await request.catch(() => undefined)
    if (!isCurrent()) return
    if (found) target.value = found
    progress.value = found ? 'ready' : 'failed'
  }

  function loadAround(position: Position) {
    isLatest = startRequest()
    globalStore.locationData = { ...position }
    nearby.value = []
    void loadInto(findNearbyPlaces(position), nearby as Ref<MapPlace[] | undefined>, nearbyProgress)
    void loadInto(reverseGeocode(position), place, placeProgress)
  }
  watch(center, (position) => position && loadAround(position))
  onBeforeUnmount(startRequest)

  /** Moves the map to the user's position. */
  async function locate(isRequested = false) {
    const isCurrent = isLatest
    devicePosition ??= await locateDevice(isRequested)
    if (!isCurrent()) return
    if (devicePosition) {
      storage.set('locationAccept', 1)
      center.value = { ...devicePosition }
    } else if (center.value) toast('无法获取当前位置')
    else placeProgress.value = 'failed'
  }

  /** Moves the map to a region. */
  async function goTo(path: RegionNode[]) {
    const isCurrent = (isLatest = startRequest())
    placeProgress.value = 'loading'
    const position = await geocode(regionText(path)).catch(() => undefined)
    if (!isCurrent()) return
    if (position) center.value = position
    else {
      toast('暂时无法定位到该地区')
      retry()
    }
  }

  function retry() {
    if (center.value) loadAround(center.value)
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
