import { table } from '../../../records'
import { demoUser } from '../../people/records'
import { demoOrders } from './demoOrders'
import { products } from './goods'
import type { Order, OrderLine } from './orderTypes'
import type { GoodsKind } from './skus'

export type * from './orderTypes'

export interface BasketRow {
  /** Sent as `basketId`. */
  id: number
  kind: GoodsKind
  userId: number
  prodId: number
  skuId: number
  count: number
  isChecked: boolean
  /** Who led the buyer to the goods. */
  origin?: Pick<OrderLine, 'showcaseId' | 'liveId'>
}

export const orders = table<Order>('orders', demoOrders)

/** The demo buyer's basket holds goods of three shops. */
export const basketRows = table<BasketRow>('basketRows', ({ db }) => {
  const row = (shopId: number, at: number, count: number, isChecked: boolean) => {
    const product = db(products).list({ shopId })[at]!
    const sku = product.skuList.find(({ actualStocks }) => actualStocks > count)!
    return { kind: 'mall' as const, userId: demoUser.buyer, prodId: product.id, skuId: sku.id, count, isChecked }
  }
  return [row(12, 2, 2, false), row(12, 4, 1, true), row(8, 3, 1, false), row(1, 0, 1, true), row(1, 3, 1, false)]
})
