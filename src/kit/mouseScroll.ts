/** On a desktop the mouse drags what a finger would push to the side: rows of tabs, pages of entries, carousels. */

/** So many pixels a hand may shake in a click. */
const SHAKE = 5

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
    if (!row || (!isDragged && Math.abs(clientX - startX) <= SHAKE)) return
    isDragged = true
    // While it is dragged it does not snap to its places.
    row.style.scrollSnapType = 'none'
    row.scrollLeft = startLeft + startX - clientX
  })
  window.addEventListener('mouseup', () => {
    if (row && isDragged) {
      row.style.scrollSnapType = ''
      // The end of a drag is no tap on what lies below.
      window.addEventListener('click', stopClick, { capture: true, once: true })
      setTimeout(() => window.removeEventListener('click', stopClick, { capture: true }))
    }
    row = null
  })
  // Else the browser would take a picture along.
  window.addEventListener('dragstart', (event) => row && event.preventDefault())
}
