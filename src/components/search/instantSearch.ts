import { ref, shallowRef, watch } from 'vue'
import { debounce } from '@/core/timing'
import { latestOnly } from '@/core/latest'

/**
 * Searches while the user types, in a page or a sheet of its own. Waits for a pause of `delay` milliseconds, skips blank input,
 * and drops outdated results. `initialKeywords` are searched at once. `find` resolves with undefined if it fails, as `dataOf`
 * does.
 */
export function useInstantSearch<Found>(
  find: (keywords: string) => Promise<Found[] | null | undefined>,
  delay = 500,
  initialKeywords = '',
) {
  const keywords = ref(initialKeywords)
  /** The previous results stay until the new ones arrive. */
  const found = shallowRef<Found[]>([])
  const state = ref<'idle' | 'searching' | 'failed'>('idle')

  const startRequest = latestOnly()
  async function search() {
    if (!keywords.value.trim()) return
    const isLatest = startRequest()
    state.value = 'searching'
    const answer = await find(keywords.value)
    if (!isLatest()) return
    if (answer !== undefined) found.value = answer ?? []
    state.value = answer === undefined ? 'failed' : 'idle'
  }

  const searchSoon = debounce(search, delay)
  watch(keywords, (text) => {
    startRequest()
    if (!text) found.value = []
    state.value = text.trim() ? 'searching' : 'idle'
    searchSoon()
  })
  void search()

  return { keywords, found, state, search }
}
