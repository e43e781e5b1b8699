/** Goods as windows show them. Those that can be picked and those that stand in a window are told by different fields. */
import type { ShowcaseEntry, ShowcaseGoods } from '@/api/showcase'
import type { Amount } from '@/api/values'
import { divideDecimal, multiplyDecimal } from '@/core/money'
import { type Id } from '@/core/request'

export type WindowRecord = Pick<ShowcaseGoods, 'id' | 'prodName' | 'pic' | 'price'> &
  Partial<Omit<ShowcaseGoods, 'id' | 'prodName' | 'pic' | 'price'>> &
  Partial<Pick<ShowcaseEntry, 'prodId' | 'earn' | 'businessName'>>

/** The first that holds anything; 0 does. */
const firstOf = <Value>(...values: Value[]) => values.find((value) => value !== undefined && value !== null && value !== '')

/** The id of an entry is its own; its goods are named beside it. */
export const goodsIdOf = ({ prodId, id }: Pick<WindowRecord, 'id' | 'prodId'>): Id => firstOf(prodId, id)!
export const shopIdOf = ({ shopId, businessId }: WindowRecord) => firstOf(shopId, businessId)
export const shopNameOf = ({ shopName, storeName, businessName }: WindowRecord) => firstOf(shopName, storeName, businessName) ?? ''
export const ratioOf = ({ liveRatio, distribution }: Pick<WindowRecord, 'liveRatio' | 'distribution'>) =>
  firstOf(liveRatio, distribution) ?? 0

/** What one sale brings, in yuan. */
export const estimateEarning = (price: Amount | undefined, ratio: Amount | undefined): number =>
  multiplyDecimal(price, divideDecimal(ratio, 100), 2)

export const earningOf = (goods: WindowRecord): Amount => firstOf(goods.earn, estimateEarning(goods.price, ratioOf(goods)))!
