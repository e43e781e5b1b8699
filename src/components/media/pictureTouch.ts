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

/** Moves a picture with one finger and zooms it with two. `view` is its place from the centre, in pixels. */
export function usePictureTouch() {
  const view = reactive({ x: 0, y: 0, scale: 1 })
  let gesture: 'drag' | 'pinch' = 'drag'
  /** Where the picture stood when the finger went down, and where the finger was. */
  let from = { x: 0, y: 0, clientX: 0, clientY: 0 }
  let distance = 0
  let middle: Point = { x: 0, y: 0 }

  return {
    view,
    /** Of the latest touch, also when it has ended. */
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
    /** With the `centre` of its frame given, what lies between two fingers stays between them; else the picture stays. */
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
          const place = middleOf(touches)
          view.x = place.x - centre.x - (middle.x - centre.x - view.x) * growth
          view.y = place.y - centre.y - (middle.y - centre.y - view.y) * growth
          middle = place
        }
        view.scale = scale
      }
    },
    reset: () => Object.assign(view, { x: 0, y: 0, scale: 1 }),
  }
}
