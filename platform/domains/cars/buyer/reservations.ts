import type { CarViewingDay } from '@/api/carReservations'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { User } from '../../people/records'
import { isPhone } from '../../people/smsCodes'
import { acceptIfSimulated, isOpen, completeIfOver } from '../lifecycle'
import { findBookableDate, listViewingDays, toMonthDay } from '../days'
import { cars, isOnSale } from '../records/cars'
import { reservations } from '../records/reservations'
import { toBuyerReservation } from '../showReservation'

/** Viewing appointments, as buyers book, change and cancel them. */
export function serveCarReservations(platform: Platform) {
  const { api, db, schedule } = platform
  const listOf = ({ id }: User) =>
    db(reservations)
      .list({ userId: id })
      .map((one) => completeIfOver(one, schedule.now()))
      .sort((a, b) => b.createdAt - a.createdAt)

  function needOpen(id: string, { id: userId }: User) {
    const reservation = completeIfOver(db(reservations).need(id, '预约不存在', { userId }), schedule.now())
    if (reservation.status > 1) throw refuse('该预约已结束，无法修改')
    return reservation
  }

  function needTime(storeId: number, date: string, timeRange: string) {
    const day = findBookableDate(storeId, date, timeRange, schedule.now())
    if (!day) throw refuse('该时间段不可预约，请重新选择')
    return { date: day, timeRange }
  }

  api.post('/car/getOsa', 'user', ({ number }) =>
    ok(
      listViewingDays(number('businessId'), schedule.now()).map(({ date, weekday, data }): CarViewingDay => {
        const localDate = toMonthDay(date)
        return { dateStr: `${localDate}(${weekday})`, localDate, data }
      }),
    ),
  )

  api.post('/car/osa/get', 'user', ({ user, text, number }) => {
    const own = listOf(user)
    const found = text('id') ? own.find(({ id }) => id === number('id')) : own.find(({ carId }) => carId === number('prodId'))
    return ok(found ? toBuyerReservation(platform, found) : null)
  })

  api.post('/car/osa/list', 'user', ({ user, text, number, ...page }) => {
    const wanted = listOf(user).filter(({ status }) => !text('status') || status === number('status'))
    return ok(rows(wanted, page, (one) => toBuyerReservation(platform, one)).rows)
  })

  api.post('/car/osa/add', 'user', ({ user, text, number }) => {
    const car = db(cars).need(text('prodId'), '车辆不存在')
    if (!isOnSale(car)) throw refuse('该车辆已下架，无法预约')
    if (!car.businessId || car.businessId !== number('sellerId')) throw refuse('该车辆不支持预约看车')
    if (!isPhone(text('phone'))) throw refuse('请输入正确的预约手机号')
    if (listOf(user).some((one) => one.carId === car.id && isOpen(one, schedule.now()))) throw refuse('您已预约看这辆车，请勿重复预约')
    const reservation = db(reservations).add({
      ...needTime(car.businessId, text('date'), text('timeRange')),
      userId: user.id,
      carId: car.id,
      storeId: car.businessId,
      phone: text('phone'),
      status: 0,
      refuse: '',
      refusePic: '',
      employeeId: 0,
      createdAt: schedule.now(),
    })
    acceptIfSimulated(platform, reservation)
    return ok(null, '预约成功')
  })

  api.post('/car/osa/update', 'user', ({ user, text }) => {
    const reservation = needOpen(text('id'), user)
    // The store has assigned an employee for this time.
    if (reservation.status === 1) throw refuse('商家已接单，如需改期请取消后重新预约')
    Object.assign(reservation, needTime(reservation.storeId, text('date'), text('timeRange')))
    return ok(null, '修改成功')
  })

  api.post('/car/osa/cancel', 'user', ({ user, text }) => {
    needOpen(text('id'), user).status = 3
    return ok(null, '取消成功')
  })
}
