/**
 * The second half of a double tap belongs to what the first half has hit. What has come up under the finger since,
 * a dialog or the next page, does not get it: nobody deletes or pays by tapping a button too fast.
 * Whatever covers a page carries the class "kit-layer".
 */
const DOUBLE_TAP_MS = 250
/** So many pixels the finger may stray between the two. */
const SAME_PLACE = 30

export function guardDoubleTaps() {
  let last: { layer: Element | null; time: number; x: number; y: number } | undefined

  function handleClick(event: MouseEvent) {
    // Pressed with a key, or by the app itself.
    if (!event.detail) return
    const { target, timeStamp: time, clientX: x, clientY: y } = event
    const layer = (target as Element).closest('.kit-layer')
    const isDouble = last && time - last.time < DOUBLE_TAP_MS && Math.hypot(x - last.x, y - last.y) < SAME_PLACE
    if (last && isDouble && layer !== last.layer) {
      event.preventDefault()
      event.stopImmediatePropagation()
      last.time = time
    } else last = { layer, time, x, y }
  }
  window.addEventListener('click', handleClick, { capture: true })
  return () => window.removeEventListener('click', handleClick, { capture: true })
}
