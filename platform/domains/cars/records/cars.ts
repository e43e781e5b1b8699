import type { CarForm, CarSummary, UsedCarShelfStatus } from '@/api/cars'
import { table } from '../../../records'
import { toDay } from '../days'
import { brandOf, demoCars, demoSeries, modelsOf, odometerPicture, serviceBookPicture, type DemoCar, type Series } from '../catalogue'
import { demoUser } from '../../people/records'
import { DEMO_STORE, demoStoreOf } from './stores'

export interface Car extends Omit<CarForm, 'businessId'> {
  id: number
  /** The seller; 0 for simulated sellers. */
  userId: number
  /** 0 for a private seller's car. */
  businessId: number
  status: UsedCarShelfStatus
  reason: string
  newPrice: number
  /** Extra equipment of demo cars. The form does not ask for it. */
  equipment: string[]
  createdAt: number
  /** Whether the operator has approved the current version. */
  isApproved: boolean
  /** Deleted cars are kept, because reservations refer to them. */
  isDeleted?: boolean
}

const DAY = 24 * 3600_000
const YEAR = 365.25 * DAY

export const ageInYears = ({ firstRegist }: Pick<Car, 'firstRegist'>, now: number) =>
  Math.max(0, (now - new Date(firstRegist).getTime()) / YEAR)

export const seriesOf = ({ carId }: Pick<CarForm, 'carId'>): Series | undefined => demoSeries.find(({ id }) => id === Number(carId))

export const isOnSale = ({ status, isDeleted }: Car) => status === 1 && !isDeleted

/** The fields that every list row shows. */
export const toSummary = ({ carPic, series, firstRegist, mileage, registEare, price }: Car): CarSummary => ({
  carPic,
  series,
  firstRegist,
  mileage,
  registEare,
  price,
})

/** Cities of registration, and how their number plates begin. */
const registrationCities = [
  ['杭州市', '浙A'], ['杭州市', '浙A'], ['宁波市', '浙B'], ['上海市', '沪A'], ['杭州市', '浙A'], ['苏州市', '苏E'], ['绍兴市', '浙D'], ['南京市', '苏A'],
] as const // prettier-ignore
const letters = 'ABCDEFGHJKLMNPQRSTUVWXYZ'
const equipment = ['全景天窗', '倒车影像', '真皮座椅', '定速巡航', '无钥匙进入']

/** Ages in years, chosen so that every price and age filter finds cars. */
const ages = [1.2, 3.4, 0.6, 5.3, 2.1, 7.6, 4.2, 1.8, 9.4, 2.9, 6.5, 3.8, 12.3]

/** The demo dealer's cars that are off sale, in review or refused. All others are on sale. */
const notOnSale: Record<number, Partial<Pick<Car, 'status' | 'reason' | 'isApproved'>>> = {
  13: { status: 0 },
  25: { status: 2, isApproved: false },
  37: { status: 3, isApproved: false, reason: '中车辆照片与所填颜色不一致的' },
}

function makeCar({ id, series, colour, pictures, video }: DemoCar, now: number) {
  // Expensive cars are nearly new: older ones would leave the top price bands empty.
  const years = series.price > 55 ? 1.1 : ages[id % ages.length]!
  const bought = now - years * YEAR
  const newPrice = series.price || 45.8
  const businessId = demoStoreOf(id)
  const isOld = years > 5
  const [registEare, plate] = registrationCities[id % registrationCities.length]!
  const transfers = isOld ? 1 + (id % 2) : 0
  return {
    id,
    userId: businessId === DEMO_STORE ? demoUser.seller : 0,
    businessId,
    vin: `LOV${letters[id % 24]}${String(id * 7919).padStart(13, '0')}`,
    carNumber: `${plate}${letters[(id * 5) % 24]}${String(1000 + ((id * 613) % 9000))}`,
    brandId: series.brandId,
    brandName: brandOf(series).name,
    carId: series.id,
    series: modelsOf(series)[id % 3]!,
    year: `${new Date(bought).getFullYear()}款`,
    color: colour[0],
    seats: String(series.seats),
    transmission: series.displacement && id % 3 === 0 ? '手动挡' : '自动挡',
    fuelType: series.fuelType,
    structure: series.structure,
    firstRegist: toDay(bought),
    registEare,
    mileage: Number((years * (0.8 + (id % 7) * 0.15) + 0.1).toFixed(1)),
    mileageImg: odometerPicture,
    transfers,
    lastTransfers: transfers ? toDay(now - (years / 2) * YEAR) : '',
    strongInsuranceTime: toDay(now + (30 + ((id * 37) % 300)) * DAY),
    accident: isOld && id % 3 === 0 ? '剐蹭,换件' : '无',
    serviceHistory: ['4S店', '修理厂', '混合'][id % 3]!,
    maintenanceImg: id % 2 ? serviceBookPicture : '',
    insuranceImg: '',
    carPic: pictures.side,
    carImg: Object.values(pictures).join(','),
    carVideo: video,
    carCover: video && pictures.front,
    price: Number((newPrice * 0.9 * 0.86 ** years).toFixed(2)),
    bargaining: ['否', '是', '可小范围议价'][id % 3]!,
    status: 1 as const,
    reason: '',
    newPrice,
    equipment: [equipment[id % equipment.length]!],
    createdAt: now - (1 + ((id * 17) % 60)) * DAY,
    isApproved: true,
    ...notOnSale[id],
  }
}

export const cars = table<Car>('usedCars', ({ schedule }) => demoCars.map((car) => makeCar(car, schedule.now())))
