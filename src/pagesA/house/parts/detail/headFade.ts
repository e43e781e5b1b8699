/** How long (px) the bar over the pictures takes to give way to the one with the tabs. */
const WAY = 88

/** How far it has given way, from 0 to 1, at a scroll offset. The pictures are `height` px high. */
export function headFade(offset: number, height: number, statusBar: number): number {
  if (offset < height - 2 * WAY) return 0
  return Math.min(1, Math.max(0, 1 - (height - WAY - statusBar - offset) / WAY))
}
