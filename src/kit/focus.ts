/**
 * Whoever uses keys or a screen reader is where the focus is. A page takes it when it opens, a sheet or dialog holds it
 * until it closes, and then what was in use before gets it back. A text field never does: the phone's keyboard would come
 * up. Nothing scrolls for it.
 */
import { nextTick, onBeforeUnmount, onMounted, watch } from 'vue'
import { isForWord } from './keyboard'

interface Holder {
  panel: HTMLElement
  /** What Escape does; undefined where only a button closes. */
  close: (() => void) | undefined
  trail: HTMLElement[]
}

/** Open sheets and dialogs, the latest last. */
let holders: Holder[] = []
/** Those of a covered page wait with it. */
const topHolder = () => holders.findLast(({ panel }) => !panel.closest('[inert]'))

/** What is not read while a dialog is open. */
let unread: Element[] = []

/**
 * Only the dialog on top is read, and the toasts. `aria-modal` does not do that: TalkBack reads on into the page below, and
 * VoiceOver tells no toast.
 */
function readTopOnly() {
  for (const element of unread) element.removeAttribute('aria-hidden')
  unread = []
  let place = topHolder()?.panel.closest('[role=dialog]')
  for (; place && !place.matches('.page-layer, body'); place = place.parentElement)
    for (const other of place.parentElement?.children ?? [])
      if (other !== place && !other.matches('[aria-hidden], [role=status]')) unread.push(other)
  for (const element of unread) element.setAttribute('aria-hidden', 'true')
}

/** Safari gives a tapped button no focus. */
let latestTapped: WeakRef<HTMLElement> | undefined

/** What is in use now, outside a panel that has just come up. Should it be gone later, what has opened its sheet follows. */
export function focusTrail(panel?: HTMLElement): HTMLElement[] {
  const active = document.activeElement as HTMLElement | null
  const tapped = latestTapped?.deref()
  const isVague = !active || active.contains(tapped ?? null) || panel?.contains(active)
  const thing = isVague ? tapped : active
  if (!thing) return []
  return [thing, ...(holders.findLast((holder) => holder.panel.contains(thing))?.trail ?? [])]
}

const textFields = 'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=range], [type=button], [type=file])'

function takesFocus(thing: HTMLElement | null) {
  thing?.focus({ preventScroll: true })
  return !!thing && document.activeElement === thing
}

/** The scroller of the page on top. One that slides away still looks like it. */
let page: HTMLElement | null = null

/** Gives the focus back to the first of a trail that is still there; without any, the page or sheet has it. */
function focusAgain(trail: readonly HTMLElement[]) {
  const panel = topHolder()?.panel
  const ground = panel ?? page?.parentElement
  const known = ground ? trail.filter((thing) => ground.contains(thing)) : trail
  if (!known.some((thing) => takesFocus(thing.matches(textFields) ? thing.closest('[tabindex="-1"]') : thing))) takesFocus(panel ?? page)
}

/** A page has come to the top. `used` is the trail of what was in use there before. */
export function focusPage(scroller: HTMLElement, used: readonly HTMLElement[]) {
  page = scroller
  // A dialog may lie over the pages. The sheets of a covered one are inert.
  const dialog = document.activeElement?.closest('[role=dialog]')
  readTopOnly()
  if (!dialog || dialog.closest('[inert]')) focusAgain(used)
}

/** Takes the person to a place that is no control, such as the row of a field: what stands there is read to them. */
export function focusPlace(place: HTMLElement) {
  if (place.tabIndex < 0) place.tabIndex = -1
  takesFocus(place)
}

function holdFocus(panel: HTMLElement, close?: () => void) {
  const own = { panel, close, trail: focusTrail(panel) }
  holders.push(own)
  if (!panel.contains(document.activeElement)) takesFocus(panel)
  readTopOnly()
  return () => {
    holders = holders.filter((other) => other !== own)
    readTopOnly()
    const { activeElement } = document
    // What has opened since then may have taken it.
    if (!activeElement || activeElement === document.body || panel.contains(activeElement)) focusAgain(own.trail)
  }
}

/** For a sheet or dialog, whose panel has `tabindex="-1"`: it holds the focus while it is open. */
export function useHeldFocus(panel: () => HTMLElement | null | undefined, close?: () => void, isOpen = () => true) {
  let release: (() => void) | undefined
  function end() {
    release?.()
    release = undefined
  }
  function follow() {
    end()
    const element = isOpen() && panel()
    if (element) release = holdFocus(element, close)
  }
  onMounted(follow)
  // `v-show` shows a panel a moment after it has changed.
  watch(isOpen, () => nextTick(follow))
  onBeforeUnmount(end)
}

const stops = 'a[href], button, input, textarea, select, video[controls], [contenteditable], [tabindex]'
const canStop = (element: HTMLElement) =>
  element.tabIndex >= 0 && !element.matches(':disabled') && !element.closest('[inert]') && element.getClientRects().length > 0

/** Behind the last thing of a panel comes its first one. */
function goRound(event: KeyboardEvent, panel: HTMLElement) {
  const things = [...panel.querySelectorAll<HTMLElement>(stops)].filter(canStop)
  const [first, last] = [things[0] ?? panel, things.at(-1) ?? panel]
  const active = document.activeElement
  const isInside = panel.contains(active) && active !== panel
  const isAtEnd = active === (event.shiftKey ? first : last)
  if (isInside && !isAtEnd) return
  event.preventDefault()
  ;(event.shiftKey ? last : first).focus()
}

/** Keeps the focus in what holds it. Under keys it has a mark, see `base.css`; under a finger it has none. */
export function guideFocus() {
  const root = document.documentElement
  const ending = new AbortController()
  const options = { capture: true, signal: ending.signal }
  window.addEventListener('pointerdown', () => root.classList.remove('has-keys'), options)
  window.addEventListener(
    'click',
    ({ target }) => {
      const tapped = (target as Element).closest<HTMLElement>('button, a, [tabindex="0"]')
      if (tapped) latestTapped = new WeakRef(tapped)
    },
    options,
  )
  window.addEventListener(
    'keydown',
    (event) => {
      if (event.key === 'Tab') root.classList.add('has-keys')
      const top = topHolder()
      if (!top || isForWord(event)) return
      if (event.key === 'Escape') top.close?.()
      if (event.key === 'Tab') goRound(event, top.panel)
    },
    { signal: ending.signal },
  )
  return () => ending.abort()
}
