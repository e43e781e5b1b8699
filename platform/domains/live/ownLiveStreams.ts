import type { LiveDayStats, LiveEndStats, LiveRangeStats, LiveRecord, LiveRoomMessage } from '@/api/myLiveStreams'
import type { Platform } from '../../platform'
import { ok, refuse, rows } from '../../replies'
import type { Call } from '../../routes'
import { formatTime } from '../../times'
import { remainingAmount } from '../mall/lifecycle/orderLife'
import { browsedProducts } from '../mall/records/goods'
import { orders } from '../mall/records/orders'
import { sumOf, toYuan } from '../money/cents'
import { users } from '../people/records'
import { follows } from '../people/relations'
import { liveRooms, type LiveFigures, type LiveRoom } from './records/liveRooms'
import { liveMessages, liveVisitors, type LiveMessage } from './records/roomActivity'
import { windowGoods } from './records/windows'

const MINUTE = 60_000
const DAY = 24 * 3600_000
const toDay = (time: number) => new Date(time).toLocaleDateString('sv-SE')

/** A streamer's own live streams, with their messages and statistics. */
export function serveOwnLiveStreams(platform: Platform) {
  const { api, db, schedule } = platform

  const toRecord = ({ id, liveCover, liveTitle, startsAt }: LiveRoom): LiveRecord => ({
    id,
    liveCover,
    liveTitle,
    createTime: formatTime(startsAt),
  })
  /** The latest first. */
  const listPast = (userId: number) =>
    db(liveRooms)
      .list({ userId, liveStatus: 3 })
      .sort((a, b) => b.startsAt - a.startsAt)

  api.post('/live/getMyLive/preview/:pageNum/:pageSize', 'user', ({ user, ...page }) =>
    rows(db(liveRooms).list({ userId: user.id, isAnnounced: true }), page, toRecord),
  )
  api.post('/live/getMyLive/playback/:pageNum/:pageSize', 'user', ({ user, ...page }) =>
    rows(
      listPast(user.id).filter(({ canBackPlay }) => canBackPlay),
      page,
      toRecord,
    ),
  )
  api.post('/live/getMyLive/:pageNum/:pageSize', 'user', ({ user, number, ...page }) => {
    const since = number('time') ? schedule.now() - number('time') * DAY : 0
    return rows(
      listPast(user.id).filter(({ startsAt }) => startsAt >= since),
      page,
      toRecord,
    )
  })

  const pageOfMessages = (list: LiveMessage[], call: Call) =>
    ok(
      rows(list, call, ({ userId, content, createdAt }): LiveRoomMessage => ({
        nickName: db(users).get(userId)?.nickName ?? '',
        createTime: formatTime(createdAt),
        content,
      })).rows,
    )
  api.get('/live/msg/:liveId/:pageNum/:pageSize', 'user', (call) => {
    const { id: liveId } = db(liveRooms).need(call.text('liveId'), '直播不存在', { userId: call.user.id })
    return pageOfMessages(db(liveMessages).list({ liveId }), call)
  })
  api.get('/live/msg/my/:liveId/:pageNum/:pageSize', 'user', (call) =>
    pageOfMessages(db(liveMessages).list({ liveId: call.number('liveId'), userId: call.user.id }), call),
  )

  /** How often visitors of a live stream looked at its goods while it was on. */
  function countGoodsViews({ id: liveId, startsAt, endedAt = schedule.now() }: LiveRoom): number {
    const goods = new Set(db(windowGoods).list({ liveId }).map(({ prodId }) => prodId)) // prettier-ignore
    const people = new Set(db(liveVisitors).list({ liveId }).map(({ userId }) => userId)) // prettier-ignore
    if (!goods.size || !people.size) return 0
    return db(browsedProducts).count(
      ({ userId, prodId, visitedAt }) => people.has(userId) && goods.has(prodId) && visitedAt >= startsAt && visitedAt <= endedAt,
    )
  }

  const total = (rooms: LiveRoom[], field: keyof LiveFigures) =>
    sumOf(rooms, (room) => room.figures[field] + (field === 'productClickCount' ? countGoodsViews(room) : 0))

  const countNewFans = (userId: number, isInPeriod: (time: number) => boolean) =>
    db(follows).count(({ followedId, createdAt }) => followedId === userId && isInPeriod(createdAt))

  /** Statistics of `rooms`, with the new followers of the period and its sales through `sellingRooms`. */
  function statsOf(userId: number, rooms: LiveRoom[], sellingRooms: LiveRoom[], isInPeriod: (time: number) => boolean): LiveDayStats {
    const ids = new Set(sellingRooms.map(({ id }) => String(id)))
    const sold = db(orders)
      .list(({ paidAt }) => paidAt !== undefined && isInPeriod(paidAt))
      .flatMap(({ lines }) => lines.filter(({ liveId }) => ids.has(String(liveId))))
    return {
      viewerCount: total(rooms, 'viewerCount'),
      viewerFansCount: total(rooms, 'viewerFansCount'),
      presentUserCount: total(rooms, 'presentUserCount'),
      thumbUserCount: total(rooms, 'thumbUserCount'),
      thumbCount: total(rooms, 'thumbCount'),
      productClickCount: total(rooms, 'productClickCount'),
      fansIncrement: countNewFans(userId, isInPeriod),
      orderCount: sold.length,
      money: toYuan(sumOf(sold, remainingAmount)),
    }
  }

  const listStarted = (userId: number) => db(liveRooms).list((room) => room.userId === userId && room.liveStatus !== 0)
  const onDay = (day: string) => (time: number) => toDay(time) === day
  const statsOfDay = (userId: number, day: string) => {
    const startedStreams = listStarted(userId)
    return statsOf(
      userId,
      startedStreams.filter(({ startsAt }) => toDay(startsAt) === day),
      startedStreams,
      onDay(day),
    )
  }

  const minutesOf = ({ startsAt, endedAt = schedule.now() }: LiveRoom) => Math.round((endedAt - startsAt) / MINUTE)
  /** "2024-06-14T05:35:00", local time. */
  const toLocal = (time: number) => formatTime(time).replace(' ', 'T')

  api.post('/live/msg/data', 'user', ({ user, text }) => {
    const room = db(liveRooms).need(text('liveId'), '直播不存在', { userId: user.id })
    const { startsAt, endedAt = schedule.now(), pausedFor = 0 } = room
    const day = toDay(startsAt)
    return ok<LiveEndStats>({
      now: statsOf(user.id, [room], [room], (time) => time >= startsAt && time <= endedAt),
      today: {
        ...statsOfDay(user.id, day),
        hours: sumOf(
          listStarted(user.id).filter(({ startsAt }) => toDay(startsAt) === day),
          minutesOf,
        ),
      },
      live: { startTime: toLocal(startsAt), endTime: toLocal(endedAt), pauseTime: Math.round(pausedFor / MINUTE) },
    })
  })

  api.post('/live/msg/data/v2', 'user', ({ user, text, number }) => {
    if (text('date')) {
      if (!/^\d{4}-\d\d-\d\d$/.test(text('date'))) throw refuse('日期不正确')
      return ok(statsOfDay(user.id, text('date')))
    }

    const begun = listStarted(user.id)
    // Long ranges begin with the first live stream, but cover at least 30 days.
    const sinceFirst = Math.ceil((schedule.now() - Math.min(schedule.now(), ...begun.map(({ startsAt }) => startsAt))) / DAY) + 1
    const count = number('time') > 30 ? Math.min(number('time'), Math.max(30, sinceFirst)) : Math.max(1, number('time'))
    const days = Array.from({ length: count }, (_, at) => toDay(schedule.now() - (count - 1 - at) * DAY))
    const series = (field: keyof LiveFigures) =>
      days.map((day) =>
        total(
          begun.filter(({ startsAt }) => toDay(startsAt) === day),
          field,
        ),
      )
    return ok<LiveRangeStats>({
      viewerArr: series('viewerCount'),
      presentUserArr: series('presentUserCount'),
      fansIncrementArr: days.map((day) => countNewFans(user.id, onDay(day))),
    })
  })
}
