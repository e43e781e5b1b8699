/** The co-hosts' seats beside the streamer, as the server lists them. */
import { computed, ref, shallowRef } from 'vue'
import { answerCoHostInvitation, endMyCoHost, listCoHosts, type CoHostRecord } from '@/api/liveCoHosts'
import { toTimestamp } from '@/core/dates'
import { latestOnly } from '@/core/latest'
import { dataOf, isSameId, succeeds, type Id } from '@/core/request'
import { loadMyId, isMe } from '@/core/session'
import { toast } from '@/kit/feedback'
import type { RoomMessageHandlers, Side } from './roomMessages'
import { emptyScene, updateScene, showLarge, type Picture } from './scene'

const MINUTE = 60_000

/** How long ago somebody applied for a seat. `createTime` looks like "2024-03-05 18:00:00". */
export function waitingTime(createTime = '', now = Date.now()): string {
  const minutes = Math.floor((now - toTimestamp(createTime)) / MINUTE)
  return minutes >= 1 ? `${minutes}分钟前` : '1分钟内'
}

interface CoHostOptions {
  side: Side
  roomId: () => Id | undefined
  addLine: (nickName: string, message: string) => void
}

export function useCoHosts({ side, roomId, addLine }: CoHostOptions) {
  const seats = shallowRef<readonly CoHostRecord[]>([])
  const scene = shallowRef(emptyScene)
  /**
   * The viewer's own record, which the server sends when they join. It may arrive before the list of seats contains it. Until
   * then, the viewer has no seat.
   */
  const joinRecord = shallowRef<CoHostRecord>()
  /** The viewer's seat. Their camera is on for as long as they have one. */
  const mySeat = computed<CoHostRecord | undefined>(() => {
    const own = seats.value.find(({ userId }) => isMe(userId))
    // Either record may hold the push address.
    return own && { ...(isSameId(joinRecord.value?.id, own.id) && joinRecord.value), ...own }
  })
  const invitation = shallowRef<CoHostRecord>()
  /** For the streamer: applications received since they last looked at the list. */
  const newApplicants = ref(0)

  function setSeats(list: readonly CoHostRecord[]) {
    seats.value = list
    scene.value = updateScene(scene.value, list, side)
    if (mySeat.value) invitation.value = undefined
  }

  const ignorePreviousRefreshes = latestOnly()
  async function refresh() {
    const liveId = roomId()
    const isLatest = ignorePreviousRefreshes()
    if (liveId === undefined) return
    const [list] = await Promise.all([dataOf(listCoHosts({ liveId }), { quiet: true }), loadMyId()])
    // Ignores an outdated reply, such as the seats of a room that the viewer has left.
    if (isLatest() && list !== undefined) setSeats(list ?? [])
  }

  const giveUpSeat = (liveMicId: Id) => endMyCoHost({ liveMicId }).catch(() => {})

  /** Forgets the seats of the room being left, and gives up the viewer's own. */
  function clear() {
    ignorePreviousRefreshes()
    const own = mySeat.value ?? joinRecord.value
    if (own && side === 'viewer') void giveUpSeat(own.id)
    joinRecord.value = invitation.value = undefined
    newApplicants.value = 0
    scene.value = emptyScene
    setSeats([])
  }

  /** The invitation stays open until the server has accepted the answer. */
  async function accept() {
    const [invited, liveId] = [invitation.value, roomId()]
    if (!invited) return
    const own = await dataOf(answerCoHostInvitation({ liveMicId: invited.id, type: 1 }))
    if (own === undefined) return
    if (isSameId(roomId(), liveId)) joinRecord.value = own ?? undefined
    // The viewer has left the room meanwhile.
    else void giveUpSeat(invited.id)
    if (invitation.value === invited) invitation.value = undefined
  }

  /** Closes the invitation. A viewer who already has a seat keeps it. */
  async function decline() {
    const invited = invitation.value
    invitation.value = undefined
    if (!invited || mySeat.value) return
    if (await succeeds(answerCoHostInvitation({ liveMicId: invited.id, type: 0 }))) toast('已拒绝连麦邀请')
    // Declining fails if the invitation was accepted a moment before. The viewer has changed their mind, so the seat is given up.
    else void giveUpSeat(invited.id)
  }

  async function leaveSeat() {
    const own = mySeat.value
    if (!own || (await succeeds(endMyCoHost({ liveMicId: own.id })))) dropMySeat()
  }
  function dropMySeat() {
    joinRecord.value = undefined
    setSeats(seats.value.filter(({ userId }) => !isMe(userId)))
  }

  function join(record: CoHostRecord, text: string) {
    void refresh()
    if (side === 'streamer' || !isMe(record.userId)) return addLine(record.userNickname, text)
    joinRecord.value = record
    invitation.value = undefined
    toast('您已加入连麦')
    addLine('', '您已加入连麦')
  }

  const handlers: RoomMessageHandlers = {
    CoHostJoined(record) {
      if (side === 'streamer') toast(`${record.userNickname ?? ''} 已加入连麦`.trim())
      join(record, '已加入连麦')
    },
    CoHostInviteResult(record) {
      if (Number(record.status) === 2) return join(record, side === 'streamer' ? '加入连麦' : '已加入连麦')
      if (side === 'streamer') void refresh()
      addLine(record.userNickname, '拒绝连麦')
    },
    CoHostLeft(record) {
      if (side === 'streamer' || !isMe(record.userId)) addLine(record.userNickname, '已退出连麦')
      else {
        dropMySeat()
        toast('连麦已结束')
        addLine('', '您已退出连麦')
      }
      void refresh()
    },
    CoHostApplied({ userNickname }) {
      if (side !== 'streamer') return
      newApplicants.value += 1
      addLine(userNickname, '申请连麦')
    },
    CoHostInvited(record) {
      if (side === 'viewer' && isMe(record.userId)) invitation.value = record
    },
  }

  return {
    seats,
    scene,
    showLarge: (picture: Picture) => (scene.value = showLarge(scene.value, picture, side)),
    mySeat,
    invitation,
    accept,
    decline,
    leaveSeat,
    newApplicants,
    refresh,
    clear,
    handlers,
  }
}
