import { onScopeDispose, ref } from 'vue'
import { whileSeen } from '@/kit/inSight'

/** Whether the browser plays without sound until the person has touched the app. */
export const isSilent = ref(false)

const ONE_TOUCH_MS = 600
const LEAVING_MS = 500

/**
 * The first touch of a finger, wherever it is, brings the sound. Gives a function that tells whether the present touch
 * has done so: then it is no tap on the film.
 */
export function unmuteOnTouch() {
  let soundAt = -Infinity
  const unmute = () => {
    // The end of a scroll is none that lets a page play sounds.
    if (navigator.userActivation?.isActive === false) return
    if (isSilent.value) soundAt = performance.now()
    isSilent.value = false
  }
  const listening = new AbortController()
  for (const event of ['touchend', 'click', 'keydown'])
    document.addEventListener(event, unmute, { capture: true, signal: listening.signal })
  onScopeDispose(() => listening.abort())
  return () => performance.now() - soundAt < ONE_TOUCH_MS
}

/**
 * Whether films stay paused until the person wants them: by their own tap, or because the phone has paused them, as when
 * headphones are pulled out. `refuse` is for the phone, which also does so when the app leaves the screen: then they go on
 * afterwards.
 */
export function useStop() {
  const isStopped = ref(false)
  let refusedAt = -Infinity
  function refuse() {
    isStopped.value = true
    refusedAt = performance.now()
  }
  whileSeen(() => () => {
    if (performance.now() - refusedAt < LEAVING_MS) isStopped.value = false
  })
  return { isStopped, refuse }
}
