import { ref, watch } from 'vue'

/** A finger that strays less is a tap. */
const SLOP = 8
/** So far down, or as a quick push, and the panel goes. */
const FAR = 120
const PUSH = { px: 40, ms: 250 }

/**
 * A panel at the bottom that a finger pulls down and away. `isAtTop` tells whether the finger can pull there: what it
 * scrolls has to stand at its top.
 */
export function usePullAway({
  isShown,
  isAtTop,
  close,
}: {
  isShown: () => boolean
  isAtTop: (target: Node) => boolean
  close: () => void
}) {
  const way = ref(0)
  const isHeld = ref(false)
  let start: { x: number; y: number; time: number } | undefined
  watch(isShown, (shown) => shown && (way.value = 0))

  function end({ timeStamp }: TouchEvent) {
    const isPush = !!start && way.value > PUSH.px && timeStamp - start.time < PUSH.ms
    start = undefined
    isHeld.value = false
    if (isPush || way.value > FAR) close()
    else way.value = 0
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
      if (!isHeld.value) {
        if (Math.max(aside, Math.abs(down)) < SLOP) return
        isHeld.value = down > aside
        if (!isHeld.value) return (start = undefined)
      }
      // Neither does the list scroll, nor is the release a tap.
      event.preventDefault()
      way.value = Math.max(0, down)
    },
    touchend: end,
    touchcancel: end,
  }
  return { way, isHeld, listeners }
}
