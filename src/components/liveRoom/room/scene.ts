/** Decides who is in the large picture of a room and who in the small ones. */
import type { CoHostRecord } from '@/api/liveCoHosts'
import { isSameId } from '@/core/reply'
import type { Side } from './roomMessages'

/** The streamer, or a co-host's seat. */
export type Picture = 'streamer' | CoHostRecord

export interface Scene {
  big: Picture
  /** In the order of the seats. */
  small: readonly Picture[]
}

export const emptyScene: Scene = { big: 'streamer', small: [] }

export const isSamePicture = (one: Picture, other: Picture) =>
  one === 'streamer' || other === 'streamer' ? one === other : isSameId(one.id, other.id)

/**
 * For the viewer, the two pictures swap places. On the streamer's page the seats stay as they are, and one of them is also shown
 * large.
 */
export function showLarge({ big, small }: Scene, chosen: Picture, side: Side): Scene {
  if (side === 'streamer') return { big: isSamePicture(big, chosen) ? 'streamer' : chosen, small }
  if (!small.some((picture) => isSamePicture(picture, chosen))) return { big, small }
  return { big: chosen, small: small.map((picture) => (isSamePicture(picture, chosen) ? big : picture)) }
}

/** Updates the scene to the current seats. If the co-host in the large picture has left, the streamer returns to it. */
export function updateScene({ big }: Scene, seats: readonly CoHostRecord[], side: Side): Scene {
  const shown = seats.find((one) => isSamePicture(one, big))
  if (!shown) return { big: 'streamer', small: seats }
  return { big: shown, small: side === 'streamer' ? seats : seats.map((one) => (one === shown ? 'streamer' : one)) }
}
