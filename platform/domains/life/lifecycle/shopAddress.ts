import { describe } from '../../places/map/town'
import type { LifeShop } from '../records/shops'

/** A shop's address: in parts as `names`, and on one line as `whole`. */
export function addressOf(shop: LifeShop) {
  const { district, street, place } = describe(shop)
  const names = shop.address
    ? { areaName: shop.areaName ?? '', street: shop.street ?? '', address: shop.address }
    : { areaName: district, street, address: place }
  return { names, whole: names.areaName + names.street + names.address }
}
