/** On a desktop, lets the mouse drag what a finger would swipe sideways: rows of tabs, pages of entries, carousels. */

/** Pixels that the mouse may move during a click. */
const DRAG_THRESHOLD = 5

/** The nearest element that scrolls sideways. */
function findRow(element: Element | null): HTMLElement | null {
  for (let at = element; at instanceof HTMLElement; at = at.parentElement)
    if (at.scrollWidth > at.clientWidth && /auto|scroll/.test(getComputedStyle(at).overflowX)) return at
  return null
}

function stopClick(event: Event) {
  event.preventDefault()
  event.stopPropagation()
}

export function scrollByMouse() {
  let row: HTMLElement | null = null
  let startX = 0
  let startLeft = 0
  let isDragged = false

  window.addEventListener('mousedown', ({ target, clientX, button }) => {
    row = button === 0 ? findRow(target as Element) : null
    startX = clientX
    startLeft = row?.scrollLeft ?? 0
    isDragged = false
  })
  window.addEventListener('mousemove', ({ clientX }) => {
    if (!row || (!isDragged && Math.abs(clientX - startX) <= DRAG_THRESHOLD)) return
    isDragged = true
    // No snapping while the row is dragged.
    row.style.scrollSnapType = 'none'
    row.scrollLeft = startLeft + startX - clientX
  })
  window.addEventListener('mouseup', () => {
    if (row && isDragged) {
      row.style.scrollSnapType = ''
      // The end of a drag doesn't count as a click on what lies below.
      window.addEventListener('click', stopClick, { capture: true, once: true })
      setTimeout(() => window.removeEventListener('click', stopClick, { capture: true }))
    }
    row = null
  })
  // Otherwise the browser would start to drag a picture.
  window.addEventListener('dragstart', (event) => row && event.preventDefault())
}
