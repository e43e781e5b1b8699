/*
 * Keeps users' points and their history in step, and serves both to the app. `adjustPoints`
 * changes the total and adds the matching entry together, so changes made elsewhere would break
 * the agreement between them. The history endpoint filters one user's entries, turns them newest
 * first and then cuts out the page.
 */
import type { PointRecord } from '@/api/points'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok } from '../../replies'
import { formatTime } from '../../times'
import { demoUser, users } from '../people/records'

/** An entry in a user's points history. */
export interface PointLine {
  id: number
  userId: number
  /** Negative for points spent. */
  points: number
  title: string
  /** What the points were for. */
  content: string
  createdAt: number
}

const DAY = 24 * 3600_000

/** The entries add up to the points of the demo users. */
const pointLines = table<PointLine>('pointLines', ({ schedule }) => {
  // Each user's rows run from oldest to newest, as the endpoint reverses them without sorting.
  // They add up to 860 for the buyer and 15,200 for the seller.
  const lines: [userId: number, points: number, title: string, content: string, daysAgo: number][] = [
    [demoUser.buyer, 500, '新人礼', '注册成功', 90],
    [demoUser.buyer, 390, '购物奖励', '商城订单', 21],
    [demoUser.buyer, -30, '积分赠送', '赠送给林夏', 6],
    [demoUser.seller, 500, '新人礼', '注册成功', 200],
    [demoUser.seller, 24_670, '购物奖励', '代理订单', 120],
    [demoUser.seller, -10_000, '行权配股', '申请100股', 60],
    [demoUser.seller, 30, '积分赠送', '收到陈默的赠送', 6],
  ]
  return lines.map(([userId, points, title, content, daysAgo]) => ({
    userId, points, title, content, createdAt: schedule.now() - daysAgo * DAY,
  })) // prettier-ignore
})

/** Adds points to a user, or takes them when negative. The total never falls below 0. */
export function adjustPoints({ db, schedule }: Platform, userId: number, points: number, title: string, content: string) {
  const user = db(users).need(userId, '')
  // With 40 points left, a request for -60 moves only -40.
  const moved = Math.max(points, -user.point)
  // Nothing to move means no history entry either.
  if (!moved) return
  // The total and the entry both use `moved`, not the requested amount, or they would drift apart.
  user.point += moved
  db(pointLines).add({ userId, points: moved, title, content, createdAt: schedule.now() })
}

export function points({ api, db }: Platform) {
  api.get('/user/point', 'user', ({ user }) => ok(user.point))

  api.post('/user/point/info', 'user', ({ user, text, pageNum, pageSize }) => {
    // An empty `numberType` keeps every entry, '1' those gained and '0' those spent.
    const matchesFilter = ({ points }: PointLine) => ['', points > 0 ? '1' : '0'].includes(text('numberType'))
    const lines = db(pointLines).list((line) => line.userId === user.id && matchesFilter(line))
    return ok<PointRecord[]>(
      lines
        .reverse()
        .slice((pageNum - 1) * pageSize, pageNum * pageSize)
        .map(({ points, title, content, createdAt }) => ({
          img: '',
          title,
          content,
          createTime: formatTime(createdAt),
          numberType: points > 0 ? 1 : 0,
          number: Math.abs(points),
        })),
    )
  })
}
