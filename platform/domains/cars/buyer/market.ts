import type { CarRow, CarSeries, UsedCar } from '@/api/cars'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import type { User } from '../../people/records'
import { bodyPicture, carBodies, carFuels, demoBrands, demoCars, demoSeries, modelsOf, type CarBody, type Series } from '../catalogue'
import { cars, toSummary, type Car } from '../records/cars'
import { favourites } from '../records/buyerActivity'
import { reservations } from '../records/reservations'
import { archiveOf, headlineOf, infoOf, parametersOf } from './carFacts'
import { filterGroups, findCars } from './search'
import { tagsOf } from './tags'

export const toRow = (car: Car): CarRow => ({ id: car.id, ...toSummary(car) })

/** The tabs of the brand page that list a series. */
const typesOf = ({ structure, fuelType }: Series) => [
  ...({ 轿车: ['轿车'], 旅行车: ['轿车'], SUV: ['SUV'], 越野车: ['SUV'], 皮卡: ['皮卡'] }[structure as string] ?? []),
  ...(fuelType === '电动' || fuelType === '插电式混合动力' ? ['新能源'] : []),
]

const toSeries = (series: Series): CarSeries => ({
  id: series.id,
  name: series.name,
  pic: demoCars.find((car) => car.series === series)!.pictures.side,
  price: series.price || null,
  types: typesOf(series),
})

const toOption = (group: string, name: string) => {
  if (group === '变速箱') return { boxName: name }
  return group === '级别' ? { name, logo: bodyPicture(name as CarBody) } : { name }
}

/** These fields identify the owner or help to clone the car, so users other than its seller get them empty. */
const hiddenFields = { vin: '', carNumber: '', mileageImg: '', maintenanceImg: '', insuranceImg: '' }

function toCar({ db, schedule }: Platform, car: Car, user: User): UsedCar {
  const { userId, isApproved: _approved, isDeleted: _deleted, createdAt: _created, equipment: _equipment, businessId, ...shown } = car
  const favourite = db(favourites).find({ userId: user.id, carId: car.id })
  return {
    ...shown,
    ...(userId !== user.id && hiddenFields),
    // Private sellers have no store.
    ...(businessId && { businessId }),
    tags: tagsOf(car, schedule.now()).join(','),
    archive: archiveOf(car),
    parameter: headlineOf(car),
    isFavorite: favourite ? '1' : '0',
    favoriteId: favourite?.id ?? null,
  }
}

export function serveCarMarket(platform: Platform) {
  const { api, db, schedule } = platform

  /** A car that has not been approved is visible only to its seller and to users with a reservation for it. */
  function need({ text, user }: Pick<Call<'user'>, 'text' | 'user'>): Car {
    const car = db(cars).need(text('id'), '车辆不存在')
    if (!car.isApproved && car.userId !== user.id && !db(reservations).find({ userId: user.id, carId: car.id }))
      throw refuse(car.status === 2 ? '该车辆正在审核中，暂时无法查看' : '该车辆已下架')
    return car
  }

  api.post('/car/brand/list', 'user', () => ok(demoBrands))

  api.post('/car/series/list', 'user', ({ number }) =>
    rows(
      demoSeries.filter(({ brandId }) => brandId === number('brandId')),
      { pageNum: 1, pageSize: 1000 },
      toSeries,
    ),
  )

  api.post('/car/get/sysCar', 'user', ({ number, ...page }) => {
    const names = demoSeries.filter(({ brandId }) => brandId === number('brandId')).flatMap(modelsOf)
    return rows(names, page, (name) => ({ name }))
  })

  api.post('/car/select/list', 'user', () =>
    ok(filterGroups.map(({ name, options }, index) => ({ id: index + 1, name, child: options.map((option) => toOption(name, option)) }))),
  )

  api.get('/car/parameter/gearbox', 'user', () => ok(['手动挡', '自动挡'].map((boxName) => ({ boxName }))))
  api.get('/car/parameter/emission', 'user', () => ok(carFuels.map((fuelType) => ({ fuelType }))))
  api.get('/car/parameter/type', 'user', () => ok(carBodies.map((name) => ({ name }))))
  api.get('/car/parameter/accident', 'user', () => ok(['无', '剐蹭', '换件', '钣金', '追尾', '泡水', '火烧'].map((name) => ({ name }))))

  api.post('/car/list', 'user', (call) => ok(rows(findCars(db(cars).list(), call, schedule.now()), call, toRow).rows))

  api.get('/car/:id', 'user', (call) => ok(toCar(platform, need(call), call.user)))
  api.get('/car/info/:id', 'user', (call) => ok(infoOf(need(call), schedule.now())))
  api.get('/car/parameter/:id', 'user', (call) => ok(parametersOf(need(call))))
}
