import type { BusinessCertification, UsedCarStore } from '@/api/carStores'
import { demoPictures } from '../../../demoPictures'
import { table } from '../../../records'
import { demoPosition } from '../../localShops/nearby'
import { demoUser, users } from '../../people/records'
import { demoStores } from '../catalogue'

export interface Store extends Omit<UsedCarStore, 'id' | 'carNum' | 'reason'> {
  id: number
  /** 0 for simulated stores. */
  ownerId: number
  state: BusinessCertification
  reason: string
}

export interface Employee {
  id: number
  storeId: number
  /** 0 for people without an account. */
  userId: number
  userName: string
  phone: string
}

/** A user's profile in the used-car market. */
export interface Profile {
  /** The user's id. */
  id: number
  userName: string
  pic: string
}

/** The store of the first demo account. */
export const DEMO_STORE = 1

/** The store of a demo car. Every fourth car belongs to the demo account's store, and three are sold by private people (0). */
export const demoStoreOf = (carId: number) => {
  if (carId % 24 === 11) return 0
  return carId % 4 === 1 ? DEMO_STORE : 2 + (carId % (demoStores.length - 1))
}

const streets = [
  '文三路',
  '古墩路',
  '天目山路',
  '莫干山路',
  '学院路',
  '教工路',
  '丰潭路',
  '文一西路',
  '余杭塘路',
  '西溪路',
  '萍水街',
  '留和路',
]

/** No real phone number has this prefix. */
const demoPhone = (kind: number, index: number) => `000-${kind}${String(index).padStart(6, '0')}`

export const stores = table<Store>('usedCarStores', () =>
  demoStores.map(({ id, name, logo }, index) => ({
    id,
    ownerId: id === DEMO_STORE ? demoUser.seller : 0,
    state: 1,
    reason: '',
    businessName: name,
    logoPic: logo,
    areaName: '浙江省杭州市',
    cityName: '杭州市',
    street: `西湖区${streets[index]}${100 + index * 37}号`,
    ...demoPosition(index * 2 + 1),
    phone: id === DEMO_STORE ? '13800000001' : demoPhone(5, index),
    licenseImageId: demoPictures.licences[0]!,
    idCard: demoPictures.identityCards[0]!,
    idCard1: demoPictures.identityCards[1]!,
    businessPic: logo,
    storeLeasePic: demoPictures.papers.lease,
  })),
)

const employeeNames = ['顾言', '秦朗', '叶青', '罗洋', '方可', '丁宁']
const colleagues = ['沈卓', '韩晓峰', '唐蕾', '马骏', '蒋欣怡', '邹凯', '郭子墨', '龙雪', '邱远', '宋词']

/** The demo dealer's staff fill more than one page. One of them is the demo buyer. */
export const employees = table<Employee>('usedCarEmployees', ({ db }) => [
  ...[demoUser.seller, demoUser.buyer].map((id, index) => {
    const { nickName, phone } = db(users).get(id)!
    return { id: 501 + index, storeId: DEMO_STORE, userId: id, userName: nickName, phone }
  }),
  ...colleagues.map((userName, index) => ({ id: 503 + index, storeId: DEMO_STORE, userId: 0, userName, phone: demoPhone(6, index) })),
  ...demoStores.slice(1).map(({ id }, index) => ({
    id: 601 + index,
    storeId: id,
    userId: 0,
    userName: employeeNames[index % employeeNames.length]!,
    phone: demoPhone(7, index),
  })),
])

export const profiles = table<Profile>('usedCarProfiles')
