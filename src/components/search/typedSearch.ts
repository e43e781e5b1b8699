import { ref, shallowRef, watch } from 'vue'
import { debounce } from '@/core/timing'
import { latestOnly } from '@/core/latest'

/**
 * Finds things while a person types in a page or a sheet of its own. Asks once the typing has rested for a moment, and
 * not for blanks; the answer to earlier words is dropped. Words that the page opens with are looked for at once. `ask` is
 * a `dataOf(…)`: undefined when it has failed.
 */
export function useTypedSearch<Found>(ask: (words: string) => Promise<Found[] | null | undefined>, rest = 500, firstWords = '') {
  const words = ref(firstWords)
  /** Those of earlier words stay until the new ones are there. */
  const found = shallowRef<Found[]>([])
  const state = ref<'idle' | 'searching' | 'failed'>('idle')

  const begin = latestOnly()
  async function search() {
    if (!words.value.trim()) return
    const isLatest = begin()
    state.value = 'searching'
    const answer = await ask(words.value)
    if (!isLatest()) return
    if (answer !== undefined) found.value = answer ?? []
    state.value = answer === undefined ? 'failed' : 'idle'
  }

  const searchSoon = debounce(search, rest)
  watch(words, (text) => {
    begin()
    if (!text) found.value = []
    state.value = text.trim() ? 'searching' : 'idle'
    searchSoon()
  })
  void search()

  return { words, found, state, search }
}
