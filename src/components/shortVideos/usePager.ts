/**
 * Pages as high as their box, swiped up and down: they follow the finger and go on from where it lets them go. Only the
 * shown page and its neighbours exist. `track` is the element that holds them. The arrow keys turn them, too.
 */
import { computed, ref, type Ref } from 'vue'
import { focusPlace } from '@/kit/focus'
import { wantsStill } from '@/kit/motion'

const SETTLE_MS = 300
const EASING = 'cubic-bezier(0.2, 0.85, 0.3, 1)'
/** A finger that strays less is a tap. */
const SLOP = 8
/** Pixels a millisecond that turn the page, however short the way. */
const FLICK = 0.3
/** The part of the page that a slow finger has to push. */
const FAR = 0.3
/** How much the first and the last page give way. */
const SPRING = 0.3
/** Events of one turn of a wheel come closer than this. */
const WHEEL_PAUSE = 160

interface PagerOptions {
  track: Readonly<Ref<HTMLElement | null>>
  count: () => number
  /** Whether the pages stay where they are. */
  isHeld: () => boolean
  /** The viewer has gone to another page. */
  turned: () => unknown
  /** The last page was pushed up: the viewer waits for more. */
  pushedOn: () => unknown
}

export function usePager({ track, count, isHeld, turned, pushedOn }: PagerOptions) {
  const index = ref(0)
  /** Each page element keeps its player for as long as it lives: on some phones sound is allowed to an element, not to a page. */
  const SLOTS = 3
  const positions = computed(() => {
    const first = index.value - 1
    return Array.from({ length: SLOTS }, (_, slot) => first + ((((slot - first) % SLOTS) + SLOTS) % SLOTS))
  })

  let settling: Animation | undefined
  /** Where the pages are, in pixels from their place. */
  let place = 0
  function moveTo(pixels: number) {
    place = pixels
    track.value!.style.transform = pixels ? `translateY(${pixels}px)` : ''
  }
  function settleFrom(pixels: number) {
    moveTo(0)
    if (wantsStill()) return
    settling = track.value!.animate?.([{ transform: `translateY(${pixels}px)` }, { transform: 'none' }], {
      duration: SETTLE_MS,
      easing: EASING,
    })
  }
  /** The finger may catch the pages while they are still on their way. */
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
    const from = place + (isThere ? step * track.value!.clientHeight : 0)
    if (isThere) {
      index.value += step
      if (step) turned()
    } else if (step > 0) pushedOn()
    settleFrom(from)
  }

  interface Drag {
    x: number
    y: number
    /** Where the pages were. */
    from: number
    state: 'waiting' | 'moving' | 'aside'
    /** The latest places of the finger. A busy phone tells of few. */
    trail: { y: number; time: number }[]
  }
  let drag: Drag | undefined
  /** A drag that ends over a button is no tap on it. */
  let hasDragged = false

  function start(event: TouchEvent) {
    const { touches, timeStamp: time } = event
    // A second finger ends the drag of the first.
    end(event)
    if (touches.length > 1 || isHeld()) return
    halt()
    const { clientX: x, clientY: y } = touches[0]!
    drag = { x, y, from: place, state: place ? 'moving' : 'waiting', trail: [{ y, time }] }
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
    // Otherwise Chromium makes a fling of the push, and takes the next tap for the finger that stops it.
    if (event.cancelable) event.preventDefault()
    if (drag.state === 'aside') return
    hasDragged = true
    drag.trail = [...drag.trail.slice(-4), { y, time }]
    const way = drag.from + y - drag.y
    moveTo(exists(index.value - Math.sign(way)) ? way : way * SPRING)
  }

  function end({ timeStamp }: TouchEvent) {
    const { state, trail = [] } = drag ?? {}
    drag = undefined
    if (state !== 'moving') return
    const [first, last] = [trail[0], trail.at(-1)]
    // A finger that has stopped before it lets go gives no push.
    const speed = first && last && timeStamp - last.time < 80 ? (last.y - first.y) / Math.max(last.time - first.time, 1) : 0
    const isFar = Math.abs(place) > track.value!.clientHeight * FAR
    if (Math.abs(speed) > FLICK) turn(-Math.sign(speed))
    else turn(isFar ? -Math.sign(place) : 0)
  }

  let wheeledAt = -Infinity
  function wheel({ deltaY, timeStamp }: WheelEvent) {
    const isNew = timeStamp - wheeledAt > WHEEL_PAUSE
    wheeledAt = timeStamp
    if (!isNew || !deltaY || isHeld()) return
    halt()
    turn(Math.sign(deltaY))
  }

  function turnByKey(event: KeyboardEvent) {
    const step = { ArrowUp: -1, ArrowDown: 1 }[event.key]
    if (!step || isHeld()) return
    event.preventDefault()
    halt()
    turn(step)
    // What had the focus has gone with its page.
    focusPlace(track.value!)
  }

  const listeners = {
    // Also for what keeps its touches to itself.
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
