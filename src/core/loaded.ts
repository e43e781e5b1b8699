import { ref, shallowRef } from 'vue'

/**
 * What a page needs before it can show anything: it is asked for at once, and again by `load`.
 * `LoadState` shows how far it is. Of several answers under way, the one asked for last counts.
 */
export function useLoaded<Data>(ask: () => Promise<Data>) {
  const data = shallowRef<Data>()
  const state = ref<'loading' | 'shown' | 'failed'>('loading')

  let latest = 0
  async function load() {
    const own = ++latest
    state.value = 'loading'
    try {
      const answer = await ask()
      if (own !== latest) return
      data.value = answer
      state.value = 'shown'
    } catch (reason) {
      console.warn('A page could not be filled:', reason) // The person has been told by the request.
      if (own === latest) state.value = 'failed'
    }
  }
  void load()
  return { data, state, load }
}
