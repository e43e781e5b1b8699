import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse } from '../../replies'
import type { Call } from '../../routes'
import type { Family } from './records'

interface Report {
  id: number
  family: Family['name']
  userId: number
  about: 'shop' | 'review'
  subjectId: number
  reason: string
  intro: string
  phone: string
  pic: string
  createdAt: number
}

const reports = table<Report>('localReports')

/** The reply's message is the report's number. */
export function submitReport({ db, schedule }: Platform, family: Family, about: Report['about'], { user, text }: Call<'user'>) {
  const subject =
    about === 'shop' ? db(family.shops).need(text('businessId'), '店铺不存在') : db(family.reviews).need(text('commId'), '评价不存在')
  if (!text('reason')) throw refuse('请选择举报类型')
  const report = db(reports).add({
    family: family.name,
    userId: user.id,
    about,
    subjectId: subject.id,
    reason: text('reason'),
    intro: text('intro'),
    phone: text('phone'),
    pic: text('pic'),
    createdAt: schedule.now(),
  })
  return ok(null, `JB${schedule.now()}${String(report.id).padStart(3, '0')}`)
}
