/**
 * Manages the focus for people who use keys or a screen reader. A page takes the focus when it opens. A sheet or dialog holds it
 * until it closes, and then the element that was in use before gets it back, unless that is a text field: the phone's keyboard
 * would open. Moving the focus never scrolls.
 */
import { nextTick, onBeforeUnmount, onMounted, watch } from 'vue'
import { isInputMethodKey } from './keyboard'

interface FocusTrap {
  panel: HTMLElement
  /** Called by Escape; undefined where only a button closes the panel. */
  close: (() => void) | undefined
  trail: HTMLElement[]
}

/** Open sheets and dialogs, the latest last. */
let focusTraps: FocusTrap[] = []
/** The latest open sheet or dialog. Those of a covered page are inert and don't count. */
const findTopTrap = () => focusTraps.findLast(({ panel }) => !panel.closest('[inert]'))

/** The elements that screen readers skip while a dialog is open. */
let hiddenFromReaders: Element[] = []

/**
 * Lets screen readers read only the top dialog and the toasts. `aria-modal` isn't enough: TalkBack reads on into the page below,
 * and VoiceOver announces no toasts.
 */
function hideBackgroundFromReaders() {
  for (const element of hiddenFromReaders) element.removeAttribute('aria-hidden')
  hiddenFromReaders = []
  let ancestor = findTopTrap()?.panel.closest('[role=dialog]')
  for (; ancestor && !ancestor.matches('.page-layer, body'); ancestor = ancestor.parentElement)
    for (const other of ancestor.parentElement?.children ?? [])
      if (other !== ancestor && !other.matches('[aria-hidden], [role=status]')) hiddenFromReaders.push(other)
  for (const element of hiddenFromReaders) element.setAttribute('aria-hidden', 'true')
}

/** Needed because Safari doesn't focus a tapped button. */
let latestTapped: WeakRef<HTMLElement> | undefined

/**
 * Returns the element that is in use now, ignoring a panel that has just opened, followed by those that opened the sheets around
 * it. If the first is gone later, the next one gets the focus.
 */
export function getFocusTrail(panel?: HTMLElement): HTMLElement[] {
  const active = document.activeElement as HTMLElement | null
  const tapped = latestTapped?.deref()
  const shouldUseTapped = !active || active.contains(tapped ?? null) || panel?.contains(active)
  const current = shouldUseTapped ? tapped : active
  if (!current) return []
  return [current, ...(focusTraps.findLast((holder) => holder.panel.contains(current))?.trail ?? [])]
}

const textFields = 'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=range], [type=button], [type=file])'

function tryFocus(element: HTMLElement | null) {
  element?.focus({ preventScroll: true })
  return !!element && document.activeElement === element
}

/** The scroller of the top page. Its class doesn't identify it, because a page that is sliding away still has the same one. */
let topScroller: HTMLElement | null = null

/** Returns the focus to the first element of a trail that still exists, or else to the page or sheet. */
function restoreFocus(trail: readonly HTMLElement[]) {
  const panel = findTopTrap()?.panel
  const container = panel ?? topScroller?.parentElement
  const candidates = container ? trail.filter((thing) => container.contains(thing)) : trail
  if (!candidates.some((thing) => tryFocus(thing.matches(textFields) ? thing.closest('[tabindex="-1"]') : thing)))
    tryFocus(panel ?? topScroller)
}

/** Called when a page comes to the top. `trail` is the focus trail saved when the page was covered. */
export function focusPage(scroller: HTMLElement, trail: readonly HTMLElement[]) {
  topScroller = scroller
  // A dialog that lies over the pages keeps the focus. The sheets of a covered page are inert.
  const dialog = document.activeElement?.closest('[role=dialog]')
  hideBackgroundFromReaders()
  if (!dialog || dialog.closest('[inert]')) restoreFocus(trail)
}

/** Moves the focus to an element that isn't a control, such as the row of a field, so that screen readers read it. */
export function focusElement(element: HTMLElement) {
  if (element.tabIndex < 0) element.tabIndex = -1
  tryFocus(element)
}

function trapFocus(panel: HTMLElement, close?: () => void) {
  const trap = { panel, close, trail: getFocusTrail(panel) }
  focusTraps.push(trap)
  if (!panel.contains(document.activeElement)) tryFocus(panel)
  hideBackgroundFromReaders()
  return () => {
    focusTraps = focusTraps.filter((other) => other !== trap)
    hideBackgroundFromReaders()
    const { activeElement } = document
    // Something that opened since then may have taken the focus.
    if (!activeElement || activeElement === document.body || panel.contains(activeElement)) restoreFocus(trap.trail)
  }
}

/** Holds the focus in a sheet or dialog while it is open. Its panel needs `tabindex="-1"`. */
export function useFocusTrap(panel: () => HTMLElement | null | undefined, close?: () => void, isOpen = () => true) {
  let release: (() => void) | undefined
  function end() {
    release?.()
    release = undefined
  }
  function update() {
    end()
    const element = isOpen() && panel()
    if (element) release = trapFocus(element, close)
  }
  onMounted(update)
  // `v-show` only shows the panel in the update that follows.
  watch(isOpen, () => nextTick(update))
  onBeforeUnmount(end)
}

const focusableSelector = 'a[href], button, input, textarea, select, video[controls], [contenteditable], [tabindex]'
const isFocusable = (element: HTMLElement) =>
  element.tabIndex >= 0 && !element.matches(':disabled') && !element.closest('[inert]') && element.getClientRects().length > 0

/** Moves the focus from the last control of a panel to the first, or back with Shift. */
function cycleFocus(event: KeyboardEvent, panel: HTMLElement) {
  const controls = [...panel.querySelectorAll<HTMLElement>(focusableSelector)].filter(isFocusable)
  const [first, last] = [controls[0] ?? panel, controls.at(-1) ?? panel]
  const active = document.activeElement
  const isInside = panel.contains(active) && active !== panel
  const isAtEnd = active === (event.shiftKey ? first : last)
  if (isInside && !isAtEnd) return
  event.preventDefault()
  ;(event.shiftKey ? last : first).focus()
}

/** Keeps the focus inside the open sheet or dialog, and gives it an outline only for people who use keys: see `base.css`. */
export function manageFocus() {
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
      const top = findTopTrap()
      if (!top || isInputMethodKey(event)) return
      if (event.key === 'Escape') top.close?.()
      if (event.key === 'Tab') cycleFocus(event, top.panel)
    },
    { signal: ending.signal },
  )
  return () => ending.abort()
}
