/**
 * Enters and leaves live rooms. The server sends a room's messages only to the people in it. A user is in one room at a time:
 * entering another leaves the last.
 */
import { onScopeDispose } from 'vue'
import { LiveContentType, type LiveClientFrames } from '@/api/liveFrames'
import { sendFrame } from '@/core/messageSocket'
import { isSameId, type Id } from '@/core/reply'
import { useBus } from '@/kit/bus'

const RETRY_MS = 2000
const POLL_MS = 2000

/** Resolves once the message has been sent. Undefined fields are left out. */
export const sendToRoom = <Kind extends keyof LiveClientFrames>(kind: Kind, content?: LiveClientFrames[Kind]) =>
  sendFrame(JSON.stringify({ msgType: 4, contentType: LiveContentType[kind], content }))

interface MembershipOptions {
  roomId: () => Id | undefined
  /** Whether the number of viewers is still unknown. */
  needsAudienceCount: () => boolean
  /** Called when the room has been entered and messages to it go through again. */
  onEntered: () => void
}

export function useMembership({ roomId, needsAudienceCount, onEntered }: MembershipOptions) {
  let isInRoom = false
  let isConnected = true
  let retry: ReturnType<typeof setTimeout> | undefined
  let audiencePoll: ReturnType<typeof setInterval> | undefined

  function requestAudienceCount() {
    if (!needsAudienceCount()) clearInterval(audiencePoll)
    else if (isConnected) sendToRoom('AudienceCount').catch(() => {})
  }

  /**
   * The room whose `EnterRoom` message is still waiting for the connection. The message must not be sent twice: a closed room
   * would then answer twice, and the second answer would close the next room.
   */
  let entering: Id | undefined

  /** Also called by somebody who is already inside, as the server has to be told again after a lost connection. */
  function enter() {
    clearTimeout(retry)
    const liveId = roomId()
    if (liveId === undefined) return
    isInRoom = true
    clearInterval(audiencePoll)
    audiencePoll = setInterval(requestAudienceCount, POLL_MS)
    if (isSameId(entering, liveId)) return
    entering = liveId
    sendToRoom('EnterRoom', { liveId })
      .finally(() => (entering = undefined))
      .then(onEntered, () => {
        // While offline no retry is needed: the next connection calls `enter`.
        if (isConnected && isInRoom) retry = setTimeout(enter, RETRY_MS)
      })
  }

  function stop() {
    clearTimeout(retry)
    clearInterval(audiencePoll)
  }

  /**
   * The message names no room, so the server removes the user from whichever room they are in. It is only sent from inside a
   * room: otherwise it could end a visit to another one.
   */
  function leave() {
    stop()
    entering = undefined
    if (isInRoom) sendFrame('{"msgType":4}').catch(() => {})
    isInRoom = false
  }

  useBus('netWorkStatusChange', (connected: boolean) => {
    isConnected = connected
  })
  onScopeDispose(stop)

  return { enter, leave }
}
