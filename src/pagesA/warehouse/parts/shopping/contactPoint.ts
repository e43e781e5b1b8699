/** How the buyer gets to the warehouse where the goods are picked up. Android tells first what the permission is for. */
import { regionNames, readRegion } from '@/components/address/region'
import { showPickupPoint } from '@/components/goods/warehouse/pickupPoint'
import { callShop } from '@/components/orders/contactShop'
import { askMeanwhile } from '@/components/permission/permissionChecker'
import type { WarehouseBasketShop } from '@/api/warehouse'

/** The warehouse of a basket, or that of an order. */
export type PickupShop = Pick<WarehouseBasketShop, 'businessName' | 'storeBannerId' | 'address' | 'phone' | 'longitude' | 'latitude'>

export const addressOf = ({ address }: PickupShop) => regionNames(readRegion(address))

export function callPickupPoint({ phone }: PickupShop) {
  if (phone) askMeanwhile('android.permission.CALL_PHONE', '用于拨打商家电话')
  void callShop(phone)
}

export function leadToPickupPoint(shop: PickupShop) {
  askMeanwhile('android.permission.ACCESS_FINE_LOCATION', '用于获取定位信息查找附近自云仓商铺位置')
  const { businessName: name, longitude, latitude } = shop
  void showPickupPoint({ name, address: addressOf(shop), longitude, latitude })
}
