/**
 * Nobody deletes or pays by tapping a button too fast. Whatever covers a page carries the class "kit-layer", and takes
 * no tap until it has been there for a moment: the answer to the first tap may come just before the second, impatient
 * one. Whoever goes on tapping, slower, means what lay there when they began: what has come up under the finger since
 * then takes no tap at that place until the tapping has paused. The end of a long press is such a tap, too. And the
 * second half of a double tap does not reach what the first half has uncovered.
 *
 * A sheet with the class "kit-choice" only asks what is wanted: the step that counts comes after it. Brisk people need no
 * pause there, if the finger came down when the sheet was there.
 *
 * Buttons with the class "kit-act" move something on: an order, a case. The next step, or the next row, often comes to
 * lie where the last one was, and takes no such tap either.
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
  /** The latest button of the kind described above, and what it said. */
  act?: Element
  words?: string | null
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
    const former = gap < PAUSE_MS ? tapping! : { since: time }
    tapping = { ...former, time, gap, x, y }
  }

  function isStray(layer: Element | null, act: Element | null) {
    if (!tapping) return false
    const hasComeUp = !!layer && cameUpAt.get(layer)! > (layer.matches('.kit-choice') ? tapping.time : tapping.since)
    if (tapping.layer !== undefined && tapping.layer !== layer) return hasComeUp || tapping.gap < DOUBLE_TAP_MS
    const isOther = !!act && !!tapping.act && (tapping.act !== act || tapping.words !== act.textContent)
    return hasComeUp || isOther
  }

  function handleClick(event: MouseEvent) {
    // Pressed with a key, or by the app itself.
    if (!event.detail) return
    const target = event.target as Element
    const layer = layerOf(target)
    const act = target.closest('.kit-act')
    if (!isStray(layer, act)) {
      if (tapping) Object.assign(tapping, { layer }, act && { act, words: act.textContent })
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
