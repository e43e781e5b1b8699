import type { CarForm, CarSummary, UsedCarShelfStatus } from '@/api/cars'
import { table } from '../../../records'
import { toDay } from '../days'
import { brandOf, demoCars, demoSeries, modelsOf, odometerPicture, serviceBookPicture, type DemoCar, type Series } from '../catalogue'
import { demoUser } from '../../people/records'
import { DEMO_STORE, demoStoreOf } from './stores'

export interface Car extends Omit<CarForm, 'businessId'> {
  id: number
  /** Who sells it; 0 for the stores that the platform plays. */
  userId: number
  /** 0 for a private seller's car. */
  businessId: number
  status: UsedCarShelfStatus
  reason: string
  newPrice: number
  /** What it is fitted with; the form doesn't ask. */
  equipment: string[]
  createdAt: number
  /** Whether the operator has agreed to it as it is now. */
  isApproved: boolean
  /** Kept for those who have booked it. */
  isDeleted?: boolean
}

const DAY = 24 * 3600_000
const YEAR = 365.25 * DAY

export const yearsOf = ({ firstRegist }: Pick<Car, 'firstRegist'>, now: number) =>
  Math.max(0, (now - new Date(firstRegist).getTime()) / YEAR)

export const seriesOf = ({ carId }: Pick<CarForm, 'carId'>): Series | undefined => demoSeries.find(({ id }) => id === Number(carId))

export const isOnSale = ({ status, isDeleted }: Car) => status === 1 && !isDeleted

/** The short form that rows of every list hold. */
export const toSummary = ({ carPic, series, firstRegist, mileage, registEare, price }: Car): CarSummary => ({
  carPic,
  series,
  firstRegist,
  mileage,
  registEare,
  price,
})

/** Where cars are registered, and how their number plates begin. */
const places = [
  ['杭州市', '浙A'], ['杭州市', '浙A'], ['宁波市', '浙B'], ['上海市', '沪A'], ['杭州市', '浙A'], ['苏州市', '苏E'], ['绍兴市', '浙D'], ['南京市', '苏A'],
] as const // prettier-ignore
const letters = 'ABCDEFGHJKLMNPQRSTUVWXYZ'
const equipment = ['全景天窗', '倒车影像', '真皮座椅', '定速巡航', '无钥匙进入']

/** Ages in years: each price band and each age of the filters has examples. */
const ages = [1.2, 3.4, 0.6, 5.3, 2.1, 7.6, 4.2, 1.8, 9.4, 2.9, 6.5, 3.8, 12.3]

/** What the demo dealer's cars show of the shelf; all others are on sale. */
const shelf: Record<number, Partial<Pick<Car, 'status' | 'reason' | 'isApproved'>>> = {
  13: { status: 0 },
  25: { status: 2, isApproved: false },
  37: { status: 3, isApproved: false, reason: '中车辆照片与所填颜色不一致的' },
}

function makeCar({ id, series, colour, pictures, video }: DemoCar, now: number) {
  // The dearest ones are young, or none would cost that much.
  const years = series.price > 55 ? 1.1 : ages[id % ages.length]!
  const bought = now - years * YEAR
  const newPrice = series.price || 45.8
  const businessId = demoStoreOf(id)
  const isOld = years > 5
  const [registEare, plate] = places[id % places.length]!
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
    ...shelf[id],
  }
}

export const cars = table<Car>('usedCars', ({ schedule }) => demoCars.map((car) => makeCar(car, schedule.now())))
