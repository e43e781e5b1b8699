import type { CarBrowsingRecord, CarFavorite, CarPriceEnquiryRow } from '@/api/cars'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import { startOfDay, formatTime } from '../../../times'
import { senderTypes } from '../../../sockets'
import { deliver } from '../../messages/chat'
import { isPhone } from '../../people/smsCodes'
import { cars, isOnSale, toSummary } from '../records/cars'
import { enquiries, favourites, visits } from '../records/buyerActivity'
import { stores } from '../records/stores'
import { countOnSale } from '../dealer/stores'

/** Browsing history, favourites and price enquiries. */
export function serveCarBuyerActivity(platform: Platform) {
  const { api, db, schedule } = platform
  const need = (id: string) => db(cars).need(id, '车辆不存在')

  api.post('/car/record/add', 'user', ({ user, text }) => {
    const { id } = need(text('prodId'))
    const now = schedule.now()
    // The history lists a car once a day.
    db(visits).removeAll((visit) => visit.userId === user.id && visit.carId === id && visit.at >= startOfDay(now))
    db(visits).add({ userId: user.id, carId: id, at: now })
    return ok(null)
  })

  api.post('/car/record/list', 'user', ({ user, text, ...page }) => {
    const seen = db(visits)
      .list(({ userId, carId }) => userId === user.id && db(cars).get(carId)!.series.includes(text('prodName')))
      .sort((a, b) => b.at - a.at)
    return rows(seen, page, ({ carId, at }): CarBrowsingRecord => ({
      prodId: carId,
      createTime: formatTime(at),
      qmCarProduct: toSummary(db(cars).get(carId)!),
    }))
  })

  api.post('/car/favorite', 'user', ({ user, text }) => {
    const favourite = { userId: user.id, carId: need(text('prodId')).id }
    return ok((db(favourites).find(favourite) ?? db(favourites).add(favourite)).id, '收藏成功')
  })

  api.delete('/car/del/favorite/:id', 'user', ({ user, text }) => {
    db(favourites).remove(db(favourites).need(text('id'), '收藏不存在', { userId: user.id }).id)
    return ok(null, '取消收藏成功')
  })

  api.post('/car/favorite/list', 'user', ({ user, ...page }) => {
    const show = ({ id, carId }: { id: number; carId: number }): CarFavorite => {
      const car = db(cars).get(carId)!
      return { id: carId, favoriteId: id, status: isOnSale(car) ? 1 : 0, carProduct: toSummary(car) }
    }
    return ok(rows(db(favourites).list({ userId: user.id }).reverse(), page, show).rows)
  })

  api.post('/car/discount', 'user', ({ user, text, number }) => {
    const car = need(text('prodId'))
    if (!isOnSale(car)) throw refuse('该车辆已下架')
    if (!car.businessId || car.businessId !== number('businessId')) throw refuse('该车辆不支持询价')
    if (!isPhone(text('phone'))) throw refuse('请输入正确的手机号')
    db(enquiries).add({
      userId: user.id,
      carId: car.id,
      storeId: car.businessId,
      phone: text('phone'),
      hasOldCar: number('isOldId') === 1,
      at: schedule.now(),
    })
    const { ownerId } = db(stores).get(car.businessId)!
    if (ownerId && ownerId !== user.id) {
      const oldCar = number('isOldId') === 1 ? '，我有旧车出售' : ''
      const message = `您好，我想了解“${car.series}”（${car.price}万）的优惠价格${oldCar}。我的手机号：${text('phone')}`
      deliver(platform, { type: senderTypes.user, id: user.id }, { type: senderTypes.user, id: ownerId }, 1, message)
    }
    return ok(null, '提交成功')
  })

  api.post('/car/discount/user/list', 'user', ({ user, ...page }) =>
    rows(db(enquiries).list({ userId: user.id }).reverse(), page, ({ id, carId, storeId, phone, at }): CarPriceEnquiryRow => {
      const store = db(stores).get(storeId)!
      return {
        id,
        createTime: formatTime(at),
        phone,
        qmCarProduct: toSummary(db(cars).get(carId)!),
        business: { logoPic: store.logoPic, businessName: store.businessName, carNum: countOnSale(db, storeId), phone: store.phone },
      }
    }),
  )
}
