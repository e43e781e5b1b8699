import { onScopeDispose, ref, type Ref, type ShallowRef } from 'vue'

/** How long a tile is held before it follows the finger, in milliseconds; a finger that moves before scrolls the page. */
const HOLD = 220
const STILL = 8
/** So near the edge of the screen, in pixels, the page scrolls along. */
const EDGE = 110

/**
 * Tiles of a grid that are put into another order by hand: each child of `grid` stands for the entry of `list` at its
 * place. The grid gets `listeners`; `dragged` is the entry in the hand.
 */
export function useDragSort<Item>(list: Ref<Item[]>, grid: Readonly<ShallowRef<HTMLElement | null>>, scroller: () => HTMLElement | null) {
  const dragged = ref<Item>() as Ref<Item | undefined>
  let timer = 0
  let start = { x: 0, y: 0 }
  let finger = start
  let scrolling = 0
  /** A mouse that lets go of a tile also clicks on it. */
  let hasMoved = false

  const placeAt = ({ x, y }: typeof finger) =>
    [...(grid.value?.children ?? [])].findIndex((tile) => {
      const { left, right, top, bottom } = tile.getBoundingClientRect()
      return x >= left && x <= right && y >= top && y <= bottom
    })

  function follow() {
    const to = placeAt(finger)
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
    follow()
  }

  function move(event: PointerEvent) {
    finger = { x: event.clientX, y: event.clientY }
    if (dragged.value !== undefined) follow()
    else if (Math.hypot(finger.x - start.x, finger.y - start.y) > STILL) end()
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
      const held = list.value[placeAt(start)]
      if (held === undefined) return
      // The finger may leave the grid.
      window.addEventListener('pointermove', move)
      window.addEventListener('pointerup', end)
      window.addEventListener('pointercancel', end)
      timer = window.setTimeout(() => {
        dragged.value = held
        hasMoved = true
        scrolling = window.setInterval(scrollAlong, 16)
      }, HOLD)
    },
    /** The page stays where it is while a tile moves. */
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
