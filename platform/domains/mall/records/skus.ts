import type { OrderGoodsInfo } from '@/api/orders'
import type { DataContext, TableDefinition } from '../../../records'
import { products, toAgencyGoods, MAX_SKUS_PER_PRODUCT, warehouseProducts, type Product, type Sku } from './goods'
import { toCents, toYuan } from '../../money/cents'

/**
 * The three kinds of goods, each with its own basket and orders. `warehouse` stands for the cloud warehouses, `dealer` for the
 * agency.
 */
export type GoodsKind = 'mall' | 'warehouse' | 'dealer'

/** The goods of each kind. `asSold` applies the prices of that kind. */
export const catalogues: Record<GoodsKind, { goods: TableDefinition<Product>; asSold: (product: Product) => Product }> = {
  mall: { goods: products, asSold: (product) => product },
  warehouse: { goods: warehouseProducts, asSold: (product) => product },
  dealer: { goods: products, asSold: toAgencyGoods },
}

/** A SKU and its product, with the prices of one kind of goods. */
export interface FoundSku {
  product: Product
  sku: Sku
  /** The stored record, which holds the stock. */
  storedSku: Sku
}

export function findSku({ db }: Pick<DataContext, 'db'>, kind: GoodsKind, skuId: number): FoundSku | undefined {
  const { goods, asSold } = catalogues[kind]
  const found = db(goods).get(Math.floor(skuId / MAX_SKUS_PER_PRODUCT))
  const storedSku = found?.skuList.find(({ id }) => id === skuId)
  if (!found || !storedSku) return undefined
  const product = asSold(found)
  return { product, sku: product.skuList.find(({ id }) => id === skuId)!, storedSku }
}

/** Goods as an order stores them. */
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
