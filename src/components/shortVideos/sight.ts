import { onScopeDispose, ref, type Ref } from 'vue'

/** The size of a picture may come after the first sound. */
const LATE_MS = 3000

/**
 * Whether a playing film shows a picture. What the device can't decode, such as H.265, plays as a black screen with
 * sound. `look` is for the element's events "playing" and "resize", `forget` for another film.
 */
export function useSight(player: Readonly<Ref<HTMLVideoElement | null>>) {
  /** Undefined until it is known. */
  const isSeen = ref<boolean>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isRunning = false

  function forget() {
    clearTimeout(timer)
    isRunning = false
    isSeen.value = undefined
  }
  function look({ type }: Event) {
    isRunning ||= type === 'playing'
    if (!isRunning) return
    clearTimeout(timer)
    if (player.value?.videoWidth) isSeen.value = true
    else if (isSeen.value === undefined) timer = setTimeout(() => (isSeen.value = false), LATE_MS)
  }
  onScopeDispose(forget)
  return { isSeen, look, forget }
}
