/** Calls the pick-up point of an order, or navigates to it. On Android, a note explains the permission that this needs. */
import { addressRegionText, readRegion } from '@/components/address/region'
import { showPickupPoint } from '@/components/goods/warehouse/pickupPoint'
import { callShop } from '@/components/orders/contactShop'
import { requestInBackground } from '@/components/permission/permissionChecker'
import type { WarehouseBasketShop } from '@/api/warehouse'

/** The warehouse of a basket, or that of an order. */
export type PickupShop = Pick<WarehouseBasketShop, 'businessName' | 'storeBannerId' | 'address' | 'phone' | 'longitude' | 'latitude'>

export const addressOf = ({ address }: PickupShop) => addressRegionText(readRegion(address))

export function callPickupPoint({ phone }: PickupShop) {
  if (phone) requestInBackground('android.permission.CALL_PHONE', '用于拨打商家电话')
  void callShop(phone)
}

export function navigateToPickupPoint(shop: PickupShop) {
  requestInBackground('android.permission.ACCESS_FINE_LOCATION', '用于获取定位信息查找附近自云仓商铺位置')
  const { businessName: name, longitude, latitude } = shop
  void showPickupPoint({ name, address: addressOf(shop), longitude, latitude })
}
