import { onScopeDispose, ref, type Ref, type ShallowRef } from 'vue'

/** How long a tile must be held before it can be dragged, in milliseconds. A finger that moves earlier scrolls the page. */
const HOLD_MS = 220
const MOVE_TOLERANCE = 8
/** While a tile is dragged this close to the edge of the screen, in pixels, the page scrolls. */
const EDGE = 110

/**
 * Lets users reorder the tiles of a grid by dragging. Each child of `grid` shows the entry of `list` at the same index. The grid
 * needs the `listeners`; `dragged` is the entry being dragged.
 */
export function useDragSort<Item>(list: Ref<Item[]>, grid: Readonly<ShallowRef<HTMLElement | null>>, scroller: () => HTMLElement | null) {
  const dragged = ref<Item>() as Ref<Item | undefined>
  let timer = 0
  let start = { x: 0, y: 0 }
  let finger = start
  let scrolling = 0
  /** Releasing a dragged tile with a mouse also clicks it. That click is ignored. */
  let hasMoved = false

  const indexAt = ({ x, y }: typeof finger) =>
    [...(grid.value?.children ?? [])].findIndex((tile) => {
      const { left, right, top, bottom } = tile.getBoundingClientRect()
      return x >= left && x <= right && y >= top && y <= bottom
    })

  function moveDragged() {
    const to = indexAt(finger)
    const from = list.value.findIndex((item) => item === dragged.value)
    if (to < 0 || from < 0 || to === from || to >= list.value.length) return
    const order = [...list.value]
    order.splice(to, 0, ...order.splice(from, 1))
    list.value = order
  }

  function scrollAlong() {
    const page = scroller()
    if (!page) return
    const { top, bottom } = page.getBoundingClientRect()
    const step = finger.y < top + EDGE ? -12 : finger.y > bottom - EDGE ? 12 : 0
    if (!step) return
    page.scrollBy(0, step)
    moveDragged()
  }

  function move(event: PointerEvent) {
    finger = { x: event.clientX, y: event.clientY }
    if (dragged.value !== undefined) moveDragged()
    else if (Math.hypot(finger.x - start.x, finger.y - start.y) > MOVE_TOLERANCE) end()
  }
  function end() {
    clearTimeout(timer)
    clearInterval(scrolling)
    dragged.value = undefined
    window.removeEventListener('pointermove', move)
    window.removeEventListener('pointerup', end)
    window.removeEventListener('pointercancel', end)
  }
  onScopeDispose(end)

  const listeners = {
    pointerdown(event: PointerEvent) {
      end()
      hasMoved = false
      if (event.button || (event.target as Element).closest('[data-still]')) return
      start = finger = { x: event.clientX, y: event.clientY }
      const held = list.value[indexAt(start)]
      if (held === undefined) return
      // The finger may leave the grid.
      window.addEventListener('pointermove', move)
      window.addEventListener('pointerup', end)
      window.addEventListener('pointercancel', end)
      timer = window.setTimeout(() => {
        dragged.value = held
        hasMoved = true
        scrolling = window.setInterval(scrollAlong, 16)
      }, HOLD_MS)
    },
    /** Keeps the page from scrolling while a tile is dragged. */
    touchmove(event: TouchEvent) {
      if (dragged.value !== undefined) event.preventDefault()
    },
    contextmenu: (event: Event) => event.preventDefault(),
    clickCapture(event: Event) {
      if (hasMoved) event.stopPropagation()
      hasMoved = false
    },
  }
  return { dragged, listeners }
}
