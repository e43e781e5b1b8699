/** Reads goods that can be added to a shop window, and entries of a window. The two have different fields. */
import type { ShowcaseEntry, ShowcaseGoods } from '@/api/showcase'
import type { Amount } from '@/api/values'
import { divideDecimal, multiplyDecimal } from '@/core/money'
import { type Id } from '@/core/request'

export type WindowRecord = Pick<ShowcaseGoods, 'id' | 'prodName' | 'pic' | 'price'> &
  Partial<Omit<ShowcaseGoods, 'id' | 'prodName' | 'pic' | 'price'>> &
  Partial<Pick<ShowcaseEntry, 'prodId' | 'earn' | 'businessName'>>

/** The first value that is not empty. 0 counts as a value. */
const firstOf = <Value>(...values: Value[]) => values.find((value) => value !== undefined && value !== null && value !== '')

/** An entry of a window has its own `id`. Its goods are identified by `prodId`. */
export const goodsIdOf = ({ prodId, id }: Pick<WindowRecord, 'id' | 'prodId'>): Id => firstOf(prodId, id)!
export const shopIdOf = ({ shopId, businessId }: WindowRecord) => firstOf(shopId, businessId)
export const shopNameOf = ({ shopName, storeName, businessName }: WindowRecord) => firstOf(shopName, storeName, businessName) ?? ''
export const ratioOf = ({ liveRatio, distribution }: Pick<WindowRecord, 'liveRatio' | 'distribution'>) =>
  firstOf(liveRatio, distribution) ?? 0

/** The commission for one sale, in yuan. `ratio` is in per cent. */
export const estimateEarning = (price: Amount | undefined, ratio: Amount | undefined): number =>
  multiplyDecimal(price, divideDecimal(ratio, 100), 2)

export const earningOf = (goods: WindowRecord): Amount => firstOf(goods.earn, estimateEarning(goods.price, ratioOf(goods)))!
