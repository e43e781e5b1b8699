import { onScopeDispose } from 'vue'

/** A long press on an element that can also be tapped: `<button v-on="hold(row)" @click="open(row)">`. */

const LONG_PRESS_MS = 500
/** Pixels that a resting finger may stray. */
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
    // After a press of a mouse's other button comes no click.
    pointerdownPassive() {
      isHeld = false
    },
    // Nor after one of the menu key.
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
    // Some browsers tell of a long press themselves, and so does a mouse's other button.
    contextmenu(event: Event) {
      event.preventDefault()
      hold(value)
    },
    // The release is no tap.
    clickCapture(event: Event) {
      if (isHeld) event.stopPropagation()
      isHeld = false
    },
  })
}
