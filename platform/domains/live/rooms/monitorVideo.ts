import type { Platform } from '../../../platform'
import { isOpen, type LiveRoom } from '../records/liveRooms'

const CHECK_INTERVAL = 2_000
const LOST_AFTER = 20_000

/**
 * Pauses live streams whose video no longer arrives, whether the streamer is still in the app or not. They resume when the video
 * returns, for example after a long connection loss.
 */
export function monitorVideo({ schedule, liveVideo }: Platform, setStatus: (room: LiveRoom, status: 1 | 2) => void) {
  const cancelChecks = new Map<number, () => void>()

  function check(room: LiveRoom, missingFor: number) {
    cancelChecks.delete(room.id)
    if (!isOpen(room)) return
    const hasPicture = liveVideo.isOnAir(room.id)
    if (room.statusBeforeLoss) {
      if (hasPicture) {
        setStatus(room, room.statusBeforeLoss)
        room.statusBeforeLoss = undefined
      }
    } else if (!hasPicture) {
      if (missingFor < LOST_AFTER) return scheduleCheck(room, missingFor)
      room.statusBeforeLoss = room.liveStatus === 1 ? 1 : 2
      setStatus(room, 2)
    }
    scheduleCheck(room)
  }
  function scheduleCheck(room: LiveRoom, missingFor = 0) {
    cancelChecks.set(
      room.id,
      schedule.after(CHECK_INTERVAL, () => check(room, missingFor + CHECK_INTERVAL)),
    )
  }

  /** Restarts the check. To be called when the streamer starts, pauses or resumes. */
  return (room: LiveRoom) => {
    room.statusBeforeLoss = undefined
    cancelChecks.get(room.id)?.()
    scheduleCheck(room)
  }
}
