import { onScopeDispose, ref } from 'vue'

/** Whether the browser plays without sound until the person has touched the app. */
export const isSilent = ref(false)

const ONE_TOUCH_MS = 600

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
