import type { Platform } from '../../../platform'
import { isOpen, type LiveRoom } from '../records/lives'

const LOOKS_EVERY = 2_000
const GONE_AFTER = 20_000

/**
 * Looks after lives from their start on: one without a picture pauses, whether its streamer is still in the app or not.
 * It goes on by itself when the picture comes back, as after a long loss of the line.
 */
export function livesLookedAfter({ schedule, livePictures }: Platform, turn: (room: LiveRoom, status: 1 | 2) => void) {
  const looks = new Map<number, () => void>()

  function look(room: LiveRoom, goneFor: number) {
    looks.delete(room.id)
    if (!isOpen(room)) return
    const hasPicture = livePictures.isOnAir(room.id)
    if (room.leftAs) {
      if (hasPicture) {
        turn(room, room.leftAs)
        room.leftAs = undefined
      }
    } else if (!hasPicture) {
      if (goneFor < GONE_AFTER) return lookAgain(room, goneFor)
      room.leftAs = room.liveStatus === 1 ? 1 : 2
      turn(room, 2)
    }
    lookAgain(room)
  }
  function lookAgain(room: LiveRoom, goneFor = 0) {
    looks.set(
      room.id,
      schedule.after(LOOKS_EVERY, () => look(room, goneFor + LOOKS_EVERY)),
    )
  }

  /** The streamer has just shown that they are there. */
  return (room: LiveRoom) => {
    room.leftAs = undefined
    looks.get(room.id)?.()
    lookAgain(room)
  }
}
