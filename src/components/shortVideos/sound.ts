import { onScopeDispose, ref } from 'vue'
import { whileVisible } from '@/kit/visibility'

/** True while the browser only plays muted videos, until the user touches the app. */
export const isSoundBlocked = ref(false)

const ONE_TOUCH_MS = 600
const LEAVING_MS = 500

/**
 * Turns the sound on with the first touch anywhere in the app. Returns a function that tells whether the current touch has done
 * so, and should not pause the video as well.
 */
export function unmuteOnTouch() {
  let soundAt = -Infinity
  const unmute = () => {
    // Browsers don't allow sound after a touch that scrolls.
    if (navigator.userActivation?.isActive === false) return
    if (isSoundBlocked.value) soundAt = performance.now()
    isSoundBlocked.value = false
  }
  const listening = new AbortController()
  for (const event of ['touchend', 'click', 'keydown'])
    document.addEventListener(event, unmute, { capture: true, signal: listening.signal })
  onScopeDispose(() => listening.abort())
  return () => performance.now() - soundAt < ONE_TOUCH_MS
}

/**
 * Whether videos stay paused until the user resumes them: after their own tap, or because the device has paused one, for example
 * when headphones were unplugged. Call `handleDevicePause` when the device pauses a video. If it does so because the app leaves
 * the screen, the video resumes afterwards.
 */
export function usePauseUntilTap() {
  const waitsForTap = ref(false)
  let refusedAt = -Infinity
  function handleDevicePause() {
    waitsForTap.value = true
    refusedAt = performance.now()
  }
  whileVisible(() => () => {
    if (performance.now() - refusedAt < LEAVING_MS) waitsForTap.value = false
  })
  return { waitsForTap, handleDevicePause }
}
