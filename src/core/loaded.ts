import { ref, shallowRef, type Ref } from 'vue'
import { useRetry } from '@/kit/page'
import { latestOnly } from './latest'
import { isLost, isOk, isRefusal, type ApiResponse } from './reply'

/** How far something is that loads, and another try: what `LoadState` and `TryAgain` need to know. */
export interface Loading {
  state: Readonly<Ref<'loading' | 'shown' | 'failed'>>
  load: () => unknown
}

/**
 * What a page needs before it can show anything: it is asked for at once, again by `load`, and once it has failed with
 * whatever else the page misses. `LoadState` and `TryAgain` show how far it is. Of several answers under way, the one
 * asked for last counts.
 */
export function useLoaded<Data>(ask: () => Promise<Data>) {
  const data = shallowRef<Data>()
  const state = ref<'loading' | 'shown' | 'failed'>('loading')
  /** Why the server refuses to show it: what the page is about may be gone by now. */
  const gone = ref('')
  /** The server has answered, but has nothing: there may never have been such a record. */
  const isMissing = ref(false)
  let failure: unknown

  const begin = latestOnly()
  async function load() {
    const isLatest = begin()
    state.value = 'loading'
    try {
      const answer = await ask()
      if (!isLatest()) return
      data.value = answer
      state.value = 'shown'
    } catch (reason) {
      console.warn('A page could not be filled:', reason) // The person has been told by the request.
      if (!isLatest()) return
      failure = reason
      const reply = isRefusal(reason) && typeof reason === 'object' ? (reason as Partial<ApiResponse> | null) : null
      isMissing.value = isOk(reply)
      gone.value = (!isMissing.value && reply?.msg) || ''
      state.value = 'failed'
    }
  }
  void load()
  const retry = useRetry(async (isTapped) => {
    if (state.value === 'failed' && (isTapped || isLost(failure))) await load()
  })
  return {
    data,
    state,
    gone,
    isMissing,
    load,
    /** For a "点击重试": asks for all that the page misses. */
    retry,
  }
}

/**
 * For what a page asks for at moments of its own, such as each time that it shows, and can do without: `load` resolves with
 * whether it has come. If not, it runs again with whatever else the page misses. Answers may overtake each other: `isLatest`
 * tells whether this one was asked for last.
 */
export function useRetriedLoad(load: (isLatest: () => boolean) => Promise<boolean>) {
  const state = ref<'loading' | 'shown' | 'failed'>('loading')
  const begin = latestOnly()
  async function run() {
    const isLatest = begin()
    state.value = 'loading'
    const hasCome = await load(isLatest)
    if (isLatest()) state.value = hasCome ? 'shown' : 'failed'
  }
  const retry = useRetry(() => state.value === 'failed' && run())
  return { state, load: run, retry }
}
