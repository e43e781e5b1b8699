/** Who is on the big picture of a room, and who on the small ones. */
import type { CoHostRecord } from '@/api/liveCoHosts'
import { isSameId } from '@/core/reply'
import type { Side } from './news'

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

/** At the viewer, two pictures change places. The streamer's page keeps the seats as they are and shows one of them large. */
export function showLarge({ big, small }: Scene, wanted: Picture, side: Side): Scene {
  if (side === 'streamer') return { big: isSamePicture(big, wanted) ? 'streamer' : wanted, small }
  if (!small.some((picture) => isSamePicture(picture, wanted))) return { big, small }
  return { big: wanted, small: small.map((picture) => (isSamePicture(picture, wanted) ? big : picture)) }
}

/** The scene with the present seats: who has left goes, and the streamer is back on the big picture. */
export function seat({ big }: Scene, seats: readonly CoHostRecord[], side: Side): Scene {
  const shown = seats.find((one) => isSamePicture(one, big))
  if (!shown) return { big: 'streamer', small: seats }
  return { big: shown, small: side === 'streamer' ? seats : seats.map((one) => (one === shown ? 'streamer' : one)) }
}
