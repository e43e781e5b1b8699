import { readonly, ref, shallowRef } from 'vue'
import { addAddressSearchHistory } from '@/api/addresses'
import { latestOnly } from '@/core/latest'
import { geocode, searchPlaces, type MapPlace } from '@/core/mapService'
import { debounce } from '@/core/timing'
import type { Position } from '@/kit/device'

const TYPING_PAUSE_MS = 500

/** Searches for places around a city. Only the results of the latest search are shown. */
export function usePlaceSearch() {
  const places = shallowRef<MapPlace[]>([])
  const progress = ref<'idle' | 'loading' | 'none' | 'failed'>('idle')
  /** The words of the latest search. */
  const searched = ref('')
  let region = ''
  let center = Promise.resolve<Position | undefined>(undefined)
  const startRequest = latestOnly()

  /** Sets the region to search around. If the map service doesn't find it, the previous one stays. */
  function searchAround(name: string) {
    if (!name) return
    region = name
    const previous = center
    center = geocode(name).then(
      (found) => found ?? previous,
      () => previous,
    )
    if (progress.value === 'failed') void run(searched.value)
  }

  async function run(keywords: string) {
    const isLatest = startRequest()
    searched.value = keywords
    if (!keywords) {
      places.value = []
      progress.value = 'idle'
      return
    }
    progress.value = 'loading'
    const request = center.then((position) => position && searchPlaces(keywords, position))
    const found = await request.catch(() => undefined)
    if (!isLatest()) return
    if (found?.length) places.value = found
    progress.value = !found ? 'failed' : found.length ? 'idle' : 'none'
  }

  /**
   * Searches when the user pauses typing. Only typed words are added to the history, not those sent with the search key or taken
   * from the history.
   */
  const search = debounce((text: string, { isTyped = false } = {}) => {
    const keywords = text.trim()
    // The search also works if its history can't be saved.
    if (isTyped && keywords) addAddressSearchHistory({ keywords }).catch(() => {})
    void run(keywords)
  }, TYPING_PAUSE_MS)

  const retry = () => searchAround(region)

  return { places: readonly(places), progress: readonly(progress), searched: readonly(searched), searchAround, search, retry }
}
