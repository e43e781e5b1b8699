import type { CoHostRecord, LiveViewer } from '@/api/liveCoHosts'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { formatTime } from '../../../times'
import { isSimulatedAccount, users } from '../../people/records'
import { clipFiles, shortVideoClips } from '../records/clips'
import { isOpen, liveRooms } from '../records/liveRooms'
import { coHosts, type CoHost } from '../records/roomActivity'
import { canWatch } from './onAir'
import { roomConnectionsOf } from './roomConnections'

const MAX_SEATS = 6
const ACCEPT_DELAY = 4000
const JOINED = 2
const DECLINED = 3

/** The seats of co-hosts in a live room. */
export function seatsOf(platform: Platform) {
  const { db, liveVideo, schedule } = platform
  const connections = roomConnectionsOf(platform)
  const channelOf = ({ id }: CoHost) => `seat-${id}`

  /** Only the co-host gets `pushUrl`, the address for their own video. */
  function show(coHost: CoHost, viewerId: number): CoHostRecord {
    const { id, liveId, userId, state, createdAt } = coHost
    const { nickName, avatar } = db(users).need(userId, '')
    const record = { id, liveId, userId, userNickname: nickName, userPic: avatar, createTime: formatTime(createdAt) }
    if (state !== 'seated') return record
    // Made-up people have no camera, so a clip is shown instead.
    if (isSimulatedAccount({ id: userId }))
      return { ...record, liveUrl: clipFiles(shortVideoClips[userId % shortVideoClips.length]!).videoUrl }
    const { pushUrl, liveUrl } = liveVideo.open(channelOf(coHost))
    return { ...record, liveUrl, ...(userId === viewerId && { pushUrl }) }
  }

  const list = (liveId: number) => db(coHosts).list({ liveId, state: 'seated' })

  function takeSeat(coHost: CoHost) {
    if (list(coHost.liveId).length >= MAX_SEATS) throw refuse('连麦人数已满')
    coHost.state = 'seated'
  }

  /** Frees a seat, or withdraws an application or invitation. */
  function end(coHost: CoHost) {
    db(coHosts).remove(coHost.id)
    if (coHost.state !== 'seated') return
    connections.sendToEach(coHost.liveId, 'CoHostLeft', (viewer) => show({ ...coHost, state: 'applied' }, viewer))
    liveVideo.close(channelOf(coHost))
  }

  function seat(coHost: CoHost) {
    takeSeat(coHost)
    connections.sendToEach(coHost.liveId, 'CoHostJoined', (viewer) => show(coHost, viewer))
  }

  function apply(userId: number, liveId: number) {
    const existing = db(coHosts).find({ liveId, userId })
    if (existing?.state === 'seated') throw refuse('您已加入连线，请勿重复申请')
    if (existing?.state === 'applied') return existing
    if (existing) db(coHosts).remove(existing.id)
    const application = db(coHosts).add({ liveId, userId, state: 'applied', createdAt: schedule.now() })
    connections.sendToEach(liveId, 'CoHostApplied', (viewer) => show(application, viewer))
    return application
  }

  function invite(userId: number, liveId: number) {
    const existing = db(coHosts).find({ liveId, userId })
    if (existing?.state === 'seated') throw refuse('对方已在连麦中')
    if (list(liveId).length >= MAX_SEATS) throw refuse('连麦人数已满')
    if (existing) db(coHosts).remove(existing.id)
    const invitation = db(coHosts).add({ liveId, userId, state: 'invited', createdAt: schedule.now() })
    connections.sendToUser(userId, liveId, 'CoHostInvited', show(invitation, userId))
  }

  function answer(invitation: CoHost, accepts: boolean) {
    if (accepts) takeSeat(invitation)
    else db(coHosts).remove(invitation.id)
    const status = accepts ? JOINED : DECLINED
    connections.sendToEach(invitation.liveId, 'CoHostInviteResult', (viewer) => ({ ...show(invitation, viewer), status }))
  }

  return { list, show, end, seat, apply, invite, answer }
}

