import type { CarComment, CarComplaint, MyCarComment } from '@/api/carReservations'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import { formatTime } from '../../../times'
import { users } from '../../people/records'
import { isPhone } from '../../people/smsCodes'
import { completeIfOver } from '../lifecycle'
import { publicProfileOf } from '../dealer/stores'
import { cars, toSummary } from '../records/cars'
import { complaints, reservations, type Reservation, type Review } from '../records/reservations'

const COMPLAINT_DELAY = 20_000

type Reviewed = Reservation & { review: Review }

/** Reviews and complaints after a viewing. */
export function serveCarReviews(platform: Platform) {
  const { api, db, schedule } = platform
  const listReviews = (match: (reservation: Reservation) => boolean) =>
    db(reservations)
      .list((one) => one.review && match(one))
      .map((one) => one as Reviewed)
      .sort((a, b) => b.review.date.localeCompare(a.review.date))

  /** Returns the user's reservation; refuses unless the viewing has taken place. */
  function needVisit(id: string, userId: number) {
    const visit = completeIfOver(db(reservations).need(id, '预约不存在', { userId }), schedule.now())
    if (visit.status !== 2 && visit.status !== 5) throw refuse('看车完成后才能评价或投诉')
    return visit
  }

  api.post('/car/osa/comm', 'user', ({ user, text, number }) => {
    const visit = needVisit(text('id'), user.id)
    if (visit.review) throw refuse('您已评价过该预约')
    const [comment, score] = [text('comment'), number('score')]
    if (!comment || comment.length > 300) throw refuse('评论内容为1-300个字符')
    if (!(Number.isInteger(score) && score >= 1 && score <= 5)) throw refuse('请选择评分')
    visit.review = { score, comment, isAnonymous: number('anonymous') === 1, reply: '', date: formatTime(schedule.now()) }
    visit.status = 5
    return ok(null, '评论成功')
  })

  api.post('/car/osa/comm/list', 'user', ({ number, ...page }) => {
    const carId = number('prodId')
    return rows(
      listReviews((one) => one.carId === carId),
      page,
      ({ id, userId, review: { isAnonymous, date, comment, reply } }): CarComment => {
        const { userName, pic } = publicProfileOf(db, db(users).get(userId)!)
        return { id, avatar: isAnonymous ? '' : pic, nickName: isAnonymous ? '匿名用户' : userName, date, comment, reply }
      },
    )
  })

  api.post('/car/osa/comm/user/list', 'user', ({ user, ...page }) =>
    rows(
      listReviews(({ userId }) => userId === user.id),
      page,
      ({ id, carId, review: { isAnonymous, date, comment, reply } }): MyCarComment => ({
        id,
        date,
        anonymous: isAnonymous ? '1' : '0',
        comment,
        reply,
        carProduct: toSummary(db(cars).get(carId)!),
      }),
    ),
  )

  api.post('/car/osa/complaint/add', 'user', ({ user, text, list }) => {
    const visit = needVisit(text('osaId'), user.id)
    const pictures = list('pic')
    if (!isPhone(text('phone'))) throw refuse('请填写正确的手机号')
    if (!text('info') || text('info').length > 300) throw refuse('投诉内容为1-300个字符')
    if (!pictures.length || pictures.length > 9) throw refuse('请上传1-9张图片')
    const complaint = db(complaints).add({
      userId: user.id,
      reservationId: visit.id,
      carId: visit.carId,
      phone: text('phone'),
      info: text('info'),
      pic: pictures.join(','),
      createdAt: schedule.now(),
      isHandled: false,
      feedback: '',
      feedbackTime: '',
    })
    schedule.after(COMPLAINT_DELAY, () =>
      Object.assign(complaint, {
        isHandled: true,
        feedback: '已与店铺核实您反映的情况，店铺已作出整改，感谢您的监督。',
        feedbackTime: formatTime(schedule.now()),
      }),
    )
    return ok(null, '投诉成功')
  })

  api.post('/car/osa/complaint/list', 'user', ({ user, text, number, ...page }) => {
    const own = db(complaints)
      .list(({ userId, isHandled }) => userId === user.id && (!text('status') || isHandled === (number('status') === 2)))
      .sort((a, b) => b.createdAt - a.createdAt)
    return rows(
      own,
      page,
      ({ id, reservationId, carId, phone, info, pic, createdAt, isHandled, feedback, feedbackTime }): CarComplaint => ({
        id,
        prodId: carId,
        osaId: reservationId,
        phone,
        info,
        pic,
        createTime: formatTime(createdAt),
        status: isHandled ? 2 : 1,
        feedback,
        feedbackTime,
      }),
    )
  })

  api.delete('/car/osa/complaint/:id', 'user', ({ user, text }) => {
    const complaint = db(complaints).need(text('id'), '投诉不存在', { userId: user.id })
    if (complaint.isHandled) throw refuse('投诉已处理，无法撤销')
    db(complaints).remove(complaint.id)
    return ok(null, '撤销成功')
  })
}
