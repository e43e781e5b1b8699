import { reactive } from 'vue'

const SMALLEST_SCALE = 0.1

interface Point {
  x: number
  y: number
}

const distanceOf = ([one, two]: TouchList) => Math.max(Math.hypot(one!.clientX - two!.clientX, one!.clientY - two!.clientY), 1)

const middleOf = ([one, two]: TouchList): Point => ({
  x: (one!.clientX + two!.clientX) / 2,
  y: (one!.clientY + two!.clientY) / 2,
})

/** Moves a picture with one finger and zooms it with two. `view` holds its offset from the centre, in pixels, and its scale. */
export function usePictureTouch() {
  const view = reactive({ x: 0, y: 0, scale: 1 })
  let gesture: 'drag' | 'pinch' = 'drag'
  /** The positions of picture and finger when the touch began. */
  let from = { x: 0, y: 0, clientX: 0, clientY: 0 }
  let distance = 0
  let middle: Point = { x: 0, y: 0 }

  return {
    view,
    /** Whether the latest touch is or was a drag. */
    isDrag: () => gesture === 'drag',
    start({ touches }: TouchEvent) {
      if (touches.length === 1) {
        gesture = 'drag'
        from = { x: view.x, y: view.y, clientX: touches[0]!.clientX, clientY: touches[0]!.clientY }
      } else if (touches.length === 2) {
        gesture = 'pinch'
        distance = distanceOf(touches)
        middle = middleOf(touches)
      }
    },
    /**
     * Given the `centre` of its frame, the picture is zoomed around the fingers. Otherwise, it is zoomed around its own centre.
     */
    move({ touches }: TouchEvent, centre?: Point) {
      if (gesture === 'drag') {
        view.x = from.x + touches[0]!.clientX - from.clientX
        view.y = from.y + touches[0]!.clientY - from.clientY
      } else if (touches.length === 2) {
        const spread = distanceOf(touches)
        const scale = Math.max((view.scale * spread) / distance, SMALLEST_SCALE)
        distance = spread
        if (centre) {
          const growth = scale / view.scale
          const newMiddle = middleOf(touches)
          view.x = newMiddle.x - centre.x - (middle.x - centre.x - view.x) * growth
          view.y = newMiddle.y - centre.y - (middle.y - centre.y - view.y) * growth
          middle = newMiddle
        }
        view.scale = scale
      }
    },
    reset: () => Object.assign(view, { x: 0, y: 0, scale: 1 }),
  }
}
