import type { LiveRoom as ShownRoom } from '@/api/liveRooms'
import type { MyLiveRoom } from '@/api/myLiveStreams'
import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { ok, refuse, rows } from '../../../replies'
import { ON_SALE, products, shops } from '../../mall/records/goods'
import { users, type User } from '../../people/records'
import { hasBlockBetween, follows, isBlocked, isFollowing } from '../../people/relations'
import { clipFiles } from '../records/clips'
import { isOpen, liveRooms, type LiveRoom } from '../records/liveRooms'
import { videoClasses } from '../records/videos'
import { commissionRateOf } from '../records/windows'
import { addToWindow } from '../windows'
import { monitorVideo } from './monitorVideo'
import { canGoLive } from './permission'
import { roomConnectionsOf } from './roomConnections'

const MAX_LIKES = 100

/** Whether a user may watch a live stream. */
export const canWatch = (platform: Platform, viewerId: number, room: LiveRoom) =>
  isOpen(room) && !hasBlockBetween(platform, viewerId, room.userId) && !isBlocked(platform, viewerId, 3, room.id)

const endPause = (room: LiveRoom, now: number) => {
  if (room.pausedAt) room.pausedFor = (room.pausedFor ?? 0) + now - room.pausedAt
  room.pausedAt = undefined
}

