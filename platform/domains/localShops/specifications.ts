import type { Platform } from '../../platform'
import type { TableDefinition } from '../../records'
import type { Role } from '../../tokens'
import type { ShopSpecification } from '../mall/records/shopSettings'
import { serveSpecifications } from '../mall/seller/specifications'
import type { Family, LocalSku } from './records'

interface SpecificationConsoleOptions {
  family: Family
  specifications: TableDefinition<ShopSpecification>
  role: Role
  /** Path prefix of its endpoints, such as "/wmstore/takeout". */
  base: string
}

/** "3:12;7:40;" as pairs of ids. */
const readProperties = ({ properties }: LocalSku) =>
  properties
    .split(';')
    .filter(Boolean)
    .map((part) => part.split(':').map(Number) as [specificationId: number, valueId: number])

/** The specifications that a shop keeps in its console. */
export const serveSpecificationConsole = (platform: Platform, { family, ...console }: SpecificationConsoleOptions) =>
  serveSpecifications(platform, {
    ...console,
    deleteMethod: 'delete',
    findProductUsing: (shopId, matches) =>
      platform
        .db(family.goods)
        .find((goods) => goods.shopId === shopId && goods.skuList.flatMap(readProperties).some((pair) => matches(...pair))),
  })
