import { onScopeDispose, ref, type Ref } from 'vue'

/** How long to wait for the size of the picture after the sound has started, in milliseconds. */
const PICTURE_TIMEOUT_MS = 3000

/**
 * Detects videos that play with sound but without a picture, because the device can't decode them, such as H.265. Call `check` on
 * the element's events "playing" and "resize", and `reset` when the video changes.
 */
export function usePictureCheck(player: Readonly<Ref<HTMLVideoElement | null>>) {
  /** Undefined until it is known. */
  const hasPicture = ref<boolean>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isRunning = false

  function reset() {
    clearTimeout(timer)
    isRunning = false
    hasPicture.value = undefined
  }
  function check({ type }: Event) {
    isRunning ||= type === 'playing'
    if (!isRunning) return
    clearTimeout(timer)
    if (player.value?.videoWidth) hasPicture.value = true
    else if (hasPicture.value === undefined) timer = setTimeout(() => (hasPicture.value = false), PICTURE_TIMEOUT_MS)
  }
  onScopeDispose(reset)
  return { hasPicture, check, reset }
}
