/** Navigation from a life-services order. */
import { reorderCityOrder, type CityOrder } from '@/api/lifeServicesOrders'
import type { LocalOrder } from '@/api/localOrders'
import { lifeBaskets } from '@/components/localShops/cart/basket'
import { reorder } from '@/components/localShops/orders/reorder'
import { hasAfterSales } from '@/components/localShops/orders/orderTexts'
import { nav } from '@/kit/nav'

export const ORDER_DETAIL = '/pagesA/lifeServices/order/detail'
export const ORDER_UNPAID = '/pagesA/lifeServices/order/detailWaitPay/index'

/** The page that shows an order in its current state, if any. */
export function orderPage(order: LocalOrder): string | undefined {
  const payStatus = Number(order.payStatus)
  if (hasAfterSales(order) || (payStatus === 2 && Number(order.orderStatus ?? 0) <= 3)) return ORDER_DETAIL
  return [1, 3, 5].includes(payStatus) ? ORDER_UNPAID : undefined
}

export function openLifeOrder(order: CityOrder) {
  const page = orderPage(order)
  if (page) nav.push(page, { orderId: order.id })
}

export const openStore = ({ storeId }: LocalOrder) => nav.push('/pagesA/lifeServices/store/index', { shopId: storeId })

export const orderAgain = (order: CityOrder) => reorder(order, reorderCityOrder({ orderId: order.id }), lifeBaskets, () => openStore(order))
