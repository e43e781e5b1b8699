/** How the buyer gets to the warehouse where the goods are picked up. Android tells first what the permission is for. */
import { regionNames, readRegion } from '@/components/address/region'
import { showPickupPoint } from '@/components/goods/warehouse/pickupPoint'
import { callShop } from '@/components/orders/contactShop'
import { explainWhile, requestAndroidPermission } from '@/components/permission/permissionChecker'
import type { WarehouseBasketShop } from '@/api/warehouse'
import { systemInfo } from '@/kit/device'

/** The warehouse of a basket, or that of an order. */
export type PickupShop = Pick<WarehouseBasketShop, 'businessName' | 'storeBannerId' | 'address' | 'phone' | 'longitude' | 'latitude'>

function explain(message: string, permission: Parameters<typeof requestAndroidPermission>[0]) {
  if (systemInfo().platform !== 'ios') void explainWhile(message, requestAndroidPermission(permission))
}

export const addressOf = ({ address }: PickupShop) => regionNames(readRegion(address))

export function callPickupPoint({ phone }: PickupShop) {
  if (phone) explain('用于拨打商家电话', 'android.permission.CALL_PHONE')
  void callShop(phone)
}

export function leadToPickupPoint(shop: PickupShop) {
  explain('用于获取定位信息查找附近自云仓商铺位置', 'android.permission.ACCESS_FINE_LOCATION')
  const { businessName: name, longitude, latitude } = shop
  void showPickupPoint({ name, address: addressOf(shop), longitude, latitude })
}
