import { ref, shallowRef, type Ref } from 'vue'
import { useRetry } from '@/kit/page'
import { latestOnly } from './latest'
import { gotNoReply, isOk, isRefusal, type ApiResponse } from './reply'

/** Loading state and retry, as `LoadState` and `TryAgain` need them. */
export interface Loading {
  state: Readonly<Ref<'loading' | 'shown' | 'failed'>>
  load: () => unknown
}

/**
 * Loads the data that a page cannot do without: at once, on each call of `load`, and after a failure whenever the page retries.
 * `LoadState` and `TryAgain` show its state. If several loads overlap, only the latest counts.
 */
export function useLoaded<Data>(request: () => Promise<Data>) {
  const data = shallowRef<Data>()
  const state = ref<'loading' | 'shown' | 'failed'>('loading')
  /** The server's reason for refusing, for example that the record has been deleted. */
  const refusalMessage = ref('')
  /** True if the server replied without data. There may never have been such a record. */
  const isMissing = ref(false)
  let failure: unknown

  const startRequest = latestOnly()
  async function load() {
    const isLatest = startRequest()
    state.value = 'loading'
    try {
      const answer = await request()
      if (!isLatest()) return
      data.value = answer
      state.value = 'shown'
    } catch (reason) {
      console.warn('The data of a page could not be loaded:', reason) // The request has already shown an error.
      if (!isLatest()) return
      failure = reason
      const reply = isRefusal(reason) && typeof reason === 'object' ? (reason as Partial<ApiResponse> | null) : null
      isMissing.value = isOk(reply)
      refusalMessage.value = (!isMissing.value && reply?.msg) || ''
      state.value = 'failed'
    }
  }
  void load()
  const retry = useRetry(async (isTapped) => {
    if (state.value === 'failed' && (isTapped || gotNoReply(failure))) await load()
  })
  return {
    data,
    state,
    refusalMessage,
    isMissing,
    load,
    /** For "点击重试" buttons: reloads everything on the page that failed. */
    retry,
  }
}

/**
 * For data that a page can do without and loads whenever it needs to, such as each time it is shown. `load` resolves with whether
 * it succeeded. If not, it runs again whenever the page retries. If several loads overlap, `isLatest` tells whether this is the
 * latest.
 */
export function useRetriedLoad(load: (isLatest: () => boolean) => Promise<boolean>) {
  const state = ref<'loading' | 'shown' | 'failed'>('loading')
  const startRequest = latestOnly()
  async function run() {
    const isLatest = startRequest()
    state.value = 'loading'
    const hasSucceeded = await load(isLatest)
    if (isLatest()) state.value = hasSucceeded ? 'shown' : 'failed'
  }
  const retry = useRetry(() => state.value === 'failed' && run())
  return { state, load: run, retry }
}
