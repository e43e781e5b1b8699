import { reactive } from 'vue'

const SMALLEST_SCALE = 0.1

const distanceOf = ([one, two]: TouchList) =>
  Math.max(Math.hypot(one!.clientX - two!.clientX, one!.clientY - two!.clientY), 1)

/** Moves a picture with one finger and zooms it with two. `view` is its place from the centre, in pixels. */
export function usePictureTouch() {
  const view = reactive({ x: 0, y: 0, scale: 1 })
  let gesture: 'drag' | 'pinch' = 'drag'
  /** Where the picture stood when the finger went down, and where the finger was. */
  let from = { x: 0, y: 0, clientX: 0, clientY: 0 }
  let distance = 0

  return {
    view,
    start({ touches }: TouchEvent) {
      if (touches.length === 1) {
        gesture = 'drag'
        from = { x: view.x, y: view.y, clientX: touches[0]!.clientX, clientY: touches[0]!.clientY }
      } else if (touches.length === 2) {
        gesture = 'pinch'
        distance = distanceOf(touches)
      }
    },
    move({ touches }: TouchEvent) {
      if (gesture === 'drag') {
        view.x = from.x + touches[0]!.clientX - from.clientX
        view.y = from.y + touches[0]!.clientY - from.clientY
      } else if (touches.length === 2) {
        const spread = distanceOf(touches)
        view.scale = Math.max((view.scale * spread) / distance, SMALLEST_SCALE)
        distance = spread
      }
    },
    reset: () => Object.assign(view, { x: 0, y: 0, scale: 1 }),
  }
}
