import { describe } from '../../places/map/town'
import type { LifeShop } from '../records/shops'

/** Where a shop is. District, street and address follow each other; `whole` is all of them. */
export function placeOf(shop: LifeShop) {
  const { district, street, place } = describe(shop)
  const names = shop.address
    ? { areaName: shop.areaName ?? '', street: shop.street ?? '', address: shop.address }
    : { areaName: district, street, address: place }
  return { names, whole: names.areaName + names.street + names.address }
}
