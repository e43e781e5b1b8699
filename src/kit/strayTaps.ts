/**
 * Keeps hasty taps from deleting or paying something by accident.
 *
 * Everything that covers a page has the class "kit-layer", and takes no tap until it has been visible for a moment: it may appear
 * just before an impatient second tap. When the user goes on tapping in the same place, the taps are meant for what was there at
 * first. A layer that has appeared since then ignores them until the tapping pauses. The end of a long press counts as such a
 * tap, too. And the second half of a double tap doesn't reach what the first half has uncovered.
 *
 * A sheet with the class "kit-choice" only offers a choice, and the step that counts comes later. It needs no pause, as long as
 * the finger came down after the sheet had appeared.
 *
 * Buttons with the class "kit-act" move something on, such as an order. The next step or the next row often appears in the same
 * place, and ignores such taps as well.
 */
import './strayTaps.css'

const DOUBLE_TAP_MS = 250
/** Impatient people tap twice a second. Somebody who has seen the new layer and wants it takes a little longer. */
const PAUSE_MS = 650
/** Pixels that the finger may move between two taps. */
const SAME_PLACE = 30

/** A series of taps in one place. */
interface TapSeries {
  since: number
  time: number
  /** Milliseconds since the previous tap. */
  gap: number
  x: number
  y: number
  /** The layer that took the latest tap. */
  layer?: Element | null
  /** The latest "kit-act" button that was tapped, and its text. */
  act?: Element
  text?: string | null
}

/** Whether a tap hit the shield of a layer. The layer itself is the target then, where a tap may mean "close". */
const isShielded = (target: Element) => target.matches('.kit-layer') && getComputedStyle(target, '::after').visibility === 'visible'

const layerOf = (target: EventTarget | null) => (target as Element).closest('.kit-layer')

export function guardStrayTaps() {
  const appearedAt = new WeakMap<Element, number>()
  let series: TapSeries | undefined

  /** Called whenever a layer appears, even one that was only hidden. */
  function handleAnimation({ animationName, target, timeStamp }: AnimationEvent) {
    const layer = animationName === 'kit-shield' && layerOf(target)
    if (layer) appearedAt.set(layer, timeStamp)
  }

  function handlePress({ timeStamp: time, clientX: x, clientY: y }: PointerEvent) {
    const isSamePlace = series && Math.hypot(x - series.x, y - series.y) < SAME_PLACE
    const gap = isSamePlace ? time - series!.time : Infinity
    const previous = gap < PAUSE_MS ? series! : { since: time }
    series = { ...previous, time, gap, x, y }
  }

  function isStray(layer: Element | null, act: Element | null) {
    if (!series) return false
    const hasJustAppeared = !!layer && appearedAt.get(layer)! > (layer.matches('.kit-choice') ? series.time : series.since)
    if (series.layer !== undefined && series.layer !== layer) return hasJustAppeared || series.gap < DOUBLE_TAP_MS
    const isAnotherAction = !!act && !!series.act && (series.act !== act || series.text !== act.textContent)
    return hasJustAppeared || isAnotherAction
  }

  function handleClick(event: MouseEvent) {
    // Caused by a key, or by the app itself.
    if (!event.detail) return
    const target = event.target as Element
    const layer = layerOf(target)
    const act = target.closest('.kit-act')
    if (!isStray(layer, act)) {
      if (series) Object.assign(series, { layer }, act && { act, text: act.textContent })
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
