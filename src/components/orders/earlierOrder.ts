/** What became of an order that the checkout has made. A checkout with several shops makes one order a shop. */
import type { BuyItem } from '@/api/basket'
import { cancelOrder, listOrders, type MallOrder, type MallOrderChild, type OrderReceiverInfo } from '@/api/orders'
import { cancelWarehouseOrder, listWarehouseOrders } from '@/api/warehouse'
import { readTime } from '@/core/dates'
import { readJsonText } from '@/core/jsonText'
import { dataOf, isRefusal, isSameId, isTaken, tellFailure } from '@/core/request'
import { readGoods } from './orderRecord'

/** Where the orders of the mall, and those of the warehouses, are kept. */
const desks = {
  mall: { list: listOrders, cancel: cancelOrder },
  warehouse: {
    list: (...[paging, filter]: Parameters<typeof listOrders>) => listWarehouseOrders({ ...paging, ...filter }),
    cancel: cancelWarehouseOrder,
  },
}
type Desk = keyof typeof desks

const UNPAID = 6
const CANCELLED = 4

const PAGE_SIZE = 20

/**
 * The latest orders of this number. Those of several shops carry it in front, and lie together. Undefined when the
 * server did not say.
 */
export async function findOrders(orderNumber: string, desk: Desk = 'mall'): Promise<MallOrder[] | undefined> {
  const isOwn = (order?: MallOrder) => !!order?.orderNumber.startsWith(orderNumber)
  const found: MallOrder[] = []
  for (let pageNum = 1; ; pageNum += 1) {
    const orders = await dataOf(desks[desk].list({ pageNum, pageSize: PAGE_SIZE }))
    if (!orders) return undefined
    found.push(...orders.filter(isOwn))
    // Of a checkout with very many shops the next page may hold more.
    if (orders.length < PAGE_SIZE || !isOwn(orders.at(-1))) return found
  }
}

/** A checkout that has been sent, and not answered: nobody knows whether it has made an order. */
export interface LostCheckout {
  buyList: readonly Pick<BuyItem, 'skuId' | 'num'>[]
  sentAt: number
  receiverInfo?: Partial<OrderReceiverInfo>
}

/** Whether goods go to another address, or to another pick-up person. Who is not named may be the same. */
const isOther = (one?: Partial<OrderReceiverInfo>, other?: Partial<OrderReceiverInfo>) =>
  (['confirm_id', 'pickupId'] as const).some((key) => one?.[key] && other?.[key] && !isSameId(one[key], other[key]))

/** The clocks of phone and server may differ by so much. */
const CLOCKS_DIFFER = 5 * 60_000

/** The numbers of the orders that it has made after all, which are not paid. Undefined when the server did not say. */
export async function findLostOrders({ buyList, sentAt, receiverInfo }: LostCheckout, desk: Desk = 'mall'): Promise<string[] | undefined> {
  const isBought = ({ goodsInfo, receiverInfo: receiver }: MallOrderChild) => {
    if (isOther(receiverInfo, readJsonText<OrderReceiverInfo>(receiver))) return false
    const { skuId, skuNum } = readGoods(goodsInfo)
    return buyList.some((item) => isSameId(item.skuId, skuId) && Number(item.num) === Number(skuNum))
  }
  const isSince = ({ createTime = '' }: MallOrder) => readTime(createTime) > sentAt - CLOCKS_DIFFER
  const latest = await dataOf(desks[desk].list({ pageNum: 1, pageSize: PAGE_SIZE }, { orderStatus: UNPAID }))
  return latest?.filter((order) => isSince(order) && order.orderChildList?.every(isBought)).map(({ orderNumber }) => orderNumber)
}

type Outcome = 'gone' | 'paid' | 'unknown'

/** Takes orders back, with their coupons and their goods, unless one is paid by now. */
export async function takeBackOrders(numbers: readonly string[], desk: Desk = 'mall'): Promise<Outcome> {
  for (const number of numbers) {
    const found = await findOrders(number, desk)
    // An order that is not among the latest may still be open.
    if (!found?.length) return 'unknown'
    if (found.some(({ orderStatus }) => ![UNPAID, CANCELLED].includes(Number(orderStatus)))) return 'paid'
    for (const { id, orderStatus } of found)
      if (Number(orderStatus) === UNPAID && !(await isTaken(desks[desk].cancel({ orderId: id })))) return 'unknown'
  }
  return 'gone'
}

/**
 * Sends the orders of a checkout, and tells the person of a failure. After a lost reply the next one takes the place of
 * an order that was made after all.
 */
export function useOneOrder<Order extends Omit<LostCheckout, 'sentAt'>, Reply>(send: (order: Order) => Promise<Reply>, desk?: Desk) {
  let lost: LostCheckout | undefined
  return {
    /** The server may have made an order of what is shown. */
    isLost: () => !!lost,
    async order(order: Order): Promise<Reply | undefined> {
      if (lost) {
        const numbers = await findLostOrders(lost, desk)
        if (!numbers || (await takeBackOrders(numbers, desk)) !== 'gone') return undefined
      }
      lost = undefined
      const sentAt = Date.now()
      return send(order).catch((failure: unknown) => {
        if (!isRefusal(failure)) lost = { ...order, sentAt }
        return tellFailure(failure)
      })
    },
  }
}
