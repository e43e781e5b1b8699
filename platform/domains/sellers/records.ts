import { demoPictures } from '../../demoPictures'
import { table } from '../../records'
import { demoUser } from '../accounts/records'

/** A store of the takeout or the life services, as its owner's consoles see it. */
export interface LocalShop {
  id: number
  ownerId: number
  businessName: string
  logoPic: string
  /** Takeout: "1" food, "2" a pharmacy. */
  businessType: string
  /** 1 under review, 2 approved, 3 failed. */
  isAuditing: number
}

export interface WarehouseStore {
  id: number
  ownerId: number
  warehouseName: string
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

export const takeoutShops = table<LocalShop>('takeoutShops', () => [
  { ownerId: demoUser.seller, businessName: '林夏的小厨房', logoPic: demoPictures.shops[30]!, businessType: '1', isAuditing: 2 },
])

export const lifeShops = table<LocalShop>('lifeShops', () => [
  { ownerId: demoUser.seller, businessName: '林夏家政服务', logoPic: demoPictures.shops[31]!, businessType: '1', isAuditing: 2 },
])

export const warehouseStores = table<WarehouseStore>('warehouseStores', () => [
  { ownerId: demoUser.seller, warehouseName: '西湖自云仓' },
  { ownerId: demoUser.seller, warehouseName: '滨江自云仓' },
])

export const dealers = table<Dealer>('dealers', () => [
  { id: demoUser.seller, status: 1, name: '林夏', cardType: '身份证', card: '330106199003070028' },
])
