import { readonly, ref, shallowRef } from 'vue'
import { addAddressSearchHistory } from '@/api/addresses'
import { latestOnly } from '@/core/latest'
import { geocode, searchPlaces, type MapPlace } from '@/core/mapService'
import { debounce } from '@/core/timing'
import type { Position } from '@/kit/device'

const PAUSE = 500

/** Searches places around a city. Of several searches, the latest fills the list. */
export function usePlaceSearch() {
  const places = shallowRef<MapPlace[]>([])
  const progress = ref<'idle' | 'loading' | 'none' | 'failed'>('idle')
  /** The words that were searched last. */
  const searched = ref('')
  let region = ''
  let center = Promise.resolve<Position | undefined>(undefined)
  const begin = latestOnly()

  /** The region around which to search. One that the map service does not find leaves the former one. */
  function searchAround(name: string) {
    if (!name) return
    region = name
    const before = center
    center = geocode(name).then(
      (found) => found ?? before,
      () => before,
    )
    if (progress.value === 'failed') void run(searched.value)
  }

  async function run(keywords: string) {
    const isLatest = begin()
    searched.value = keywords
    if (!keywords) {
      places.value = []
      progress.value = 'idle'
      return
    }
    progress.value = 'loading'
    const question = center.then((position) => position && searchPlaces(keywords, position))
    const found = await question.catch(() => undefined)
    if (!isLatest()) return
    if (found?.length) places.value = found
    progress.value = !found ? 'failed' : found.length ? 'idle' : 'none'
  }

  /** Searches once the person pauses. Typed words are remembered, those of the search key or the history are not. */
  const search = debounce((text: string, { isTyped = false } = {}) => {
    const keywords = text.trim()
    // The search works without its history.
    if (isTyped && keywords) addAddressSearchHistory({ keywords }).catch(() => {})
    void run(keywords)
  }, PAUSE)

  const retry = () => searchAround(region)

  return { places: readonly(places), progress: readonly(progress), searched: readonly(searched), searchAround, search, retry }
}
