/** Who is in a room hears it. A person is in one room at a time: entering the next one leaves the last. */
import { onScopeDispose } from 'vue'
import { LiveContentType, type LiveRequests } from '@/api/liveFrames'
import { sendFrame } from '@/core/messageSocket'
import { isSameId, type Id } from '@/core/reply'
import { useBus } from '@/kit/bus'

const TRY_AGAIN = 2000
const ASK_AGAIN = 2000

/** Resolves when it is on its way. Fields without a value are left out. */
export const sendToRoom = <Kind extends keyof LiveRequests>(kind: Kind, content?: LiveRequests[Kind]) =>
  sendFrame(JSON.stringify({ msgType: 4, contentType: LiveContentType[kind], content }))

interface MembershipOptions {
  roomId: () => Id | undefined
  /** Whether it is still unknown how many people watch. */
  wantsAudience: () => boolean
  /** The room can be told something again. */
  entered: () => void
}

export function useMembership({ roomId, wantsAudience, entered }: MembershipOptions) {
  let isInside = false
  let isConnected = true
  let retry: ReturnType<typeof setTimeout> | undefined
  let questions: ReturnType<typeof setInterval> | undefined

  function askForAudience() {
    if (!wantsAudience()) clearInterval(questions)
    else if (isConnected) sendToRoom('AudienceCount').catch(() => {})
  }

  /** The room whose entry waits for the connection. Sent twice, it would be answered twice, and a closed room close the next. */
  let entering: Id | undefined

  /** Also for who is inside already: after a lost line the server has to be told again. */
  function enter() {
    clearTimeout(retry)
    const liveId = roomId()
    if (liveId === undefined) return
    isInside = true
    clearInterval(questions)
    questions = setInterval(askForAudience, ASK_AGAIN)
    if (isSameId(entering, liveId)) return
    entering = liveId
    sendToRoom('EnterRoom', { liveId })
      .finally(() => (entering = undefined))
      .then(entered, () => {
        // A new line enters by itself.
        if (isConnected && isInside) retry = setTimeout(enter, TRY_AGAIN)
      })
  }

  function stop() {
    clearTimeout(retry)
    clearInterval(questions)
  }

  /** Names no room: who is in none must not send it, or drops out of the one entered since. */
  function leave() {
    stop()
    entering = undefined
    if (isInside) sendFrame('{"msgType":4}').catch(() => {})
    isInside = false
  }

  useBus('netWorkStatusChange', (connected: boolean) => {
    isConnected = connected
  })
  onScopeDispose(stop)

  return { enter, leave }
}
