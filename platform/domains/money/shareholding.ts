/*
 * Keeps applications to turn points into shares and settles each one after a fixed delay. Applying
 * checks the form, stores a request with status 1, takes the points and schedules `decide`, which
 * moves the request to status 2 or 3 and gives the points back for 3. The list endpoint reads the
 * same table and converts points to shares only for display.
 */
import type { ShareholdingApplication, ShareholdingStatus } from '@/api/points'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse, rows } from '../../replies'
import { formatTime } from '../../times'
import { demoUser } from '../people/records'
import { adjustPoints } from './points'

interface ShareRequest {
  id: number
  userId: number
  points: number
  realName: string
  idCard: string
  phone: string
  status: ShareholdingStatus
  createdAt: number
}

/**
 * Shares are rounded down: 10,000 points make 100 shares, and 10,050 points also show as 100.
 */
const POINTS_PER_SHARE = 100
const MIN_POINTS = 10_000
const DECIDED_AFTER = 60_000

const shareRequests = table<ShareRequest>('shareRequests', ({ schedule }) => [
  {
    userId: demoUser.seller,
    points: 10_000,
    realName: '林夏',
    idCard: '330106199003070028',
    phone: '13800000001',
    status: 2,
    createdAt: schedule.now() - 60 * 24 * 3600_000,
  },
])

/** Exchanges points for shares. The points are deducted on application, and returned if it is refused. */
export function shareholding(platform: Platform) {
  const { api, db, schedule } = platform

  api.post('/user/shareholding/list/:pageNum/:pageSize', 'user', (call) => {
    const { user, text } = call
    // An empty `status` matches all of the user's applications, while "1" keeps only those still
    // waiting.
    const found = db(shareRequests).list(({ userId, status }) => userId === user.id && ['', String(status)].includes(text('status')))
    return rows(found.reverse(), call, ({ points, createdAt, status }): ShareholdingApplication => ({
      shareholding: Math.floor(points / POINTS_PER_SHARE),
      createTime: formatTime(createdAt),
      status,
    }))
  })

  /** Applications with "拒绝" in the name are refused. */
  function decide(request: ShareRequest) {
    const isRefused = request.realName.includes('拒绝')
    request.status = isRefused ? 3 : 2
    // Returns `request.points`, the same amount that was deducted on application, so the two
    // entries cancel out.
    if (isRefused) adjustPoints(platform, request.userId, request.points, '行权配股', '审核失败，积分退回')
  }

  api.post('/user/shareholding/apply', 'user', ({ user, text, number }) => {
    const person = { realName: text('realName'), idCard: text('idCard'), phone: text('phone') }
    const points = number('points')
    if (!person.realName) throw refuse('请输入姓名')
    if (!/^(\d{15}|\d{17}[\dXx])$/.test(person.idCard)) throw refuse('请输入正确的身份证号')
    if (!/^1[3-9]\d{9}$/.test(person.phone)) throw refuse('请输入正确的手机号')
    // `Number.isInteger` also turns away NaN and fractions. Exactly 10,000 points is enough.
    if (!Number.isInteger(points) || points < MIN_POINTS) throw refuse('行权配股额度不能小于1万')
    // This also stops an application that is sent twice.
    if (db(shareRequests).find({ userId: user.id, status: 1 })) throw refuse('已有申请正在审核，请等待结果')
    if (points > user.point) throw refuse('已超出可用额度')
    const request = db(shareRequests).add({ ...person, points, userId: user.id, status: 1, createdAt: schedule.now() })
    // The points leave before the decision is scheduled, so a return can't come ahead of its
    // deduction.
    adjustPoints(platform, user.id, -points, '行权配股', `申请${Math.floor(points / POINTS_PER_SHARE)}股`)
    schedule.after(DECIDED_AFTER, () => decide(request))
    return ok(null, '申请已提交')
  })
}
