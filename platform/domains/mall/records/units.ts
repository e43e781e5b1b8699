import type { OrderGoodsInfo } from '@/api/orders'
import type { Ground, TableOf } from '../../../records'
import { products, toAgencyGoods, UNITS_A_PRODUCT, warehouseProducts, type Product, type Sku } from './goods'
import { toCents, toYuan } from '../../money/cents'

/** The three kinds of goods, each with a basket and orders of its own. */
export type Kind = 'mall' | 'warehouse' | 'dealer'

/** The goods of a kind, with their prices there. */
export const shelves: Record<Kind, { goods: TableOf<Product>; asSold: (product: Product) => Product }> = {
  mall: { goods: products, asSold: (product) => product },
  warehouse: { goods: warehouseProducts, asSold: (product) => product },
  dealer: { goods: products, asSold: toAgencyGoods },
}

/** A unit of goods with what it costs to buyers of a kind. */
export interface FoundSku {
  product: Product
  sku: Sku
  /** The shelf's own record, which keeps the stock. */
  kept: Sku
}

export function findSku({ db }: Pick<Ground, 'db'>, kind: Kind, skuId: number): FoundSku | undefined {
  const { goods, asSold } = shelves[kind]
  const found = db(goods).get(Math.floor(skuId / UNITS_A_PRODUCT))
  const kept = found?.skuList.find(({ id }) => id === skuId)
  if (!found || !kept) return undefined
  const product = asSold(found)
  return { product, sku: product.skuList.find(({ id }) => id === skuId)!, kept }
}

/** The goods as an order keeps them. */
export const toGoodsInfo = ({ product, sku }: FoundSku, num: number): OrderGoodsInfo => ({
  prodId: product.id,
  prodName: product.prodName,
  skuId: sku.id,
  skuName: sku.skuName,
  skuPrice: toYuan(toCents(sku.price)),
  skuPic: sku.pic || product.pic,
  skuNum: num,
  storeId: product.shopId,
})
