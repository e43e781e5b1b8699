import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { User } from '../../people/records'
import { accept, isOpen, isOver, completeIfOver } from '../lifecycle'
import { slotEndTime } from '../days'
import { reservations, type Reservation } from '../records/reservations'
import { employees } from '../records/stores'
import { toStoreReservation } from '../showReservation'
import { workplaceOf } from './stores'

/** New reservations first, then accepted ones, each by date. Those that are over come last, the newest on top. */
const byUrgency = (now: number) => (a: Reservation, b: Reservation) => {
  const rank = (one: Reservation) => (isOpen(one, now) ? one.status : 2)
  return rank(a) - rank(b) || (isOpen(a, now) ? slotEndTime(a) - slotEndTime(b) : b.createdAt - a.createdAt)
}

/** The bookings of a store, for its dealer and its staff. */
export function serveStoreReservations(platform: Platform) {
  const { api, db, schedule } = platform
  const listOf = (user: User) => {
    const storeId = workplaceOf(db, user)
    return db(reservations)
      .list({ storeId })
      .map((one) => completeIfOver(one, schedule.now()))
  }
  const need = (id: string, user: User): Reservation =>
    completeIfOver(db(reservations).need(id, '预约单不存在', { storeId: workplaceOf(db, user) }), schedule.now())

  function needNew(id: string, user: User) {
    const reservation = need(id, user)
    if (reservation.status !== 0) throw refuse('该预约单已处理')
    return reservation
  }

  api.post('/car/osa/list/byBusiness', 'user', ({ user, text, number, ...page }) => {
    const [keyword, date] = [text('keyword').toLowerCase(), text('date')]
    const wanted = listOf(user)
      .filter((one) => (!text('status') || one.status === number('status')) && (!date || one.date === date))
      .sort(byUrgency(schedule.now()))
      .map((one) => toStoreReservation(platform, one))
      .filter(({ carProduct, qmCarUser }) =>
        [carProduct.series, qmCarUser.userName, qmCarUser.phone].join(' ').toLowerCase().includes(keyword),
      )
    return ok(rows(wanted, page).rows)
  })

  api.post('/car/osa/business/osaByMoth', 'user', ({ user, number }) => {
    const month = `${number('year')}-${String(number('month')).padStart(2, '0')}-`
    // The calendar marks only days with accepted reservations.
    const days = listOf(user).filter(({ status, date }) => status === 1 && date.startsWith(month))
    return ok([...new Set(days.map(({ date }) => date))].sort())
  })

  api.get('/car/osa/business/get/osa/:id', 'user', ({ user, text }) => ok(toStoreReservation(platform, need(text('id'), user))))

  api.post('/car/osa/accept', 'user', ({ user, text }) => {
    const reservation = needNew(text('id'), user)
    if (isOver(reservation, schedule.now())) throw refuse('预约时间已过，无法接单')
    const employee = db(employees).need(text('businessUserId'), '请选择接待员工', { storeId: reservation.storeId })
    accept(platform, reservation, employee.id)
    return ok(null, '接单成功')
  })

  api.post('/car/osa/isAccept', 'user', ({ user, text, list }) => {
    const reservation = needNew(text('id'), user)
    const pictures = list('refusePic')
    if (!text('refuse') || text('refuse').length > 200) throw refuse('请输入200字以内的拒绝原因')
    if (pictures.length > 6) throw refuse('最多上传6张凭证')
    Object.assign(reservation, { status: 4, refuse: text('refuse'), refusePic: pictures.join(',') })
    return ok(null)
  })

  api.post('/car/osa/business/reply', 'user', ({ user, text }) => {
    const { review } = need(text('id'), user)
    if (!review) throw refuse('买家还没有评价')
    if (review.reply) throw refuse('您已回复过该评价')
    if (!text('reply') || text('reply').length > 200) throw refuse('请输入200字以内的回复')
    review.reply = text('reply')
    return ok(null, '回复成功')
  })
}
