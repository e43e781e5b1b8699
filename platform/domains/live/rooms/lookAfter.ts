import type { Platform } from '../../../platform'
import { senderTypes } from '../../../sockets'
import { isOpen, type LiveRoom } from '../records/lives'

const LOOKS_EVERY = 10_000
const VANISHED_AFTER = 60_000

/**
 * Looks after lives from their start on: one whose streamer has had neither a picture nor a connection for a minute
 * pauses. It goes on by itself when the picture comes back, as after a long loss of the line.
 */
export function livesLookedAfter({ schedule, sockets, livePictures }: Platform, turn: (room: LiveRoom, status: 1 | 2) => void) {
  const looks = new Map<number, () => void>()

  function look(room: LiveRoom, aloneFor: number) {
    looks.delete(room.id)
    if (!isOpen(room)) return
    const hasPicture = livePictures.isOnAir(room.id)
    if (room.leftAs) {
      if (hasPicture) {
        turn(room, room.leftAs)
        room.leftAs = undefined
      }
    } else if (!hasPicture && !sockets.isConnected(senderTypes.user, room.userId)) {
      if (aloneFor < VANISHED_AFTER) return lookAgain(room, aloneFor)
      room.leftAs = room.liveStatus === 1 ? 1 : 2
      turn(room, 2)
    }
    lookAgain(room)
  }
  function lookAgain(room: LiveRoom, aloneFor = 0) {
    looks.set(
      room.id,
      schedule.after(LOOKS_EVERY, () => look(room, aloneFor + LOOKS_EVERY)),
    )
  }

  /** The streamer has just shown that they are there. */
  return (room: LiveRoom) => {
    room.leftAs = undefined
    looks.get(room.id)?.()
    lookAgain(room)
  }
}
