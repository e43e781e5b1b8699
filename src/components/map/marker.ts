import type { Position } from '@/kit/device'

export interface MapMarker {
  position: Position
  picture: string
  /** Width and height in px. */
  size: [number, number]
  /** The point of the picture that marks the position. */
  anchor: [number, number]
  /** Lines of text above the marker. */
  notice?: string[]
}
