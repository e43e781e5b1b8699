/** What became of an order that the checkout has made. A checkout with several shops makes one order a shop. */
import { cancelOrder, listOrders, type MallOrder } from '@/api/orders'
import { dataOf, isTaken } from '@/core/request'

const UNPAID = 6
const CANCELLED = 4

/** The latest orders of this number. Those of several shops carry it in front. Undefined when the server did not say. */
export async function findOrders(orderNumber: string): Promise<MallOrder[] | undefined> {
  const orders = await dataOf(listOrders({ pageNum: 1, pageSize: 20 }))
  return orders?.filter((order) => order.orderNumber.startsWith(orderNumber))
}

/** Takes an order back, with its coupon and its goods, unless it is paid by now. */
export async function takeBackOrder(orderNumber: string): Promise<'gone' | 'paid' | 'unknown'> {
  const found = await findOrders(orderNumber)
  // An order that is not among the latest may still be open.
  if (!found?.length) return 'unknown'
  if (found.some(({ orderStatus }) => ![UNPAID, CANCELLED].includes(Number(orderStatus)))) return 'paid'
  for (const { id, orderStatus } of found)
    if (Number(orderStatus) === UNPAID && !(await isTaken(cancelOrder({ orderId: id })))) return 'unknown'
  return 'gone'
}
