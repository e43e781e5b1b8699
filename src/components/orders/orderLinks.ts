/** Opens the pages to which an order card links. */
import type { MallOrderStatus } from '@/api/orders'
import { openWarehouse } from '@/components/goods/warehouse/openWarehouse'
import { nav } from '@/kit/nav'
import type { OrderKind, OrderRecord } from './orderRecord'

type Shop = Pick<OrderRecord, 'storeId' | 'storeName' | 'storePic' | 'longitude' | 'latitude' | 'dis' | 'address'>

export function openShop(kind: OrderKind, { storeId, storeName, storePic, longitude, latitude, dis = '', address = '' }: Shop) {
  if (kind !== 'warehouse') return nav.push('/pages/shop/product', { shopId: storeId })
  return openWarehouse({ id: storeId, businessName: storeName, storeBannerId: storePic, longitude, latitude, dis, address })
}

export function openOrder(order: Pick<OrderRecord, 'kind' | 'id' | 'orderNumber' | 'orderStatus'>, filter: MallOrderStatus | '' = '') {
  const { kind, id, orderNumber, orderStatus } = order
  if (kind === 'mall') nav.push('/pagesA/orderDetail/index', { ids: id, orderStatus: filter })
  else if (kind === 'warehouse') nav.push('/pagesA/warehouse/payMent', { orderNumber })
  else if (orderStatus) nav.push('/pagesA/agent/orderDetail', { orderNumber, id })
  else nav.push('/pagesA/agent/orderCheck', { orderNumber })
}
