import type { Position } from '@/kit/device/location'
import type { Platform } from '../../platform'
import { table, type Records, type TableOf } from '../../records'
import type { Cents } from '../money/cents'
import type { MenuCategory } from './categories'
import type { ShopOffer } from './coupons'
import type { Review } from './reviews'

/** A shop that sells on the spot, of takeout or of the life services. Its owner's console reads the record as it is. */
export interface LocalShop extends Position {
  id: number
  /** 0 for a shop that the platform plays. */
  ownerId: number
  /** A demo shop that was opened for people in another town. */
  isElsewhere?: boolean
  businessName: string
  logoPic: string
  businessType: string
  /** 1 under review, 2 approved, 3 refused. */
  isAuditing: number
  /** Why it was refused. */
  reason?: string
  background?: string
  phone?: string
  /** "09:30-21:00"; from midnight to midnight it never closes. */
  workTime?: string
  /** Empty where the platform finds it by the position. */
  address?: string
  /** Addresses joined with ",". */
  licenseImageId?: string
  imgFront?: string
  imgLobby?: string
}

/** Prices are yuan, as consoles send them. */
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
  /** The category in the shop's own menu: one, in spite of the name. */
  shopCategoryIds: number
  soldNum: number
  /** 1 on sale. */
  status: number
  skuList: LocalSku[]
}

/** What tells takeout and the life services apart. */
export interface Family {
  name: 'takeout' | 'life'
  /** What its buyers' addresses begin with. */
  prefix: '/takeout' | '/city'
  shops: TableOf<LocalShop>
  goods: TableOf<LocalGoods>
  categories: TableOf<MenuCategory>
  reviews: TableOf<Review>
  offers: TableOf<ShopOffer>
  /** How far a shop serves its customers, in kilometres. */
  reachOf: (platform: Platform, shop: LocalShop) => number
  /** A shop as its buyers' lists show it, seen from a place. */
  showShop: (platform: Platform, shop: LocalShop, place?: Position) => object
  /** A basket's goods, with what only this family tells of them. */
  showBasketGoods: (goods: LocalGoods) => object
  /** Gives a new demo shop what only this family's shops have, as another one has it. */
  furnish: (db: Records, modelId: number, shopId: number) => void
}

/** The id of a specification tells its goods. */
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

/** One line of an order. */
export interface OrderLine {
  id: number
  goodsId: number
  skuId: number
  prodName: string
  skuName: string
  pic: string
  num: number
  /** For one. */
  price: Cents
  /** The line's share of the coupon. */
  discount: Cents
  refunded: Cents
  /** How many of them were refunded. */
  returned: number
}

/** What orders of both families share. */
export interface LocalOrderRecord {
  id: number
  userId: number
  shopId: number
  orderNumber: string
  /** Orders that are paid together share it. */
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
  /** What was asked for: asked for again, it gives the same orders. */
  signature: string
  isReviewed: boolean
  createdAt: number
  paidAt: number
}
