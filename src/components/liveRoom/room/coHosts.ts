/** The seats beside the streamer, as the server's list has them. */
import { computed, ref, shallowRef } from 'vue'
import { answerCoHostInvitation, endMyCoHost, listCoHosts, type CoHostRecord } from '@/api/liveCoHosts'
import { readTime } from '@/core/dates'
import { latestOnly } from '@/core/latest'
import { dataOf, isSameId, isTaken, type Id } from '@/core/request'
import { findMyId, isMe } from '@/core/session'
import { toast } from '@/kit/feedback'
import type { NewsHandlers, Side } from './news'
import { emptyScene, seat, showLarge, type Picture } from './scene'

const MINUTE = 60_000

/** How long ago somebody has asked for a seat: the server writes "2024-03-05 18:00:00". */
export function waitingTime(createTime = '', now = Date.now()): string {
  const minutes = Math.floor((now - readTime(createTime)) / MINUTE)
  return minutes >= 1 ? `${minutes}分钟前` : '1分钟内'
}

interface CoHostOptions {
  side: Side
  roomId: () => Id | undefined
  tell: (nickName: string, message: string) => void
}

export function useCoHosts({ side, roomId, tell }: CoHostOptions) {
  const seats = shallowRef<readonly CoHostRecord[]>([])
  const scene = shallowRef(emptyScene)
  /** The viewer's own record, as soon as the server names it. It is no seat yet: the list may not have it. */
  const named = shallowRef<CoHostRecord>()
  /** Where the viewer sits. From then on their camera is on. */
  const mySeat = computed<CoHostRecord | undefined>(() => {
    const own = seats.value.find(({ userId }) => isMe(userId))
    // The push address may come with either.
    return own && { ...(isSameId(named.value?.id, own.id) && named.value), ...own }
  })
  const invitation = shallowRef<CoHostRecord>()
  /** For the streamer: how many have asked for a seat since the applications were looked at. */
  const newApplicants = ref(0)

  function take(list: readonly CoHostRecord[]) {
    seats.value = list
    scene.value = seat(scene.value, list, side)
    if (mySeat.value) invitation.value = undefined
  }

  const beginQuestion = latestOnly()
  async function refresh() {
    const liveId = roomId()
    const isLatest = beginQuestion()
    if (liveId === undefined) return
    const [list] = await Promise.all([dataOf(listCoHosts({ liveId }), { quiet: true }), findMyId()])
    // Another room's seats come too late.
    if (isLatest() && list !== undefined) take(list ?? [])
  }

  const end = (liveMicId: Id) => endMyCoHost({ liveMicId }).catch(() => {})

  /** Leaves the room's seats behind; the viewer's own is given back. */
  function clear() {
    beginQuestion()
    const own = mySeat.value ?? named.value
    if (own && side === 'viewer') void end(own.id)
    named.value = invitation.value = undefined
    newApplicants.value = 0
    scene.value = emptyScene
    take([])
  }

  /** Until the server has taken it, the invitation stays open. */
  async function accept() {
    const [invited, liveId] = [invitation.value, roomId()]
    if (!invited) return
    const own = await dataOf(answerCoHostInvitation({ liveMicId: invited.id, type: 1 }))
    if (own === undefined) return
    if (isSameId(roomId(), liveId)) named.value = own ?? undefined
    // The viewer has gone on meanwhile.
    else void end(invited.id)
    if (invitation.value === invited) invitation.value = undefined
  }

  /** Puts the invitation away. Who sits here already stays. */
  async function decline() {
    const invited = invitation.value
    invitation.value = undefined
    if (!invited || mySeat.value) return
    if (await isTaken(answerCoHostInvitation({ liveMicId: invited.id, type: 0 }))) toast('已拒绝连麦邀请')
    // It may have been accepted a moment before: nobody is shown who has thought better of it.
    else void end(invited.id)
  }

  async function leaveSeat() {
    const own = mySeat.value
    if (!own || (await isTaken(endMyCoHost({ liveMicId: own.id })))) dropMySeat()
  }
  function dropMySeat() {
    named.value = undefined
    take(seats.value.filter(({ userId }) => !isMe(userId)))
  }

  function join(record: CoHostRecord, words: string) {
    void refresh()
    if (side === 'streamer' || !isMe(record.userId)) return tell(record.userNickname, words)
    named.value = record
    invitation.value = undefined
    toast('您已加入连麦')
    tell('', '您已加入连麦')
  }

  const handlers: NewsHandlers = {
    CoHostJoined(record) {
      if (side === 'streamer') toast(`${record.userNickname ?? ''} 已加入连麦`.trim())
      join(record, '已加入连麦')
    },
    CoHostInviteResult(record) {
      if (Number(record.status) === 2) return join(record, side === 'streamer' ? '加入连麦' : '已加入连麦')
      if (side === 'streamer') void refresh()
      tell(record.userNickname, '拒绝连麦')
    },
    CoHostLeft(record) {
      if (side === 'streamer' || !isMe(record.userId)) tell(record.userNickname, '已退出连麦')
      else {
        dropMySeat()
        toast('连麦已结束')
        tell('', '您已退出连麦')
      }
      void refresh()
    },
    CoHostApplied({ userNickname }) {
      if (side !== 'streamer') return
      newApplicants.value += 1
      tell(userNickname, '申请连麦')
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
