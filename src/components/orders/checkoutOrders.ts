/** Finds the orders that a checkout created, and cancels them. A checkout creates one order per shop. */
import type { BuyItem } from '@/api/basket'
import { cancelOrder, listOrders, type MallOrder, type MallOrderChild, type OrderReceiverInfo } from '@/api/orders'
import { cancelWarehouseOrder, listWarehouseOrders } from '@/api/warehouse'
import { toTimestamp } from '@/core/dates'
import { readJsonText } from '@/core/jsonText'
import { dataOf, isRefusal, isSameId, succeeds, showFailure } from '@/core/request'
import { readGoods } from './orderRecord'

/** The endpoints for mall orders and for cloud-warehouse orders. */
const orderApis = {
  mall: { list: listOrders, cancel: cancelOrder },
  warehouse: {
    list: (...[paging, filter]: Parameters<typeof listOrders>) => listWarehouseOrders({ ...paging, ...filter }),
    cancel: cancelWarehouseOrder,
  },
}
type OrderApi = keyof typeof orderApis

export const UNPAID = 6
const CANCELLED = 4

const PAGE_SIZE = 20

/**
 * Finds the orders of a checkout among the latest ones. With several shops, each order number starts with the number of the
 * checkout, and the orders are next to each other in the list. Undefined if the request fails.
 */
export async function findOrders(orderNumber: string, api: OrderApi = 'mall'): Promise<MallOrder[] | undefined> {
  const belongsToCheckout = (order?: MallOrder) => !!order?.orderNumber.startsWith(orderNumber)
  const found: MallOrder[] = []
  for (let pageNum = 1; ; pageNum += 1) {
    const orders = await dataOf(orderApis[api].list({ pageNum, pageSize: PAGE_SIZE }))
    if (!orders) return undefined
    found.push(...orders.filter(belongsToCheckout))
    // With very many shops, the orders continue on the next page.
    if (orders.length < PAGE_SIZE || !belongsToCheckout(orders.at(-1))) return found
  }
}

/** A checkout that got no reply: the server may or may not have created the order. */
export interface UnansweredCheckout {
  buyList: readonly Pick<BuyItem, 'skuId' | 'num'>[]
  sentAt: number
  receiverInfo?: Partial<OrderReceiverInfo>
}

/** Whether two receivers have a different address or pick-up person. A missing id counts as equal. */
const isDifferentReceiver = (one?: Partial<OrderReceiverInfo>, other?: Partial<OrderReceiverInfo>) =>
  (['confirm_id', 'pickupId'] as const).some((key) => one?.[key] && other?.[key] && !isSameId(one[key], other[key]))

/** How far the clocks of phone and server may differ. */
const MAX_CLOCK_DIFFERENCE_MS = 5 * 60_000

/** The numbers of the unpaid orders that a checkout without a reply has created after all. Undefined if the request fails. */
export async function findUnansweredOrders(
  { buyList, sentAt, receiverInfo }: UnansweredCheckout,
  api: OrderApi = 'mall',
): Promise<string[] | undefined> {
  const isInCheckout = ({ goodsInfo, receiverInfo: receiver }: MallOrderChild) => {
    if (isDifferentReceiver(receiverInfo, readJsonText<OrderReceiverInfo>(receiver))) return false
    const { skuId, skuNum } = readGoods(goodsInfo)
    return buyList.some((item) => isSameId(item.skuId, skuId) && Number(item.num) === Number(skuNum))
  }
  const isNewEnough = ({ createTime = '' }: MallOrder) => toTimestamp(createTime) > sentAt - MAX_CLOCK_DIFFERENCE_MS
  const latest = await dataOf(orderApis[api].list({ pageNum: 1, pageSize: PAGE_SIZE }, { orderStatus: UNPAID }))
  return latest?.filter((order) => isNewEnough(order) && order.orderChildList?.every(isInCheckout)).map(({ orderNumber }) => orderNumber)
}

type CancelOutcome = 'gone' | 'paid' | 'unknown'

/** Cancels orders, which releases their coupons and goods. Stops if one is already paid. */
export async function cancelUnpaidOrders(numbers: readonly string[], api: OrderApi = 'mall'): Promise<CancelOutcome> {
  for (const number of numbers) {
    const found = await findOrders(number, api)
    // An order that is not among the latest may still be open.
    if (!found?.length) return 'unknown'
    if (found.some(({ orderStatus }) => ![UNPAID, CANCELLED].includes(Number(orderStatus)))) return 'paid'
    for (const { id, orderStatus } of found)
      if (Number(orderStatus) === UNPAID && !(await succeeds(orderApis[api].cancel({ orderId: id })))) return 'unknown'
  }
  return 'gone'
}

/**
 * Sends a checkout, and tells the user if it fails. If the reply was lost, the next attempt first cancels what the lost one has
 * created, so that nothing is ordered twice.
 */
export function useCheckoutRetry<Order extends Omit<UnansweredCheckout, 'sentAt'>, Reply>(
  send: (order: Order) => Promise<Reply>,
  api?: OrderApi,
) {
  let unanswered: UnansweredCheckout | undefined
  return {
    /** Whether the last attempt got no reply, so that its order may exist. */
    gotNoReply: () => !!unanswered,
    async placeOrder(order: Order): Promise<Reply | undefined> {
      if (unanswered) {
        const numbers = await findUnansweredOrders(unanswered, api)
        if (!numbers || (await cancelUnpaidOrders(numbers, api)) !== 'gone') return undefined
      }
      unanswered = undefined
      const sentAt = Date.now()
      return send(order).catch((failure: unknown) => {
        if (!isRefusal(failure)) unanswered = { ...order, sentAt }
        return showFailure(failure)
      })
    },
  }
}
