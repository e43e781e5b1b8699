import { ref, watch } from 'vue'

/** Shorter movements count as a tap, in pixels. */
const SLOP = 8
/** The panel closes when it is pulled down this far, or with a quick push. */
const CLOSE_DISTANCE = 120
const FLICK = { px: 40, ms: 250 }

/**
 * Lets the user close a bottom panel by pulling it down. `isAtTop` tells whether a pull can start on the touched element: what
 * scrolls there has to be at its top.
 */
export function usePullToClose({
  isShown,
  isAtTop,
  close,
}: {
  isShown: () => boolean
  isAtTop: (target: Node) => boolean
  close: () => void
}) {
  const distance = ref(0)
  const isDragging = ref(false)
  let start: { x: number; y: number; time: number } | undefined
  watch(isShown, (shown) => shown && (distance.value = 0))

  function end({ timeStamp }: TouchEvent) {
    const isFlick = !!start && distance.value > FLICK.px && timeStamp - start.time < FLICK.ms
    start = undefined
    isDragging.value = false
    if (isFlick || distance.value > CLOSE_DISTANCE) close()
    else distance.value = 0
  }

  const listeners = {
    touchstart({ touches, target, timeStamp: time }: TouchEvent) {
      const { clientX: x, clientY: y } = touches[0]!
      start = touches.length === 1 && isAtTop(target as Node) ? { x, y, time } : undefined
    },
    touchmove(event: TouchEvent) {
      if (!start) return
      const { clientX, clientY } = event.touches[0]!
      const [aside, down] = [Math.abs(clientX - start.x), clientY - start.y]
      if (!isDragging.value) {
        if (Math.max(aside, Math.abs(down)) < SLOP) return
        isDragging.value = down > aside
        if (!isDragging.value) return (start = undefined)
      }
      // Keeps the list from scrolling, and the release from counting as a tap.
      event.preventDefault()
      distance.value = Math.max(0, down)
    },
    touchend: end,
    touchcancel: end,
  }
  return { distance, isDragging, listeners }
}
