import { ref } from 'vue'
import { randomIntBetween } from '@/core/random'

/** Two taps within this time are a double tap. */
const DOUBLE_TAP_MS = 300

interface Heart {
  id: number
  style: Record<string, string>
}

/** Distinguishes single taps on a video from repeated ones. Each repeated tap shows a heart where it landed. */
export function useHearts({ tap, doubleTap }: { tap: () => void; doubleTap: () => void }) {
  const hearts = ref<Heart[]>([])
  let lastAt = -Infinity
  let count = 0
  let waiting: ReturnType<typeof setTimeout> | undefined

  function handleTap({ clientX, clientY, currentTarget, timeStamp }: MouseEvent) {
    clearTimeout(waiting)
    const isDouble = timeStamp - lastAt < DOUBLE_TAP_MS
    lastAt = timeStamp
    if (!isDouble) {
      waiting = setTimeout(tap, DOUBLE_TAP_MS)
      return
    }
    const { left, top } = (currentTarget as Element).getBoundingClientRect()
    const style = { left: `${clientX - left}px`, top: `${clientY - top}px`, rotate: `${randomIntBetween(-30, 29)}deg` }
    hearts.value.push({ id: ++count, style })
    doubleTap()
  }
  function clear() {
    clearTimeout(waiting)
    lastAt = -Infinity
    hearts.value = []
  }
  const removeHeart = (gone: Heart) => (hearts.value = hearts.value.filter(({ id }) => id !== gone.id))

  return { hearts, handleTap, removeHeart, clear }
}
