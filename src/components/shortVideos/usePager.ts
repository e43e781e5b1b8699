/**
 * Turns pages that are as high as their container, by vertical swipes, the mouse wheel or the arrow keys. Only the current page
 * and its neighbours are rendered. `track` is the element that contains them.
 */
import { computed, ref, type Ref } from 'vue'
import { focusElement } from '@/kit/focus'
import { prefersReducedMotion } from '@/kit/motion'

const SETTLE_MS = 300
const EASING = 'cubic-bezier(0.2, 0.85, 0.3, 1)'
/** Shorter movements count as a tap, in pixels. */
const SLOP = 8
/** A swipe at this speed turns the page, however short it is. In pixels per millisecond. */
const FLICK = 0.3
/** A slow swipe has to cover this share of the page's height. */
const FAR = 0.3
/** The share of a swipe that the first and the last page follow. */
const SPRING = 0.3
/** Wheel events that are closer together belong to the same turn of the wheel, in milliseconds. */
const WHEEL_PAUSE = 160

interface PagerOptions {
  track: Readonly<Ref<HTMLElement | null>>
  count: () => number
  /** True while the pages can't be turned. */
  isLocked: () => boolean
  /** Called when the viewer has turned to another page. */
  onTurn: () => unknown
  /** Called when the viewer swipes up on the last page, waiting for more. */
  onEndReached: () => unknown
}

export function usePager({ track, count, isLocked, onTurn, onEndReached }: PagerOptions) {
  const index = ref(0)
  /**
   * Page elements are reused together with their players, because some phones allow sound for a single element rather than for
   * the whole page.
   */
  const SLOTS = 3
  const positions = computed(() => {
    const first = index.value - 1
    return Array.from({ length: SLOTS }, (_, slot) => first + ((((slot - first) % SLOTS) + SLOTS) % SLOTS))
  })

  let settling: Animation | undefined
  /** How far the pages are from their resting position, in pixels. */
  let offset = 0
  function moveTo(pixels: number) {
    offset = pixels
    track.value!.style.transform = pixels ? `translateY(${pixels}px)` : ''
  }
  function settleFrom(pixels: number) {
    moveTo(0)
    if (prefersReducedMotion()) return
    settling = track.value!.animate?.([{ transform: `translateY(${pixels}px)` }, { transform: 'none' }], {
      duration: SETTLE_MS,
      easing: EASING,
    })
  }
  /** Stops the pages where they are, so that a finger can catch them while they still move. */
  function halt() {
    const isMoving = settling?.playState === 'running'
    const at = isMoving ? new DOMMatrix(getComputedStyle(track.value!).transform).m42 : 0
    settling?.cancel()
    settling = undefined
    moveTo(at)
  }

  const exists = (page: number) => page >= 0 && page < count()
  function turn(step: number) {
    const isThere = exists(index.value + step)
    const from = offset + (isThere ? step * track.value!.clientHeight : 0)
    if (isThere) {
      index.value += step
      if (step) onTurn()
    } else if (step > 0) onEndReached()
    settleFrom(from)
  }

  interface Drag {
    x: number
    y: number
    /** The value of `offset` at the start of the drag. */
    from: number
    state: 'waiting' | 'moving' | 'aside'
    /** The latest positions of the finger. A busy phone reports only a few. */
    trail: { y: number; time: number }[]
  }
  let drag: Drag | undefined
  /** Keeps a drag that ends over a button from counting as a tap on it. */
  let hasDragged = false

  function start(event: TouchEvent) {
    const { touches, timeStamp: time } = event
    // A second finger ends the drag of the first.
    end(event)
    if (touches.length > 1 || isLocked()) return
    halt()
    const { clientX: x, clientY: y } = touches[0]!
    drag = { x, y, from: offset, state: offset ? 'moving' : 'waiting', trail: [{ y, time }] }
  }

  function move(event: TouchEvent) {
    if (!drag) return
    const { touches, timeStamp: time } = event
    const { clientX: x, clientY: y } = touches[0]!
    if (drag.state === 'waiting') {
      const [aside, along] = [Math.abs(x - drag.x), Math.abs(y - drag.y)]
      if (Math.max(aside, along) < SLOP) return
      drag.state = aside > along ? 'aside' : 'moving'
    }
    // Otherwise, Chromium treats the swipe as a fling, and the next tap only stops that.
    if (event.cancelable) event.preventDefault()
    if (drag.state === 'aside') return
    hasDragged = true
    drag.trail = [...drag.trail.slice(-4), { y, time }]
    const newOffset = drag.from + y - drag.y
    moveTo(exists(index.value - Math.sign(newOffset)) ? newOffset : newOffset * SPRING)
  }

  function end({ timeStamp }: TouchEvent) {
    const { state, trail = [] } = drag ?? {}
    drag = undefined
    if (state !== 'moving') return
    const [first, last] = [trail[0], trail.at(-1)]
    // A finger that rests before it is lifted has no speed.
    const speed = first && last && timeStamp - last.time < 80 ? (last.y - first.y) / Math.max(last.time - first.time, 1) : 0
    const isFar = Math.abs(offset) > track.value!.clientHeight * FAR
    if (Math.abs(speed) > FLICK) turn(-Math.sign(speed))
    else turn(isFar ? -Math.sign(offset) : 0)
  }

  let wheeledAt = -Infinity
  function wheel({ deltaY, timeStamp }: WheelEvent) {
    const isNew = timeStamp - wheeledAt > WHEEL_PAUSE
    wheeledAt = timeStamp
    if (!isNew || !deltaY || isLocked()) return
    halt()
    turn(Math.sign(deltaY))
  }

  function turnByKey(event: KeyboardEvent) {
    const step = { ArrowUp: -1, ArrowDown: 1 }[event.key]
    if (!step || isLocked()) return
    event.preventDefault()
    halt()
    turn(step)
    // The focused element has disappeared with its page.
    focusElement(track.value!)
  }

  const listeners = {
    // In the capture phase, because some elements stop the propagation of their touches.
    touchstartCapture: () => (hasDragged = false),
    touchstart: start,
    touchmove: move,
    touchend: end,
    touchcancel: end,
    wheel,
    keydown: turnByKey,
    clickCapture: (event: MouseEvent) => hasDragged && event.stopPropagation(),
  }

  return { index, positions, listeners }
}
