import type { LiveRoom as ShownRoom } from '@/api/liveRooms'
import type { LiveDayStats, LiveRangeStats, LiveRecord } from '@/api/myLives'
import type { Platform } from '../../platform'
import { ok, refuse, rows } from '../../replies'
import { formatTime } from '../../times'
import { orders } from '../mall/records/orders'
import { sumOf, toYuan } from '../money/cents'
import { users } from '../people/records'
import { areApart, follows, isBlocked } from '../people/relations'
import { liveRooms, type LiveFigures, type LiveRoom } from './records/lives'

const DAY = 24 * 3600_000
const toDay = (time: number) => new Date(time).toLocaleDateString('sv-SE')

/** What is on air, and a streamer's own lives with their figures. */
export function lives(platform: Platform) {
  const { api, db, schedule } = platform

  api.post('/live/getLiveList', 'user', ({ user, ...page }) => {
    const open = db(liveRooms).list(
      ({ id, userId, liveStatus }) => liveStatus === 1 && !areApart(platform, user.id, userId) && !isBlocked(platform, user.id, 3, id),
    )
    const show = ({ id, userId, liveTitle, liveCover, figures }: LiveRoom): ShownRoom => {
      const { nickName, avatar } = db(users).need(userId, '')
      return { id, userId, nickName, userAvatar: avatar, liveTitle, liveCover, likeNum: figures.thumbCount }
    }
    return ok(rows(open, page, show).rows)
  })

  // The home tab and the streamer's page ask for a live that was not ended.
  api.post('/live/getMyLiveRoom', 'user', ({ user }) =>
    ok(db(liveRooms).find(({ userId, liveStatus }) => userId === user.id && (liveStatus === 1 || liveStatus === 2)) ?? null),
  )

  const toRecord = ({ id, liveCover, liveTitle, startsAt }: LiveRoom): LiveRecord => ({
    id,
    liveCover,
    liveTitle,
    createTime: formatTime(startsAt),
  })

  api.post('/live/getMyLive/preview/:pageNum/:pageSize', 'user', ({ user, ...page }) =>
    rows(db(liveRooms).list({ userId: user.id, liveStatus: 0 }), page, toRecord),
  )
  api.post('/live/getMyLive/playback/:pageNum/:pageSize', 'user', ({ user, ...page }) =>
    rows(db(liveRooms).list({ userId: user.id, liveStatus: 3, canBackPlay: true }).reverse(), page, toRecord),
  )

  api.post('/live/msg/data/v2', 'user', ({ user, text, number }) => {
    const lives = db(liveRooms).list(({ userId, liveStatus }) => userId === user.id && liveStatus !== 0)
    const total = (field: keyof LiveFigures, day: string) =>
      sumOf(
        lives.filter(({ startsAt }) => toDay(startsAt) === day),
        ({ figures }) => figures[field],
      )
    const newFans = (day: string) => db(follows).count(({ followedId, createdAt }) => followedId === user.id && toDay(createdAt) === day)

    if (text('date')) {
      const day = text('date')
      if (!/^\d{4}-\d\d-\d\d$/.test(day)) throw refuse('日期不正确')
      const ids = new Set(lives.map(({ id }) => String(id)))
      const sold = db(orders)
        .list(({ paidAt }) => paidAt !== undefined && toDay(paidAt) === day)
        .flatMap(({ lines }) => lines.filter(({ liveId }) => ids.has(liveId)))
      return ok<LiveDayStats>({
        viewerCount: total('viewerCount', day),
        viewerFansCount: total('viewerFansCount', day),
        presentUserCount: total('presentUserCount', day),
        thumbUserCount: total('thumbUserCount', day),
        thumbCount: total('thumbCount', day),
        productClickCount: total('productClickCount', day),
        fansIncrement: newFans(day),
        orderCount: sold.length,
        money: toYuan(sumOf(sold, (line) => line.total - line.discount - line.refunded)),
      })
    }

    // The days before the first live are left out of "all".
    const sinceFirst = Math.ceil((schedule.now() - Math.min(schedule.now(), ...lives.map(({ startsAt }) => startsAt))) / DAY) + 1
    const count = number('time') > 30 ? Math.min(number('time'), Math.max(30, sinceFirst)) : Math.max(1, number('time'))
    const days = Array.from({ length: count }, (_, at) => toDay(schedule.now() - (count - 1 - at) * DAY))
    return ok<LiveRangeStats>({
      viewerArr: days.map((day) => total('viewerCount', day)),
      presentUserArr: days.map((day) => total('presentUserCount', day)),
      fansIncrementArr: days.map(newFans),
    })
  })
}
