import type { WarehouseShop } from '@/api/warehouse'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'

/** The warehouse opened last. Product pages show it as the pick-up point. */
export const openedWarehouse = {
  get shop() {
    return globalStore.warehouseStoreInfomation as Partial<WarehouseShop> | null | undefined
  },
  set shop(shop) {
    globalStore.warehouseStoreInfomation = shop
  },
}

export function openWarehouse({ id, shopId = id, businessName, storeBannerId, longitude, latitude, dis, address = '' }: WarehouseShop) {
  const shop = { longitude, latitude, businessName, dis, storeBannerId, address }
  openedWarehouse.shop = { ...shop, shopId }
  return nav.push('/pagesA/warehouse/classify', { ...shop, shopId: id, businessId: id })
}
