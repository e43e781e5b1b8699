/** Fills the cart for page tests. */
import { createPlatform, type Platform } from '~platform/index'
import { demoUser } from '~platform/domains/people/records'
import { products } from '~platform/domains/mall/records/goods'
import { basketRows } from '~platform/domains/mall/records/orders'

interface Line {
  prodId: number
  /** Which unit of the product, the first when absent. */
  unit?: number
  price: number
  count?: number
  isSelected?: boolean
  stock?: number
}

/** A platform on which the demo buyer's cart holds these lines, in this order, and no others. */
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

/** A platform on which the demo agent's basket holds these lines, and no others. Agents pay a price of their own: 85 for 100. */
export function createAgencyBasket(lines: Line[]): Platform {
  const platform = createCart(lines)
  for (const row of platform.db(basketRows).list()) Object.assign(row, { kind: 'dealer', userId: demoUser.seller })
  for (const { prodId, price } of lines) platform.db(products).need(prodId, '').price = price
  return platform
}
