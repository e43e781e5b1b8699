import type { Position } from '@/kit/device/location'
import { branchOf } from '../../localShops/nearby'
import { describe } from '../../places/map/town'
import type { LifeShop } from '../records/shops'

/** Where a person at a place finds the shop. District, street and address follow each other; `whole` is all of them. */
export function placeOf(shop: LifeShop, from?: Position) {
  const branch = branchOf(shop, from)
  const isHome = branch.longitude === Number(shop.longitude) && branch.latitude === Number(shop.latitude)
  const { district, street, place } = describe(branch)
  const names =
    isHome && shop.address
      ? { areaName: shop.areaName ?? '', street: shop.street ?? '', address: shop.address }
      : { areaName: district, street, address: place }
  return { branch, names, whole: names.areaName + names.street + names.address }
}
