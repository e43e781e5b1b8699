import type { Platform } from '../../platform'
import type { TableOf } from '../../records'
import type { Role } from '../../tokens'
import type { ShopSpecification } from '../mall/records/shopBooks'
import { specificationBook } from '../mall/seller/specifications'
import type { Family, LocalSku } from './records'

interface Console {
  family: Family
  specifications: TableOf<ShopSpecification>
  role: Role
  /** Before its addresses: "/wmstore/takeout". */
  base: string
}

/** "3:12;7:40;" as pairs of ids. */
const readProperties = ({ properties }: LocalSku) =>
  properties
    .split(';')
    .filter(Boolean)
    .map((part) => part.split(':').map(Number) as [specificationId: number, valueId: number])

/** The specifications that a shop keeps in its console. */
export const specificationConsole = (platform: Platform, { family, ...console }: Console) =>
  specificationBook(platform, {
    ...console,
    removal: 'delete',
    findUser: (shopId, isMeant) =>
      platform
        .db(family.goods)
        .find((goods) => goods.shopId === shopId && goods.skuList.flatMap(readProperties).some((pair) => isMeant(...pair))),
  })
