import type { CarForm } from '@/api/cars'
import type { UsedCarStoreCar } from '@/api/carStores'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import type { User } from '../../people/records'
import { brandOf } from '../catalogue'
import { cars, seriesOf, type Car } from '../records/cars'
import { approvedStoreOf } from './stores'

const REVIEW_DELAY = 6000

const fields = [
  'vin', 'carNumber', 'brandId', 'brandName', 'carId', 'series', 'year', 'color', 'seats', 'transmission', 'fuelType', 'structure', 'firstRegist',
  'registEare', 'mileage', 'mileageImg', 'transfers', 'lastTransfers', 'strongInsuranceTime', 'accident', 'serviceHistory', 'maintenanceImg',
  'insuranceImg', 'carImg', 'carPic', 'carVideo', 'carCover', 'price', 'bargaining',
] as const // prettier-ignore

/** The limits of the app's form. */
const maxLengths: Partial<Record<keyof CarForm, number>> = { vin: 30, carNumber: 30, series: 50, year: 30, color: 30 }

function readForm({ text, pick }: Pick<Call, 'text' | 'pick'>): Omit<CarForm, 'businessId'> {
  const series = seriesOf({ carId: text('carId') })
  if (!series || String(series.brandId) !== text('brandId')) throw refuse('请选择汽车品牌/车系')
  const required = ['vin', 'carNumber', 'series', 'firstRegist', 'registEare', 'mileage', 'carImg', 'price', 'bargaining']
  if (required.some((field) => !text(field))) throw refuse('车辆信息不完整，请检查后重新提交')
  if (Object.entries(maxLengths).some(([field, most]) => text(field).length > most)) throw refuse('车辆信息过长，请精简后重新提交')
  if (!(Number(text('price')) >= 0) || !(Number(text('mileage')) >= 0)) throw refuse('车辆价格或里程格式不正确')
  const form = pick<CarForm>(...fields) as Omit<CarForm, 'businessId'>
  return { ...form, brandId: series.brandId, brandName: brandOf(series).name, carId: series.id, price: Number(text('price')) }
}

/** A seller's cars: publishing, editing, review, and putting them on and off sale. */
export function serveSellersCars({ api, db, schedule }: Platform) {
  const needOwn = (id: string, user: User) => db(cars).need(id, '车辆不存在', { userId: user.id, isDeleted: undefined })

  /** Cancels a pending review, by car id. */
  const cancelReview = new Map<number, () => void>()

  function review(car: Car) {
    cancelReview.get(car.id)?.()
    Object.assign(car, { status: 2, reason: '', isApproved: false })
    const cancel = schedule.after(REVIEW_DELAY, () => {
      const isRefused = [car.vin, car.carNumber, car.year, car.color].some((text) => String(text).includes('拒绝'))
      Object.assign(car, isRefused ? { status: 3, reason: '中车辆照片与所填信息不一致的' } : { status: 1, isApproved: true })
    })
    cancelReview.set(car.id, cancel)
  }

  api.post('/car', 'user', (call) => {
    const { user } = call
    if (!user.realName) throw refuse('请先进行实名认证')
    const form = readForm(call)
    const store = approvedStoreOf(db, user)
    if (call.text('businessId') && call.number('businessId') !== store?.id) throw refuse('店铺不存在')
    const car = db(cars).add({
      ...form,
      userId: user.id,
      // A dealer's car always belongs to the store, whichever page opened the form.
      businessId: store?.id ?? 0,
      newPrice: seriesOf(form)!.price || Number(form.price),
      equipment: [],
      status: 2,
      reason: '',
      createdAt: schedule.now(),
      isApproved: false,
    })
    review(car)
    return ok(car.id, '发布成功，请等待管理员审核')
  })

  api.put('/car', 'user', (call) => {
    const car = needOwn(call.text('id'), call.user)
    const form = readForm(call)
    // The seller may have corrected the model.
    Object.assign(car, form, { newPrice: seriesOf(form)!.price || car.newPrice, createdAt: schedule.now() })
    review(car)
    return ok(null, '编辑成功，请等待管理员审核')
  })

  api.post('/car/business/prod/list', 'user', ({ user, text, number, ...page }) => {
    const store = approvedStoreOf(db, user)?.id ?? 0
    if (text('businessId') && number('businessId') !== store) throw refuse('店铺不存在')
    const own = db(cars)
      .list(
        (car) =>
          car.userId === user.id &&
          !car.isDeleted &&
          car.series.toLowerCase().includes(text('keyword').toLowerCase()) &&
          (!text('status') || car.status === number('status')),
      )
      .sort((a, b) => b.createdAt - a.createdAt)
    return rows(own, page, ({ id, carPic, series, price, status, reason }): UsedCarStoreCar => ({
      id,
      carPic,
      series,
      price,
      status,
      reason,
    }))
  })

  api.post('/car/business/prod/launch', 'user', ({ user, text }) => {
    const car = needOwn(text('id'), user)
    if (car.status !== 0) throw refuse('该车辆不在下架状态')
    // A car that has not been approved is reviewed first.
    if (car.isApproved) car.status = 1
    else review(car)
    return ok(null)
  })

  api.post('/car/business/prod/isLaunch', 'user', ({ user, text }) => {
    const car = needOwn(text('id'), user)
    if (car.status !== 1 && car.status !== 2) throw refuse('该车辆已下架')
    cancelReview.get(car.id)?.()
    car.status = 0
    return ok(null)
  })

  api.delete('/car/business/prod/:id', 'user', ({ user, text }) => {
    const car = needOwn(text('id'), user)
    cancelReview.get(car.id)?.()
    Object.assign(car, { isDeleted: true, status: 0 })
    return ok(null)
  })
}
