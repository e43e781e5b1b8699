import type { Position } from '@/kit/device/location'
import type { Platform } from '../../platform'
import { table, type Records, type TableDefinition } from '../../records'
import type { Cents } from '../money/cents'
import type { MenuCategory } from './categories'
import type { ShopOffer } from './coupons'
import type { Review } from './reviews'

/** A shop of takeout or life services, with the field names of its owner's console. */
export interface LocalShop extends Position {
  id: number
  /** 0 for a simulated shop. */
  ownerId: number
  /** A copy of a demo shop in another town. */
  isCopy?: boolean
  businessName: string
  logoPic: string
  businessType: string
  /** 1 under review, 2 approved, 3 refused. */
  isAuditing: number
  /** Why it was refused. */
  reason?: string
  background?: string
  phone?: string
  /** "09:30-21:00"; "00:00-24:00" means that the shop never closes. */
  workTime?: string
  /** Empty if the address follows from the position. */
  address?: string
  /** Picture addresses joined with ",". */
  licenseImageId?: string
  imgFront?: string
  imgLobby?: string
}

/** Prices are in yuan, as consoles send them. */
export interface LocalSku {
  id: number
  properties: string
  skuName: string
  price: number
  oriPrice?: number
  pic: string
  actualStocks: number
  /** Kilogrammes. */
  weight?: number
}

export interface LocalGoods {
  id: number
  shopId: number
  prodName: string
  pic: string
  price: number
  oriPrice?: number
  /** The category in the shop's own menu: only one, despite the name. */
  shopCategoryIds: number
  soldNum: number
  /** 1 on sale. */
  status: number
  skuList: LocalSku[]
}

/** Everything in which takeout and the life services differ, for the code that they share. */
export interface Family {
  name: 'takeout' | 'life'
  /** Path prefix of the buyers' endpoints. */
  prefix: '/takeout' | '/city'
  shops: TableDefinition<LocalShop>
  goods: TableDefinition<LocalGoods>
  categories: TableDefinition<MenuCategory>
  reviews: TableDefinition<Review>
  offers: TableDefinition<ShopOffer>
  /** How far a shop serves its customers, in kilometres. */
  serviceRadiusOf: (platform: Platform, shop: LocalShop) => number
  /** A shop as the buyers' lists show it, with its distance from `place`. */
  showShop: (platform: Platform, shop: LocalShop, place?: Position) => object
  /** Further fields of goods in the basket, which only this family has. */
  showBasketGoods: (goods: LocalGoods) => object
  /** Completes the copy of a demo shop with records that only this family has. */
  copyFamilyRecords: (db: Records, modelId: number, shopId: number) => void
}

/** The id of a specification contains the id of its goods. */
export const skuIdOf = (goodsId: number, index: number) => goodsId * 1000 + index

export function findSku({ db }: Pick<Platform, 'db'>, { goods }: Pick<Family, 'goods'>, skuId: number) {
  const found = db(goods).get(Math.floor(skuId / 1000))
  const sku = found?.skuList.find(({ id }) => id === skuId)
  return found && sku && { goods: found, sku }
}

export interface BasketRow {
  id: number
  family: Family['name']
  userId: number
  shopId: number
  skuId: number
  count: number
}

export const localBaskets = table<BasketRow>('localBaskets')

export interface OrderLine {
  id: number
  goodsId: number
  skuId: number
  prodName: string
  skuName: string
  pic: string
  num: number
  /** For one piece. */
  price: Cents
  /** The line's share of the coupon. */
  discount: Cents
  refunded: Cents
  /** How many pieces were refunded. */
  returned: number
}

/** The fields that orders of both families share. */
export interface LocalOrderRecord {
  id: number
  userId: number
  shopId: number
  orderNumber: string
  /** Shared by orders that are paid together. */
  checkoutNumber: string
  lines: OrderLine[]
  /** Packing, delivery and the like. */
  fees: Cents
  couponId: number
  remark: string
  pay: 'open' | 'paid' | 'cancelled' | 'late'
  /** 1 WeChat Pay, 2 Alipay, 3 the balance alone. */
  payWay: 1 | 2 | 3
  paidByApp: Cents
  refunded: Cents
  /** The request that created the order, by which a repeated request is recognised. */
  signature: string
  isReviewed: boolean
  createdAt: number
  paidAt: number
}
