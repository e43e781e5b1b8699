/**
 * Nobody deletes or pays by tapping a button too fast. Whatever covers a page carries the class "kit-layer", and takes
 * no tap until it has been there for a moment: the answer to the first tap may come just before the second, impatient
 * one. And the second half of a double tap does not reach what the first half has uncovered.
 */
import './strayTaps.css'

const DOUBLE_TAP_MS = 250
/** So many pixels the finger may stray between the two. */
const SAME_PLACE = 30

/** A tap on the shield of a layer counts as one on the layer itself, which may mean "close". */
const isShielded = (target: Element) => target.matches('.kit-layer') && getComputedStyle(target, '::after').visibility === 'visible'

export function guardStrayTaps() {
  let last: { layer: Element | null; time: number; x: number; y: number } | undefined

  function handleClick(event: MouseEvent) {
    // Pressed with a key, or by the app itself.
    if (!event.detail) return
    const { timeStamp: time, clientX: x, clientY: y } = event
    const target = event.target as Element
    const layer = target.closest('.kit-layer')
    const isDouble = last && time - last.time < DOUBLE_TAP_MS && Math.hypot(x - last.x, y - last.y) < SAME_PLACE
    const isStray = last && isDouble && layer !== last.layer
    if (isStray) last!.time = time
    else last = { layer, time, x, y }
    if (!isStray && !isShielded(target)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('click', handleClick, { capture: true })
  return () => window.removeEventListener('click', handleClick, { capture: true })
}
