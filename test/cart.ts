/** Fills the cart for page tests. */
import { createPlatform, type Platform } from '~platform/index'
import { demoUser } from '~platform/domains/people/records'
import { products } from '~platform/domains/mall/records/goods'
import { basketRows } from '~platform/domains/mall/records/orders'

interface Line {
  prodId: number
  /** Index of the SKU, 0 by default. */
  unit?: number
  price: number
  count?: number
  isSelected?: boolean
  stock?: number
}

/** Creates a platform where the demo buyer's cart holds exactly these lines, in this order. */
export function createCart(lines: Line[]): Platform {
  const platform = createPlatform()
  const rows = platform.db(basketRows)
  rows.removeAll(() => true)
  // The cart shows the newest line first.
  for (const { prodId, unit = 0, price, count = 1, isSelected = false, stock = 9 } of lines.toReversed()) {
    const sku = platform.db(products).need(prodId, '').skuList[unit]!
    Object.assign(sku, { price, actualStocks: stock })
    rows.add({ kind: 'mall', userId: demoUser.buyer, prodId, skuId: sku.id, count, isChecked: isSelected })
  }
  return platform
}

/**
 * Creates a platform where the demo agent's basket holds exactly these lines. Agents have their own prices: 85 instead of 100.
 */
export function createAgencyBasket(lines: Line[]): Platform {
  const platform = createCart(lines)
  for (const row of platform.db(basketRows).list()) Object.assign(row, { kind: 'dealer', userId: demoUser.seller })
  for (const { prodId, price } of lines) platform.db(products).need(prodId, '').price = price
  return platform
}
