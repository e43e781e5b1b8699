/** What became of an order that the checkout has made. A checkout with several shops makes one order a shop. */
import { cancelOrder, listOrders, type MallOrder } from '@/api/orders'
import { dataOf, isTaken } from '@/core/request'

const UNPAID = 6
const CANCELLED = 4

const PAGE_SIZE = 20

/**
 * The latest orders of this number. Those of several shops carry it in front, and lie together. Undefined when the
 * server did not say.
 */
export async function findOrders(orderNumber: string): Promise<MallOrder[] | undefined> {
  const isOwn = (order?: MallOrder) => !!order?.orderNumber.startsWith(orderNumber)
  const found: MallOrder[] = []
  for (let pageNum = 1; ; pageNum += 1) {
    const orders = await dataOf(listOrders({ pageNum, pageSize: PAGE_SIZE }))
    if (!orders) return undefined
    found.push(...orders.filter(isOwn))
    // Of a checkout with very many shops the next page may hold more.
    if (orders.length < PAGE_SIZE || !isOwn(orders.at(-1))) return found
  }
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
