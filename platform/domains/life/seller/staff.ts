import type { EmployeeSchedule } from '@/api/lifeStoreStaff'
import type { EmployeeLeave } from '@/api/lifeStoreTimes'
import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { demoUser, users } from '../../people/records'
import { toAppointment, toPerson } from '../lifecycle/showStoreOrder'
import { occupiesSlot, weekdayOf } from '../lifecycle/slots'
import { assign, needStatus } from '../lifecycle/ticketLife'
import { openingHours, type Slot } from '../records/hours'
import { findTicket, listTickets } from '../records/orders'
import { employees, isSimulatedUser, leaves, providers, type Employee } from '../records/staff'
import type { Booking, Job, Ticket } from '../records/tickets'
import { toRule } from './times'

const role = 'lifeSeller'
const ANSWER_DELAY = 6000

type Span = Pick<Booking, 'date' | 'start' | 'end'>

/** Turns "9:00" into "09:00:00". */
const toTime = (time: string) => {
  const [hours = '0', minutes = '00', seconds = '00'] = time.split(':')
  return [hours, minutes, seconds].map((part) => part.padStart(2, '0')).join(':')
}

const overlaps = (a: Span, b: Span) => a.date === b.date && a.start < b.end && b.start < a.end

/** An employee's jobs in a shop, with their tickets. */
export const jobsOf = ({ db }: Platform, shopId: number, userId: number, matches: (ticket: Ticket) => unknown = occupiesSlot) =>
  listTickets(db, shopId, matches).flatMap((orderTicket) =>
    orderTicket.ticket.jobs.filter((job) => job.userId === userId).map((job) => ({ orderTicket, job })),
  )

