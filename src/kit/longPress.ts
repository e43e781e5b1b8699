/** A long press on an element that can also be tapped: `<button v-on="hold(row)" @click="open(row)">`. */
import { onScopeDispose } from 'vue'

const LONG_PRESS_MS = 500
/** Pixels that a resting finger may move. */
const SLOP = 10

export function useLongPress<Value>(action: (value: Value) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let start = { x: 0, y: 0 }
  let isHeld = false

  const stop = () => clearTimeout(timer)
  onScopeDispose(stop)
  function hold(value: Value) {
    stop()
    if (isHeld) return
    isHeld = true
    action(value)
  }

  return (value: Value) => ({
    // Reset here, because no `click` follows a press of the right mouse button.
    pointerdownPassive() {
      isHeld = false
    },
    // No `click` follows the menu key either.
    keydownPassive() {
      isHeld = false
    },
    touchstartPassive({ touches }: TouchEvent) {
      stop()
      isHeld = false
      start = { x: touches[0]!.clientX, y: touches[0]!.clientY }
      if (touches.length === 1) timer = setTimeout(hold, LONG_PRESS_MS, value)
    },
    touchmovePassive({ touches }: TouchEvent) {
      if (Math.hypot(touches[0]!.clientX - start.x, touches[0]!.clientY - start.y) > SLOP) stop()
    },
    touchend: stop,
    touchcancel: stop,
    // Fired by the right mouse button and, in some browsers, by a long press.
    contextmenu(event: Event) {
      event.preventDefault()
      hold(value)
    },
    // Releasing a long press doesn't count as a tap.
    clickCapture(event: Event) {
      if (isHeld) event.stopPropagation()
      isHeld = false
    },
  })
}
