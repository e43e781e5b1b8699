/**
 * Nobody deletes or pays by tapping a button too fast. Whatever covers a page carries the class "kit-layer", and takes
 * no tap until it has been there for a moment: the answer to the first tap may come just before the second, impatient
 * one. Whoever goes on tapping, slower, means what lay there when they began: what has come up under the finger since
 * then takes no tap at that place until the tapping has paused. The end of a long press is such a tap, too. And the
 * second half of a double tap does not reach what the first half has uncovered.
 */
import './strayTaps.css'

const DOUBLE_TAP_MS = 250
/** Impatient people tap twice a second. Who has seen what came up, and wants it, takes a little longer. */
const PAUSE_MS = 650
/** So many pixels the finger may stray between the two. */
const SAME_PLACE = 30

/** Taps at one place, one after the other. */
interface Tapping {
  since: number
  time: number
  /** How long after the tap before. */
  gap: number
  x: number
  y: number
  /** What took the latest tap. */
  layer?: Element | null
}

/** A tap on the shield of a layer counts as one on the layer itself, which may mean "close". */
const isShielded = (target: Element) => target.matches('.kit-layer') && getComputedStyle(target, '::after').visibility === 'visible'

const layerOf = (target: EventTarget | null) => (target as Element).closest('.kit-layer')

export function guardStrayTaps() {
  const cameUpAt = new WeakMap<Element, number>()
  let tapping: Tapping | undefined

  /** Each layer gets its shield when it comes up, also one that was only hidden. */
  function handleAnimation({ animationName, target, timeStamp }: AnimationEvent) {
    const layer = animationName === 'kit-shield' && layerOf(target)
    if (layer) cameUpAt.set(layer, timeStamp)
  }

  function handlePress({ timeStamp: time, clientX: x, clientY: y }: PointerEvent) {
    const isSamePlace = tapping && Math.hypot(x - tapping.x, y - tapping.y) < SAME_PLACE
    const gap = isSamePlace ? time - tapping!.time : Infinity
    const { since, layer } = gap < PAUSE_MS ? tapping! : { since: time }
    tapping = { since, time, gap, x, y, layer }
  }

  function isStray(layer: Element | null) {
    if (!tapping) return false
    const hasComeUp = !!layer && cameUpAt.get(layer)! > tapping.since
    const isUncovered = tapping.layer !== undefined && tapping.layer !== layer && tapping.gap < DOUBLE_TAP_MS
    return hasComeUp || isUncovered
  }

  function handleClick(event: MouseEvent) {
    // Pressed with a key, or by the app itself.
    if (!event.detail) return
    const target = event.target as Element
    const layer = layerOf(target)
    if (!isStray(layer)) {
      if (tapping) tapping.layer = layer
      if (!isShielded(target)) return
    }
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  const ending = new AbortController()
  const options = { capture: true, signal: ending.signal }
  window.addEventListener('animationstart', handleAnimation, options)
  window.addEventListener('pointerdown', handlePress, options)
  window.addEventListener('click', handleClick, options)
  return () => ending.abort()
}