/** A shop's staff: invitations, assignments, calendars and leave. */
export function serveLifeStaffManagement(platform: Platform) {
  const { storeApi, db, schedule } = platform
  const hasName = ({ text }: Call, userId: number) => toPerson(platform, userId).nickName.toLowerCase().includes(text('name').toLowerCase())

  const toEmployee = ({ id, userId }: Employee) => ({ id, userId, userIndex: toPerson(platform, userId) })

  storeApi.get('/city-store/business/storeEmployeeList', role, (call) =>
    rows(
      db(employees).list(({ shopId, status, userId }) => shopId === call.shopId && status === 2 && hasName(call, userId)),
      call,
      toEmployee,
    ),
  )

  /** 0 not invited, 1 invited, 2 employed, 4 employed by another shop, 5 declined. */
  function stateOf(shopId: number, userId: number) {
    const all = db(employees).list({ userId })
    const ownEmployee = all.find((one) => one.shopId === shopId)
    return ownEmployee?.status === 2 ? 2 : all.some(({ status }) => status === 2) ? 4 : (ownEmployee?.status ?? 0)
  }

  /** Certifies everybody who has signed up with a phone, so that new accounts can be tried out as staff. */
  function certifyNewAccounts() {
    const known = new Set([
      demoUser.seller,
      ...db(providers)
        .list()
        .map(({ userId }) => userId),
    ])
    for (const { id: userId } of db(users).list(({ id, phone }) => !!phone && !known.has(id))) db(providers).add({ userId })
  }

  // The app reads the rows of this reply from `list`.
  storeApi.get('/city-store/business/serviceCertificationsList', role, (call) => {
    certifyNewAccounts()
    const found = db(providers).list(({ userId }) => userId !== call.user.id && hasName(call, userId))
    const { rows: list, total } = rows(found, call, ({ id, userId }) => {
      // This list includes people who are not on the staff, so it leaves out phone numbers.
      const { phonenumber: _, ...userIndex } = toPerson(platform, userId)
      return {
        id,
        avatar: userIndex.avatar,
        nickName: userIndex.nickName,
        userName: userIndex.userName,
        status: stateOf(call.shopId, userId),
        userIndex,
      }
    })
    return { ...ok(null), list, total }
  })

  storeApi.post('/city-store/business/addEmployee', role, ({ shopId, text, number }) => {
    const { userId } = db(providers).need(text('providerId'), '服务人员不存在', { userId: number('userId') })
    const state = stateOf(shopId, userId)
    if (state === 1 || state === 2) throw refuse(state === 1 ? '已经邀请过了，请等待对方答复' : '对方已经是您的员工')
    if (state === 4) throw refuse('对方已经是其他店铺的员工')
    db(employees).removeAll({ shopId, userId })
    const invitation = db(employees).add({ shopId, userId, status: 1 })
    if (isSimulatedUser(userId))
      schedule.after(ANSWER_DELAY, () => {
        if (invitation.status === 1) invitation.status = 2
      })
    return ok(null, '邀请成功')
  })

  // Assignments.

  const isFree = (shopId: number, userId: number, span: Span, except?: Ticket) =>
    !jobsOf(
      platform,
      shopId,
      userId,
      (ticket) => ticket !== except && [5, 6].includes(ticket.status) && ticket.booking && overlaps(ticket.booking, span),
    ).length &&
    !db(leaves).find(
      (leave) =>
        leave.shopId === shopId &&
        leave.userId === userId &&
        overlaps({ date: leave.date, start: leave.offStart, end: leave.offEnd }, span),
    )

  storeApi.get('/city-store/employee/availableEmployeeList', role, (call) => {
    const span = { date: call.text('date').split(' ')[0]!, start: toTime(call.text('starHour')), end: toTime(call.text('endHour')) }
    const free = db(employees).list(
      ({ shopId, status, userId }) => shopId === call.shopId && status === 2 && hasName(call, userId) && isFree(shopId, userId, span),
    )
    return rows(free, { ...call, pageSize: 1000 }, toEmployee)
  })

  storeApi.post('/city-store/employee/assignment', role, ({ shopId, body }) => {
    const sent = (Array.isArray(body) ? body : []).map((entry) => Object(entry) as Record<string, unknown>)
    const [first] = sent
    const found = findTicket(db, Number(first?.orderOsaId))
    if (found?.order.shopId !== shopId || sent.some(({ orderOsaId }) => !isSameId(orderOsaId, found.ticket.id))) throw refuse('预约不存在')
    const { ticket } = found
    const needEmployee = (userId: unknown): Pick<Job, 'employeeId' | 'userId'> => {
      const employee = db(employees).find({ shopId, userId: Number(userId), status: 2 })
      if (!employee) throw refuse('该员工不在店铺中')
      if (!isFree(shopId, employee.userId, ticket.booking!, ticket)) throw refuse('员工在该时段没有空闲')
      return { employeeId: employee.id, userId: employee.userId }
    }

    /** The customer may have moved the appointment since the shop chose the staff. */
    function needSameTime() {
      const { date, start, end } = ticket.booking!
      if (String(first?.date).split(' ')[0] !== date || toTime(String(first?.starHour)) !== start)
        throw refuse(`顾客已将上门时间改为 ${date} ${start.slice(0, 5)}-${end.slice(0, 5)}，请重新分配`)
    }

    // An existing assignment passes to another employee.
    if (first?.id) {
      needStatus(ticket, [1, 6], '服务已经开始或结束，不能调整')
      needSameTime()
      const job = ticket.jobs.find(({ id }) => isSameId(id, first.id))
      if (!job) throw refuse('分配记录不存在')
      const next = needEmployee(first.userId)
      if (ticket.jobs.some((other) => other.userId === next.userId)) throw refuse('该员工已经在这次服务中')
      Object.assign(job, next)
      return ok(null, '分配成功')
    }
    needStatus(ticket, [1], '预约状态已变化，请刷新后重试')
    needSameTime()
    const staff = sent.map(({ userId }) => needEmployee(userId))
    if (staff.length !== ticket.staffNeeded || new Set(staff.map(({ userId }) => userId)).size < staff.length) throw refuse('分配人数不够')
    assign(platform, found, staff)
    return ok(null, '分配成功')
  })

  // Calendars and leave.

  storeApi.get('/city-store/employee/calendarOsaList', role, ({ shopId, text, number }) =>
    ok(bookedDays(jobsOf(platform, shopId, number('userId')), text('date'))),
  )

  const listAppointments = (shopId: number, userId: number, date: string) => showDay(platform, jobsOf(platform, shopId, userId), date)

  storeApi.get('/city-store/employee/calendarOsaDayList', role, ({ shopId, text, number }) =>
    ok(listAppointments(shopId, number('userId'), text('date'))),
  )

  const needOwnEmployee = ({ shopId, text, number }: Call) =>
    db(employees).need(text('employeeId'), '员工不存在', { shopId, userId: number('userId'), status: 2 })

  storeApi.post('/city-store/employee/schedulingList', role, (call) => {
    const { shopId } = call
    const { userId } = needOwnEmployee(call)
    const date = call.text('date')
    const appointments = listAppointments(shopId, userId, date)
    const own: EmployeeLeave[] = db(leaves).list({ shopId, userId, date })
    const rule = db(openingHours)
      .get(shopId)
      ?.rules.find(({ week }) => week === weekdayOf(date))
    const fill = (slot: Slot) => ({
      ...slot,
      osaNum: appointments.filter(({ startHour, endHour }) => startHour < slot.endTime && slot.startTime < endHour).length,
      schedulingList: own.filter(({ offStart, offEnd }) => offStart < slot.endTime && slot.startTime < offEnd),
    })
    const schedule: EmployeeSchedule = {
      qmBusinessTimeRules: rule ? { ...toRule(rule, shopId), appointmentTimeDTOList: rule.slots.map(fill) } : null,
      mySchedulingList: own,
      employeeAppointmentList: appointments,
    }
    return ok(schedule)
  })

  storeApi.post('/city-store/employee/scheduling', role, (call) => {
    const { id: employeeId, shopId, userId } = needOwnEmployee(call)
    const [date, offStart, offEnd] = [call.text('date'), toTime(call.text('offStart')), toTime(call.text('offEnd'))]
    if (!/^\d{4}-\d\d-\d\d$/.test(date) || offEnd <= offStart) throw refuse('请选择休假时间')
    if (!isFree(shopId, userId, { date, start: offStart, end: offEnd })) throw refuse('该时段已有预约或休假')
    db(leaves).add({ shopId, userId, employeeId, date, offStart, offEnd })
    return ok(null, '设置成功')
  })

  storeApi.post('/city-store/employee/cancelScheduling', role, ({ shopId, body }) => {
    const sent = (Array.isArray(body) ? body : []).map((entry) => Object(entry) as { id?: unknown })
    const own = sent.map(({ id }) => db(leaves).need(String(id), '休假记录不存在', { shopId }))
    for (const { id } of own) db(leaves).remove(id)
    return ok(null, '取消成功')
  })
}

type Work = ReturnType<typeof jobsOf>

export const bookedDays = (work: Work, month: string) =>
  [...new Set(work.map(({ orderTicket }) => orderTicket.ticket.booking!.date))].filter((day) => day.startsWith(`${month}-`)).sort()

export const showDay = (platform: Platform, work: Work, date: string) =>
  work
    .filter(({ orderTicket }) => orderTicket.ticket.booking!.date === date)
    .sort((a, b) => a.orderTicket.ticket.booking!.start.localeCompare(b.orderTicket.ticket.booking!.start))
    .map(({ orderTicket, job }) => toAppointment(platform, orderTicket, job))