/** Co-hosting: applications, invitations and seats. */
export function serveCoHosting(platform: Platform) {
  const { api, db, schedule } = platform
  const connections = roomConnectionsOf(platform)
  const seats = seatsOf(platform)

  connections.onLeave((userId, liveId) => {
    for (const coHost of db(coHosts).list({ userId, liveId })) seats.end(coHost)
  })

  const needRoom = ({ user, text }: Call<'user'>) => {
    const room = db(liveRooms).get(text('liveId'))
    if (!room || !canWatch(platform, user.id, room)) throw refuse('直播已结束')
    return room
  }
  const needOwnRoom = ({ user, text }: Call<'user'>) => {
    const room = db(liveRooms).need(text('liveId'), '直播间不存在', { userId: user.id })
    if (!isOpen(room)) throw refuse('直播已结束')
    return room
  }

  api.post('/live/getLiveMicList', 'user', (call) => {
    const room = db(liveRooms).get(call.text('liveId'))
    const shown = room && canWatch(platform, call.user.id, room) ? seats.list(room.id) : []
    return ok(shown.map((coHost) => seats.show(coHost, call.user.id)))
  })

  api.post('/live/liveMic/:pageNum/:pageSize', 'user', (call) =>
    rows(db(coHosts).list({ liveId: needRoom(call).id, state: 'applied' }), call, (coHost) => seats.show(coHost, call.user.id)),
  )

  api.post('/live/addLiveMic', 'user', (call) => {
    const room = needRoom(call)
    if (room.userId === call.user.id || !connections.isInside(call.user.id, room.id)) throw refuse('请先进入直播间')
    const application = seats.apply(call.user.id, room.id)
    // Simulated streamers accept every application.
    if (room.clip) schedule.after(ACCEPT_DELAY, () => db(coHosts).get(application.id)?.state === 'applied' && seats.seat(application))
    return ok(null, '申请发送成功')
  })

  api.post('/live/selfMicAck', 'user', ({ user, text, number }) => {
    const invitation = db(coHosts).need(text('liveMicId'), '邀请已失效', { userId: user.id, state: 'invited' })
    const accepts = number('type') === 1
    seats.answer(invitation, accepts)
    return ok(accepts ? seats.show(invitation, user.id) : null)
  })

  // Leaving the room has already freed the seat, so a missing one is no error.
  api.post('/live/userLiveMicEnd', 'user', ({ user, text }) => {
    const coHost = db(coHosts).get(text('liveMicId'))
    if (coHost?.userId === user.id) seats.end(coHost)
    return ok(null)
  })

  api.post('/live/audience/list', 'user', (call) => {
    const { id: liveId } = needOwnRoom(call)
    const page = { pageNum: Math.max(1, call.number('page')), pageSize: Math.max(1, call.number('size') || 10) }
    const seated = new Set(seats.list(liveId).map(({ userId }) => userId))
    const free = connections.viewersOf(liveId).filter((id) => !seated.has(id))
    const { rows: data } = rows(free, page, (userId): LiveViewer => {
      const { nickName, avatar } = db(users).need(userId, '')
      return { userId, nickName, userPic: avatar }
    })
    return ok({ data })
  })

  api.post('/live/liveMicChoose', 'user', (call) => {
    const { id: liveId } = needOwnRoom(call)
    seats.seat(db(coHosts).need(call.text('liveMicId'), '对方已取消申请', { liveId, state: 'applied' }))
    return ok(null)
  })

  api.post('/live/inviteLiveMic', 'user', (call) => {
    const { id: liveId } = needOwnRoom(call)
    const invited = call.number('invitedUserId')
    if (!connections.viewersOf(liveId).includes(invited)) throw refuse('对方已离开直播间')
    seats.invite(invited, liveId)
    return ok(null, '连线邀请已发送')
  })

  api.post('/live/liveMicEnd', 'user', (call) => {
    const coHost = db(coHosts).get(call.text('liveMicId'))
    if (coHost?.liveId === needOwnRoom(call).id) seats.end(coHost)
    return ok(null)
  })
}
