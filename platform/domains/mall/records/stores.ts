import { demoPictures } from '../../../demoPictures'
import { table } from '../../../records'
import { demoUser } from '../../people/records'

/** A place of the cloud warehouse, where buyers pick their goods up. */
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
}

/** A user's application to sell as an agent. */
export interface Dealer {
  /** The user's id. */
  id: number
  /** 1 approved; 0 and 2 are open or refused applications. */
  status: number
  name: string
  cardType: string
  card: string
}

/** Their ids are none of the mall's shops. */
export const warehouseStores = table<WarehouseStore>('warehouseStores', () => {
  const hangzhou = { ownerId: 0, phone: '0571-88001234', city: '杭州市' }
  return [
    { id: 901, ...hangzhou, ownerId: demoUser.seller, warehouseName: '西湖自云仓', picture: demoPictures.shops[32]!, district: '西湖区', street: '文苑路66号' },
    { ...hangzhou, ownerId: demoUser.seller, warehouseName: '滨江自云仓', picture: demoPictures.shops[33]!, district: '滨江区', street: '江南大道1300号' },
    { ...hangzhou, warehouseName: '上城自云仓', picture: demoPictures.shops[34]!, district: '上城区', street: '清波街21号' },
    { ...hangzhou, warehouseName: '拱墅自云仓', picture: demoPictures.shops[35]!, district: '拱墅区', street: '运河路5号' },
  ]
})

export const dealers = table<Dealer>('dealers', () => [
  { id: demoUser.seller, status: 1, name: '林夏', cardType: '身份证', card: '330106199003070028' },
])

/** A user who shares in the income of a region. */
export interface RegionPartner {
  /** The user's id. */
  id: number
  region: string
  level: number
}

export const regionPartners = table<RegionPartner>('regionPartners', () => [{ id: demoUser.seller, region: '杭州市西湖区', level: 3 }])
