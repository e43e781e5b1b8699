import type { LiveAuthApplication, LiveAuthForm } from '@/api/liveAuth'
import type { Platform } from '../../../platform'
import { table } from '../../../records'
import { ok, refuse } from '../../../replies'
import { demoUser } from '../../people/records'

interface Permission extends LiveAuthForm {
  /** The user's id. */
  id: number
  status: 1 | 2 | 3
}

const permissions = table<Permission>('livePermissions', () => [
  {
    id: demoUser.seller,
    status: 2,
    idCard1: '/static/agent/CHNIdFront.png',
    idCard2: '/static/agent/CHNIdBack.png',
    name: '林夏',
    idNo: '330106199003070028',
    phone: '13800000001',
  },
])

const REVIEW_DELAY = 6000

export const canGoLive = ({ db }: Platform, userId: number) => db(permissions).get(userId)?.status === 2

/** The permission to go live, for which users apply with their identity card. */
export function serveLivePermission(platform: Platform) {
  const { api, db, schedule } = platform

  api.post('/live/user/auth', 'user', ({ user }) => {
    const { id: userId, status, ...form } = db(permissions).get(user.id) ?? { id: user.id, status: 0 as const }
    return ok<LiveAuthApplication>({ userId, ...form, status: `${status}` })
  })

  api.post('/live/user/auth/apply', 'user', ({ user, text }) => {
    const status = db(permissions).get(user.id)?.status
    if (status === 1) throw refuse('申请正在审核中，请耐心等待')
    if (status === 2) throw refuse('您已拥有直播权限')
    const form = { idCard1: text('idCard1'), idCard2: text('idCard2'), name: text('name'), idNo: text('idNo'), phone: text('phone') }
    if (Object.values(form).some((value) => !value)) throw refuse('请完善申请信息')
    const application = db(permissions).add({ ...form, id: user.id, status: 1 })
    schedule.after(REVIEW_DELAY, () => {
      application.status = application.name.includes('拒绝') ? 3 : 2
    })
    return ok(null, '申请已提交')
  })
}
