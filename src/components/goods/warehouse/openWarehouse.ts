import type { WarehouseShop } from '@/api/warehouse'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'

/** Opens the page of a warehouse. The goods pages then show it as the place where the goods are picked up. */
export function openWarehouse({ id, shopId = id, businessName, storeBannerId, longitude, latitude, dis, address = '' }: WarehouseShop) {
  const shop = { longitude, latitude, businessName, dis, storeBannerId, address }
  globalStore.warehouseStoreInfomation = { ...shop, shopId }
  return nav.push('/pagesA/warehouse/classify', { ...shop, shopId: id, businessId: id })
}
