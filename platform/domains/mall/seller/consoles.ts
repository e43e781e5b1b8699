/*
 * Describes the two seller consoles as data, so that the code serving their endpoints can take one
 * description and find the right role, paths and tables in it.
 */
import type { TableDefinition } from '../../../records'
import type { Role } from '../../../tokens'
import { products, warehouseProducts, type Product } from '../records/goods'
import { shopSpecifications, warehouseSpecifications, type ShopSpecification } from '../records/shopSettings'

/** What differs between the consoles of mall stores and warehouse stores. */
export interface StoreConsole {
  kind: 'mall' | 'warehouse'
  /**
   * Intersecting with `Role` keeps the value usable wherever a role is expected, while allowing
   * only these two.
   */
  role: Role & ('store' | 'warehouseStore')
  /** Path prefix of its endpoints. */
  prefix: string
  goods: TableDefinition<Product>
  specifications: TableDefinition<ShopSpecification>
  prodType: 1 | 2
}

/**
 * Each entry's goods and specifications must belong to its `kind`, since handlers take them
 * together.
 */
export const consoles: StoreConsole[] = [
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
