/** The pages that an order's card leads to. */
import type { MallOrderStatus } from '@/api/orders'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import type { OrderKind, OrderRecord } from './orderRecord'

type Shop = Pick<OrderRecord, 'storeId' | 'storeName' | 'storePic' | 'longitude' | 'latitude' | 'dis' | 'address'>

export function openShop(kind: OrderKind, { storeId, storeName, storePic, longitude, latitude, dis = '', address = '' }: Shop) {
  if (kind !== 'warehouse') return nav.push('/pages/shop/product', { shopId: storeId })
  const place = { longitude, latitude, shopId: storeId, businessName: storeName, dis, storeBannerId: storePic, address }
  // The goods pages show it as the place where the goods are picked up.
  globalStore.warehouseStoreInfomation = place
  return nav.push('/pagesA/warehouse/classify', { ...place, businessId: storeId })
}

export function openOrder(order: Pick<OrderRecord, 'kind' | 'id' | 'orderNumber' | 'orderStatus'>, filter: MallOrderStatus | '' = '') {
  const { kind, id, orderNumber, orderStatus } = order
  if (kind === 'mall') nav.push('/pagesA/orderDetail/index', { ids: id, orderStatus: filter })
  else if (kind === 'warehouse') nav.push('/pagesA/warehouse/payMent', { orderNumber })
  else if (orderStatus) nav.push('/pagesA/agent/orderDetail', { orderNumber, id })
  else nav.push('/pagesA/agent/orderCheck', { orderNumber })
}
