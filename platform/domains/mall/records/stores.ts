import type { Position } from '@/kit/device/location'
import type { WarehouseApplication, WarehouseApplyItem } from '@/api/warehouse'
import { demoPictures } from '../../../demoPictures'
import { table } from '../../../records'
import { demoUser } from '../../people/records'
import { locateAddress } from '../../places/map/regionsOnMap'

/** A cloud warehouse, where buyers pick up their goods. */
export interface WarehouseStore {
  id: number
  /** The user who runs it; 0 for the platform's own. */
  ownerId: number
  warehouseName: string
  phone: string
  picture: string
  city: string
  district: string
  street: string
  /** Absent when it can be derived from the address. */
  position?: Position
}

/** A user's application to become an agent. */
export interface Dealer {
  /** The user's id. */
  id: number
  /** 1 approved, 2 in review, 0 refused. */
  status: number
  name: string
  cardType: string
  card: string
}

/** Somebody who may pick up a user's warehouse goods. One person of each user is the default. */
export interface PickupRecord {
  id: number
  userId: number
  userName: string
  phone: string
  noCard: string
  isDefault: boolean
}

export const pickupPersons = table<PickupRecord>('pickupPersons', () => [
  { userId: demoUser.buyer, userName: '陈默', phone: '13800000002', noCard: '+86', isDefault: true },
  { userId: demoUser.buyer, userName: '林阿姨', phone: '13900000021', noCard: '+86', isDefault: false },
  { userId: demoUser.seller, userName: '林夏', phone: '13800000001', noCard: '+86', isDefault: true },
])

/** Their ids differ from those of the mall's shops. */
export const warehouseStores = table<WarehouseStore>('warehouseStores', () => {
  const hangzhou = { ownerId: 0, phone: '0571-88001234', city: '杭州市' }
  return [
    {
      id: 901,
      ...hangzhou,
      ownerId: demoUser.seller,
      warehouseName: '西湖自云仓',
      picture: demoPictures.shops[32]!,
      district: '西湖区',
      street: '文苑路66号',
    },
    {
      ...hangzhou,
      ownerId: demoUser.seller,
      warehouseName: '滨江自云仓',
      picture: demoPictures.shops[33]!,
      district: '滨江区',
      street: '江南大道1300号',
    },
    { ...hangzhou, warehouseName: '上城自云仓', picture: demoPictures.shops[34]!, district: '上城区', street: '清波街21号' },
    { ...hangzhou, warehouseName: '拱墅自云仓', picture: demoPictures.shops[35]!, district: '拱墅区', street: '运河路5号' },
  ]
})

/** A warehouse as its buyers see it. */
export function showWarehouse({
  id,
  warehouseName,
  phone,
  picture,
  city,
  district,
  street,
  position = locateAddress(city + district, street)!,
}: WarehouseStore) {
  const address = JSON.stringify({ province_name: '', city_name: city, area_name: district, street_name: street })
  return { id, shopId: id, businessName: warehouseName, storeBannerId: picture, phone, address, ...position }
}

export const dealers = table<Dealer>('dealers', () => [
  { id: demoUser.seller, status: 1, name: '林夏', cardType: '身份证', card: '330106199003070028' },
])

/** An application for a cloud warehouse. Once approved, the warehouse store gets the same id. */
export interface WarehouseApplicationRecord {
  id: number
  userId: number
  owner: Omit<WarehouseApplication, 'warehouses'>
  item: WarehouseApplyItem
  /** 1 in review, 2 approved, 0 refused. */
  isAuditing: '0' | '1' | '2'
  reason: string
  createdAt: number
}

export const warehouseApplicationRecords = table<WarehouseApplicationRecord>('warehouseProposals', ({ db, schedule }) => {
  const [idCard = '', idCard2 = ''] = demoPictures.identityCards
  const owner = {
    name: '林夏',
    idNumber: '330106199003070028',
    mobile: '13800000001',
    phoneCode: '+86',
    idCard,
    idCard2,
    licenseBusinessScope: '',
    licenseBusinessScopeName: '',
  }
  // One for every existing store, so that the next id is free in both tables.
  return db(warehouseStores)
    .list()
    .map(({ id, ownerId, warehouseName, picture, city, district, street }) => ({
      id,
      userId: ownerId,
      owner,
      item: {
        businessName: warehouseName,
        area: '200平方米',
        addressInfo: {
          province_id: 330000,
          province_name: '浙江省',
          city_id: 330100,
          city_name: city,
          area_id: 330106,
          area_name: district,
          street_id: '',
          street_name: '',
          info: street,
        },
        longitude: '',
        latitude: '',
        regionSelectIndex: 2,
        regionId: 330106,
        licenseBusinessScope: 100000,
        licenseBusinessScopeName: '食品零食',
        ownership: demoPictures.papers.property,
        storeBannerId: picture,
        images: picture,
      },
      isAuditing: '2' as const,
      reason: '',
      createdAt: schedule.now() - 200 * 24 * 3600_000,
    }))
})

/** A user who shares in the income of a region. */
export interface RegionPartner {
  /** The user's id. */
  id: number
  region: string
  /** The district whose orders count. */
  areaId: number
  level: number
  /** The account that receives the income. */
  bankName: string
  bankAccount: string
}

export const regionPartners = table<RegionPartner>('regionPartners', () => [
  { id: demoUser.seller, region: '杭州市西湖区', areaId: 330106, level: 3, bankName: '招商银行', bankAccount: '6225880100001234' },
])
