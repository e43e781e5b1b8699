/** Scroll distance in px over which the bar on the pictures fades into the one with the tabs. */
const FADE_DISTANCE = 88

/** Opacity of the bar with the tabs at a scroll offset, from 0 to 1. The pictures are `height` px high. */
export function tabBarOpacity(offset: number, height: number, statusBar: number): number {
  if (offset < height - 2 * FADE_DISTANCE) return 0
  return Math.min(1, Math.max(0, 1 - (height - FADE_DISTANCE - statusBar - offset) / FADE_DISTANCE))
}