/** Live rooms: creating, starting, pausing and ending them, and finding them as a viewer. */
export function serveRoomsOnAir(platform: Platform) {
  const { api, db, schedule, liveVideo } = platform
  const connections = roomConnectionsOf(platform)

  function setStatus(room: LiveRoom, status: 1 | 2) {
    if (status === room.liveStatus) return
    endPause(room, schedule.now())
    if (status === 2) room.pausedAt = schedule.now()
    room.liveStatus = status
    connections.broadcast(room.id, status === 2 ? 'LivePaused' : 'LiveStart', { liveId: room.id })
  }
  const restartVideoCheck = monitorVideo(platform, setStatus)

  function show(room: LiveRoom, viewer: User): ShownRoom {
    const { id, userId, liveTitle, liveCover, city, clip, figures } = room
    const { nickName, avatar } = db(users).need(userId, '')
    return {
      id,
      userId,
      userName: nickName,
      nickName,
      userAvatar: avatar,
      liveTitle,
      liveCover,
      liveUrl: clip ? clipFiles(clip).videoUrl : liveVideo.open(id).liveUrl,
      likeNum: figures.thumbCount,
      isFollow: isFollowing(platform, viewer.id, userId) ? 1 : 0,
      fansNum: db(follows).count({ followedId: userId }),
      followNum: db(follows).count({ userId }),
      shopId: db(shops).find(({ ownerId, isAuditing }) => ownerId === userId && Number(isAuditing) === 2)?.id,
      city,
    }
  }

  // Paused rooms are listed. Rooms that have lost their video, and the viewer's own, are not, but a shared link finds them.
  api.post('/live/getLiveList', 'user', ({ user, text, ...page }) => {
    const isListed = (room: LiveRoom) => (!room.statusBeforeLoss && room.userId !== user.id) || isSameId(room.id, text('liveId'))
    const open = db(liveRooms).list((room) => isListed(room) && canWatch(platform, user.id, room))
    open.sort((a, b) => b.startsAt - a.startsAt)
    return ok(rows(open, page, (room) => show(room, user)).rows)
  })

  const findOpen = ({ id }: User) => db(liveRooms).find((room) => room.userId === id && isOpen(room))

  // The home tab and the streamer's page offer to continue a live stream that was not ended.
  api.post('/live/getMyLiveRoom', 'user', ({ user }) => {
    const room = findOpen(user)
    if (!room) return ok(null)
    return ok<MyLiveRoom>({ ...show(room, user), liveStatus: room.liveStatus, pushUrl: liveVideo.open(room.id).pushUrl })
  })

  api.post('/live/getLiveClass', 'user', () => ok(videoClasses))

  api.post('/live/addLive', 'user', ({ user, text, number, body }) => {
    if (!canGoLive(platform, user.id)) throw refuse('请先申请直播权限')
    if (findOpen(user)) throw refuse('您有未关播直播间，请先继续或结束直播')
    const [liveTitle, liveCover] = [text('liveTitle'), text('liveCover')]
    if (!liveTitle) throw refuse('请输入直播标题')
    if (!videoClasses.some(({ id }) => id === number('liveClassId'))) throw refuse('请选择直播类型')
    if (!liveCover) throw refuse('请上传直播封面')
    // Rooms that were created but never started.
    db(liveRooms).removeAll(({ userId, liveStatus, isAnnounced }) => userId === user.id && liveStatus === 0 && !isAnnounced)
    const room = db(liveRooms).add({
      userId: user.id,
      liveTitle,
      liveCover,
      liveStatus: 0,
      canBackPlay: number('canBackPlay') === 1,
      city: text('city') || undefined,
      startsAt: schedule.now(),
      figures: { viewerCount: 0, viewerFansCount: 0, presentUserCount: 0, thumbUserCount: 0, thumbCount: 0, productClickCount: 0 },
    })
    const { data } = Object(body) as { data?: { prodId?: unknown }[] }
    if (Array.isArray(data)) {
      // Since the streamer chose the goods, their shop may have taken them down or ended the commission. No page shows these, so
      // the streamer couldn't remove them.
      const isPromotable = (id: number) => {
        const product = db(products).get(id)
        return product?.status === ON_SALE && commissionRateOf(product) > 0
      }
      const prodIds = data.map((goods) => Number(goods?.prodId)).filter(isPromotable)
      addToWindow(platform, user.id, room.id, prodIds)
    }
    return ok({ id: room.id, pushUrl: liveVideo.open(room.id).pushUrl })
  })

  api.post('/live/startLive', 'user', ({ user, text }) => {
    const room = db(liveRooms).need(text('id'), '直播间不存在', { userId: user.id })
    if (!canGoLive(platform, user.id)) throw refuse('请先申请直播权限')
    if (room.liveStatus === 3) throw refuse('直播已结束')
    const other = findOpen(user)
    if (other && other !== room) throw refuse('您有未关播直播间，请先继续或结束直播')
    if (room.liveStatus === 0) room.startsAt = schedule.now()
    endPause(room, schedule.now())
    Object.assign(room, { liveStatus: 1, isAnnounced: false } satisfies Partial<LiveRoom>)
    restartVideoCheck(room)
    return ok(null, '直播已开启')
  })

  api.post('/live/status/modify', 'user', ({ user, text, number }) => {
    const room = db(liveRooms).need(text('liveId'), '直播间不存在', { userId: user.id })
    const status = number('status')
    if (!isOpen(room)) throw refuse('直播已结束')
    if (status !== 1 && status !== 2) throw refuse('直播状态不正确')
    setStatus(room, status)
    restartVideoCheck(room)
    return ok(null)
  })

  // Ending twice succeeds, as after a double tap or a lost reply.
  api.post('/live/closeLive', 'user', ({ user }) => {
    const room = findOpen(user)
    if (!room) return ok(null, '直播已结束')
    endPause(room, schedule.now())
    Object.assign(room, { liveStatus: 3, endedAt: schedule.now() } satisfies Partial<LiveRoom>)
    connections.close(room.id)
    liveVideo.close(room.id)
    return ok(null, '直播已结束')
  })

  api.post('/live/like', 'user', ({ user, text, number }) => {
    const room = db(liveRooms).get(text('liveId'))
    // The last likes may arrive after the end.
    if (!room || !canWatch(platform, user.id, room)) return ok(null)
    const { id: liveId, figures } = room
    const likes = Math.min(MAX_LIKES, Math.max(1, Math.floor(number('likeCount'))))
    const visitor = connections.recordVisitor(room, user.id)
    if (!visitor.hasLiked) figures.thumbUserCount += 1
    visitor.hasLiked = true
    figures.thumbCount += likes
    connections.broadcast(liveId, 'LikeCount', { liveId, likeCount: figures.thumbCount })
    return ok(null)
  })
}
