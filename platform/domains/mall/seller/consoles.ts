import type { TableOf } from '../../../records'
import type { Role } from '../../../tokens'
import { products, warehouseProducts, type Product } from '../records/goods'
import { shopSpecifications, warehouseSpecifications, type ShopSpecification } from '../records/shopBooks'

/** The consoles of mall stores and of warehouse stores are twins: what they differ in. */
export interface Console {
  kind: 'mall' | 'warehouse'
  role: Role & ('store' | 'warehouseStore')
  /** Before its addresses. */
  prefix: string
  goods: TableOf<Product>
  specifications: TableOf<ShopSpecification>
  /** As goods name it. */
  prodType: 1 | 2
}

export const consoles: Console[] = [
  { kind: 'mall', role: 'store', prefix: '/store', goods: products, specifications: shopSpecifications, prodType: 1 },
  {
    kind: 'warehouse',
    role: 'warehouseStore',
    prefix: '/warehousestore',
    goods: warehouseProducts,
    specifications: warehouseSpecifications,
    prodType: 2,
  },
]
