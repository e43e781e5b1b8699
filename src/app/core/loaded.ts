import { ref, shallowRef } from 'vue'

/**
 * What a page needs before it can show anything: it is asked for at once, and again by `load`.
 * `LoadState` shows how far it is.
 */
export function useLoaded<Data>(ask: () => Promise<Data>) {
  const data = shallowRef<Data>()
  const state = ref<'loading' | 'shown' | 'failed'>('loading')

  async function load() {
    state.value = 'loading'
    try {
      data.value = await ask()
      state.value = 'shown'
    } catch (reason) {
      console.warn('A page could not be filled:', reason) // The person has been told by the request.
      state.value = 'failed'
    }
  }
  void load()
  return { data, state, load }
}
