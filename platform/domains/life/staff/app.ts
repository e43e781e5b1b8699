import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { reportAbnormal } from '../lifecycle/afterSales'
import { toAppointment, toPerson } from '../lifecycle/showStoreOrder'
import { occupiesSlot } from '../lifecycle/slots'
import { currentServe, isRefunded } from '../lifecycle/ticketLife'
import { redeem } from '../lifecycle/redeem'
import { findTicketOfJobOrCase, type OrderTicket } from '../records/orders'
import { lifeShops } from '../records/shops'
import { employees } from '../records/staff'
import { startOf, type Evidence, type Job, type Ticket } from '../records/tickets'
import { matchesKeyword } from '../seller/orders'
import { bookedDays, jobsOf, showDay } from '../seller/staff'

const base = '/city-store/cityEmployee'
const role = 'lifeStaff'

/** The staff's app: invitations, login, appointments and reports. */
export function serveLifeStaffApp(platform: Platform) {
  const { storeApi, db, tokens, schedule } = platform

  const toShop = (shopId: number) => {
    const { id, businessName, logoPic } = db(lifeShops).need(shopId, '店铺不存在')
    return { id, businessName, businessPic: logoPic }
  }

  // People with an invitation have only a user's token.

  storeApi.get(`${base}/inviteList`, ['user', role], (call) =>
    rows(db(employees).list({ userId: call.user.id }), { ...call, pageSize: 1000 }, ({ shopId, status }) => ({
      storeId: shopId,
      status,
      qmBusiness: toShop(shopId),
    })),
  )

  storeApi.get(`${base}/invited`, ['user', role], ({ user, number }) => {
    const invitation = db(employees).find({ userId: user.id, shopId: number('storeId'), status: 1 })
    const status = number('status')
    if (!invitation || (status !== 2 && status !== 5)) throw refuse('邀请不存在或已经答复')
    if (status === 2 && db(employees).find({ userId: user.id, status: 2 })) throw refuse('您已经是其他店铺的员工')
    invitation.status = status
    return ok(null, '操作成功')
  })

  storeApi.post(`${base}/login`, 'user', ({ user }) => {
    const employee = db(employees).find({ userId: user.id, status: 2 })
    if (!employee) throw refuse('您还不是生活服务店铺的员工')
    return ok({
      access_token: tokens.issue(role, user.id, employee.shopId),
      userIndex: toPerson(platform, user.id),
      qmBusiness: toShop(employee.shopId),
    })
  })

  const workOf = ({ user, shopId }: Call<'lifeStaff'>, matches?: (ticket: Ticket) => unknown) => jobsOf(platform, shopId, user.id, matches)

  /** Open work is sorted by time, finished work with the latest first. */
  function serveList(path: string, matches: (ticket: Ticket) => unknown, isLatestFirst = false) {
    storeApi.get(`${base}/${path}`, role, (call) => {
      const found = workOf(call, matches).filter(({ orderTicket: { order } }) => matchesKeyword(order, call.text('keyword')))
      return rows(
        found.sort((a, b) => startOf(a.orderTicket.ticket).localeCompare(startOf(b.orderTicket.ticket)) * (isLatestFirst ? -1 : 1)),
        call,
        (one) => toAppointment(platform, one.orderTicket, one.job),
      )
    })
  }
  serveList('employeeOsaList', ({ status }) => status === 6)
  serveList('employeeInProgressList', (ticket) => ticket.status === 5 && !isRefunded(ticket))
  serveList('employeeFinishedList', ({ status }) => status === 4, true)
  serveList('employeeAbnormalList', ({ status }) => status === 9, true)

  storeApi.get(`${base}/employeeCalendarOsaList`, role, (call) => ok(bookedDays(workOf(call), call.text('date'))))

  storeApi.get(`${base}/employeeCalendarOsaDayList`, role, (call) => {
    const work = workOf(call).filter(({ orderTicket: { order } }) => matchesKeyword(order, call.text('keyword')))
    return ok(showDay(platform, work, call.text('date')))
  })

  // Despite the names, the app shows `finishSum` as upcoming and `osaSum` as completed appointments.
  storeApi.get(`${base}/pageHome`, role, (call) =>
    ok({ finishSum: workOf(call, ({ status }) => status === 6).length, osaSum: workOf(call, ({ status }) => status === 4).length }),
  )

  storeApi.post(`${base}/employeeOsaCode`, role, ({ user, shopId, text }) => {
    const isMine = ({ ticket }: OrderTicket) => ticket.serviceType === 1 || ticket.jobs.some(({ userId }) => userId === user.id)
    redeem(platform, shopId, text('code'), isMine)
    return ok(null, '验券成功')
  })

  /** A report with text and pictures, which moves the service to its next step. */
  function serveReport(path: string, report: (found: OrderTicket, job: Job, evidence: Evidence) => void) {
    storeApi.post(`${base}/${path}`, role, ({ user, text, number }) => {
      const found = findTicketOfJobOrCase(db, number('id'))
      const job = found?.ticket.jobs.find(({ id, userId }) => id === number('id') && userId === user.id)
      if (!found || !job) throw refuse('预约不存在')
      if (!text('serviceEvidence')) throw refuse('请填写服务内容')
      if (!text('servicePic')) throw refuse('请上传凭证')
      if (currentServe(found.ticket) || !occupiesSlot(found.ticket)) throw refuse('顾客正在申请退款，请联系商家')
      report(found, job, { at: schedule.now(), text: text('serviceEvidence').slice(0, 200), pics: text('servicePic') })
      return ok(null, '操作成功')
    })
  }

  serveReport('startService', ({ ticket }, job, evidence) => {
    if (ticket.status !== 5) throw refuse('请先核销顾客的券码')
    if (job.started) throw refuse('服务已经开始了')
    job.started = evidence
  })
  serveReport('endService', ({ ticket }, job, evidence) => {
    if (ticket.status !== 5 || !job.started) throw refuse('服务还没有开始')
    if (job.ended) throw refuse('服务已经结束了')
    job.ended = evidence
  })
  serveReport('abnormal', (found, job, evidence) => {
    if (found.ticket.status !== 6) throw refuse('只有待服务的预约可以上报异常')
    job.abnormal = evidence
    reportAbnormal(platform, found)
  })
}
